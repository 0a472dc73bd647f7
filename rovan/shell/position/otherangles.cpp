#include <rovan/shell/position/otherangles.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/posting/machineaxes.h>
#include <rovan/machine/posting/postingmachines.h>

#include <post/creators/makepostedtpcreator.h>

#include <cadcam/toolpath/vx6axMove.h>
#include <cadcam/values/vectors.h>

#include <algorithm>

namespace shell
{
namespace
{

using Matrix = post::vxMachDef::Matrix;
using Point = PostingAxes::Point;

/// Posting sees the machine from where it stands now, with all its axes at 0 there. So their lines hold whatever else
/// turns or moves them, such as an axis that the operation leaves alone.
PostingAxes GetPresentAxes(const Core& core, const MachineEnds& ends)
{
    const rovan::vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
    const auto find = [&](const misc::vxstring& name)
    { return rovan::vxRovanMachDef::GetObject<rovan::mkdAxis>(name, machine.GetNameMap()); };
    const auto setLimits = [](const rovan::mkdAxis& axis, auto& limits)
    {
        limits.minimum = std::min(axis.GetMinValue() - axis.GetValue(), 0.0);
        limits.maximum = std::max(axis.GetMaxValue() - axis.GetValue(), 0.0);
    };

    PostingAxes axes = DetectAxes(machine, ends);
    for (PostingAxes::Linear& linear : axes.linear)
    {
        const auto axis = find(linear.name);
        const Point direction(axis->GetTransformedDirection());
        linear.direction = linear.position == PostingAxes::Position::Head ? direction : -direction;
        setLimits(*axis, linear);
    }
    const Core::Operation* const operation = core.position.operation;
    std::erase_if(axes.rotary,
                  [&](const PostingAxes::Rotary& rotary)
                  {
                      const bool stepsOnly = !find(rotary.name)->GetValueValidator().IsNull(); // as turrets do
                      return stepsOnly || (operation != nullptr && !operation->HasAxis(rotary.name));
                  });
    for (PostingAxes::Rotary& rotary : axes.rotary)
    {
        const auto axis = find(rotary.name);
        rotary.axis.direction = Point(axis->GetTransformedDirection());
        rotary.axis.point.Transform(Matrix(axis->GetTransform()));
        setLimits(*axis, rotary.axis);
    }
    FindCarriers(machine, axes);
    RelatePointsInHead(axes);
    return axes;
}

} // namespace

std::vector<Turns> FindOtherAngles(const Core& core, const misc::vxstring& tool, const misc::vxstring& workpiece,
                                   const Point& tip)
try
{
    const PostingAxes axes = GetPresentAxes(core, {tool, workpiece});
    if (axes.rotary.empty())
        return {};
    const auto place = misc::MakeAutoPointer<Matrix>(core.processor.GetObjectTransform(tool));
    const Point direction = cadcam::GetNormalized(Point{(*place)[2], (*place)[6], (*place)[10]});
    PostingMachineRequest request{
        .units = core.machine.GetUnits(), .spindleDirection = direction, .transforms = {.tool = place}};
    if (axes.rotary.size() == 3) // then the tool can keep its side, too, as a saw has to
    {
        request.mode = post::vxMachDef::Contour;
        request.sawDirection = cadcam::GetNormalized(Cross(direction, Point{(*place)[0], (*place)[4], (*place)[8]}));
    }
    const cadcam::vx6axMove move(cadcam::vxCNCMove(tip, direction), request.sawDirection.value_or(Point()));
    post::PostingSetup setup{.parameters = post::vxQDLParam(request.units)};
    setup.parameters.machineLimits = post::vxQDLParam::AllLimits;
    setup.parameters.poleHandling = post::vxQDLParam::UseRotationAngleAroundPole; // lets a table along the tool turn

    std::vector<Turns> found;
    const auto creator = post::MakePostedTPCreator(MakePostingMachine(axes, request), setup);
    for (const auto& posted : creator->PostSingleMove(move, post::vxPostedMove::Contour))
        if (posted)
        {
            Turns& turns = found.emplace_back();
            for (std::size_t index = 0; index < axes.rotary.size(); ++index)
                turns.emplace_back(axes.rotary[index].name, posted->GetAngles()[index]);
        }
    return found;
}
catch (const misc::vxException&) // there is none, or posting can't work with these axes
{
    return {};
}

} // namespace shell
