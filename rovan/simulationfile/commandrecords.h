#pragma once

#include <rovan/clif/vxCLIFRTCPCommand.h>

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

/// @throws misc::vxException for a kind that files can't hold, before it writes a byte
void Write(cadcam::RecordWriter& writer, const misc::vxAutoPointer<vxCLIFCommand>& command);
void Read(cadcam::RecordReader& reader, misc::vxAutoPointer<vxCLIFCommand>& command);

/// A command that is carried out before the move with this index.
using IndexedRTCPCommand = std::pair<std::size_t, vxCLIFRTCPCommand>;

void Write(cadcam::RecordWriter& writer, const misc::vxAutoPointer<IndexedRTCPCommand>& command);
/// @throws misc::vxException for another kind of command: without the right one, the machine would move otherwise
void Read(cadcam::RecordReader& reader, misc::vxAutoPointer<IndexedRTCPCommand>& command);
