#include <misc/numbers/vxValueValidator.h>

#include <algorithm>
#include <cmath>

namespace misc
{

bool vxSteppingBasedDiscreteValueValidator::IsValid(double value) const noexcept
{
    constexpr double LimitTolerance = 1e-12;
    if (value < m_minimum - LimitTolerance || value > m_maximum + LimitTolerance)
        return false;

    constexpr double StepTolerance = 1e-5;
    const double rest = std::abs(std::fmod(value - m_minimum, m_step));
    return rest <= StepTolerance || std::abs(rest - std::abs(m_step)) <= StepTolerance;
}

bool vxListBasedDiscreteValueValidator::IsValid(double value) const noexcept
{
    constexpr double Tolerance = 1e-12;
    return m_values.empty() ||
           std::ranges::any_of(m_values, [&](double allowed) { return std::abs(allowed - value) <= Tolerance; });
}

} // namespace misc
