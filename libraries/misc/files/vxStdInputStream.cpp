/*
 * Reads a standard stream ahead in blocks of 64 KiB. Read serves what the block still holds, and
 * ReadAcrossBlocks steps in when that is too little.
 */
#include <misc/files/vxStdInputStream.h>

#include <misc/core/vxmiscException.h>
#include <misc/files/filestreams.h>

namespace misc
{
namespace
{

constexpr std::size_t FetchedBlockSize = 1 << 16;

} // namespace

vxStdInputStream::vxStdInputStream(const vxstring& fileName) : vxStdInputStream(fileName, std::ios_base::in)
{
    if (!m_source->good())
        throw vxmiscException(codes::CantLoadFile);
}

vxStdInputStream::vxStdInputStream(const vxstring& fileName, std::ios_base::openmode mode)
    : m_source(MakeInputFileStream(fileName, mode | std::ios_base::in | std::ios_base::binary))
{
}

vxStdInputStream::vxStdInputStream(std::istream* source) : m_source(Borrow(source)) {}

void vxStdInputStream::ReadAcrossBlocks(char* buffer, std::size_t& count)
{
    std::size_t done = std::copy(m_block.data() + m_next, m_block.data() + m_end, buffer) - buffer;
    const std::size_t missing = count - done;
    m_next = m_end = 0;
    // Large requests skip the block. For a small one, say 100 bytes with 10 left, 90 are missing:
    // a new block is fetched and m_next becomes 90. If it brings only 30, count becomes 40 and
    // nothing is raised.
    if (missing >= FetchedBlockSize)
    {
        done += Fetch(buffer + done, missing);
    }
    else
    {
        m_block.resize(FetchedBlockSize);
        m_end = Fetch(m_block.data(), FetchedBlockSize);
        m_next = std::min(missing, m_end);
        std::copy_n(m_block.data(), m_next, buffer + done);
        done += m_next;
    }
    count = done;
    if (done == 0)
        throw vxmiscException(codes::UnexpectedEndOfInput);
}

std::size_t vxStdInputStream::Fetch(char* buffer, std::size_t count)
{
    try
    {
        m_source->read(buffer, static_cast<std::streamsize>(count));
    }
    catch (const std::exception&) // the caller's stream may raise
    {
        throw vxmiscException(codes::UnexpectedEndOfInput);
    }
    // A short read isn't an error here; gcount tells how much came.
    return static_cast<std::size_t>(m_source->gcount());
}

std::uint64_t vxStdInputStream::GetLength()
{
    // Asks the buffer, since the stream itself refuses to seek once it has failed. The position is
    // put back for the next Fetch, and a source that can't seek gives 0.
    std::streambuf& buffer = *m_source->rdbuf();
    const auto position = buffer.pubseekoff(0, std::ios_base::cur, std::ios_base::in);
    const std::streamoff length = buffer.pubseekoff(0, std::ios_base::end, std::ios_base::in);
    buffer.pubseekpos(position, std::ios_base::in);
    return length < 0 ? 0 : static_cast<std::uint64_t>(length);
}

} // namespace misc
