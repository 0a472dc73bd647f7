#pragma once

#include <cadcam/solids/vxSolidDefinition.h>

namespace cadcam
{

/// A round wire along the tool's axis that starts at z = 0, or has no end on either side.
class ROVAN_API vxWireSolidDefinition final : public vxSolidDefinition
{
public:
    vxWireSolidDefinition(double diameter, double length, Units units, bool isInfinite)
        : vxSolidDefinition(units), m_diameter(diameter), m_length(length), m_isInfinite(isInfinite)
    {
    }

    /// Exactly the same numbers.
    bool operator==(const vxWireSolidDefinition&) const = default;

    [[nodiscard]] double GetDiameter() const noexcept { return m_diameter; }
    [[nodiscard]] double GetLength() const noexcept { return m_length; }
    [[nodiscard]] bool IsInfinite() const noexcept { return m_isInfinite; }

    [[nodiscard]] SolidKind GetKind() const noexcept override { return SolidKind::Wire; }
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox() const override;

private:
    void Scale(Units newUnits, const double& factor) override;

    double m_diameter;
    double m_length;
    bool m_isInfinite;
};

} // namespace cadcam
