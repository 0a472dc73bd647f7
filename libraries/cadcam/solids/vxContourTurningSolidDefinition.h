#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/solids/vxTypedExtrudedSolidDefinition.h>

namespace cadcam
{

/// A turning holder with an outline of its own, drawn with the shank downwards: y leads against the tool's z, and x
/// along its x, or against that for a left-hand holder.
class ROVAN_API vxContourTurningSolidDefinition final : public vxTypedExtrudedSolidDefinition
{
public:
    /// A holder without an outline, as high as one is by default.
    explicit vxContourTurningSolidDefinition(Units units);

    /// @param outline may be empty, and may end beside its start
    /// @throws vxcadcamException InvalidTurningContour for an outline with gaps or one that crosses itself, and what
    /// the base class does
    vxContourTurningSolidDefinition(const vx2dContour<double>& outline, double height, HolderHand hand,
                                    ShankType shankType, Units units);

    /// Exactly the same numbers.
    bool operator==(const vxContourTurningSolidDefinition& other) const;

    [[nodiscard]] const vx2dContour<double>& GetContour() const noexcept { return m_outline; }

    [[nodiscard]] SolidKind GetKind() const noexcept override { return SolidKind::ContourTurning; }
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox() const override;

private:
    void Scale(Units newUnits, const double& factor) override;

    vx2dContour<double> m_outline;
};

} // namespace cadcam
