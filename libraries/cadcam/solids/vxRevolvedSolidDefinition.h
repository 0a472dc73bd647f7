#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/solids/vxSolidDefinition.h>

#include <span>

namespace cadcam
{

/// What a profile describes when it turns about the tool's axis: x is the radius, y the height along z.
class ROVAN_API vxRevolvedSolidDefinition final : public vxSolidDefinition
{
public:
    /// No body.
    explicit vxRevolvedSolidDefinition(Units units);

    /// The profile is normalized; one that can't be is kept as far as that came, and left to the validation of tools.
    vxRevolvedSolidDefinition(const vx2dContour<double>& profile, Units units);

    /// Lines from point to point. Points in the same place count once.
    vxRevolvedSolidDefinition(std::span<const vxTPoint2d<double>> profile, Units units);

    /// A cylinder that stands on z = 0; no body when it has no diameter or no length.
    vxRevolvedSolidDefinition(double diameter, double length, Units units);

    /// Equal units, as many elements in the profile, and outlines that run within 1e-6 of each other.
    bool operator==(const vxRevolvedSolidDefinition& other) const;

    [[nodiscard]] const vx2dContour<double>& GetProfile() const noexcept { return m_profile; }
    void SetProfile(const vx2dContour<double>& profile);

    /// The profile as points. Its arcs are drawn to within a hundredth of a unit, or to the given distance.
    [[nodiscard]] const vx2dPolyLine<double>& GetPolyline() const noexcept { return m_polyLine; }
    [[nodiscard]] vx2dPolyLine<double> GetPolyline(double chordTolerance) const;

    /// 0 without a body.
    [[nodiscard]] double GetMaxRadius() const noexcept { return m_maxRadius; }
    [[nodiscard]] double GetMinHeight() const noexcept { return m_minHeight; }

    [[nodiscard]] SolidKind GetKind() const noexcept override { return SolidKind::Revolved; }
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox() const override;

private:
    void Scale(Units newUnits, const double& factor) override;
    void KeepProfile(vx2dContour<double> profile);

    vx2dContour<double> m_profile;

    // Made from the profile when it is set, since threads that share a tool ask for them at the same time.
    vx2dPolyLine<double> m_polyLine;
    double m_maxRadius = 0;
    double m_minHeight = 0;
};

} // namespace cadcam
