#pragma once

#include <post/moves/PostedStep.h>
#include <post/records/settingrecords.h>

namespace post
{

/// All posted moves of a toolpath in binary files. Of which move of the toolpath a step comes, only its extended data
/// tell there.
struct PostedToolpathRecord
{
    PostedSteps steps;
    std::size_t rotaryAxisCount = 0; ///< that each of them has
    Transform transform = {};
};

void Write(cadcam::RecordWriter& writer, const PostedToolpathRecord& toolpath);
/// @throws vxcadcamException UnknownMoveType for a pole that can't be, UnknownEnumTypes for a move of unknown type
void Read(cadcam::RecordReader& reader, PostedToolpathRecord& toolpath);

} // namespace post
