/*
 * Picks the machine class for a description's type and hands it the parts of the description that
 * it takes.
 */
#include <post/machines/machinekinds.h>

namespace post::vxMachDefUtils
{

misc::vxAutoPointer<vxMachDef> CreateMachDef(const MachineDescription& description)
{
    const auto& [first, second, third] = description.rotaryAxes;
    const vxMachDef::Basics& basics = description.basics;
    switch (description.type)
    {
    case vxMachDef::ThreeAxis:
        return misc::MakeAutoPointer<vx3axMachDef>(basics);
    // One rotary axis goes in here and two for FiveAxis; further ones in the description are
    // ignored.
    case vxMachDef::FourAxis:
        return misc::MakeAutoPointer<vx4axMachDef>(description.rotationType4ax, first, basics);
    case vxMachDef::FiveAxis:
        return misc::MakeAutoPointer<vx5axMachDef>(description.rotationType5ax, std::array{first, second}, basics);
    case vxMachDef::SixAxis:
        return misc::MakeAutoPointer<vx6axMachDef>(description.positions, description.rotaryAxes, basics);
    // With validation on, basics.mode has to be Contour here: the default, Milling, raises
    // NoMilling.
    default:
        return misc::MakeAutoPointer<vx6axCSMachDef>(
            description.positions, description.sawDirection, description.rotaryAxes, basics);
    }
}

} // namespace post::vxMachDefUtils
