/*
 * Reduces a machine with three rotary axes to one with two by folding the fixed third axis into
 * the rest, and lets the builder for two axes do the work. Each source move is turned to suit the
 * folded machine, solved there in two ways, and both results are carried back to the real machine.
 */
#include <post/builders/FoldedMoveBuilder.h>

#include <utility>

namespace post
{
namespace
{

vx6axMachDef Prepare(vx6axMachDef machine, const vxQDLParam& parameters)
{
    // Done before the folding, so that the folded machine is derived from the same directions and
    // transforms that GetMachine shows.
    machine.NormalizeDirections();
    if (parameters.transformResetFlag)
        ResetMachDefTransforms(machine);
    return machine;
}

/// The offset turns with the points that it is added to.
PostingSetup TurnOffset(PostingSetup setup, const vxMachDef::Matrix& turn) noexcept
{
    setup.offset.Transform(turn, true);
    return setup;
}

/// As the third axis holds the saw.
vxMachDef::Point GetSawDirection(const vxMachDef::Matrix& toolTurn) noexcept
{
    vxMachDef::Point direction{1, 0, 0};
    direction.Transform(toolTurn, true);
    return direction;
}

AngleState Exchange(AngleState state) noexcept
{
    switch (state)
    {
    case AngleState::FirstAngleFree:
        return AngleState::SecondAngleFree;
    case AngleState::SecondAngleFree:
        return AngleState::FirstAngleFree;
    case AngleState::Determined:
        break;
    }
    return state;
}

} // namespace

// The members build on each other in the order of their declaration: the folding reads the
// prepared machine, and the builder reads the folding.
FoldedMoveBuilder::FoldedMoveBuilder(const vx6axMachDef& machine, const PostingSetup& setup)
    : m_machine(Prepare(machine, setup.parameters)),
      m_folded(FoldThirdAxis(m_machine)),
      m_builder(m_folded.machine, TurnOffset(setup, m_folded.partTurn), GetSawDirection(m_folded.toolTurn))
{
}

std::array<vxPosted6axMove, 2> FoldedMoveBuilder::BuildCandidate(const cadcam::vxCNCMove& source,
                                                                 const MoveNotes& notes,
                                                                 bool prefersNearestToZero) const
{
    // Only the builder sees the turned move. Unfold gets the source itself, whose toolpath point
    // and orientation belong to the part as it really lies.
    const auto turned = GetPlaced(source, m_folded.partTurn);
    const auto [first, second] = m_builder.BuildCandidate(*turned, notes, prefersNearestToZero);
    return {Unfold(first, source), Unfold(second, source)};
}

vxPosted6axMove FoldedMoveBuilder::Unfold(const vxPosted5axMove& move, const cadcam::vxCNCMove& source) const
{
    std::array angles = {move.GetAngles()[0], move.GetAngles()[1], m_machine.GetThirdAxisAngle()};
    AngleState state = move.GetAngleState();
    // The folded machine may have its two axes the other way round. Then the free state must
    // change along with the angles: 30 and 90 with the second free become 90 and 30 with the first
    // free.
    if (m_folded.isExchanged)
    {
        std::swap(angles[0], angles[1]);
        state = Exchange(state);
    }
    vxPosted6axMove unfolded({.point = move.GetPoint(),
                              .toolpathPoint = source.GetPosition(),
                              .toolOrientation = source.GetOrientation(),
                              .feedRate = move.GetFeedRate(),
                              .isRapid = move.IsRapid(),
                              .type = move.GetMoveType()},
                             angles,
                             state);
    if (!move.IsExtendedDataMissing())
        unfolded.SetExtendedData(move.GetExtendedData());
    return unfolded;
}

} // namespace post
