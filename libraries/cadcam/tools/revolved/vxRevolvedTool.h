#pragma once

#include <cadcam/tools/base/vxTool.h>

namespace cadcam
{

/// A tool that is round about its axis: mills, drills and taps.
class ROVAN_API vxRevolvedTool : public vxTool
{
public:
    [[nodiscard]] const vxHolderDefinition& GetHolder() const override { return m_holder; }
    [[nodiscard]] const vxArborDefinition& GetArbor() const override { return m_arbor; }

    /// Of the cutting part. Mills that get wider from the tip upwards give that of the tip.
    [[nodiscard]] virtual double GetDiameter() const = 0;

protected:
    /// @throws vxcadcamException 2106 when the profile of the holder or of the arbor isn't sound
    vxRevolvedTool(const vxHolderDefinition& holder, const vxArborDefinition& arbor, Units units);
    vxRevolvedTool(const vxRevolvedTool&) = default;
    vxRevolvedTool& operator=(const vxRevolvedTool&) = default;

    void Scale(Units newUnits, const double& factor) override;
    [[nodiscard]] bool HasEqualValues(const vxTool& other) const override;

private:
    vxArborDefinition m_arbor;
    vxHolderDefinition m_holder;
};

} // namespace cadcam
