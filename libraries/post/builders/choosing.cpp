/*
 * Decides which of the two rotary solutions a step takes, by limits, parameters and the turns from
 * the step before. ChooseSolution checks both against the limits and asks ChooseNearestSolution
 * when these don't tell them apart and autoAnglePair is set. ChooseStartSolution serves the start,
 * where there is no step to turn from, and looks at no limits. Nothing is kept between calls.
 */
#include <post/builders/choosing.h>

#include <post/moves/limits.h>

#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace post
{
namespace
{

/// How far the rotary axes turn between two moves.
struct Turns
{
    double sum = 0;
    double largest = 0;
};

// Runs over the angles of the target, so the other move needs at least as many. Turns of 10 and 30
// degrees give a sum of 40 and a largest of 30; without rotary axes both stay 0.
Turns GetTurns(const vxPostedMove& from, const vxPostedMove& to)
{
    Turns turns;
    for (std::size_t axis = 0; axis < to.GetAngles().size(); ++axis)
    {
        const double turn = misc::AngleDistance(from.GetAngles()[axis], to.GetAngles()[axis]);
        turns.sum += turn;
        turns.largest = std::max(turns.largest, turn);
    }
    return turns;
}

} // namespace

bool IsWithinLimits(const vxPostedMove& move, const vxMachDef& machine, const vxQDLParam& parameters)
{
    const auto limits = parameters.machineLimits;
    if (limits == vxQDLParam::NoLimits)
        return true;
    // Rotary limits are skipped when just the linear ones count, and the other way round below;
    // any other setting needs both to hold.
    if (limits != vxQDLParam::TranslationalLimits &&
        ExceedsRotaryLimitsModulo(move, machine, parameters.angleTolForMachineLimits))
        return false;
    return limits == vxQDLParam::RotationalLimits || !ExceedsLinearLimits(move, machine, LinearLimitTolerance);
}

SolutionChoice ChooseSolution(const vxPostedMove& previous, const vxPostedMove& first, const vxPostedMove& second,
                              const vxMachDef& machine, const vxQDLParam& parameters)
{
    const std::array areInside = {IsWithinLimits(first, machine, parameters),
                                  IsWithinLimits(second, machine, parameters)};
    Solution solution = parameters.angleSelectOtherPair ? Solution::Second : Solution::First;
    // When exactly one is inside, the limits outweigh both angleSelectOtherPair and autoAnglePair.
    if (areInside[0] != areInside[1])
        solution = areInside[0] ? Solution::First : Solution::Second;
    else if (parameters.autoAnglePair)
        solution = ChooseNearestSolution(previous, first, second, machine, parameters);
    const double toFirst = GetTurns(previous, first).largest;
    const double toSecond = GetTurns(previous, second).largest;
    // Positive when the solution taken turns an axis further than the other would: 170 degrees
    // against 10 gives 160, so turnsOver is set. Equal turns don't set it.
    const double further = solution == Solution::First ? toFirst - toSecond : toSecond - toFirst;
    return {.solution = solution, .areInside = areInside, .turnsOver = further > cadcam::Rounding};
}

Solution ChooseNearestSolution(const vxPostedMove& previous, const vxPostedMove& first, const vxPostedMove& second,
                               const vxMachDef& machine, const vxQDLParam& parameters)
{
    const Turns toFirst = GetTurns(previous, first);
    const Turns toSecond = GetTurns(previous, second);
    // A tie compares sums, but the choice at the end compares largest turns. Turns of 10 and 30
    // tie with 20 and 20; unless the start parameters settle it, the second wins, as 20 is less
    // than 30.
    const bool isTie =
        machine.GetMachineType() != vxMachDef::ChainSaw && std::abs(toFirst.sum - toSecond.sum) <= cadcam::Rounding;
    if (isTie && parameters.autoAnglePair && parameters.startAngleType == vxQDLParam::BetweenTwoSolutions)
        return parameters.solutionForStartAngleType == vxQDLParam::UseFirstSolution ? Solution::First
                                                                                    : Solution::Second;
    return toFirst.largest <= toSecond.largest ? Solution::First : Solution::Second;
}

Solution ChooseStartSolution(const vxPostedMove& first, const vxPostedMove& second, const vxQDLParam& parameters)
{
    if (!parameters.autoAnglePair)
        return parameters.angleSelectOtherPair ? Solution::Second : Solution::First;
    if (parameters.startAngleType == vxQDLParam::BetweenTwoSolutions)
        return parameters.solutionForStartAngleType == vxQDLParam::UseFirstSolution ? Solution::First
                                                                                    : Solution::Second;
    // Start types other than FirstSolution and SecondSolution also get axis 1 here, and the next
    // check sends them to the first solution. So does SecondSolution on a machine with one rotary
    // axis.
    const std::size_t axis = parameters.startAngleType == vxQDLParam::FirstSolution ? 0 : 1;
    const bool hasPreferredAngle =
        axis < first.GetAngles().size() && (axis == 0 || parameters.startAngleType == vxQDLParam::SecondSolution);
    if (!hasPreferredAngle)
        return Solution::First;
    constexpr double Tolerance = 1e-9; // of angles that are equally far
    const auto getDistance = [&](const vxPostedMove& move)
    { return misc::AngleDistance(move.GetAngles()[axis], parameters.preferredStartAngle); };
    // With 90 and -90 about a preferred 0 both are equally far; the tolerance keeps rounding from
    // deciding, and the first is taken.
    return getDistance(first) <= getDistance(second) + Tolerance ? Solution::First : Solution::Second;
}

} // namespace post
