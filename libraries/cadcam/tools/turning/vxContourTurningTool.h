#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/turning/vxTypedExtrudedTool.h>

namespace cadcam
{

/// An insert with an outline of its own, drawn as that of vxContourTurningSolidDefinition.
class ROVAN_API vxContourTurningTool final : public ToolOf<vxContourTurningTool, vxTypedExtrudedTool>
{
public:
    /// No outline yet, in a holder without one.
    explicit vxContourTurningTool(Units units);

    /// @param contour taken as it is, even if it is open or crosses itself
    /// @throws vxcadcamException CantMakeTypedExtrudedTool for a thickness that isn't above 0
    vxContourTurningTool(const InsertBody& body, const vx2dContour<double>& contour);

    [[nodiscard]] const vx2dContour<double>& GetContour() const noexcept { return m_outline.contour; }

private:
    friend ToolOf;

    struct ROVAN_API Outline
    {
        vx2dContour<double> contour;

        bool operator==(const Outline& other) const;
        Outline operator*(double factor) const;
    };
    static constexpr auto GetFields() { return std::tuple(toolfields::Length(&vxContourTurningTool::m_outline)); }

    Outline m_outline;
};

} // namespace cadcam
