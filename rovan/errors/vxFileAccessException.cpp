#include <rovan/errors/vxFileAccessException.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxIFStream.h>

namespace exceptions
{
namespace
{

void CheckExists(const misc::vxstring& path)
{
    if (!misc::FileExists(path))
        throw misc::vxException(0, u"File does not exist: " + path);
}

} // namespace

vxFileAccessException::vxFileAccessException(const misc::vxstring& fileName, accessMode mode)
    : vxRaisable(62, MessageBits{MakeBit(62), {0, fileName}, MakeBit(63), MakeBit(64 + static_cast<unsigned>(mode))}),
      m_fileName(fileName),
      m_accessMode(mode)
{
}

void vxFileAccessException::CheckReadable(const misc::vxstring& path)
{
    CheckExists(path);
    if (misc::vxIFStream(path, std::ios_base::binary).fail())
        throw vxFileAccessException(path, Read);
}

void vxFileAccessException::CheckWritable(const misc::vxstring& path)
{
    CheckExists(path);
    if (!misc::IsFileWritable(path))
        throw vxFileAccessException(path, Write);
}

} // namespace exceptions
