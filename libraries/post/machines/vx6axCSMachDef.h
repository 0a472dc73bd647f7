#pragma once

#include <post/machines/vxMachDef.h>

namespace post
{

/// A machine with three rotary axes that guides a chain saw, and does nothing else.
class ROVAN_API vx6axCSMachDef final : public vxMachDef
{
public:
    static constexpr MachineType Type = ChainSaw;

    /// Its mode is Milling: it isn't valid before SetMachineMode(Contour).
    vx6axCSMachDef();

    /// @param positions those in the table first: angles for the saw are only found in this order
    /// @param sawDirection in which the saw cuts, with all rotary axes at 0
    /// @throws vxPostException for a machine that can't be, if it is to validate
    vx6axCSMachDef(const std::array<Position, 3>& positions, const Point& sawDirection,
                   const std::array<RotaryAxis, 3>& rotaryAxes, const Basics& basics);

    [[nodiscard]] const Point& GetSawDirection() const noexcept { return m_sawDirection; }

    [[nodiscard]] misc::vxAutoPointer<vxMachDef> Clone() const override;
    void NormalizeDirections() override;
    void Validate() override;

private:
    Point m_sawDirection;
};

} // namespace post
