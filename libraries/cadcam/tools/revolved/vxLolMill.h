#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

/// A ball on a neck.
class ROVAN_API vxLolMill final : public ToolOf<vxLolMill, vxTypedRevolvedTool>
{
public:
    /// A ball of 10 mm on a neck of 6 mm.
    vxLolMill();

    /// Without a shoulder of its own, the tool gets one as wide as the neck.
    /// @param outsideDiameter of the neck
    /// @throws vxcadcamException CantMakeLolMill unless the neck is narrower than the ball, and no wider than the
    /// shoulder
    vxLolMill(const MillBody& body, double outsideDiameter);

    /// The neck is as wide as the arbor at its lower end.
    /// @throws vxcadcamException ArborNotDefined for an arbor without a profile
    explicit vxLolMill(const MillBody& body);

    [[nodiscard]] double GetOutsideDiameter() const noexcept { return m_outsideDiameter; }
    [[nodiscard]] bool HasCustomShoulder() const override { return HasShoulderOtherThan(m_outsideDiameter); }

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxLolMill::m_outsideDiameter, Rounding));
    }

    double m_outsideDiameter;
};

} // namespace cadcam
