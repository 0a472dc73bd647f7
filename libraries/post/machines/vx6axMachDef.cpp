/*
 * Sets up and checks machines with three rotary axes, the last of which is locked at its upper
 * limit. That leaves two axes that can turn, and these have to differ in direction.
 */
#include <post/machines/vx6axMachDef.h>

#include <post/vxPostException.h>

namespace post
{

vx6axMachDef::vx6axMachDef()
    : vx6axMachDef({Position::Head, Position::Table, Position::Table},
                   {{{.direction = {0, 0, -1}},
                     {.direction = {0, -1, 0}},
                     {.direction = {-1, 0, 0}, .minimum = 0, .maximum = 0}}})
{
}

vx6axMachDef::vx6axMachDef(const std::array<Position, 3>& positions, const std::array<RotaryAxis, 3>& rotaryAxes,
                           const Basics& basics)
    : vxMachDef(Type, basics, rotaryAxes, positions)
{
    // Equal limits are what makes an axis locked. Given limits of -10 and 30, the third axis
    // stands at 30.
    GetRotaryAxes()[2].minimum = GetThirdAxisAngle();
    if (basics.validates)
        Validate();
}

misc::vxAutoPointer<vxMachDef> vx6axMachDef::Clone() const
{
    return misc::MakeAutoPointer<vx6axMachDef>(*this);
}

void vx6axMachDef::Validate()
{
    vxMachDef::Validate();
    CheckRotaryDirections(0);
    // The third axis stands still and may share a direction with either of the others.
    if (GetRotaryAxes()[0].direction == GetRotaryAxes()[1].direction)
        throw vxPostException(codes::EqualRotationDirections);
    CheckPositions();
    CheckMode(GetMachineMode());
}

} // namespace post
