/*
 * Loads the FFmpeg libraries at run time by file names that carry the major version of the headers
 * compiled in, because structures may differ between major versions. The same list of names serves
 * for loading and for the text about missing libraries.
 */
#include <video/avlibraries.h>

#include <platform/lasting.h>
#include <platform/text.h>

#include <array>

namespace vxVideo
{
namespace
{

/// Each library has the version of its interface in its name.
std::string GetName(const char* stem, int version)
{
    // With "avutil" and 58 this gives libavutil.so.58.
    return std::string("lib") + stem + ".so." + std::to_string(version);
}

const std::array<std::string, 4>& GetLibraryNames()
{
    static const std::array names = {GetName("avutil", LIBAVUTIL_VERSION_MAJOR),
                                     GetName("avcodec", LIBAVCODEC_VERSION_MAJOR),
                                     GetName("avformat", LIBAVFORMAT_VERSION_MAJOR),
                                     GetName("swscale", LIBSWSCALE_VERSION_MAJOR)};
    return names;
}

} // namespace

// The indices rely on the order of the array in GetLibraryNames.
AvLibraries::AvLibraries()
    : m_util(GetLibraryNames()[0]),
      m_codec(GetLibraryNames()[1]),
      m_format(GetLibraryNames()[2]),
      m_scale(GetLibraryNames()[3])
{
}

const AvLibraries* AvLibraries::Find()
{
    // The members' initialisers have settled m_isComplete by the time the object exists.
    const AvLibraries& libraries = platform::GetLasting<AvLibraries>();
    return libraries.m_isComplete ? &libraries : nullptr;
}

std::u16string AvLibraries::GetNames()
{
    std::string names;
    for (const std::string& name : GetLibraryNames())
        names += (names.empty() ? "" : ", ") + name;
    return platform::DecodeText(names);
}

} // namespace vxVideo
