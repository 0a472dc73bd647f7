#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// Drills the centre of a part: a pilot with a conical tip, and a second cone above it.
class ROVAN_API vxCtrDrill final : public ToolOf<vxCtrDrill, vxTypedRevolvedTool>
{
public:
    struct Angles
    {
        double tip;      ///< of the whole cone at the tip, in degrees
        double shoulder; ///< of the whole cone above the pilot, in degrees
    };
    struct Pilot
    {
        double diameter;
        double length; ///< from the tip to the second cone
    };

    /// 1 mm wide, with angles of 45 and 1 degrees.
    vxCtrDrill();

    /// The pilot is two thirds as wide as the tool, and half as long as that is wide.
    vxCtrDrill(const MillBody& body, const Angles& angles);

    /// @throws vxcadcamException CantMakeCtrDrill unless the angles are within 1 to 180, the tip no longer than the
    /// tool and the pilot no wider
    vxCtrDrill(const MillBody& body, const Angles& angles, const Pilot& pilot);

    [[nodiscard]] double GetTipAngle() const noexcept { return m_tipAngle; }
    [[nodiscard]] double GetShoulderAngle() const noexcept { return m_shoulderAngle; }
    [[nodiscard]] double GetPilotDiameter() const noexcept { return m_pilotDiameter; }
    [[nodiscard]] double GetPilotLength() const noexcept { return m_pilotLength; }

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Number(&vxCtrDrill::m_tipAngle),
                          toolfields::Number(&vxCtrDrill::m_shoulderAngle),
                          toolfields::Length(&vxCtrDrill::m_pilotDiameter),
                          toolfields::Length(&vxCtrDrill::m_pilotLength));
    }

    double m_tipAngle;
    double m_shoulderAngle;
    double m_pilotDiameter;
    double m_pilotLength;
};

} // namespace cadcam
