/*
 * Each check returns quietly when its rule holds and otherwise throws a vxcadcamException with a
 * code of its own.
 */
#include <cadcam/tools/turning/insertchecks.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/castsolid.h>
#include <cadcam/values/tolerances.h>

namespace cadcam::insertchecks
{

namespace
{

} // namespace

void CheckFormAngle(double angle)
{
    // Negated so that NaN, which fails both comparisons, throws as well; 90 itself passes.
    if (!(angle > Rounding) || angle > 90 + Rounding)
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
    // Compares with the radius, and strictly: for a diameter of 10, G = 4.9 passes and G = 5
    // throws.
    if (!(solid.GetDimensions().G < diameter / 2 - Rounding))
        throw vxcadcamException(codes::HolderGExceedsInsert);
    if (!(solid.GetDimensions().H < diameter / 2 - Rounding))
        throw vxcadcamException(codes::HolderHExceedsInsert);
}

} // namespace cadcam::insertchecks
