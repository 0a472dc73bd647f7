#pragma once

#include <rovan/operations/store/vxRovanOperationIterator.h>

namespace opCollection
{

/// What is loaded to be simulated, for hosts.
class ROVAN_API vxRovanOperationList
{
public:
    explicit vxRovanOperationList(const misc::vxAutoPointer<const vxRovanOperationListImpl>& operations) noexcept
        : m_operations(operations)
    {
    }

    [[nodiscard]] bool Empty() const;
    [[nodiscard]] std::size_t size() const;
    [[nodiscard]] vxRovanOperationIterator GetOperationListBegin() const;
    [[nodiscard]] vxRovanOperationIterator GetOperationListEnd() const;

    [[nodiscard]] std::size_t GetOperationIndex(const vxRovanOperationIterator& operation) const;
    /// Of the operation that holds this move, sub-moves counted.
    /// @throws misc::vxException "Parent operation not found for the given move! NCI out of bounds"
    [[nodiscard]] std::size_t GetOperationIndex(std::uint32_t nciNumber) const;

    /// Sub-moves don't count.
    [[nodiscard]] std::uint32_t GetOverallMoveCount() const;

    // Of an empty list these throw exceptions::vxRovanException 149.

    [[nodiscard]] vxRovanOperation GetTheFirstNonEmptyOperation() const;
    [[nodiscard]] vxRovanOperation GetTheLastNonEmptyOperation() const;
    [[nodiscard]] vxRovanComplexMoveIterator GetTheFirstMove() const;
    [[nodiscard]] vxRovanComplexMoveIterator GetTheLastMove() const;

    /// Finds what users see as the move of this number.
    /// @throws misc::vxException "Wrong block value passed to GetMoveBy..!" for 0 and above the last number; both
    /// iterators then stay as they were
    void GetMoveByBlockNumber(std::uint32_t number, vxRovanOperationIterator& operation,
                              vxRovanComplexMoveIterator& move) const;

    /// The next move may lie in the next operation. The last move gives itself.
    [[nodiscard]] vxRovanComplexMoveIterator GetNextMove(vxRovanComplexMoveIterator move) const;

private:
    void CheckNotEmpty() const;

    misc::vxAutoPointer<const vxRovanOperationListImpl> m_operations;
};

} // namespace opCollection
