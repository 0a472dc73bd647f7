#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/special/vxSawingTool.h>

namespace cadcam
{

/// A blade of which nothing is known but its thickness.
class ROVAN_API vxGenericSawingTool final : public ToolOf<vxGenericSawingTool, vxSawingTool>
{
public:
    /// 5 mm thick, without a holder.
    vxGenericSawingTool();

    /// @throws vxcadcamException CantMakeSawingTool for a holder with an unsound profile, and for a thickness that
    /// isn't above 0
    explicit vxGenericSawingTool(const SawBody& body) : ToolOf(body) {}

    /// @throws vxcadcamException NotImplemented always, and so do all lengths: there is no outline to tell them from
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox(ToolParts::Mask parts) const override;

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(); }

    [[nodiscard]] double GetLengthToCompare() const override { return 0; }
};

} // namespace cadcam
