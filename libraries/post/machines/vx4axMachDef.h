#pragma once

#include <post/machines/vxMachDef.h>

namespace post
{

/// A machine with one rotary axis. It mills or turns.
class ROVAN_API vx4axMachDef final : public vxMachDef
{
public:
    static constexpr MachineType Type = FourAxis;

    vx4axMachDef() : vx4axMachDef(Position::Head, {.direction = {0, 0, -1}}) {}

    /// @throws vxPostException for a machine that can't be, if it is to validate
    vx4axMachDef(Position rotationType, const RotaryAxis& rotaryAxis, const Basics& basics = {});

    [[nodiscard]] Position GetRotationType() const noexcept { return GetPositions().front(); }

    [[nodiscard]] misc::vxAutoPointer<vxMachDef> Clone() const override;
    void Validate() override;
    [[nodiscard]] std::uint32_t GetTurningType() const noexcept override;
};

} // namespace post
