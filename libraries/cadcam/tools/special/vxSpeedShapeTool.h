#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/base/ToolWithHolder.h>

namespace cadcam
{

/// A body with flanks at two angles. Only the height of its dimensions is known to the outlines.
class ROVAN_API vxSpeedShapeTool final : public ToolOf<vxSpeedShapeTool, ToolWithHolder>
{
public:
    /// All are lengths but for B, E and F.
    struct Dimensions
    {
        double A = 0;
        double B = 0; ///< kept for callers and files, as it is
        double C = 0;
        double D = 0; ///< the height of the body
        double E = 0; ///< in degrees, as is F
        double F = 0;
        double G = 0;
        double H = 0;

        bool operator==(const Dimensions&) const = default;
        friend Dimensions operator*(const Dimensions& dimensions, double factor)
        {
            Dimensions scaled = dimensions;
            for (double Dimensions::* const length :
                 {&Dimensions::A, &Dimensions::C, &Dimensions::D, &Dimensions::G, &Dimensions::H})
                scaled.*length *= factor;
            return scaled;
        }
    };

    /// No body.
    vxSpeedShapeTool();

    vxSpeedShapeTool(const vxHolderDefinition& holder, const vxArborDefinition& arbor, const Dimensions& dimensions,
                     Units units)
        : ToolOf(holder, arbor, units), m_dimensions(dimensions)
    {
    }

    [[nodiscard]] const Dimensions& GetDimensions() const noexcept { return m_dimensions; }

    /// The body counts as the cutting part and as the rest of the shaft.
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox(ToolParts::Mask parts) const override;

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(toolfields::Length(&vxSpeedShapeTool::m_dimensions)); }

    Dimensions m_dimensions;
};

} // namespace cadcam
