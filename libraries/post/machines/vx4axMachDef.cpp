/*
 * Sets up, copies and checks machines with one rotary axis, and tells whether they count as
 * lathes.
 */
#include <post/machines/vx4axMachDef.h>

#include <post/vxPostException.h>

namespace post
{

// The base constructor runs its own Validate only, so the checks of mode and rotary direction have
// to be started here.
vx4axMachDef::vx4axMachDef(Position rotationType, const RotaryAxis& rotaryAxis, const Basics& basics)
    : vxMachDef(Type, basics, {&rotaryAxis, 1}, {&rotationType, 1})
{
    if (basics.validates)
        Validate();
}

misc::vxAutoPointer<vxMachDef> vx4axMachDef::Clone() const
{
    return misc::MakeAutoPointer<vx4axMachDef>(*this);
}

void vx4axMachDef::Validate()
{
    vxMachDef::Validate();
    CheckMode(GetMachineMode());
    if (GetRotaryAxes().front().direction == Point())
        throw vxPostException(codes::NullRotationDirection);
}

std::uint32_t vx4axMachDef::GetTurningType() const noexcept
{
    return GetMachineMode() != Milling ? 1 : 0;
}

} // namespace post
