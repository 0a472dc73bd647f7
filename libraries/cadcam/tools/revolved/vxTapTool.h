#pragma once

#include <cadcam/tools/base/toolfields.h>
#include <cadcam/tools/revolved/MillCorner.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// Cuts threads. The two kinds of taps only differ in the way they turn.
class ROVAN_API vxTapTool : public vxTypedRevolvedTool
{
public:
    struct Values
    {
        MillCorner corner;
        double tipAngle;        ///< of the whole cone, in degrees
        std::uint32_t tapValue; ///< kept for callers and files; nothing depends on it
    };

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_corner.radius; }
    [[nodiscard]] CornerRadiusType GetCornerRadiusType() const noexcept { return m_corner.type; }
    [[nodiscard]] double GetTipAngle() const noexcept { return m_tipAngle; }
    [[nodiscard]] std::uint32_t GetTapValue() const noexcept { return m_tapValue; }

protected:
    /// @throws vxcadcamException with the given code unless the angle is within 1 to 180 and the cone no longer than
    /// the tool
    vxTapTool(const MillBody& body, const Values& values, std::uint32_t errorCode);

    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxTapTool::m_corner),
                          toolfields::Number(&vxTapTool::m_tipAngle),
                          toolfields::Number(&vxTapTool::m_tapValue));
    }

private:
    MillCorner m_corner;
    double m_tipAngle;
    std::uint32_t m_tapValue;
};

} // namespace cadcam
