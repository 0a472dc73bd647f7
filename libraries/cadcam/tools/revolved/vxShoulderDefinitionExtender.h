#pragma once

#include <misc/core/vxMeasurable.h>

namespace cadcam
{

/// The part of a tool above its flutes.
class ROVAN_API vxShoulderDefinitionExtender final : public measures::vxMeasurable
{
public:
    /// @param baseLength where the shoulder begins, measured from the tip
    /// @throws vxcadcamException InvalidShoulderDiameter unless the diameter is a number above 0, InvalidShoulderBase
    /// unless the base length is one
    vxShoulderDefinitionExtender(double diameter, double baseLength, Units units);

    [[nodiscard]] double GetShoulderDiameter() const noexcept { return m_diameter; }
    [[nodiscard]] double GetShoulderBaseLength() const noexcept { return m_baseLength; }

private:
    void Scale(Units newUnits, const double& factor) override;

    double m_diameter;
    double m_baseLength;
};

} // namespace cadcam
