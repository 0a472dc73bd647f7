#pragma once

#include <rovan/operations/store/vxRovanTool.h>

namespace opCollection
{

/// Walks the tools of an operation. Reading throws as vxRovanTool does, also at the end.
class ROVAN_API vxRovanToolIterator
{
public:
    /// Designates nothing.
    vxRovanToolIterator() = default;
    vxRovanToolIterator(const vxRovanCoreOperation& operation, std::size_t index,
                        const misc::vxAutoPointer<const LoadedProgramme>& programme) noexcept
        : m_operation(&operation), m_index(index), m_programme(programme)
    {
    }

    vxRovanTool& operator*() const;
    vxRovanTool* operator->() const { return &**this; }

    vxRovanToolIterator& operator++() noexcept;
    vxRovanToolIterator operator++(int) noexcept;
    vxRovanToolIterator& operator--() noexcept;
    vxRovanToolIterator operator--(int) noexcept;

    bool operator==(const vxRovanToolIterator& other) const noexcept
    {
        return m_operation == other.m_operation && m_index == other.m_index;
    }
    /// In one operation, the tool that comes first is less.
    bool operator<(const vxRovanToolIterator& other) const noexcept;

private:
    const vxRovanCoreOperation* m_operation = nullptr;
    std::size_t m_index = 0;
    misc::vxAutoPointer<const LoadedProgramme> m_programme;
    mutable vxRovanTool m_tool;
};

} // namespace opCollection
