#include <cadcam/tools/turning/insertchecks.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/castsolid.h>

namespace cadcam::insertchecks
{

namespace
{

constexpr double Tolerance = 1e-12;

} // namespace

void CheckFormAngle(double angle)
{
    if (!(angle > Tolerance) || angle > 90 + Tolerance)
        throw vxcadcamException(codes::FormAngleOutOfRange);
}

void CheckHolder(const vxHolderDefinition& holder, HolderInsertType insertType)
{
    if (GetTurningSolid(holder.GetSolid()).GetInsertType() != insertType)
        throw vxcadcamException(codes::InvalidHolder);
}

void CheckFillsHolder(double diameter, const vxHolderDefinition& holder)
{
    const vxTurningSolidDefinition& solid = GetTurningSolid(holder.GetSolid());
    if (solid.GetHolderType() != 8)
        return;
    if (!(solid.GetDimensions().G < diameter / 2 - Tolerance))
        throw vxcadcamException(codes::HolderGExceedsInsert);
    if (!(solid.GetDimensions().H < diameter / 2 - Tolerance))
        throw vxcadcamException(codes::HolderHExceedsInsert);
}

} // namespace cadcam::insertchecks
