#pragma once

#include <post/machines/vxMachDef.h>

namespace post
{

/// A machine without rotary axes. It only mills.
class ROVAN_API vx3axMachDef final : public vxMachDef
{
public:
    static constexpr MachineType Type = ThreeAxis;

    /// Takes any mode, also when it validates; Validate doesn't.
    explicit vx3axMachDef(const Basics& basics = {}) : vxMachDef(Type, basics) {}

    [[nodiscard]] misc::vxAutoPointer<vxMachDef> Clone() const override;
    void Validate() override;
};

} // namespace post
