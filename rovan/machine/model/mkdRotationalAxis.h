#pragma once

#include <rovan/machine/model/mkdAxis.h>

namespace rovan
{

/// Turns about a line, counter-clockwise seen against the line's direction. Its values are degrees.
class ROVAN_API mkdRotationalAxis final : public mkdKind<mkdRotationalAxis, mkdObjectType::RotationalAxis, mkdAxis>
{
public:
    /// @param centre any point of the line, in the axis's own coordinates
    /// @throws vxcadcamException NullVector for a direction whose coordinates are all exactly 0
    mkdRotationalAxis(misc::vxstring name, const Point& direction, const Point& centre, Units units);

    /// A new centre counts from the next value or placement on.
    [[nodiscard]] const Point& GetRotationCenter() const noexcept { return m_centre; }
    void SetRotationCenter(const Point& centre) noexcept;

private:
    [[nodiscard]] Factors GetFactors(float degrees) const noexcept override;
    [[nodiscard]] Matrix MakeMotionMatrix(const Factors& factors) const noexcept override;

    /// Converts the centre only.
    void Scale(Units newUnits, const double& factor) override;

    Point m_centre;
};

} // namespace rovan
