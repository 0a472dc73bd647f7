#pragma once

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>
#include <cadcam/toolpath/vxToolPath.h>

namespace cadcam
{

/// A whole toolpath, with all that is noted at its moves.
void Write(RecordWriter& writer, const vxToolPath& toolpath);
/// Adds to what the toolpath has, except for its reports: they give way to new ones. Passes that have been read remain
/// when a later one is damaged.
/// @throws misc::vxException for a damaged file
void Read(RecordReader& reader, vxToolPath& toolpath);

} // namespace cadcam
