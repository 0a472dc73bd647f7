/*
 * Converts between lists of axes and the machine definitions of the posting library. ListAxes
 * reads a generic definition into such a list, and MakePostingMachine fills a description from
 * one, has the machine created and validates it. In both, the place of a rotary axis in the list
 * is its rank in the machine.
 */
#include <rovan/machine/posting/postingmachines.h>

#include <post/machines/machinekinds.h>

#include <algorithm>

using post::GenericAxis;
using post::vx5axMachDef;
using post::vxMachDef;

namespace
{

using Position = PostingAxes::Position;

vxMachDef::MachineType GetType(const PostingAxes& axes, bool isSaw)
{
    constexpr vxMachDef::MachineType Types[] = {
        vxMachDef::ThreeAxis, vxMachDef::FourAxis, vxMachDef::FiveAxis, vxMachDef::SixAxis};
    // The number of rotary axes is the index, so there may be at most three: none gives ThreeAxis,
    // three give SixAxis. A saw is a ChainSaw whatever its axes.
    return isSaw ? vxMachDef::ChainSaw : Types[axes.rotary.size()];
}

vx5axMachDef::RotationType GetRotationType(const std::array<Position, 3>& positions)
{
    // Only the first two axes decide, a third has no say. With fewer than two, the values that the
    // description started with take part.
    if (positions[0] != positions[1])
        return vx5axMachDef::TableHead;
    return positions[0] == Position::Table ? vx5axMachDef::TableTable : vx5axMachDef::HeadHead;
}

post::LinearAxes MakeLinearAxes(const std::array<PostingAxes::Linear, 3>& axes)
{
    const auto& [x, y, z] = axes;
    return {{x.minimum, y.minimum, z.minimum},
            {x.maximum, y.maximum, z.maximum},
            x.direction,
            y.direction,
            z.direction,
            {x.carriers, y.carriers, z.carriers}};
}

} // namespace

PostingAxes ListAxes(const vxGenericPostDef& definition)
{
    // The order of a translation axis serves as an array index below, so the axes are validated
    // first.
    definition.ValidateAxes();
    PostingAxes axes;
    for (const GenericAxis& axis : definition.axes)
        if (axis.type == GenericAxis::Type::Translation)
            axes.linear[static_cast<std::size_t>(axis.order)] = {
                axis.name, axis.direction, axis.minimum, axis.maximum, axis.position};
    // Asking by order makes the list independent of how the definition stores its axes. An order
    // without an axis is skipped, and later ones move up.
    for (const GenericAxis::Order order :
         {GenericAxis::Order::First, GenericAxis::Order::Second, GenericAxis::Order::Third})
        if (const GenericAxis* const axis = definition.FindAxis(GenericAxis::Type::Rotation, order))
            axes.rotary.push_back(
                {axis->name, {axis->direction, axis->point, axis->minimum, axis->maximum}, axis->position});
    return axes;
}

void RelatePointsInHead(PostingAxes& axes)
{
    const auto isInHead = [](const PostingAxes::Rotary& axis) { return axis.position == Position::Head; };
    // With both axes in the head, the point of the first becomes an offset from that of the
    // second: (0, 0, 150) and (0, 0, 100) give (0, 0, 50). The list is changed in place, so a
    // second call would subtract again.
    if (axes.rotary.size() == 2 && std::ranges::all_of(axes.rotary, isInHead))
        axes.rotary[0].axis.point = axes.rotary[0].axis.point - axes.rotary[1].axis.point;
}

misc::vxAutoPointer<vxMachDef> MakePostingMachine(const PostingAxes& axes, const PostingMachineRequest& request)
{
    post::vxMachDefUtils::MachineDescription description{.type = GetType(axes, request.sawDirection.has_value())};
    description.basics = {.units = request.units,
                          .spindleDirection = request.spindleDirection,
                          .linearAxes = MakeLinearAxes(axes.linear),
                          .transforms = request.transforms,
                          .mode = request.mode};
    // Writes as many entries as there are rotary axes and leaves the others at their defaults. The
    // rotation types below are read from these positions, so they have to come afterwards.
    std::ranges::transform(axes.rotary, description.rotaryAxes.begin(), &PostingAxes::Rotary::axis);
    std::ranges::transform(axes.rotary, description.positions.begin(), &PostingAxes::Rotary::position);
    description.rotationType4ax = description.positions.front();
    description.rotationType5ax = GetRotationType(description.positions);
    // Without a direction for a saw, the description keeps its own.
    description.sawDirection = request.sawDirection.value_or(description.sawDirection);
    auto machine = CreateMachDef(description);
    machine->Validate();
    return machine;
}
