#include <misc/numbers/vxValueValidator.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <cmath>

namespace misc
{
namespace
{

constexpr double StepTolerance = 1e-5;

}

template <class T>
void vxValueValidatorVisitor<T>::Visit(const vxValueValidator<T>&)
{
    throw vxException(0, u"Unknown discrete value validator visited");
}

template <class T>
bool vxSteppingBasedDiscreteValueValidator<T>::IsValid(const T& value) const
{
    constexpr double LimitTolerance = 1e-12;
    if (value < m_minimum - LimitTolerance || value > m_maximum + LimitTolerance)
        return false;

    const double rest = std::abs(std::fmod(value - m_minimum, m_step));
    return rest <= StepTolerance || std::abs(rest - std::abs(m_step)) <= StepTolerance;
}

template <class T>
bool vxSteppingBasedDiscreteValueValidator<T>::AllowsFloat(float value) const
{
    const double steps = std::round((value - m_minimum) / m_step);
    const double nearest = m_minimum + steps * m_step;
    return IsValid(nearest) && (std::abs(nearest - value) <= StepTolerance || static_cast<float>(nearest) == value);
}

template <class T>
bool vxListBasedDiscreteValueValidator<T>::IsValid(const T& value) const
{
    constexpr double Tolerance = 1e-12;
    return m_values.empty() ||
           std::ranges::any_of(m_values, [&](double allowed) { return std::abs(allowed - value) <= Tolerance; });
}

template <class T>
bool vxListBasedDiscreteValueValidator<T>::AllowsFloat(float value) const
{
    return IsValid(value) ||
           std::ranges::any_of(m_values, [&](double allowed) { return static_cast<float>(allowed) == value; });
}

template <class T>
vxAutoPointer<vxValueValidator<T>> vxSteppingBasedDiscreteValueValidator<T>::Clone() const
{
    return MakeAutoPointer<vxSteppingBasedDiscreteValueValidator>(*this);
}

template <class T>
vxAutoPointer<vxValueValidator<T>> vxListBasedDiscreteValueValidator<T>::Clone() const
{
    return MakeAutoPointer<vxListBasedDiscreteValueValidator>(*this);
}

template class vxValueValidatorVisitor<double>;
template class vxValueValidator<double>;
template class vxSteppingBasedDiscreteValueValidator<double>;
template class vxListBasedDiscreteValueValidator<double>;

} // namespace misc
