#pragma once

#include <cadcam/posted/vxEnrichedPostedTP.h>
#include <cadcam/posted/vxEnrichedTool.h>
#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

/// What an operation consists of: its moves and its tools.
namespace cadcam
{

void Write(RecordWriter& writer, const vxEnrichedPostedTP& toolpath);
/// Appends the moves.
/// @throws vxcadcamException 2156 for a move with more or fewer axes than the first
void Read(RecordReader& reader, vxEnrichedPostedTP& toolpath);

void Write(RecordWriter& writer, const vxEnrichedTool& tool);
void Read(RecordReader& reader, vxEnrichedTool& tool);

} // namespace cadcam
