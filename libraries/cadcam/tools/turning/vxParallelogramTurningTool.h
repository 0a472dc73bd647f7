#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/turning/vxTypedExtrudedTool.h>

namespace cadcam
{

/// A parallelogram, which cuts with one of its sharper corners.
class ROVAN_API vxParallelogramTurningTool final : public ToolOf<vxParallelogramTurningTool, vxTypedExtrudedTool>
{
public:
    struct Sizes
    {
        double cornerRadius;
        double formAngle; ///< of the corner that cuts, in degrees
        double width;
        double cuttingEdgeLength;
    };

    /// An angle of 85 degrees and a cutting edge of 12 mm or 0.47 inch, in the usual holder.
    explicit vxParallelogramTurningTool(Units units);

    /// @throws vxcadcamException CantMakeParallelogramTurningTool when the holder is made for other inserts, the angle
    /// isn't above 0 or more than 90, a length isn't above 0, or the corner radius has no room
    vxParallelogramTurningTool(const InsertBody& body, const Sizes& sizes);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_cornerRadius; }
    [[nodiscard]] double GetFormAngle() const noexcept { return m_formAngle; }
    [[nodiscard]] double GetWidth() const noexcept { return m_width; }
    [[nodiscard]] double GetCuttingEdgeLength() const noexcept { return m_cuttingEdgeLength; }

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxParallelogramTurningTool::m_cornerRadius),
                          toolfields::Number(&vxParallelogramTurningTool::m_formAngle),
                          toolfields::Length(&vxParallelogramTurningTool::m_width),
                          toolfields::Length(&vxParallelogramTurningTool::m_cuttingEdgeLength));
    }

    double m_cornerRadius;
    double m_formAngle;
    double m_width;
    double m_cuttingEdgeLength;
};

} // namespace cadcam
