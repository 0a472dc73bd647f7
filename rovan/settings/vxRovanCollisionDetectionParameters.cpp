/*
 * Keeps the steps of interpolated checking above a lower limit and the mode among the known ones.
 * A step that is too small is replaced silently, while an unknown mode throws.
 */
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>

#include <rovan/errors/vxRovanException.h>

#include <misc/messages/codes.h>

namespace
{

/// Also replaces what is no number.
double ReplaceTooSmall(double value, double replacement) noexcept
{
    constexpr float GreatestTooSmall = 1e-6F; // a little less than the double of that name, which is accepted
    // NaN fails every comparison, so the test must ask for greater, not for smaller. A distance of
    // 0 or -2 becomes 1.
    return value > GreatestTooSmall ? value : replacement;
}

} // namespace

vxRovanCollisionDetectionParameters::InterpolatedCheckingParameters::InterpolatedCheckingParameters(
    double maxDistance, double maxAngleChange) noexcept
{
    SetMaxDistance(maxDistance);
    SetMaxAngleChange(maxAngleChange);
}

void vxRovanCollisionDetectionParameters::InterpolatedCheckingParameters::SetMaxDistance(double distance) noexcept
{
    m_maxDistance = ReplaceTooSmall(distance, DefaultDistance);
}

void vxRovanCollisionDetectionParameters::InterpolatedCheckingParameters::SetMaxAngleChange(double angle) noexcept
{
    m_maxAngleChange = ReplaceTooSmall(angle, DefaultAngleChange);
}

void vxRovanCollisionDetectionParameters::SetMode(const CollisionDetectionMode& mode)
{
    // The enum has a fixed underlying type, so a cast can bring in any 32-bit number, such as 4.
    if (mode != Discrete && mode != Dynamic && mode != Interpolated)
        throw exceptions::vxRovanException(codes::UnknownCollisionDetectionMode, misc::vxstring());
    m_mode = mode;
}
