/*
 * Posts a move without rotary axes: the builder's single result is cloned into the first solution,
 * and the second stays empty.
 */
#include <post/creators/vxPosted3axTPCreator.h>

namespace post
{

vxPosted3axTPCreator::vxPosted3axTPCreator(const vxMachDef& machine, const PostingSetup& setup)
    : vxPostedTPCreator(setup), m_builder(machine, setup)
{
}

vxPostedTPCreator::Solutions vxPosted3axTPCreator::Solve(const cadcam::vxCNCMove& move, const MoveNotes& notes) const
{
    return {m_builder.CastToPostedMove(move, notes).Clone()};
}

} // namespace post
