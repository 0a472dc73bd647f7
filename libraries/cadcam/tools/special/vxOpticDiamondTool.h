#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/base/ToolWithHolder.h>

namespace cadcam
{

/// A single diamond that cuts with a round edge.
class ROVAN_API vxOpticDiamondTool final : public ToolOf<vxOpticDiamondTool, ToolWithHolder>
{
public:
    /// Angles are in degrees.
    struct Shape
    {
        double radius = 0.5;             ///< of the edge
        double includedAngle = 60;       ///< between the flanks
        std::uint32_t clearanceType = 0; ///< the surface below the edge is a cone for 0, else a cylinder
        double clearanceAngle = 25;
        double rakeAngle = -15;
        std::uint32_t tiltMode = 0;
        double length = 4;
        double width = 2;
        double thickness = 1;

        bool operator==(const Shape&) const = default;
        friend Shape operator*(const Shape& shape, double factor)
        {
            Shape scaled = shape;
            for (double Shape::* const length : {&Shape::radius, &Shape::length, &Shape::width, &Shape::thickness})
                scaled.*length *= factor;
            return scaled;
        }
    };

    /// A radius of 0.5 mm.
    vxOpticDiamondTool();

    /// @throws vxcadcamException one for each value that can be out of range, and for each way in which the faces don't
    /// make up a body
    vxOpticDiamondTool(const vxHolderDefinition& holder, const vxArborDefinition& arbor, const Shape& shape,
                       Units units);

    [[nodiscard]] const Shape& GetShape() const noexcept { return m_shape; }

    /// The body counts as the cutting part and as the rest of the shaft. Only its height is where the body stands.
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox(ToolParts::Mask parts) const override;

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(toolfields::Length(&vxOpticDiamondTool::m_shape)); }

    Shape m_shape;
};

} // namespace cadcam
