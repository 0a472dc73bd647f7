#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/turning/vxExtrudedTool.h>

namespace cadcam
{

/// A turning tool that is drawn freely: its parts stand where their solids say, not on each other.
class ROVAN_API vxGenericExtrudedTool final : public ToolOf<vxGenericExtrudedTool, vxExtrudedTool>
{
public:
    /// No body.
    vxGenericExtrudedTool();

    vxGenericExtrudedTool(const vxCuttingPartDefinition& cuttingPart, const vxHolderDefinition& holder, Units units);

    [[nodiscard]] const vxCuttingPartDefinition& GetCuttingPart() const noexcept { return m_cuttingPart; }

    /// Only the cutting part and the holder have a place.
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox(ToolParts::Mask parts) const override;

    /// The height of an extruded holder without its thickness; without a holder, how far the outlines of the cutting
    /// part reach along their second axis. 0 for other solids.
    [[nodiscard]] double GetShaftAndArborLength() const override;

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(toolfields::Part(&vxGenericExtrudedTool::m_cuttingPart)); }

    vxCuttingPartDefinition m_cuttingPart;
};

} // namespace cadcam
