/*
 * Finds how the tool stands on the machine from the angles of a move, and builds moves shifted
 * along the tool. The shift is made on the toolpath point; the axis values follow from it with
 * unchanged angles.
 */
#include <post/moves/toolaxis.h>

#include <post/kinematics/machinepoints.h>

namespace post
{

using Point = vxMachDef::Point;

void ResetMachDefTransforms(vxMachDef& machine)
{
    const auto identity = misc::MakeAutoPointer<vxMachDef::Matrix>();
    machine.SetTransforms({.workpiece = identity, .tool = identity});
    for (RotaryAxis& axis : machine.GetRotaryAxes())
        axis.point = {};
}

Point GetToolDirection(const vxPostedMove& move, const vxMachDef& machine)
{
    return vxMachDefUtils::GetDirectionInHead(machine, machine.GetSpindleDirection(), move.GetAngles());
}

Point GetToolTip(const vxPostedMove& move, const vxMachDef& machine, double toolLength)
{
    // The direction leads from tip to spindle, hence the minus: a point at Z = 200 with a tool of
    // 50 along +Z has its tip at 150.
    return move.GetPoint() - toolLength * GetToolDirection(move, machine);
}

misc::vxAutoPointer<vxPostedMove> ShiftAlongToolOrientation(const vxPostedMove& move, const vxMachDef& machine,
                                                            const Point& offset, double toolLength, double distance)
{
    auto shifted = move.Clone();
    shifted->SetToolpathPoint(move.GetToolpathPoint() + distance * move.GetToolOrientation());
    shifted->SetPoint(vxMachDefUtils::GetMachinePoint(
        machine, offset, toolLength, shifted->GetToolpathPoint(), shifted->GetAngles()));
    // The clone still has the feed rate, time and helix data of the original, which don't describe
    // the shifted move.
    shifted->SetRapid(true);
    shifted->SetFeedRate(0);
    shifted->SetTime(0);
    shifted->SetHelixFitInfo({});
    if (!move.IsExtendedDataMissing())
    {
        vxExtendedPostedMove data = move.GetExtendedData();
        data.isFirstPointSet = false;
        data.isInserted = true;
        shifted->SetExtendedData(data);
    }
    return shifted;
}

} // namespace post
