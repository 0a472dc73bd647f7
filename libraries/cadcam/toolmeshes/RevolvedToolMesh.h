#pragma once

#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>

namespace cadcam
{

/// Turns the outline of a mill, drill or tap about its axis. Arbors and holders that aren't round are set on top.
class RevolvedToolMesh final : public vxToolMeshCreator::Method
{
public:
    RevolvedToolMesh(const vxRevolvedTool& tool, const ToolMeshPrecision& precision);

    [[nodiscard]] vxTMesh<float> GetMesh(ToolParts::Mask parts, vxToolMeshCreator::Facing facing) const override;

private:
    measures::vxMeasurable::Units m_units;
    double m_chordTolerance;
    vxRevolvedToolApproximation m_outlines;
    vxTMesh<float> m_arbor; ///< like the holder, empty when it is revolved
    vxTMesh<float> m_holder;
};

} // namespace cadcam
