#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/special/vxSawingTool.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

/// The bar of a chain saw.
class ROVAN_API vxChainSawTool final : public ToolOf<vxChainSawTool, vxSawingTool>
{
public:
    struct Blade
    {
        double cornerRadius;
        std::uint32_t noseMode;
        std::uint32_t straightMode; ///< with 0 the straight part is no longer than the blade
        double width;
        double length;
        double straightLength;
        double upperWidth;
    };

    /// 500 mm long and 100 mm wide.
    vxChainSawTool();

    /// @throws vxcadcamException CantMakeSawingTool for an unsound holder or thickness, and one for each
    /// length of the blade that isn't above 0, or BladeShorterThanStraightPart
    vxChainSawTool(const SawBody& body, const Blade& blade);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_cornerRadius; }
    [[nodiscard]] std::uint32_t GetNoseMode() const noexcept { return m_noseMode; }
    [[nodiscard]] std::uint32_t GetStraightMode() const noexcept { return m_straightMode; }
    [[nodiscard]] double GetBladeWidth() const noexcept { return m_width; }
    [[nodiscard]] double GetBladeLength() const noexcept { return m_length; }
    [[nodiscard]] double GetStraightBladeLength() const noexcept { return m_straightLength; }
    [[nodiscard]] double GetBladeUpperWidth() const noexcept { return m_upperWidth; }

    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox(ToolParts::Mask parts) const override;

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxChainSawTool::m_cornerRadius, Rounding),
                          toolfields::Number(&vxChainSawTool::m_noseMode),
                          toolfields::Number(&vxChainSawTool::m_straightMode),
                          toolfields::Length(&vxChainSawTool::m_width, Rounding),
                          toolfields::Length(&vxChainSawTool::m_length, Rounding),
                          toolfields::Length(&vxChainSawTool::m_straightLength, Rounding),
                          toolfields::Length(&vxChainSawTool::m_upperWidth, Rounding));
    }

    double m_cornerRadius;
    std::uint32_t m_noseMode;
    std::uint32_t m_straightMode;
    double m_width;
    double m_length;
    double m_straightLength;
    double m_upperWidth;
};

} // namespace cadcam
