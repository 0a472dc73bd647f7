#pragma once

#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>

#include <optional>

namespace cadcam
{

/// Turns the outline of a mill, drill or tap about its axis. Arbors and holders that aren't round are set on top.
class RevolvedToolMesh final : public vxToolMeshCreator::Method
{
public:
    RevolvedToolMesh(const vxRevolvedTool& tool, const ToolMeshPrecision& precision);

    [[nodiscard]] vxTMesh<float> GetMesh(ToolParts::Mask parts) const override;

private:
    measures::vxMeasurable::Units m_units;
    double m_chordTolerance;
    vxRevolvedToolApproximation m_outlines;
    std::optional<vxTMesh<float>> m_arbor;
    std::optional<vxTMesh<float>> m_holder;
};

} // namespace cadcam
