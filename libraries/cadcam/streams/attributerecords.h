#pragma once

#include <cadcam/posted/vxExtendedMoveAttribute.h>
#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

namespace cadcam
{

/// What happens with a move besides its motion: its kind, and then what that kind says.
void Write(RecordWriter& writer, const misc::vxAutoPointer<vxExtendedMoveAttribute>& attribute);
/// @throws vxcadcamException 2637 for a kind that isn't known
void Read(RecordReader& reader, misc::vxAutoPointer<vxExtendedMoveAttribute>& attribute);

} // namespace cadcam
