#pragma once

#include <cadcam/tools/revolved/vxRevolvedTool.h>
#include <cadcam/tools/revolved/vxShoulderDefinitionExtender.h>

#include <optional>

namespace cadcam
{

/// What every mill, drill and tap is made of, besides what is particular to its kind. Lengths are measured from the
/// tip.
struct ROVAN_API MillBody
{
    double diameter;
    double fluteLength;    ///< of the cutting part
    double shoulderLength; ///< up to the arbor
    vxHolderDefinition holder;
    vxArborDefinition arbor;
    measures::vxMeasurable::Units units;
    std::optional<vxShoulderDefinitionExtender> shoulder = {}; ///< none: the one that the kind has by default
};

/// A revolved tool that a few dimensions describe.
class ROVAN_API vxTypedRevolvedTool : public vxRevolvedTool
{
public:
    [[nodiscard]] double GetDiameter() const override { return m_diameter; }
    [[nodiscard]] const vxShoulderDefinitionExtender& GetShoulderDefinition() const noexcept { return m_shoulder; }

    /// Whether the shoulder differs from the one that the kind has by default.
    [[nodiscard]] virtual bool HasCustomShoulder() const;

    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox(ToolParts::Mask parts) const override;

protected:
    /// Without a shoulder of its own the tool gets one of its own diameter that begins where the flutes end.
    /// @throws vxcadcamException CantMakeTypedRevolvedTool for a diameter below 0, for lengths that don't fit each
    /// other and for sizes that are not finite; InvalidShoulderDiameter, InvalidShoulderBase or ShoulderBaseOutOfRange
    /// for the shoulder
    explicit vxTypedRevolvedTool(const MillBody& body) : vxTypedRevolvedTool(body, body.shoulder) {}

    /// For kinds whose shoulder differs by default: takes this one instead of the body's.
    vxTypedRevolvedTool(const MillBody& body, const std::optional<vxShoulderDefinitionExtender>& shoulder);
    vxTypedRevolvedTool(const vxTypedRevolvedTool&) = default;
    vxTypedRevolvedTool& operator=(const vxTypedRevolvedTool&) = default;

    void Scale(Units newUnits, const double& factor) override;
    [[nodiscard]] bool HasEqualValues(const vxTool& other) const override;

    /// Whether the shoulder's diameter differs from the one given.
    [[nodiscard]] bool HasShoulderOtherThan(double diameter) const noexcept;

private:
    double m_diameter;
    double m_fluteLength;
    double m_shoulderLength;
    vxShoulderDefinitionExtender m_shoulder;
};

} // namespace cadcam
