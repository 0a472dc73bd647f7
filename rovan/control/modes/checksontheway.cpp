#include <rovan/control/modes/checksontheway.h>

#include <rovan/control/measures/vxRovanSimulationMovesCache.h>
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>

#include <cmath>

using opCollection::Direction;
using opCollection::MovePlace;

namespace
{

/// In how many parts the move is looked at; less than 1 when it is shorter than one.
double GetPartCount(const vxRovanSimulationMovesCache& lengths, std::uint32_t nciNr,
                    const vxRovanCollisionDetectionParameters::InterpolatedCheckingParameters& parameters)
{
    return std::max(lengths.GetMoveLength(nciNr) / parameters.GetMaxDistance(),
                    lengths.GetMaxAngleChange(nciNr) / parameters.GetMaxAngleChange());
}

} // namespace

bool IsCheckingOnTheWay(const SteppedSimulation& simulation)
{
    return simulation.GetCollisionDetectionParameters().GetMode() ==
               vxRovanCollisionDetectionParameters::Interpolated &&
           simulation.ChecksMoves();
}

PartialMove FindNextCheck(SteppedSimulation& simulation, const opCollection::vxRovanOperationListImpl& programme)
{
    const SimulationPosition& position = simulation.GetPosition();
    const bool isUnderWay = position.completion != 1;
    MovePlace previous = position;
    MovePlace next = position;
    if (!programme.StepMove(isUnderWay ? previous : next, isUnderWay ? Direction::Backward : Direction::Forward) ||
        previous.operation != next.operation)
        return {};

    const auto lengths = simulation.GetSimulationMovesCache();
    const double count = GetPartCount(*lengths,
                                      next.move->GetNciNr(),
                                      simulation.GetCollisionDetectionParameters().GetInterpolatedCheckingParameters());
    constexpr double Tolerance = 1e-6; // of a part
    const double part = isUnderWay ? std::floor(position.completion * count + Tolerance) + 1 : 1;
    if (part + Tolerance >= count)
        return {};
    return BuildPartialMove(simulation, previous, next, part / count);
}
