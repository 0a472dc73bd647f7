/*
 * Posts a move for one rotary axis: the builder's single candidate becomes the first solution, and
 * the second stays empty.
 */
#include <post/creators/vxPosted4axTPCreator.h>

namespace post
{

vxPosted4axTPCreator::vxPosted4axTPCreator(const vxMachDef& machine, const PostingSetup& setup)
    : vxPostedTPCreator(setup), m_builder(machine, setup)
{
}

vxPostedTPCreator::Solutions vxPosted4axTPCreator::Solve(const cadcam::vxCNCMove& move, const MoveNotes& notes) const
{
    return {m_builder.BuildCandidate(move, notes).Clone()};
}

} // namespace post
