#pragma once

#include <post/kinematics/RotarySolutions.h>
#include <post/machines/vx4axMachDef.h>
#include <post/machines/vx5axMachDef.h>
#include <post/machines/vx6axCSMachDef.h>

/// To which angles the rotary axes of a machine go for the direction of a tool. Angles are in degrees.
///
/// The direction leads from the tip into the spindle, in the frame of the part. Limits don't count here. A direction
/// that is infinite or no number raises vxPostException InvalidVector.
namespace post::vxRotaryAngleUtils
{

using Point = vxMachDef::Point;

/// How exactly a direction has to be reached.
struct Tolerances
{
    double pole = 0.01; ///< the angle up to which a direction lies along a rotary axis
    double reach = 1e-10;
};

/// @param tolerance of the cosine between tool and rotary axis; it counts for a spindle at a right angle to that axis,
/// all others have 1e-6
/// @throws vxPostException UnsupportedMovement for a direction that the machine can't give the tool
/// @throws vxcadcamException NullVector for a direction without a length
[[nodiscard]] ROVAN_API double Get4axAngle(const vx4axMachDef& machine, const Point& toolDirection, double tolerance);

/// A locked axis stays where it is if the tool can get its direction that way, which is the only solution then.
/// @param prefersNearestToZero whether the solution with the smaller angles comes first, unless one of them is free
/// @throws vxPostException UnsupportedMovement for a direction that the machine can't give the tool, and for parallel
/// axes that both turn
/// @throws vxcadcamException NullVector for a direction without a length, and for parallel rotary axes unless one of
/// them is locked
[[nodiscard]] ROVAN_API RotarySolutions<2> Get5axAngles(const vx5axMachDef& machine, const Point& toolDirection,
                                                        const Tolerances& tolerances, bool prefersNearestToZero);

/// @param sawDirection where the saw cuts to, at a right angle to the tool
/// @param tolerances of the tool along the first and the third axis, and of the cosine between the saw's direction and
/// where it cuts to in the end
/// @throws vxPostException InvalidSawOrientation for a saw direction without a length, NoSolutionForAngles for a pair
/// of directions that the machine can't give the saw
/// @throws vxcadcamException NullVector for parallel directions
[[nodiscard]] ROVAN_API RotarySolutions<3> Get6axAngles(const vx6axCSMachDef& machine, const Point& toolDirection,
                                                        const Point& sawDirection, bool prefersNearestToZero,
                                                        const Tolerances& tolerances);

} // namespace post::vxRotaryAngleUtils
