/*
 * Sets the speed of a spindle and decides when two spindle records count as equal. Both setters
 * write the speed mode together with the numbers, and equality reads that mode to know whether the
 * numbers matter.
 */
#include <rovan/operations/input/vxRovanOperationDefines.h>

#include <rovan/errors/vxRovanException.h>

#include <misc/messages/codes.h>

#include <utility>

namespace
{

using Defines = vxRovanOperationDefines;

[[noreturn]] void ThrowNegativeSpeed()
{
    throw exceptions::vxRovanException(codes::NegativeSpindleSpeed, u"Can't set negative spindle speed.");
}

/// Equal, or one is the first value and the other the second.
template <class Value>
bool IsSame(Value left, Value right, Value first, Value second)
{
    // Undefined and Stock count as one type in either order; Tool against Stock matches neither
    // pair and stays different.
    return left == right || std::pair(left, right) == std::pair(first, second) ||
           std::pair(right, left) == std::pair(first, second);
}

} // namespace

void Defines::SpindleInformation::SetConstantRPM(double speed)
{
    m_surfaceSpeed = 0;
    // The negated test also refuses NaN, for which speed >= 0 is false.
    if (!(speed >= 0))
        ThrowNegativeSpeed();
    m_revolutions = speed;
    m_speedMode = speed > 0 ? TurningSpindleSpeedMode::ConstantRPM : TurningSpindleSpeedMode::Undefined;
}

void Defines::SpindleInformation::SetConstantSurfaceSpeed(double surfaceSpeed, double maxRPM)
{
    const bool areSet = surfaceSpeed > 0 && maxRPM > 0;
    // 200 and 3000 are stored, 200 and 0 clear the speed, 200 and -1 throw before a field has
    // changed.
    if (!areSet && surfaceSpeed != 0 && maxRPM != 0)
        ThrowNegativeSpeed();
    m_surfaceSpeed = areSet ? surfaceSpeed : 0;
    m_revolutions = areSet ? maxRPM : 0;
    m_speedMode = areSet ? TurningSpindleSpeedMode::ConstantSurfaceSpeed : TurningSpindleSpeedMode::Undefined;
}

bool Defines::SpindleInformation::operator==(const SpindleInformation& other) const noexcept
{
    // With both modes Undefined the stored numbers are ignored.
    const bool haveSameSpeed = m_speedMode == other.m_speedMode &&
                               (m_speedMode == TurningSpindleSpeedMode::Undefined ||
                                (m_revolutions == other.m_revolutions && m_surfaceSpeed == other.m_surfaceSpeed));
    return this == &other ||
           (IsSame(m_type, other.m_type, TurningSpindleType::Undefined, TurningSpindleType::Stock) &&
            IsSame(m_mode, other.m_mode, TurningSpindleMode::Turning, TurningSpindleMode::TurningClockwise) &&
            haveSameSpeed && m_id == other.m_id);
}
