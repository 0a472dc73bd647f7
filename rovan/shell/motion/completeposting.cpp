/*
 * Brings the posting machine into line with the simulated one for the current operation. It first
 * swaps in the operation's transforms for tool and workpiece, then applies the angle of each
 * rotary axis that is turned without belonging to the operation. These turns build on what the
 * posting machine already holds, so a second run for the same operation would turn it further.
 */
#include <rovan/shell/motion/completeposting.h>

#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/operations/tooljobs/operationjobs.h>

#include <post/kinematics/machinepoints.h>

#include <numbers>

namespace shell
{
namespace
{

using opCollection::vxRovanOperationAxisCache;
using post::vxMachDef;
using rovan::vxRovanMachDef;
using Place = vxMachDef::Matrix;
using SharedPlace = misc::vxAutoPointer<const Place>;
using Point = vxMachDef::Point;

struct Ends
{
    misc::vxstring tool;
    misc::vxstring workpiece;
};

/// Other transforms may stand between this one and the object; they stay.
SharedPlace ReplaceTopTransform(const SharedPlace& place, const vxRovanMachDef& machine, const misc::vxstring& object,
                                const Programme::NamedMatrices& transforms)
{
    const misc::vxstring name = rovan::vxRovanMachDefHelper::GetTopTransformBelowAxis(machine, object);
    const auto found = transforms.find(name);
    // Without a transform that the operation changes, the place goes back as it came, even if
    // null.
    if (name.empty() || found == transforms.end())
        return place;
    const Place changed(found->second);
    // The place is the old transform times a rest, so the rest is the old one's inverse times the
    // place, and the new transform goes in front. With plain shifts, old 10, place 15 and new 40
    // leave a rest of 5 and give 45.
    const Place before(
        vxRovanMachDef::GetObject<rovan::mkdCoordinateTransform>(name, machine.GetNameMap())->GetInitialMatrix());
    // Without a place, or with a rest that is the identity to within 1e-6, the new transform is
    // the whole place.
    if (!place || Place::Multiply(before.GetInverse(), *place).IsIdentity(1e-6))
        return misc::MakeAutoPointer<Place>(changed);
    return misc::MakeAutoPointer<Place>(Place::Multiply(changed, Place::Multiply(before.GetInverse(), *place)));
}

/// A rotary axis that stands still at some angle.
struct Turn
{
    Point direction;
    Point centre;
    double angle; ///< in radians

