#include <post/toolpaths/drawingback.h>

#include <post/toolpaths/clearing.h>
#include <post/toolpaths/retracts.h>

namespace post
{

bool LeadsThroughAir(const PostedStep& previous, const PostedStep& next) noexcept
{
    return previous.IsDrawnBack() && next.IsDrawnBack();
}

PostedSteps DrawBack(const PostedStep& step, const PostedStep& next, std::size_t axis, double turn,
                     const PartExtent& part, const PoseSolver& solver)
{
    const auto addTurn = [&](const PostedStep& retracted) -> TurnInAir
    {
        PostedStep turned = retracted;
        turned.GetAngles()[axis] += turn;
        return {retracted, turned};
    };
    if (step.IsDrawnBack() || step.IsRapid())
    {
        PostedStep same(step, next.GetSource(), true);
        same.SetMoveType(vxPostedMove::RewindRetract);
        same.SetDrawnBack(true);
        const TurnInAir turnThere = addTurn(same);
        if (step.IsDrawnBack() ? StaysClear(turnThere, part, solver) : PassesPart(turnThere, part, solver))
            return {same};
    }
    const auto make = [&](double times)
    { return addTurn(MakeRetract(step, next, vxPostedMove::RewindRetract, solver, times)); };
    PostedSteps way = KeepClear(make, step, part, solver);
    way.resize(way.size() / 2); // from the turn on, it goes back in the same way
    return way;
}

PostedStep MakeApproach(const PostedStep& step, const PostedStep& next)
{
    PostedStep approach(step, next.GetSource(), true);
    approach.SetMoveType(vxPostedMove::RewindApproach);
    approach.SetDrawnBack(step.IsDrawnBack());
    if (next.IsExtendedDataMissing() || approach.IsExtendedDataMissing())
        return approach;
    vxExtendedPostedMove data = approach.GetExtendedData();
    data.valueB = next.GetExtendedData().valueB;
    data.isInserted = true;
    approach.SetExtendedData(data);
    return approach;
}

} // namespace post
