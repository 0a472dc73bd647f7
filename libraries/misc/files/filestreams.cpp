/*
 * Opens files as C files and as C++ streams. Reading goes through OpenToRead, whose descriptor is
 * handed to the stream that then owns it; writing leaves the path to the standard library. Failure
 * shows as null or as a stream in its failed state.
 */
#include <misc/files/filestreams.h>

#include <platform/file.h>
#include <platform/path.h>

#include <ext/stdio_filebuf.h>
#include <string_view>

namespace misc
{
namespace
{

/// For the standard library, which then closes it; -1 when it can't be read.
int OpenToRead(const vxstring& path)
{
    return platform::OpenRegularFile(platform::ToSystemPath(path));
}

} // namespace

std::FILE* OpenFile(const vxstring& path, const char* mode)
{
    const std::string_view letters(mode);
    // "rb" only reads; "r+b" may also write and so goes to fopen.
    const bool onlyReads = letters.starts_with('r') && letters.find('+') == std::string_view::npos;
    return onlyReads ? fdopen(OpenToRead(path), mode) : std::fopen(platform::ToSystemPath(path).c_str(), mode);
}

vxAutoPointer<std::ifstream> MakeInputFileStream(const vxstring& path, std::ios_base::openmode mode)
{
    auto stream = MakeAutoPointer<std::ifstream>();
    __gnu_cxx::stdio_filebuf<char> file(OpenToRead(path), mode | std::ios_base::in);
    // The swap also exchanges the buffers' locales, so the imbue has to follow it.
    if (file.is_open())
        stream->rdbuf()->swap(file);
    else
        stream->setstate(std::ios_base::failbit);
    stream->imbue(std::locale::classic()); // the host's locale is not that of our files
    // Taking over a descriptor doesn't move to the end, as opening by path would.
    if ((mode & std::ios_base::ate) != 0)
        stream->seekg(0, std::ios_base::end);
    return stream;
}

vxAutoPointer<std::ofstream> MakeOutputFileStream(const vxstring& path, std::ios_base::openmode mode)
{
    auto stream = MakeAutoPointer<std::ofstream>();
    stream->imbue(std::locale::classic());
    stream->open(platform::ToSystemPath(path), mode);
    return stream;
}

} // namespace misc
