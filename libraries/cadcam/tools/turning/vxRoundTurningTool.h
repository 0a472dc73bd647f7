#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/turning/vxTypedExtrudedTool.h>

namespace cadcam
{

/// A disc.
class ROVAN_API vxRoundTurningTool final : public ToolOf<vxRoundTurningTool, vxTypedExtrudedTool>
{
public:
    /// A diameter of 10 mm or 0.39 inch, in the usual holder.
    explicit vxRoundTurningTool(Units units);

    /// @throws vxcadcamException CantMakeRoundTurningTool when the holder is made for other or larger inserts or the
    /// diameter isn't above 0
    vxRoundTurningTool(const InsertBody& body, double diameter);

    [[nodiscard]] double GetDiameter() const noexcept { return m_diameter; }

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(toolfields::Length(&vxRoundTurningTool::m_diameter)); }

    double m_diameter;
};

} // namespace cadcam
