/*
 * Turns an axis's value into the matrix that moves its children, in two steps. SetValue calculates
 * the factors at once, while the matrix waits, marked as outdated, until Place needs it. A matrix
 * given from outside stands in for it until the next SetValue or SetDirection.
 */
#include <rovan/machine/model/mkdAxis.h>

#include <cadcam/values/vectors.h>

namespace rovan
{

mkdAxis::mkdAxis(misc::vxstring name, const Point& direction, Units units)
    : mkdCoordinateTransform(std::move(name), units), m_direction(cadcam::GetNormalized(direction))
{
}

vxAxisLimitViolation mkdAxis::SetValue(double value)
{
    const bool isNew = value != m_value;
    if (isNew) // not when the axis is placed: so processors calculate the sines of axes in a row at once
        m_factors = GetFactors(static_cast<float>(value));
    // The same value again must still end a given matrix; the factors belong to m_value and need
    // no new calculation then.
    if (isNew || m_motion == Motion::Given)
        ForgetMotion();
    m_value = value;
    PlaceChildren();
    return CheckValue(value);
}

vxAxisLimitViolation mkdAxis::CheckValue(double value) const
{
    const auto single = static_cast<float>(value);
    const bool isFloat = single == value;
    if (m_validator && !(isFloat ? m_validator->AllowsFloat(single) : m_validator->IsValid(value)))
        return vxAxisLimitViolation::NotAllowed;
    if (value >= m_minimum && value <= m_maximum)
        return vxAxisLimitViolation::None;

    constexpr double Tolerance = 1e-6;
    // 500.1 + 1e-6 becomes 500.1f here, so the float 500.1f passes, whereas the double 500.100006
    // is held against 500.100001 and is above.
    const auto round = [&](double limit) { return isFloat ? static_cast<float>(limit) : limit; };
    if (value < round(m_minimum - Tolerance))
        return vxAxisLimitViolation::BelowMinimum;
    if (value > round(m_maximum + Tolerance))
        return vxAxisLimitViolation::AboveMaximum;
    return vxAxisLimitViolation::None;
}

void mkdAxis::SetDirection(const Point& direction)
{
    m_direction = cadcam::GetNormalized(direction);
    ForgetMotion();
}

mkdAxis::Point mkdAxis::GetTransformedDirection() const noexcept
{
    Point direction = m_direction;
    direction.Transform(GetTransform(), true);
    return direction;
}

void mkdAxis::SetCurrentMatrix(const Matrix& matrix)
{
    // Comes before the base call, which may place at once: Place would replace a matrix marked as
    // outdated by that of the value.
    m_motion = Motion::Given;
    mkdCoordinateTransform::SetCurrentMatrix(matrix);
}

void mkdAxis::Place(const Matrix& placement) noexcept
{
    if (m_motion == Motion::Outdated)
    {
        m_current = MakeMotionMatrix(m_factors);
        m_motion = Motion::OfValue;
    }
    mkdCoordinateTransform::Place(placement);
}

} // namespace rovan
