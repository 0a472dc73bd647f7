#pragma once

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>
#include <cadcam/tools/base/vxTool.h>

/// Tools in files: the number of their kind, and the dimensions that they are made from.
namespace cadcam
{

/// Files can't lack a tool; without one they get a vxGenericTool without parts.
void Write(RecordWriter& writer, const misc::vxAutoPointer<vxTool>& tool);

/// Only files of versions up to 697 may have none. What had to be changed in old tools, GetLostData tells.
/// @throws vxcadcamException UnknownToolType for an unknown kind, and what the tool raises that can't be made
void Read(RecordReader& reader, misc::vxAutoPointer<vxTool>& tool);

} // namespace cadcam
