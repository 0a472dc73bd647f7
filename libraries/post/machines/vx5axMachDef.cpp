/*
 * Sets up and checks machines with two rotary axes. The rotation type decides whether each axis
 * sits in the head or in the table, and the base class keeps these positions. Whether an axis is
 * locked matters both to the checks and to the type of lathe.
 */
#include <post/machines/vx5axMachDef.h>

#include <post/vxPostException.h>

#include <cadcam/values/vectors.h>

#include <cmath>

namespace post
{
namespace
{

using Position = vxMachDef::Position;

// TableHead gives a table axis, then a head axis. Both table types, and numbers outside the enum,
// give two table axes; Validate refuses such numbers later.
std::array<Position, 2> GetPositionsOf(vx5axMachDef::RotationType type) noexcept
{
    return {type == vx5axMachDef::HeadHead ? Position::Head : Position::Table,
            type == vx5axMachDef::HeadHead || type == vx5axMachDef::TableHead ? Position::Head : Position::Table};
}

} // namespace

vx5axMachDef::vx5axMachDef(RotationType rotationType, const std::array<RotaryAxis, 2>& rotaryAxes, const Basics& basics)
    : vxMachDef(Type, basics, rotaryAxes, GetPositionsOf(rotationType)), m_rotationType(rotationType)
{
    if (basics.validates)
        Validate();
}

misc::vxAutoPointer<vxMachDef> vx5axMachDef::Clone() const
{
    return misc::MakeAutoPointer<vx5axMachDef>(*this);
}

void vx5axMachDef::Validate()
{
    vxMachDef::Validate();
    // Has to come before the cosine below, as a direction without a length can't be normalized.
    CheckRotaryDirections(0);
    const RotaryAxis& first = GetRotaryAxes()[0];
    const RotaryAxis& second = GetRotaryAxes()[1];
    // Two axes about the same direction can't replace each other's missing movement, nor can a
    // second axis along the spindle tilt the tool. With one axis locked these cases are let
    // through.
    const bool bothTurn = !first.IsLocked() && !second.IsLocked();
    if (bothTurn && first.direction == second.direction)
        throw vxPostException(codes::EqualRotationDirections);
    // The spindle direction may have any length but 0, so both vectors are normalized to get a
    // true cosine. Its absolute value covers an axis that points against the spindle.
    const double cosine = Dot(cadcam::GetNormalized(GetSpindleDirection()), cadcam::GetNormalized(second.direction));
    if (bothTurn && std::abs(cosine) == 1)
        throw vxPostException(codes::SecondRotationAlongSpindle);
    if (m_rotationType < TableTableWithoutTool || m_rotationType > TableTable)
        throw vxPostException(codes::UnknownMachineType);
    CheckMode(GetMachineMode());
}

std::uint32_t vx5axMachDef::GetTurningType() const noexcept
{
    if (GetMachineMode() == Milling)
        return 0;
    return GetRotaryAxes()[0].IsLocked() || GetRotaryAxes()[1].IsLocked() ? 3 : 2;
}

} // namespace post
