#include <misc/numbers/vxValueValidator.h>

#include <algorithm>
#include <cmath>

namespace misc
{
namespace
{

constexpr double StepTolerance = 1e-5;

}

bool vxSteppingBasedDiscreteValueValidator::IsValid(double value) const noexcept
{
    constexpr double LimitTolerance = 1e-12;
    if (value < m_minimum - LimitTolerance || value > m_maximum + LimitTolerance)
        return false;

    const double rest = std::abs(std::fmod(value - m_minimum, m_step));
    return rest <= StepTolerance || std::abs(rest - std::abs(m_step)) <= StepTolerance;
}

bool vxSteppingBasedDiscreteValueValidator::AllowsFloat(float value) const noexcept
{
    const double steps = std::round((value - m_minimum) / m_step);
    const double nearest = m_minimum + steps * m_step;
    return IsValid(nearest) && (std::abs(nearest - value) <= StepTolerance || static_cast<float>(nearest) == value);
}

bool vxListBasedDiscreteValueValidator::IsValid(double value) const noexcept
{
    constexpr double Tolerance = 1e-12;
    return m_values.empty() ||
           std::ranges::any_of(m_values, [&](double allowed) { return std::abs(allowed - value) <= Tolerance; });
}

bool vxListBasedDiscreteValueValidator::AllowsFloat(float value) const noexcept
{
    return IsValid(value) ||
           std::ranges::any_of(m_values, [&](double allowed) { return static_cast<float>(allowed) == value; });
}

} // namespace misc
