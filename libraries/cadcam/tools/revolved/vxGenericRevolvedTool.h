#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxRevolvedTool.h>
#include <cadcam/tools/revolved/vxToolShaft.h>

#include <misc/core/vxstring.h>

namespace cadcam
{

/// A revolved tool whose shaft is drawn part by part.
class ROVAN_API vxGenericRevolvedTool final : public ToolOf<vxGenericRevolvedTool, vxRevolvedTool>
{
public:
    /// Has a short arbor and nothing else.
    vxGenericRevolvedTool();

    /// @throws vxcadcamException CantMakeRevolvedTool when the profile of the holder or of the arbor isn't sound
    vxGenericRevolvedTool(const vxHolderDefinition& holder, const vxArborDefinition& arbor, vxToolShaft shaft,
                          Units units);

    /// The parts from the tip upwards.
    [[nodiscard]] const std::vector<vxToolPartDefinition>& GetShaftParts() const noexcept { return m_shaft.GetParts(); }
    [[nodiscard]] std::vector<vxToolShaft::PlacedPart> GetPlacedShaftParts() const
    {
        return m_shaft.GetPlacedParts(ToolParts::Shaft);
    }
    [[nodiscard]] std::vector<vxToolShaft::PlacedPart> GetCuttingParts() const
    {
        return m_shaft.GetPlacedParts(ToolParts::CuttingPart);
    }
    [[nodiscard]] std::vector<vxToolShaft::PlacedPart> GetNonCuttingParts() const
    {
        return m_shaft.GetPlacedParts(ToolParts::NonCuttingPart);
    }

    /// How low the shaft reaches; 0 without a body.
    [[nodiscard]] double GetShaftMinHeight() const { return m_shaft.GetMinHeight(); }

    /// A name that is kept for callers and files. Tools with different names are different.
    [[nodiscard]] const misc::vxstring& GetName() const noexcept { return m_name; }
    void SetName(const misc::vxstring& name) { m_name = name; }

    [[nodiscard]] double GetDiameter() const override { return m_shaft.GetMaxCuttingDiameter(); }
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox(ToolParts::Mask parts) const override;

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Part(&vxGenericRevolvedTool::m_shaft),
                          toolfields::Number(&vxGenericRevolvedTool::m_name));
    }

    vxToolShaft m_shaft;
    misc::vxstring m_name;
};

} // namespace cadcam
