#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

/// The end is an arc of a large radius about a flat disc, with a rounded corner.
class ROVAN_API vxConvexTipMill final : public ToolOf<vxConvexTipMill, vxTypedRevolvedTool>
{
public:
    struct Values
    {
        double cornerRadius;
        double convexTipRadius; ///< of the arc
        double flatnessRadius;  ///< of the disc
    };

    /// 10 mm wide, with an arc of 10 mm, a corner of 1 mm and no disc.
    vxConvexTipMill();

    /// @throws vxcadcamException CantMakeConvexTipMill unless there is room for the arc between the disc and the corner
    vxConvexTipMill(const MillBody& body, const Values& values);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_cornerRadius; }
    [[nodiscard]] double GetConvexTipRadius() const noexcept { return m_convexTipRadius; }
    [[nodiscard]] double GetFlatnessRadius() const noexcept { return m_flatnessRadius; }

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxConvexTipMill::m_cornerRadius, Rounding),
                          toolfields::Length(&vxConvexTipMill::m_convexTipRadius, Rounding),
                          toolfields::Length(&vxConvexTipMill::m_flatnessRadius, Rounding));
    }

    double m_cornerRadius;
    double m_convexTipRadius;
    double m_flatnessRadius;
};

} // namespace cadcam
