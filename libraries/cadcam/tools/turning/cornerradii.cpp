/*
 * Tells whether a corner radius fits its insert. Each check first validates the sizes, which
 * throws for impossible ones, and then compares the radius with the largest that the shape has
 * room for, give or take Rounding. The validation has to come first, as the formulas for grooves
 * rely on a known type, on A above C and on an angle below 90 degrees.
 */
#include <cadcam/tools/turning/cornerradii.h>
#include <cadcam/errors/raising.h>
#include <cadcam/tools/turning/groovefaults.h>
#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>
#include <misc/numbers/fasttrigonometry.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

namespace
{

using misc::CosDeg;
using misc::SinDeg;
using misc::TanDeg;

constexpr double RightAngle = 1.5707963267948966;

void Require(bool isRight, std::u16string_view message)
{
    if (!isRight)
        ThrowAt(u"`anonymous-namespace'::Validate", message);
}

void RequireLength(double length, std::u16string_view message)
{
    // A length of 0 passes, and so does one below it by no more than Rounding.
    Require(!(length < -Rounding), message);
}

void Validate(const vxRegularTurningTool::Sizes& insert)
{
    RequireLength(insert.cornerRadius, u"Corner radius must be greater than zero.");
    RequireLength(insert.inscribedCircleDiameter, u"Inscribed circle diameter must be greater than zero.");
}

void Validate(const vxParallelogramTurningTool::Sizes& insert)
{
    const double angle = insert.formAngle * misc::RadiansPerDegree;
    RequireLength(insert.cornerRadius, u"Corner radius must be greater than zero.");
    Require(angle + Rounding >= 0 && angle <= RightAngle + Rounding, u"Form angle must be within (0..90] range");
    RequireLength(insert.width, u"Width must be greater than zero.");
    RequireLength(insert.cuttingEdgeLength, u"Length must be greater than zero.");
}

void Validate(const GrooveInsert& insert)
{
    const double angle = insert.E * misc::RadiansPerDegree;
    RequireLength(insert.cornerRadius, u"Corner radius must be greater than zero.");
    for (const double length : {insert.A, insert.B, insert.C, insert.D})
        RequireLength(length, u"Groove linear value must be greater than zero.");
    // Unlike the form angle, 90 degrees is refused here, because GetLargestRadius divides by the
    // cosine.
    Require(angle + Rounding >= 0 && angle < RightAngle - Rounding, u"Groove angle value must be within (0..90] range");
    // Comes after the single values, so a bad length is reported before a mismatch. Only the
    // message of the fault is passed on, not its code.
    if (const std::optional<GrooveFault> fault = FindFault(insert))
        Require(false, fault->message);
}

double GetLength(double x, double y)
{
    return std::sqrt(x * x + y * y);
}

/// The radius of the largest circle in a triangle with these sides.
double GetInradius(double a, double b, double c)
{
    const double half = (a + b + c) / 2;
    // Sides of 3, 4 and 5 have a half sum of 6, and 3 * 2 * 1 / 6 gives a radius of 1. Rounding
    // can push the product of a flat triangle below 0, where the root would not be a number.
    return std::sqrt(std::max(0.0, (half - a) * (half - b) * (half - c) / half));
}

double GetLargestRadius(const GrooveInsert& insert)
{
    const auto [type, radius, A, B, C, D, E] = insert;
    // The length of an edge that leans by E and spans B: 4 at 60 degrees gives 8.
    const double top = B / CosDeg(E);
    switch (type)
    {
    case 0:
        return std::min({A, B, C}) / 2;
    case 1:
    case 3:
        // With A 10, B 6 and C 6, the step of 2 on either side decides, not the 3 from B.
        return std::min((A - C) / 2, B / 2);
    case 2:
        // The third side joins the free ends of the other two. With B 3, C 4 and E 0 the sides are
        // 3, 4 and 5, so the radius is 1.
        return GetInradius(top, C, GetLength(C - TanDeg(E) * B, B));
    // Only type 4 gets here, since FindFault has refused unknown types.
    default:
        return GetInradius(top, GetLength((B - D) / 2, A - C), GetLength(C - SinDeg(E) * top, B - (B - D) / 2));
    }
}

} // namespace

bool IsCornerRadiusValid(const vxRegularTurningTool::Sizes& insert)
{
    Validate(insert);
    return insert.inscribedCircleDiameter * 0.5 + Rounding >= insert.cornerRadius;
}

bool IsCornerRadiusValid(const vxParallelogramTurningTool::Sizes& insert)
{
    Validate(insert);
    // An edge of 10 at 30 degrees is 5 high, so with a width of 8 the limit is 2.5 rather than 4.
    const double heightAcrossEdge = SinDeg(insert.formAngle) * insert.cuttingEdgeLength;
    return std::min(insert.width / 2, heightAcrossEdge / 2) + Rounding >= insert.cornerRadius;
}

bool IsCornerRadiusValid(const GrooveInsert& insert)
{
    Validate(insert);
    return GetLargestRadius(insert) + Rounding >= insert.cornerRadius;
}

} // namespace cadcam
