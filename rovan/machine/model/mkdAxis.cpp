#include <rovan/machine/model/mkdAxis.h>

#include <cadcam/values/vectors.h>

#include <array>
#include <charconv>
#include <new>

namespace rovan
{
namespace
{

/// The number with the fewest digits that this float can stand for.
double GetDecimal(float value)
{
    std::array<char, 32> digits;
    const char* const end = std::to_chars(digits.data(), digits.data() + digits.size(), value).ptr;
    double decimal = value;
    std::from_chars(digits.data(), end, decimal);
    return decimal;
}

} // namespace

mkdAxis::mkdAxis(misc::vxstring name, const Point& direction, Units units)
    : mkdCoordinateTransform(std::move(name), units), m_direction(cadcam::GetNormalized(direction))
{
}

vxAxisLimitViolation mkdAxis::SetValue(double value)
{
    // Not only when the axis is placed: processors calculate the sines of axes that come one after the other at once.
    if (value != m_value)
        m_factors = GetFactors(static_cast<float>(value));
    m_value = value;
    m_isMatrixGiven = false;
    PlaceChildren();
    return CheckValue(value);
}

vxAxisLimitViolation mkdAxis::CheckValue(double value) const
{
    const vxAxisLimitViolation violation = CheckExactly(value);
    const auto single = static_cast<float>(value);
    if (violation == vxAxisLimitViolation::None || single != value)
        return violation;
    return CheckExactly(GetDecimal(single));
}

vxAxisLimitViolation mkdAxis::CheckExactly(double value) const
{
    constexpr double Tolerance = 1e-6;
    if (m_validator && !m_validator->IsValid(value))
        return vxAxisLimitViolation::NotAllowed;
    if (value < m_minimum - Tolerance)
        return vxAxisLimitViolation::BelowMinimum;
    if (value > m_maximum + Tolerance)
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
    m_isMatrixGiven = true;
    ForgetMotion();
    mkdCoordinateTransform::SetCurrentMatrix(matrix);
}

void mkdAxis::Place(const Matrix& placement) noexcept
{
    const auto value = static_cast<float>(m_value);
    if (!m_isMatrixGiven && m_motionValue != value)
    {
        // In its place, which saves a copy at each step of a simulation.
        new (&m_current) Matrix(MakeMotionMatrix(m_factors));
        m_motionValue = value;
    }
    m_isMatrixGiven = false;
    mkdCoordinateTransform::Place(placement);
}

} // namespace rovan
