/*
 * Posts a move for two rotary axes by cloning both candidates in the builder's order, so that each
 * solution has a move of its own.
 */
#include <post/creators/vxPosted5axTPCreator.h>

namespace post
{

vxPosted5axTPCreator::vxPosted5axTPCreator(const vxMachDef& machine, const PostingSetup& setup)
    : vxPostedTPCreator(setup), m_builder(machine, setup)
{
}

vxPostedTPCreator::Solutions vxPosted5axTPCreator::Solve(const cadcam::vxCNCMove& move, const MoveNotes& notes) const
{
    const auto [first, second] = m_builder.BuildCandidate(move, notes, PrefersNearestToZero());
    return {first.Clone(), second.Clone()};
}

} // namespace post
