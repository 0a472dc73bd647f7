#pragma once

#include <cadcam/solids/vxTurningSolidDefinitionParameters.h>
#include <cadcam/tools/base/vxToolPartDefinition.h>

/// Checks that several inserts share.
namespace cadcam::insertchecks
{

/// @throws vxcadcamException FormAngleOutOfRange unless the angle is above 0 and no more than 90 degrees
void CheckFormAngle(double angle);

/// @throws vxcadcamException InvalidHolder for a holder that is made for other inserts, or the number for the kind of
/// solid that the holder is instead of one known by its dimensions
void CheckHolder(const vxHolderDefinition& holder, HolderInsertType insertType);

/// For round inserts, and those with five corners or more.
/// @param holder one that passes CheckHolder
/// @throws vxcadcamException HolderGExceedsInsert or HolderHExceedsInsert when the insert is too small for a holder of
/// type 8
void CheckFillsHolder(double diameter, const vxHolderDefinition& holder);

} // namespace cadcam::insertchecks
