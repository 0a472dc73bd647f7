#include <post/creators/vxPosted5axTPCreator.h>

namespace post
{

vxPosted5axTPCreator::vxPosted5axTPCreator(const vxMachDef& machine, const PostingSetup& setup)
    : vxPostedTPCreator(setup), m_builder(machine, setup)
{
}

vxPostedTPCreator::Solutions vxPosted5axTPCreator::Solve(const cadcam::vxCNCMove& move, const MoveNotes& notes) const
{
    auto candidate = m_builder.BuildCandidate(move, notes, PrefersNearestToZero());
    if (KeepsRotaryLimits() && !GetSawDirection(move))
        for (vxPosted5axMove& solution : candidate)
            m_builder.KeepFreeAngleWithinLimits(solution);
    return {candidate[0].Clone(), candidate[1].Clone()};
}

} // namespace post
