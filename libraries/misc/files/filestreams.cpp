#include <misc/files/filestreams.h>

#include <platform/file.h>
#include <platform/path.h>

namespace misc
{
namespace
{

/// The system opens a folder for reading, and then every read fails.
bool IsFolder(const vxstring& path)
{
    const auto status = platform::GetFileStatus(path);
    return status && status->kind == platform::FileStatus::Kind::Folder;
}

template <class Stream>
vxAutoPointer<Stream> MakeStream(const vxstring& path, std::ios_base::openmode mode)
{
    auto stream = MakeAutoPointer<Stream>();
    stream->imbue(std::locale::classic()); // the host's locale is not that of our files
    if (IsFolder(path))
        stream->setstate(std::ios_base::failbit);
    else
        stream->open(platform::ToSystemPath(path), mode);
    return stream;
}

} // namespace

std::FILE* OpenFile(const vxstring& path, const char* mode)
{
    return IsFolder(path) ? nullptr : std::fopen(platform::ToSystemPath(path).c_str(), mode);
}

vxAutoPointer<std::ifstream> MakeInputFileStream(const vxstring& path, std::ios_base::openmode mode)
{
    return MakeStream<std::ifstream>(path, mode);
}

vxAutoPointer<std::ofstream> MakeOutputFileStream(const vxstring& path, std::ios_base::openmode mode)
{
    return MakeStream<std::ofstream>(path, mode);
}

} // namespace misc
