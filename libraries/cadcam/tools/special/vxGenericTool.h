#pragma once

#include <cadcam/tools/base/ToolOf.h>

#include <span>
#include <vector>

namespace cadcam
{

/// A part of a tool that has a place of its own.
struct ROVAN_API PlacedToolPart
{
    vxToolPartDefinition part;
    vxMatrix<double, 4, 4> placement; ///< of the part in the tool; turns and moves only

    bool operator==(const PlacedToolPart&) const = default;
};

/// Any number of parts, each with a place of its own.
class ROVAN_API vxGenericTool final : public ToolOf<vxGenericTool, vxTool>
{
public:
    using Parts = std::span<const PlacedToolPart>;

    /// No parts.
    vxGenericTool() : ToolOf(measures::vxUnitsFactory::Metric) {}

    /// @param parts in any order; those of one kind keep theirs
    /// @throws misc::vxException "Non isometric matrix passed to vxGenericTool" when one is distorted
    vxGenericTool(std::vector<PlacedToolPart> parts, Units units);

    [[nodiscard]] Parts GetParts() const noexcept { return m_parts; }
    [[nodiscard]] Parts GetHolders() const { return GetParts(ToolParts::Holder); }
    [[nodiscard]] Parts GetArbors() const { return GetParts(ToolParts::Arbor); }
    [[nodiscard]] Parts GetCuttingParts() const { return GetParts(ToolParts::CuttingPart); }
    [[nodiscard]] Parts GetNonCuttingParts() const { return GetParts(ToolParts::NonCuttingPart); }

    /// From the lowest origin to the highest end along z, as if none were turned; 0 without any.
    [[nodiscard]] double GetHoldersLength() const { return GetLength(GetHolders()); }
    [[nodiscard]] double GetArborsLength() const { return GetLength(GetArbors()); }

    /// @throws misc::vxException "GetHolder's result is undefined for a GenericTool.", and the same for the arbor:
    /// there may be several
    [[nodiscard]] const vxHolderDefinition& GetHolder() const override;
    [[nodiscard]] const vxArborDefinition& GetArbor() const override;
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox(ToolParts::Mask parts) const override;

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(toolfields::Number(&vxGenericTool::m_parts)); }

    void Scale(Units newUnits, const double& factor) override;

    [[nodiscard]] Parts GetParts(ToolParts::Part part) const;
    [[nodiscard]] double GetLength(Parts parts) const;

    std::vector<PlacedToolPart> m_parts; // kind by kind
};

} // namespace cadcam
