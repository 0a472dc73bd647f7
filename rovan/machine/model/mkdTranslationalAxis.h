#pragma once

#include <rovan/machine/model/mkdAxis.h>

namespace rovan
{

/// Moves along a direction. Its values are lengths.
class ROVAN_API mkdTranslationalAxis final
    : public mkdKind<mkdTranslationalAxis, mkdObjectType::TranslationalAxis, mkdAxis>
{
public:
    /// @throws vxcadcamException NullVector for a direction whose coordinates are all exactly 0
    mkdTranslationalAxis(misc::vxstring name, const Point& direction, Units units);

private:
    [[nodiscard]] Factors GetFactors(float length) const noexcept override { return {length, 1}; }
    [[nodiscard]] Matrix MakeMotionMatrix(const Factors& factors) const noexcept override;

    /// Converts the limits and the initial value. The axis stays where it is until it gets a value in the new units.
    void Scale(Units newUnits, const double& factor) override;
};

} // namespace rovan
