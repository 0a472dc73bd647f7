#include <rovan/errors/vxFileAccessException.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxIFStream.h>
#include <misc/messages/codes.h>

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
    : vxRaisable(codes::CantAccessFile, MessageBits{MakeBit(codes::CantAccessFile),
                                                    {0, fileName},
                                                    MakeBit(codes::In),
                                                    MakeBit(codes::ReadMode + static_cast<unsigned>(mode))}),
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
