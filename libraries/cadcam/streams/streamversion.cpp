#include <cadcam/streams/streamversion.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/streams/codes.h>

#include <misc/core/numbertext.h>

namespace cadcam
{
namespace
{

misc::vxstring GetCodeText(std::uint32_t code)
{
    return vxcadcamException(code).GetMessage();
}

} // namespace

void CheckStreamVersion(std::uint32_t version)
{
    if (version >= OldestStreamVersion && version <= NewestStreamVersion)
        return;
    throw misc::vxException(codes::UnknownFileVersion,
                            GetCodeText(codes::UnknownFileVersion) + u"\n" + GetCodeText(codes::FileVersion) + u": " +
                                misc::ToString(version) + u"\n" + GetCodeText(codes::SoftwareVersion) + u": " +
                                misc::ToString(NewestStreamVersion) + u"\n" + GetCodeText(codes::TakeNewerSoftware));
}

} // namespace cadcam
