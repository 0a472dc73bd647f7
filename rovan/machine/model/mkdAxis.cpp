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
    m_value = value;
    m_isMatrixGiven = false;
    UpdateMotion(); // not only in Place: processors calculate the sines of neighbouring axes side by side
    PlaceChildren();
    return CheckValue(value);
}

vxAxisLimitViolation mkdAxis::CheckValue(double value) const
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
    if (!m_isMatrixGiven)
        UpdateMotion();
    m_isMatrixGiven = false;
    mkdCoordinateTransform::Place(placement);
}

void mkdAxis::UpdateMotion() noexcept
{
    const auto value = static_cast<float>(m_value);
    if (m_motionValue == value)
        return;
    new (&m_current) Matrix(ComputeMotionMatrix(value)); // in its place: who copies a matrix at once has to wait for it
    m_motionValue = value;
}

} // namespace rovan
