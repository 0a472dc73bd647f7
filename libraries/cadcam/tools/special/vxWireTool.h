#pragma once

#include <cadcam/tools/base/ToolOf.h>

namespace cadcam
{

/// The wire of an eroding machine, which has nothing but a cutting part.
class ROVAN_API vxWireTool final : public ToolOf<vxWireTool, vxTool>
{
public:
    /// Has neither a diameter nor a length.
    vxWireTool() : vxWireTool(0, 0, measures::vxUnitsFactory::Metric, false) {}

    /// @param flag whether the ends are flat, else round; the type code and drawings depend on it
    vxWireTool(double diameter, double length, Units units, bool flag)
        : ToolOf(units), m_diameter(diameter), m_length(length), m_flag(flag)
    {
    }

    [[nodiscard]] double GetDiameter() const noexcept { return m_diameter; }
    [[nodiscard]] double GetLength() const noexcept { return m_length; }
    [[nodiscard]] bool GetFlag() const noexcept { return m_flag; }

    /// @throws misc::vxException "WireTool has no holder!", and "WireTool has no arbor!"
    [[nodiscard]] const vxHolderDefinition& GetHolder() const override;
    [[nodiscard]] const vxArborDefinition& GetArbor() const override;
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox(ToolParts::Mask parts) const override;

private:
    friend ToolOf;
    /// The flag doesn't make wires different.
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxWireTool::m_diameter), toolfields::Length(&vxWireTool::m_length));
    }

    double m_diameter;
    double m_length;
    bool m_flag;
};

} // namespace cadcam
