#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/MillCorner.h>
#include <cadcam/tools/revolved/barrelgeometry.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

/// A barrel like vxBarrelMill whose arc can be described in several ways.
class ROVAN_API vxBarrelAdvancedMill final : public ToolOf<vxBarrelAdvancedMill, vxTypedRevolvedTool>
{
public:
    using FluteHeightDefinition = BarrelDefinition<BarrelFluteHeight>;
    using AxialPositionDefinition = BarrelDefinition<BarrelAxialPosition>;
    using RadialPositionDefinition = BarrelDefinition<BarrelRadialPosition>;

    /// The diameter and the flute length follow from the arc.
    struct Values
    {
        FluteHeightDefinition fluteHeight;
        AxialPositionDefinition axialPosition;
        RadialPositionDefinition radialPosition;
        double profileRadius; ///< of the arc
        MillCorner corner;
        double shoulderLength;
        vxHolderDefinition holder;
        vxArborDefinition arbor;
        Units units;
        std::optional<vxShoulderDefinitionExtender> shoulder = {}; ///< none: one of the upper diameter
    };

    /// 20 mm wide and 18 mm high, with an arc of 12 mm.
    vxBarrelAdvancedMill();

    /// @throws vxcadcamException as ComputeBarrelDimensions when the arc doesn't reach what it is described by,
    /// CantMakeBarrelMill when the tool or its corner doesn't fit the arc
    explicit vxBarrelAdvancedMill(const Values& values);

    [[nodiscard]] double GetProfileRadius() const noexcept { return m_profileRadius; }
    [[nodiscard]] double GetCornerRadius() const noexcept { return m_cornerRadius; }
    [[nodiscard]] CornerRadiusType GetCornerRadiusType() const noexcept { return m_cornerRadiusType; }
    [[nodiscard]] double GetUpperDiameter() const noexcept { return m_upperDiameter; }

    /// That of the arc at the height of the tip.
    [[nodiscard]] double GetReferenceDiameter() const noexcept { return m_referenceDiameter; }

    /// Where the arc has its centre: how high above the tip, and how far from the axis (negative beyond it).
    [[nodiscard]] double GetAxialDistance() const noexcept { return m_axialDistance; }
    [[nodiscard]] double GetRadialDistance() const noexcept { return m_radialDistance; }

    [[nodiscard]] const FluteHeightDefinition& GetFluteHeightDefinition() const noexcept { return m_fluteHeight; }
    [[nodiscard]] const AxialPositionDefinition& GetAxialPositionDefinition() const noexcept { return m_axialPosition; }
    [[nodiscard]] const RadialPositionDefinition& GetRadialPositionDefinition() const noexcept
    {
        return m_radialPosition;
    }

    [[nodiscard]] bool HasCustomShoulder() const override { return HasShoulderOtherThan(m_upperDiameter); }

private:
    friend ToolOf;
    vxBarrelAdvancedMill(const Values& values, const BarrelDimensions& dimensions);

    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxBarrelAdvancedMill::m_profileRadius, Rounding),
                          toolfields::Length(&vxBarrelAdvancedMill::m_cornerRadius, Rounding),
                          toolfields::Number(&vxBarrelAdvancedMill::m_cornerRadiusType),
                          toolfields::Length(&vxBarrelAdvancedMill::m_referenceDiameter, Rounding),
                          toolfields::Length(&vxBarrelAdvancedMill::m_upperDiameter, Rounding),
                          toolfields::Length(&vxBarrelAdvancedMill::m_axialDistance, Rounding),
                          toolfields::Length(&vxBarrelAdvancedMill::m_radialDistance, Rounding),
                          toolfields::Part(&vxBarrelAdvancedMill::m_fluteHeight),
                          toolfields::Part(&vxBarrelAdvancedMill::m_axialPosition),
                          toolfields::Part(&vxBarrelAdvancedMill::m_radialPosition));
    }

    double m_profileRadius;
    double m_cornerRadius;
    CornerRadiusType m_cornerRadiusType;
    double m_referenceDiameter;
    double m_upperDiameter;
    double m_axialDistance;
    double m_radialDistance;
    FluteHeightDefinition m_fluteHeight;
    AxialPositionDefinition m_axialPosition;
    RadialPositionDefinition m_radialPosition;
};

} // namespace cadcam
