/*
 * Gathers output in a block of 64 KiB and passes it to a platform::FileReplacement, which takes
 * the old file's place on Commit. Each call to it runs through one helper that turns system errors
 * into CantWrite.
 */
#include <misc/files/vxReplacingOutputStream.h>

#include <misc/core/vxmiscException.h>
#include <misc/files/filesystem.h>

#include <system_error>

namespace misc
{
namespace
{

// Returns what the step returns, so it can also build the replacement in the constructor's
// initializer list.
template <class Step>
auto Raising2149(const vxstring& fileName, Step step)
{
    try
    {
        return step();
    }
    catch (const std::system_error& error)
    {
        const vxException reason(0, error.code().message());
        const vxException file(0, GetShownPath(fileName), &reason);
        throw vxmiscException(codes::CantWrite, &file);
    }
}

} // namespace

vxReplacingOutputStream::vxReplacingOutputStream(const vxstring& fileName)
    : m_fileName(fileName),
      m_replacement(Raising2149(fileName, [&] { return platform::FileReplacement(fileName); })),
      m_block(1 << 16)
{
}

void vxReplacingOutputStream::WriteAcrossBlocks(const void* bytes, std::size_t count)
{
    // The older bytes must go first. With 65000 in the block and 1000 to come, the block is
    // emptied and the 1000 are copied into it; 65536 or more go straight to the file.
    Flush();
    if (count < m_block.size())
        Write(bytes, count);
    else
        Raising2149(m_fileName, [&] { m_replacement.Write(bytes, count); });
}

void vxReplacingOutputStream::Flush()
{
    Raising2149(m_fileName, [this] { m_replacement.Write(m_block.data(), m_used); });
    m_used = 0;
}

void vxReplacingOutputStream::Prepare()
{
    Flush();
    Raising2149(m_fileName, [this] { m_replacement.GetFile().Synchronize(); });
}

void vxReplacingOutputStream::Commit(Durability durability)
{
    Flush();
    Raising2149(m_fileName, [&] { m_replacement.Commit(durability); });
    m_replacement.GetFile() = platform::File(-1);
    m_block.clear();
}

void ReplaceTextFile(const vxstring& fileName, const vxstring& text, TextEncoding encoding)
{
    const vxCodecvt& codec = *vxCodecvt::Find(encoding);
    std::string bytes(codec.GetByteOrderMark());
    // Encoding comes before the stream exists, so a text that can't be stored never touches the
    // disk.
    if (!codec.Encode(text, bytes))
        throw vxmiscException(codes::CantWrite);
    vxReplacingOutputStream stream(fileName);
    stream.Write(bytes.data(), bytes.size());
    stream.Commit();
}

} // namespace misc
