#pragma once

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>
#include <cadcam/toolpath/vxCNCMove.h>

namespace cadcam
{

/// A move of a toolpath: its kind, and then what moves of that kind have.
/// @throws vxcadcamException UnknownMoveType for a plain vxCNCMove
void Write(RecordWriter& writer, const misc::vxAutoPointer<vxCNCMove>& move);
/// @throws vxcadcamException UnknownMoveType for a kind that isn't known, UnknownFileVersion for a damaged old move
void Read(RecordReader& reader, misc::vxAutoPointer<vxCNCMove>& move);

} // namespace cadcam
