#pragma once

#include <rovan/operations/store/vxRovanOperation.h>

namespace opCollection
{

class vxRovanOperationListImpl;

/// Walks the loaded operations.
///
/// Steps don't look for the ends of the list; reading outside it, or once the programme is unloaded, throws
/// misc::vxException "Accessing VX_NULL pointer".
class ROVAN_API vxRovanOperationIterator
{
public:
    /// Designates nothing. It can't be stepped either.
    vxRovanOperationIterator() = default;
    /// @param index size() for the end
    vxRovanOperationIterator(const vxRovanOperationListImpl& operations, std::size_t index) noexcept;

    /// The same object until the next step.
    vxRovanOperation* operator->() const;

    vxRovanOperationIterator operator++();
    vxRovanOperationIterator operator++(int);
    vxRovanOperationIterator operator--();
    vxRovanOperationIterator operator--(int);

    bool operator==(const vxRovanOperationIterator& other) const noexcept
    {
        return m_operations == other.m_operations && m_index == other.m_index;
    }

    /// Serves the simulation itself. Outside the list and once the programme is unloaded it throws as reading does.
    [[nodiscard]] const vxRovanCoreOperation& GetRecord() const;
    [[nodiscard]] std::size_t GetIndex() const noexcept { return m_index; }

private:
    void CheckPosition() const;

    const vxRovanOperationListImpl* m_operations = nullptr;
    std::size_t m_index = 0;
    ProgrammeLink m_programme;
    mutable vxRovanOperation m_operation;
};

} // namespace opCollection
