/*
 * Converts between the side direction of a tool and an angle about its axis. Both ways go through
 * Tilt, forwards in SideAngle and back in SideVector, so one undoes the other. The input is
 * checked first, since Tilt takes sine and cosine straight from a tool axis of length 1.
 */
#include <cadcam/toolpath/sideangles.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/core/vxException.h>
#include <misc/numbers/angles.h>
#include <misc/numbers/fasttrigonometry.h>

#include <numbers>

namespace cadcam
{
namespace
{

using Point = vxTPoint3d<double>;

void CheckThat(bool isSound, const char16_t* otherwise)
{
    if (!isSound)
        throw misc::vxException(0, otherwise);
}

bool IsUnitVector(const Point& vector) noexcept
{
    return std::abs(GetSquaredLength(vector) - 1) <= Rounding;
}

/// Turns the vector as the tool axis is turned to get upright, or back. About what it turns lies in the x-y plane.
Point Tilt(const Point& vector, const Point& toolAxis, bool isBack)
{
    const Point horizontal = Cross({0, 0, 1}, toolAxis);
    // An axis along z, up or down, gives no line to turn about, so the vector stays as it is.
    if (GetSquaredLength(horizontal) <= Rounding)
        return vector;
    const Point axis = GetNormalized(horizontal);
    // The cross product is as long as the sine of the tilt. For the axis (1, 0, 0) it is (0, 1,
    // 0), so sine is -1 and cosine 0: the axis itself goes to (0, 0, 1), and a side (0, 0, 1) to
    // (-1, 0, 0).
    const double sine = isBack ? GetLength(horizontal) : -GetLength(horizontal);
    const double cosine = toolAxis.z;
    return Dot(axis, vector) * (1 - cosine) * axis + cosine * vector + sine * Cross(axis, vector);
}

} // namespace

std::optional<double> SideAngle(const Point& toolAxis, const Point& sideDirection)
{
    // Comes before the checks, so that a missing side is no error.
    if (GetLength(sideDirection) <= Rounding)
        return std::nullopt;
    CheckThat(IsUnitVector(toolAxis), u"up not normalized");
    CheckThat(IsUnitVector(sideDirection), u"side not normalized");
    CheckThat(std::abs(Dot(toolAxis, sideDirection)) <= Rounding, u"up and side don't have right angle");
    const Point upright = Tilt(sideDirection, toolAxis, false);
    return misc::SafeAtan2(upright.y, upright.x);
}

Point SideVector(const Point& toolAxis, double sideAngle)
{
    // Leaves room for an angle of pi that was rounded up.
    constexpr double Limit = std::numbers::pi + Rounding;
    CheckThat(IsUnitVector(toolAxis), u"up not normalized");
    CheckThat(sideAngle >= -Limit, u"angle smaller than -pi");
    CheckThat(sideAngle <= Limit, u"angle bigger than pi");
    const auto [sine, cosine] = misc::FastSinCos(sideAngle);
    const Point side = Tilt({cosine, sine, 0}, toolAxis, true);
    // Takes away what rounding has left along the tool axis, so that the side is at a right angle
    // to it again.
    return GetNormalized(Cross(Cross(toolAxis, side), toolAxis));
}

} // namespace cadcam
