/*
 * Changes the vector of moves through iterators that hold plain pointers into it. Inserting may
 * reallocate the storage, so callers must go on with the returned iterator and drop older ones.
 */
#include <cadcam/toolpath/vxTPPolyLineFit.h>

namespace cadcam
{

vxTPSectionFit::~vxTPSectionFit() = default;

vxTPSectionFit::Moves::iterator vxTPSectionFit::ToPlace(const Iterator& position) noexcept
{
    // The end has no element whose address could be taken, so it is handled apart.
    return position == end() ? m_moves.end() : m_moves.begin() + (&*position - m_moves.data());
}

vxTPSectionFit::Iterator vxTPSectionFit::Insert(const Iterator& position, const Move& move)
{
    const auto place = m_moves.insert(ToPlace(position), move);
    return {&*place, m_moves.data() + m_moves.size()};
}

vxTPSectionFit::Iterator vxTPSectionFit::Erase(const Iterator& first, const Iterator& last)
{
    const auto next = m_moves.erase(ToPlace(first), ToPlace(last)) - m_moves.begin();
    return {m_moves.data() + next, m_moves.data() + m_moves.size()};
}

misc::vxAutoPointer<vxTPSectionFit> vxTPSectionFit::MakeUsual()
{
    return misc::MakeAutoPointer<vxTPPolyLineFit>();
}

} // namespace cadcam
