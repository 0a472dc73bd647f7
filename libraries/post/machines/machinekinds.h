#pragma once

#include <post/machines/vx3axMachDef.h>
#include <post/machines/vx4axMachDef.h>
#include <post/machines/vx5axMachDef.h>
#include <post/machines/vx6axCSMachDef.h>
#include <post/machines/vx6axMachDef.h>
#include <post/vxPostException.h>

/// Machines of any kind: making them from one description, and finding out what they are.
namespace post::vxMachDefUtils
{

/// What the kinds of machines are made from; each takes what it has.
struct MachineDescription
{
    vxMachDef::MachineType type = vxMachDef::ThreeAxis;
    vxMachDef::Basics basics = {};
    std::array<RotaryAxis, 3> rotaryAxes = {};
    std::array<RotaryAxis::Position, 3> positions = {}; ///< for machines with six axes
    vx5axMachDef::RotationType rotationType5ax = vx5axMachDef::TableHead;
    RotaryAxis::Position rotationType4ax = RotaryAxis::Position::Head;
    vxMachDef::Point sawDirection{0, 0, 1};
};

/// An unknown type gives a chain saw.
/// @throws vxPostException for a machine that can't be, if it is to validate
[[nodiscard]] ROVAN_API misc::vxAutoPointer<vxMachDef> CreateMachDef(const MachineDescription& description);

/// Linear and rotary ones together: 3 to 6, and 7 for a chain saw.
[[nodiscard]] inline std::uint32_t GetNumberOfAxes(const vxMachDef& machine) noexcept
{
    return machine.GetMachineType() + 3U;
}

/// The machine as what it is.
/// @throws vxPostException WrongKind when it is something else
template <class Kind>
[[nodiscard]] const Kind& CastTo(const vxMachDef& machine)
{
    if (machine.GetMachineType() != Kind::Type)
        throw vxPostException(codes::WrongKind);
    return static_cast<const Kind&>(machine);
}

/// Another owner of the same machine, seen as what it is.
/// @throws vxPostException WrongKind when it is something else
/// @throws misc::vxException "Accessing VX_NULL pointer" for an empty pointer
template <class Kind>
[[nodiscard]] misc::vxAutoPointer<Kind> CastTo(const misc::vxAutoPointer<vxMachDef>& machine)
{
    static_cast<void>(CastTo<Kind>(*machine));
    return misc::DynamicPointerCast<Kind>(machine);
}

} // namespace post::vxMachDefUtils
