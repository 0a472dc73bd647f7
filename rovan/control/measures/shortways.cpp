/*
 * Decides which rotary axes a move turns the short way round, and how far. FindShortWayAxes picks
 * the axes by the move's attribute and the machine's limits, and GetShortWay gives the signed
 * angle for one of them. GetLargestTurn uses both, and takes the plain difference of the values
 * for the other rotary axes.
 */
#include <rovan/control/measures/shortways.h>

#include <rovan/control/SteppedSimulation.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>

#include <cadcam/posted/vxConcreteExtendedMoveAttributeRetriever.h>
#include <cadcam/posted/vxShortestPathRotationAttribute.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace
{

constexpr double FullTurn = 360;
constexpr double AngleTolerance = 1e-6;

// The range has to cover a full turn, so limits of -180 and 180 will do, and there must be no
// validator that restricts the values.
bool CanTurnFreely(SteppedSimulation& simulation, const misc::vxstring& axisName)
{
    const rovan::vxNameMap& objects = simulation.GetKinematicsProcessor().GetObjectMap();
    if (objects.find(axisName) == objects.end()) // another operation mounts it
        return true;
    const auto axis = rovan::vxRovanMachDef::GetObject<rovan::mkdAxis>(axisName, objects);
    return axis->GetMaxValue() - axis->GetMinValue() >= FullTurn && axis->GetValueValidator() == nullptr;
}

} // namespace

std::vector<std::size_t> FindShortWayAxes(SteppedSimulation& simulation,
                                          const opCollection::vxRovanCoreOperation& operation,
                                          const opCollection::vxRovanCoreMove& move, std::span<const float> before)
{
    if (move.GetExtendedAttributes().empty())
        return {};
    const auto attribute =
        vxConcreteExtendedMoveAttributeRetriever(move.GetExtendedAttributes()).GetShortestPathRotationAttribute();
    if (attribute == nullptr)
        return {};
    std::vector<misc::vxstring> names = attribute->GetAxisNames();
    // An attribute without names stands for the rotary axes of the operation. The lookup also
    // wants the current operation; where the simulation stands in none, the move's own takes its
    // place.
    if (names.empty())
    {
        const auto* const current = simulation.GetPosition().operation;
        names = simulation.GetAxisCache().GetRotaryAxisNames(
            operation, current != nullptr ? *current : operation, simulation.GetMachineDefinition());
    }

    const std::span<const float> values = move.GetAxisValues();
    std::vector<std::size_t> axes;
    for (const misc::vxstring& name : names)
    {
        const std::optional<std::size_t> axis = operation.axisNames.Find(name);
        // Names that the operation doesn't know are passed over, as are places beyond either list
        // of values, since both are indexed below.
        if (!axis || *axis >= values.size() || *axis >= before.size())
            continue;
        // From 0 to 180 both directions are equally long, so such an axis is left out and follows
        // its programmed values.
        const double way = misc::AngleDistance(double(before[*axis]), double(values[*axis]));
        if (std::abs(way - FullTurn / 2) > AngleTolerance && CanTurnFreely(simulation, name))
            axes.push_back(*axis);
    }
    return axes;
}

double GetLargestTurn(SteppedSimulation& simulation, const opCollection::MovePlace& previous,
                      const opCollection::MovePlace& next)
{
    // The simulation has to stand in an operation here, as the lookup takes it by reference.
    const auto& axes = simulation.GetAxisCache().GetRotaryAxisIndices(
        *next.operation, *simulation.GetPosition().operation, simulation.GetMachineDefinition());
    if (axes.empty())
        return 0;
    const std::span<const float> start = previous.move->GetAxisValues();
    const std::span<const float> end = next.move->GetAxisValues();
    const auto shortWays = FindShortWayAxes(simulation, *next.operation, *next.move, start);
    double largest = 0;
    // From 350 to 10 degrees an axis counts 20 when it takes the short way, and 340 otherwise.
    for (const std::size_t axis : axes)
        if (axis < start.size() && axis < end.size())
            largest = std::max(largest,
                               std::abs(std::ranges::count(shortWays, axis) > 0 ? GetShortWay(start[axis], end[axis])
                                                                                : double(end[axis]) - start[axis]));
    return largest;
}

double GetShortWay(double before, double after)
{
    // The distance has no sign, so both directions are tried and the one that lands on the target
    // wins. From 10 to 350 the distance is 20: -10 is the same angle as 350, but 30 isn't, so the
    // result is -20. A tie gives the positive way.
    const double way = misc::AngleDistance(before, after);
    return misc::AngleDistance(before - way, after) < misc::AngleDistance(before + way, after) ? -way : way;
}
