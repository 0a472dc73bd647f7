#pragma once

#include <rovan/clif/vxCLIFCommand.h>

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

/// @throws misc::vxException for a kind that files can't hold, before it writes a byte
void Write(cadcam::RecordWriter& writer, const misc::vxAutoPointer<vxCLIFCommand>& command);
void Read(cadcam::RecordReader& reader, misc::vxAutoPointer<vxCLIFCommand>& command);
