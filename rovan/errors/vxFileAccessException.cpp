/*
 * Builds the message for a file that can't be used, and checks files before they are used. Both
 * checks look for the file first and throw a plain misc::vxException if it is missing, so a
 * vxFileAccessException from them means that it was there.
 */
#include <rovan/errors/vxFileAccessException.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxIFStream.h>
#include <misc/messages/codes.h>

namespace exceptions
{
namespace
{

/// A mode that isn't known has no text.
vxRovanException::MessageBits Describe(const misc::vxstring& fileName, vxFileAccessException::accessMode mode,
                                       vxRovanException::HistoryEntry (*makeBit)(std::uint32_t))
{
    vxRovanException::MessageBits bits{
        makeBit(codes::CantAccessFile), {0, misc::GetShownPath(fileName)}, makeBit(codes::In)};
    // The texts of the modes follow each other in the order of the enum: ReadWrite is 2 and takes
    // codes::ReadMode + 2.
    if (mode >= vxFileAccessException::Read && mode <= vxFileAccessException::ReadWrite)
        bits.push_back(makeBit(codes::ReadMode + static_cast<std::uint32_t>(mode)));
    return bits;
}

void CheckExists(const misc::vxstring& path)
{
    if (!misc::FileExists(path))
        throw misc::vxException(0, u"File does not exist: " + misc::GetShownPath(path));
}

} // namespace

// MakeBit is protected, so the constructor hands it to the free function as a pointer.
vxFileAccessException::vxFileAccessException(const misc::vxstring& fileName, accessMode mode)
    : vxRaisable(codes::CantAccessFile, Describe(fileName, mode, &MakeBit)), m_fileName(fileName), m_accessMode(mode)
{
}

void vxFileAccessException::CheckReadable(const misc::vxstring& path)
{
    CheckExists(path);
    // The stream is a temporary, so the file is closed again before anything is thrown.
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
