/*
 * Lets versions from OldestStreamVersion to NewestStreamVersion pass, both included, and throws
 * for others, with a text made of the error, both version numbers and some advice.
 */
#include <cadcam/streams/streamversion.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/streams/codes.h>

#include <misc/core/numbertext.h>

namespace cadcam
{
namespace
{

// The exception is made only for its message and isn't thrown.
misc::vxstring GetCodeText(std::uint32_t code)
{
    return vxcadcamException(code).GetMessage();
}

} // namespace

void CheckStreamVersion(std::uint32_t version)
{
    constexpr std::uint32_t FirstOfNoSoftware = 1'000'000; // a text that is taken for such a file begins with more
    if (version >= OldestStreamVersion && version <= NewestStreamVersion)
        return;
    // Version 2004 gets the advice to take newer software, 1,000,000 the other sentence.
    const misc::vxstring advice =
        version < FirstOfNoSoftware ? GetCodeText(codes::TakeNewerSoftware) : u"It seems to be a file of another kind.";
    throw misc::vxException(codes::UnknownFileVersion,
                            GetCodeText(codes::UnknownFileVersion) + u"\n" + GetCodeText(codes::FileVersion) + u": " +
                                misc::ToString(version) + u"\n" + GetCodeText(codes::SoftwareVersion) + u": " +
                                misc::ToString(NewestStreamVersion) + u"\n" + advice);
}

} // namespace cadcam
