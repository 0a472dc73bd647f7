/*
 * Steps through a move list so that a run of sub-moves and the move that ends it count as one. The
 * handle is built on the first read after a step and reused until the next.
 */
#include <rovan/operations/moves/vxRovanComplexMoveIterator.h>

#include <misc/core/vxException.h>

#include <functional>

namespace opCollection
{

bool vxRovanComplexMoveIterator::IsValid() const noexcept
{
    // The end comes first because a default iterator has no programme to ask.
    return !m_position.IsEnd() && m_programme.Get()->IsLoaded();
}

vxRovanComplexMove& vxRovanComplexMoveIterator::operator*() const
{
    if (m_needsUpdate)
        UpdateCoreMove();
    return m_move;
}

void vxRovanComplexMoveIterator::UpdateCoreMove() const
{
    if (m_position.IsEnd())
        throw misc::vxException(0, u"Invalid core move iterator.");
    CheckLoaded(m_programme);
    m_move = vxRovanComplexMove(*m_position, m_programme);
    // Comes last, so a read that throws is tried anew next time.
    m_needsUpdate = false;
}

vxRovanComplexMoveIterator vxRovanComplexMoveIterator::operator++(int)
{
    CheckLoaded(m_programme);
    do
        ++m_position;
    while (!m_position.IsEnd() && m_position->IsSubMove());
    m_needsUpdate = true;
    return *this;
}

vxRovanComplexMoveIterator vxRovanComplexMoveIterator::operator--(int)
{
    CheckLoaded(m_programme);
    --m_position;
    // Stops at index 0 even on a sub-move, since one more step back would lead to the end.
    while (!m_position.IsEnd() && m_position->IsSubMove() && m_position.GetIndex() != 0)
        --m_position;
    m_needsUpdate = true;
    return *this;
}

int vxRovanComplexMoveIterator::GetAdditionalInfo() const
{
    CheckLoaded(m_programme);
    if (m_position.IsEnd())
        throw misc::vxException(0, u"Invalid core move iterator.");

    // Goes forward to the piece that ends the move, then collects backwards up to the move before:
    // pieces marked 0x4, 0 and 0x1 give 0x5.
    CoreMoves::Position last = m_position;
    for (CoreMoves::Position next = last; last->IsSubMove() && !(++next).IsEnd();)
        last = next;
    std::uint32_t info = last->GetAdditionalInfo();
    while (!(--last).IsEnd() && last->IsSubMove())
        info |= last->GetAdditionalInfo();
    return static_cast<int>(info);
}

bool vxRovanComplexMoveIterator::operator<(const vxRovanComplexMoveIterator& other) const noexcept
{
    // Moves lie in separate blocks, and std::less orders even unrelated pointers consistently.
    return std::less()(m_position.Get(), other.m_position.Get());
}

} // namespace opCollection