    [[nodiscard]] Point TurnDirection(const Point& old) const
    {
        // A direction has no place, so it turns about the origin and not about the centre.
        return post::vxMachDefUtils::RotatePointAroundAxis(old, direction, {}, angle);
    }
    [[nodiscard]] Point TurnPlace(const Point& old) const
    {
        return post::vxMachDefUtils::RotatePointAroundAxis(old, direction, centre, angle);
    }
    [[nodiscard]] SharedPlace TurnPlace(const SharedPlace& old) const
    {
        auto turned = misc::MakeAutoPointer<Place>(*old);
        turned->SetTranslation(TurnPlace(old->GetTranslation()));
        return turned;
    }
};

/// Applies once for each axis of the operation that this one carries.
void TurnRotaryAxes(vxMachDef& posting, const Turn& turn, std::size_t operationAxis)
{
    if (posting.GetMachineType() != vxMachDef::FourAxis && posting.GetMachineType() != vxMachDef::FiveAxis)
        return;
    const bool isFirst = posting.GetMachineType() == vxMachDef::FourAxis || operationAxis == 0;
    post::RotaryAxis& axis = posting.GetRotaryAxes()[isFirst ? 0 : 1];
    axis.direction = turn.TurnDirection(axis.direction);
    axis.point = turn.TurnPlace(axis.point);
}

void ApplyFixedAxis(vxMachDef& posting, const Core& core, const misc::vxstring& name, double value, const Ends& ends)
{
    const rovan::vxNameMap& objects = core.machine.GetSimulationCopy()->GetNameMap();
    // Whether the object hangs below the fixed axis and so goes round with it.
    const auto carries = [&](const misc::vxstring& object)
    { return rovan::vxRovanMachDefHelper::FindInSubtree(objects, name, object); };

    const auto axis = vxRovanMachDef::GetObject<rovan::mkdRotationalAxis>(name, objects);
    const auto direction = static_cast<Point>(axis->GetDirection());
    // If the axis carries the tool, the flipped direction and the negative angle cancel out: at 90
    // degrees, things turn by +90 about the axis. Otherwise they turn by -90.
    const Turn turn{.direction = carries(ends.tool) ? -direction : direction,
                    .centre = static_cast<Point>(axis->GetRotationCenter()),
                    .angle = -value * std::numbers::pi / 180};

    for (std::size_t index = 0; const auto& operationAxis : core.GetCurrentOperation().axisNames.GetList())
    {
        if (carries(*operationAxis))
            TurnRotaryAxes(posting, turn, index);
        ++index;
    }
    // A copy that already holds the turns of the fixed axes applied before, so that several add
    // up. It is written back at the end.
    vxMachDef::Transforms transforms = posting.GetTransforms();
    if (transforms.tool && carries(ends.tool))
    {
        transforms.tool = turn.TurnPlace(transforms.tool);
        // Otherwise the tool would stand in its new place but still point the old way.
        posting.SetSpindleDirection(turn.TurnDirection(posting.GetSpindleDirection()));
    }
    if (transforms.workpiece && carries(ends.workpiece))
        transforms.workpiece = turn.TurnPlace(transforms.workpiece);
    posting.SetTransforms(transforms);
}

void ApplyFixedAxes(vxMachDef& posting, const Core& core, const Ends& ends)
{
    const Core::Operation& operation = core.GetCurrentOperation();
    // Before the first operation there is none that could have left an axis turned.
    if (operation.axisNames.GetCount() <= 3 || operation.index == 0)
        return;
    const opCollection::vxRovanOperationListImpl& operations = *core.programme->operations;
    const rovan::vxNameMap& objects = core.machine.GetSimulationCopy()->GetNameMap();
    for (const auto& [name, value] :
         vxRovanOperationAxisCache::GetAxisStateForJump(*operations.GetOperationAt(0), // and all since then
                                                        operation,
                                                        operations,
                                                        *core.machine.GetMachineDefinition()))
    {
        // An axis of the operation moves by itself, and one at 0 would turn nothing. Names that
        // the machine lacks are sorted out before the type is read.
        const auto axis = objects.find(name);
        if (std::abs(value) > 1e-12 && !operation.HasAxis(name) && axis != objects.end() &&
            axis->second.type == rovan::mkdObjectType::RotationalAxis)
            ApplyFixedAxis(posting, core, name, value, ends);
    }
}

} // namespace

void CompletePostingMachine(const Core& core)
{
    const vxRovanMachineDefinitionHolder::PostingMachine& posting = core.machine.GetPostingMachine();
    if (!posting)
        return;
    const vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
    const Core::Operation& operation = core.GetCurrentOperation();
    const auto job =
        vxRovanToolAssociation::GetToolJob(operation, core.programme->operations->GetOperations(), machine);
    if (job.toolName.empty())
        return;
    const Ends ends{job.toolName, job.workpieceName.empty() ? job.objectName : job.workpieceName};
    // Refers into the posting machine; both replacements are worked out from it before
    // SetTransforms is called.
    const vxMachDef::Transforms& before = posting->GetTransforms();
    posting->SetTransforms(
        {.workpiece = ReplaceTopTransform(before.workpiece, machine, ends.workpiece, operation.transforms),
         .tool = ReplaceTopTransform(before.tool, machine, ends.tool, operation.transforms)});
    // Has to come last, as it turns the transforms that have just been replaced.
    ApplyFixedAxes(*posting, core, ends);
}

} // namespace shell
