#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// The end is half a ball.
class ROVAN_API vxSpherMill final : public ToolOf<vxSpherMill, vxTypedRevolvedTool>
{
public:
    /// 10 mm wide.
    vxSpherMill();

    /// @throws vxcadcamException CantMakeTypedRevolvedTool also for a diameter of 0
    explicit vxSpherMill(const MillBody& body);

    [[nodiscard]] double GetRadius() const { return GetDiameter() / 2; }

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(); }
};

} // namespace cadcam
