#pragma once

#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/tools/queries/visittool.h>

namespace cadcam
{

/// Makes a mesh of each part of a tool that isn't revolved.
class PartwiseToolMesh final : public vxToolMeshCreator::Method
{
public:
    /// @throws misc::vxException "vxSawingToolMeshCreator: Not implemented!" for a saw of which only the thickness is
    /// known; as the functions that mesh the parts
    PartwiseToolMesh(const vxTool& tool, const ToolMeshPrecision& precision, double extension);

    [[nodiscard]] vxTMesh<float> GetMesh(ToolParts::Mask parts, vxToolMeshCreator::Facing facing) const override;

private:
    using Mesh = vxTMesh<float>;

    void Add(const vxGenericTool& tool);
    void Add(const vxGenericExtrudedTool& tool);
    void Add(const vxChainSawTool& saw, double extension);
    void Add(const vxOpticDiamondTool& tool);
    void Add(const vxSpeedShapeTool& tool);

    /// Sets the arbor on that point, and the holder on the arbor.
    void AddArborAndHolder(const ToolWithHolder& tool, const vxTPoint3d<double>& foot);

    ToolMeshPrecision m_precision;
    Mesh m_cuttingPart;
    Mesh m_nonCuttingPart;
    Mesh m_shaft; ///< both of these together
    Mesh m_arbor;
    Mesh m_holder;
};

} // namespace cadcam
