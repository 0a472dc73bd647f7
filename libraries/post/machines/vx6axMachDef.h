#pragma once

#include <post/machines/vxMachDef.h>

namespace post
{

/// A machine with three rotary axes, of which the third stands at one angle. It only mills.
class ROVAN_API vx6axMachDef final : public vxMachDef
{
public:
    static constexpr MachineType Type = SixAxis;

    vx6axMachDef();

    /// @param rotaryAxes the third one stands at its maximum
    /// @throws vxPostException for a machine that can't be, if it is to validate
    vx6axMachDef(const std::array<Position, 3>& positions, const std::array<RotaryAxis, 3>& rotaryAxes,
                 const Basics& basics = {});

    /// The angle is in degrees.
    [[nodiscard]] double GetThirdAxisAngle() const noexcept { return GetRotaryAxes()[2].maximum; }

    [[nodiscard]] misc::vxAutoPointer<vxMachDef> Clone() const override;
    void Validate() override;
};

} // namespace post
