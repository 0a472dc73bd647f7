/*
 * Passes the questions of hosts on to the shared vxRovanOperationListImpl and wraps the answers in
 * handles and iterators. These carry the programme link, by which they notice an unload. Questions
 * about the first or last operation check for an empty list before they touch it.
 */
#include <rovan/operations/store/vxRovanOperationList.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <misc/messages/codes.h>

namespace opCollection
{

bool vxRovanOperationList::Empty() const
{
    return m_operations->Empty();
}

std::size_t vxRovanOperationList::size() const
{
    return m_operations->size();
}

vxRovanOperationIterator vxRovanOperationList::GetOperationListBegin() const
{
    return {*m_operations, 0};
}

vxRovanOperationIterator vxRovanOperationList::GetOperationListEnd() const
{
    return {*m_operations, size()};
}

std::size_t vxRovanOperationList::GetOperationIndex(const vxRovanOperationIterator& operation) const
{
    // The iterator's own index comes back unchecked, whichever list it belongs to; the end gives
    // size().
    return operation.GetIndex();
}

std::size_t vxRovanOperationList::GetOperationIndex(std::uint32_t nciNumber) const
{
    return m_operations->GetOperationIndexByNci(nciNumber);
}

std::uint32_t vxRovanOperationList::GetOverallMoveCount() const
{
    return m_operations->GetOverallMoveCount();
}

// Needed before front() and back(), which are undefined for an empty vector.
void vxRovanOperationList::CheckNotEmpty() const
{
    if (Empty())
        throw exceptions::vxRovanException(
            codes::EmptyOperationList, u"An operation was attempted that is undefined when operation list is empty.");
}

vxRovanOperation vxRovanOperationList::GetTheFirstNonEmptyOperation() const
{
    CheckNotEmpty();
    return {*m_operations->GetOperations().front(), m_operations->GetProgramme()};
}

vxRovanOperation vxRovanOperationList::GetTheLastNonEmptyOperation() const
{
    CheckNotEmpty();
    return {*m_operations->GetOperations().back(), m_operations->GetProgramme()};
}

vxRovanComplexMoveIterator vxRovanOperationList::GetTheFirstMove() const
{
    return GetTheFirstNonEmptyOperation().GetComplexMoveListBegin();
}

vxRovanComplexMoveIterator vxRovanOperationList::GetTheLastMove() const
{
    return GetTheLastNonEmptyOperation().GetComplexMoveListEnd()--;
}

void vxRovanOperationList::GetMoveByBlockNumber(std::uint32_t number, vxRovanOperationIterator& operation,
                                                vxRovanComplexMoveIterator& move) const
{
    // The lookup may throw, so its result is complete before either output is assigned.
    const MovePlace place = m_operations->GetMoveByBlockNumber(number);
    operation = {*m_operations, place.operation->index};
    move = {place.move, m_operations->GetProgramme()};
}

vxRovanComplexMoveIterator vxRovanOperationList::GetNextMove(vxRovanComplexMoveIterator move) const
{
    const std::uint32_t number = move->GetBlockNr();
    if (number == GetTheLastMove()->GetBlockNr())
        return move;
    // Block numbers run on through all operations, so number + 1 also finds the way into the next
    // one: if the first operation has blocks 1 to 3, block 3 leads to block 4 in the second.
    // Sub-moves are passed over, as the lookup gives the last entry of a block.
    return {m_operations->GetMoveByBlockNumber(number + 1).move, m_operations->GetProgramme()};
}

} // namespace opCollection
