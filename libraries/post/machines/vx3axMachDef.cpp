/*
 * Copies machines without rotary axes, and refuses them turning and contour cutting on validation.
 */
#include <post/machines/vx3axMachDef.h>

namespace post
{

misc::vxAutoPointer<vxMachDef> vx3axMachDef::Clone() const
{
    return misc::MakeAutoPointer<vx3axMachDef>(*this);
}

void vx3axMachDef::Validate()
{
    vxMachDef::Validate();
    CheckMode(GetMachineMode());
}

} // namespace post
