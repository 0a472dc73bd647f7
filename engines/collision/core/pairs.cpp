/*
 * Answers questions about two bodies by bringing them into an order that MustSwap decides, so that
 * swapped arguments lead to the same computation. Order does this for bodies at rest and turns two
 * poses into one relative pose; the questions about motions swap their arguments and call
 * themselves again. FindNearest, Sweep and the depth functions do the measuring, and
 * IsOneInsideOther is asked where surfaces alone can't tell.
 */
#include <engines/collision/core/pairs.h>

#include <engines/collision/core/Sweep.h>
#include <engines/collision/core/depth.h>
#include <engines/collision/core/nearest.h>

namespace collision
{
namespace
{

BodyPair Order(const Body& first, const Pose& firstPose, const Body& second, const Pose& secondPose) noexcept
{
    if (MustSwap(first.GetTree(), firstPose, second.GetTree(), secondPose))
        return {second.GetTree(), first.GetTree(), Combine(GetInverse(secondPose), firstPose)};
    return {first.GetTree(), second.GetTree(), Combine(GetInverse(firstPose), secondPose)};
}

} // namespace

bool AreTouching(const Body& first, const Pose& firstPose, const Body& second, const Pose& secondPose)
{
    const BodyPair pair = Order(first, firstPose, second, secondPose);
    // The limit lies above ContactDistance, so that surfaces at exactly that distance are still
    // found.
    return FindNearest(pair, 2 * ContactDistance, ContactDistance).value_or(NearestTriangles()).distance <=
               ContactDistance ||
           IsOneInsideOther(pair);
}

double GetDistance(const Body& first, const Pose& firstPose, const Body& second, const Pose& secondPose, double limit)
{
    const BodyPair pair = Order(first, firstPose, second, secondPose);
    const double distance = FindNearest(pair, limit, ContactDistance).value_or(NearestTriangles()).distance;
    // A piece inside the other body may have its surface far from the other's, yet the distance is
    // 0.
    return distance <= ContactDistance || IsOneInsideOther(pair) ? 0 : distance;
}

bool AreTouchingOnTheWay(const Body& first, const Screw& firstMotion, const Body& second, const Screw& secondMotion,
                         double margin)
{
    if (MustSwap(first.GetTree(), firstMotion.GetStart(), second.GetTree(), secondMotion.GetStart()))
        return AreTouchingOnTheWay(second, secondMotion, first, firstMotion, margin);
    // Without a touch on the way no surface is crossed, so containment can't change and the end
    // speaks for every moment.
    return Sweep(first.GetTree(), firstMotion, second.GetTree(), secondMotion, margin).FindTouch(0, 1).has_value() ||
           IsOneInsideOther(Order(first, firstMotion.GetEnd(), second, secondMotion.GetEnd()));
}

std::size_t CountExceededDepths(const Body& first, const Pose& firstPose, const Body& second, const Pose& secondPose,
                                std::span<const double> depths)
{
    // This is the overload for a BodyPair, not a recursion.
    return CountExceededDepths(Order(first, firstPose, second, secondPose), depths, 0);
}

bool AreDeeperOnTheWay(const Body& first, const Screw& firstMotion, const Body& second, const Screw& secondMotion,
                       double depth, double margin)
{
    if (MustSwap(first.GetTree(), firstMotion.GetStart(), second.GetTree(), secondMotion.GetStart()))
        return AreDeeperOnTheWay(second, secondMotion, first, firstMotion, depth, margin);
    return MovingDepth(first.GetTree(), firstMotion, second.GetTree(), secondMotion, margin).Exceeds(depth);
}

} // namespace collision
