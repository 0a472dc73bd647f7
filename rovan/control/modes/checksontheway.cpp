/*
 * Finds the points within a move at which collisions are looked for. A move is divided into parts
 * by the largest distance and angle allowed between two points, and FindNextCheck returns the next
 * point after the current position as a partial move. Nothing is remembered between calls: the
 * next point follows from the position's completion alone, so the division has to come out the
 * same each time.
 */
#include <rovan/control/modes/checksontheway.h>

#include <rovan/control/measures/vxRovanSimulationMovesCache.h>
#include <rovan/control/modes/vxRovanSimulationController.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>

#include <algorithm>
#include <cmath>

using opCollection::Direction;
using opCollection::MovePlace;

namespace
{

/// The longest way of a linear axis. What it carries may go far while the tool stays at its part.
double GetLongestSlide(SteppedSimulation& simulation, const MovePlace& previous, const MovePlace& next)
{
    const auto& rotaryAxes = simulation.GetAxisCache().GetRotaryAxisIndices(
        *next.operation, *next.operation, simulation.GetMachineDefinition());
    const std::span<const float> start = previous.move->GetAxisValues();
    const std::span<const float> end = next.move->GetAxisValues();
    double longest = 0;
    // Only axes that both moves have are compared, and rotary ones are left out because their
    // values are angles.
    for (std::size_t axis = 0; axis < std::min(start.size(), end.size()); ++axis)
        if (std::ranges::find(rotaryAxes, axis) == rotaryAxes.end())
            longest = std::max(longest, std::abs(double(end[axis]) - start[axis]));
    return longest;
}

/// In how many parts the move is looked at; less than 1 when it is shorter than one.
double GetPartCount(SteppedSimulation& simulation, const MovePlace& previous, const MovePlace& next)
{
    const auto steps = simulation.GetStepsOnTheWay();
    const auto lengths = simulation.GetMeasures().GetSimulationMovesCache();
    const std::uint32_t nciNr = next.move->GetNciNr();
    const double length = std::max(lengths->GetMoveLength(nciNr), GetLongestSlide(simulation, previous, next));
    constexpr double MostParts = 100'000; // or a typing mistake would keep the simulation busy for days
    // The stricter limit decides: a length of 10 with steps of 4 gives 2.5 parts, a turn of 20
    // degrees with steps of 5 gives 4, so the count is 4. It needn't be whole; the last part is
    // then shorter.
    return std::min(
        MostParts,
        std::max(length / steps.GetMaxDistance(), lengths->GetMaxAngleChange(nciNr) / steps.GetMaxAngleChange()));
}

} // namespace

bool IsCheckingOnTheWay(const SteppedSimulation& simulation)
{
    return simulation.GetCollisionDetectionParameters().GetMode() ==
               vxRovanCollisionDetectionParameters::Interpolated &&
           simulation.ChecksMoves();
}

PartialMove FindNextCheck(SteppedSimulation& simulation, const opCollection::vxRovanOperationListImpl& programme,
                          const StepTarget& target)
{
    const SimulationPosition& position = simulation.GetPosition();
    const bool isUnderWay = position.completion != 1;
    MovePlace previous = position;
    MovePlace next = position;
    // Only one of the two places is stepped. Under way, the position already names the move being
    // carried out, so its predecessor is sought; at the end of a move, its successor. Without a
    // neighbour in the same operation there is nothing to divide.
    if (!programme.StepMove(isUnderWay ? previous : next, isUnderWay ? Direction::Backward : Direction::Forward) ||
        previous.operation != next.operation)
        return {};

    const double count = GetPartCount(simulation, previous, next);
    constexpr double Tolerance = 1e-6; // of a part
    // With 4 parts and a completion of 0.5, two are done and the third is next, at 0.75. The
    // tolerance keeps a completion rounded slightly down from giving the same point again.
    const double part = isUnderWay ? std::floor(position.completion * count + Tolerance) + 1 : 1;
    const bool leadsToTarget = next.move->GetNciNr() == target.nciNr;
    // A point at the end of the move is left to the move itself. With a target at 0.75 of 4 parts,
    // part 3 is still returned, but part 4 isn't.
    if (part + Tolerance >= count || (leadsToTarget && part > target.completion * count + Tolerance))
        return {};
    return BuildPartialMove(simulation, previous, next, part / count);
}
