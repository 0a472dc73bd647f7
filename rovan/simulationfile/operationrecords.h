#pragma once

#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

// One operation with all that it brings: its moves and tools, its commands, meshes and texts.

void Write(cadcam::RecordWriter& writer, const vxRovanCADCAMInputOperation& operation);
/// @throws vxcadcamException 2156 when its moves don't fit its axes
void Read(cadcam::RecordReader& reader, vxRovanCADCAMInputOperation& operation);
