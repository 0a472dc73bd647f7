/*
 * Writes a file in blocks with a running checksum, and checks such a file again. Bytes gather in a
 * block that goes to the file when it is full; Commit has to come last, as it writes the rest and
 * then the checksum.
 */
#include <rovan/simulationfile/ChecksummedStream.h>

#include <misc/files/vxStdInputStream.h>
#include <misc/pack/Deflater.h>

#include <algorithm>

void ChecksummedStream::Write(const char* buffer, std::size_t& count)
{
    for (std::size_t done = 0; done < count;)
    {
        // With an empty block, 100000 bytes fill one block of 65536, which is written, and leave
        // 34464 waiting for the next call or Commit.
        const std::size_t part = std::min(count - done, BlockSize - m_block.size());
        m_block.insert(m_block.end(), buffer + done, buffer + done + part);
        done += part;
        if (m_block.size() == BlockSize)
            WriteBlock();
    }
}

void ChecksummedStream::WriteBlock()
{
    m_checksum = pack::GetChecksum(m_block.data(), m_block.size(), m_checksum);
    m_file.Write(m_block.data(), m_block.size());
    m_block.clear();
}

void ChecksummedStream::Commit()
{
    WriteBlock();
    m_file.Write(&m_checksum, sizeof m_checksum);
    m_file.Commit();
}

bool HasRightChecksum(const misc::vxstring& path)
{
    std::uint32_t checksum = 0;
    misc::vxStdInputStream file(path);
    const std::uint64_t length = file.GetLength();
    if (length < sizeof checksum)
        return false;
    std::vector<char> block(1 << 20);
    // The last 4 bytes are left out, as they hold the expected value. A file of just 4 bytes skips
    // the loop and passes only if they are 0.
    for (std::uint64_t missing = length - sizeof checksum; missing > 0;)
    {
        std::size_t count = std::min<std::uint64_t>(missing, block.size());
        file.Read(block.data(), count);
        checksum = pack::GetChecksum(block.data(), count, checksum);
        missing -= count;
    }
    std::uint32_t expected = 0;
    std::size_t count = sizeof expected;
    file.Read(reinterpret_cast<char*>(&expected), count);
    return count == sizeof expected && checksum == expected;
}
