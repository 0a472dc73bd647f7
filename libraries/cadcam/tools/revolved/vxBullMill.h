#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// A flat end with a rounded corner.
class ROVAN_API vxBullMill final : public ToolOf<vxBullMill, vxTypedRevolvedTool>
{
public:
    /// 10 mm wide, with a corner radius of 2 mm.
    vxBullMill();

    /// @throws vxcadcamException CantMakeBullMill unless the diameter is at least twice the corner radius
    vxBullMill(const MillBody& body, double cornerRadius);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_cornerRadius; }

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(toolfields::Length(&vxBullMill::m_cornerRadius)); }

    double m_cornerRadius;
};

} // namespace cadcam
