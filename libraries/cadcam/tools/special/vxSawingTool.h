#pragma once

#include <cadcam/tools/base/ToolWithHolder.h>

namespace cadcam
{

/// What every saw has, besides the shape of its blade.
struct ROVAN_API SawBody
{
    vxHolderDefinition holder;
    double bladeThickness;
    measures::vxMeasurable::Units units;
};

/// A flat blade that sits right in its holder.
class ROVAN_API vxSawingTool : public ToolWithHolder
{
public:
    [[nodiscard]] double GetBladeThickness() const noexcept { return m_bladeThickness; }

protected:
    /// @throws vxcadcamException CantMakeSawingTool for a holder with an unsound profile, and for a thickness that
    /// isn't above 0
    explicit vxSawingTool(const SawBody& body);

    void Scale(Units newUnits, const double& factor) override;
    [[nodiscard]] bool HasEqualValues(const vxTool& other) const override;

private:
    double m_bladeThickness;
};

} // namespace cadcam
