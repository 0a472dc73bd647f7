#include <misc/pack/PackageReader.h>

#include <algorithm>
#include <array>
#include <new>
#include <stdexcept>
#include <zlib.h>

namespace pack
{
namespace
{

void Require(bool condition)
{
    if (!condition)
        throw std::runtime_error("damaged package");
}

using Block = std::array<Bytef, 1 << 16>;

/// Bytes on their way: how many there have been, and their checksum.
class Counter
{
public:
    void Add(const Bytef* bytes, std::size_t count)
    {
        m_size += count;
        m_checksum = crc32_z(m_checksum, bytes, count);
    }
    [[nodiscard]] std::uint64_t GetSize() const noexcept { return m_size; }
    [[nodiscard]] bool Has(std::uint32_t size, std::uint32_t checksum) const noexcept
    {
        return m_size == size && m_checksum == checksum;
    }

private:
    std::uint64_t m_size = 0;
    uLong m_checksum = 0;
};

class Inflater
{
public:
    explicit Inflater(const PackageReader::Target& target) : m_target(target)
    {
        if (inflateInit(&m_stream) != Z_OK)
            throw std::bad_alloc();
    }
    Inflater(const Inflater&) = delete;
    Inflater& operator=(const Inflater&) = delete;
    ~Inflater() { inflateEnd(&m_stream); }

    /// Hands on what the bytes hold, and gives up when it becomes more than that altogether.
    void Add(Bytef* bytes, std::size_t count, std::uint32_t mostBytes)
    {
        m_stream.next_in = bytes;
        m_stream.avail_in = static_cast<uInt>(count);
        while (m_stream.avail_in > 0)
        {
            Require(!m_isAtEnd);
            Run();
            Require(m_counter.GetSize() <= mostBytes);
        }
    }

    [[nodiscard]] bool HasAll(const PackageRecord& record) const noexcept
    {
        return m_isAtEnd && m_counter.Has(record.size, record.checksum);
    }

private:
    void Run()
    {
        do
        {
            m_stream.next_out = m_block.data();
            m_stream.avail_out = static_cast<uInt>(m_block.size());
            const int state = inflate(&m_stream, Z_NO_FLUSH);
            Require(state == Z_OK || state == Z_STREAM_END || state == Z_BUF_ERROR);
            m_isAtEnd = state == Z_STREAM_END;
            const std::size_t count = m_block.size() - m_stream.avail_out;
            m_counter.Add(m_block.data(), count);
            m_target({reinterpret_cast<const char*>(m_block.data()), count});
        } while (m_stream.avail_out == 0 && !m_isAtEnd);
    }

    const PackageReader::Target& m_target;
    z_stream m_stream{};
    Block m_block{};
    Counter m_counter;
    bool m_isAtEnd = false;
};

} // namespace

PackageReader::PackageReader(std::istream& stream) : m_stream(stream)
{
    const auto streamSize = static_cast<std::uint64_t>(std::streamoff{m_stream.seekg(0, std::ios_base::end).tellg()});
    Require(m_stream && streamSize >= sizeof(PackageHeader) + sizeof(PackageTrailer));
    m_stream.seekg(-std::streamoff{sizeof(PackageTrailer)}, std::ios_base::end);
    const auto trailer = Read<PackageTrailer>();
    Require(trailer.mark == PackageTrailer().mark && trailer.packageSize <= streamSize);
    m_start = streamSize - trailer.packageSize;
    Seek(0);
    const auto header = Read<PackageHeader>();
    Require(header.mark == PackageHeader().mark);
    ReadDirectory(header, trailer.packageSize);
}

/// Believes no number before the bytes for it are there.
void PackageReader::ReadDirectory(const PackageHeader& header, std::uint64_t packageSize)
{
    const std::uint64_t recordsSize = header.entryCount * std::uint64_t{sizeof(PackageRecord)};
    const std::uint64_t namesOffset = header.directoryOffset + recordsSize;
    Require(namesOffset + sizeof(PackageTrailer) <= packageSize);

    Seek(header.directoryOffset);
    std::uint64_t dataOffset = sizeof(PackageHeader);
    std::uint64_t nextNameOffset = namesOffset;
    for (std::uint32_t count = header.entryCount; count > 0; --count)
    {
        const auto record = Read<PackageRecord>();
        Require(record.offset == dataOffset);
        dataOffset += record.packedSize;
        nextNameOffset += record.nameLength * sizeof(char16_t);
        m_entries.push_back({.name = {}, .record = record});
    }
    Require(dataOffset == header.directoryOffset && nextNameOffset + sizeof(PackageTrailer) == packageSize);

    for (PackageEntry& entry : m_entries)
    {
        entry.name.resize(entry.record.nameLength);
        Read(entry.name.data(), entry.name.size() * sizeof(char16_t));
    }
}

void PackageReader::Extract(const PackageEntry& entry, const Target& target)
{
    const PackageRecord& record = entry.record;
    Seek(record.offset);
    Inflater inflater(target);
    Counter packed;
    Block block{};
    for (std::size_t missing = record.packedSize; missing > 0;)
    {
        const std::size_t count = std::min(missing, block.size());
        Read(block.data(), count);
        packed.Add(block.data(), count);
        inflater.Add(block.data(), count, record.size);
        missing -= count;
    }
    Require(packed.Has(record.packedSize, record.packedChecksum) && inflater.HasAll(record));
}

void PackageReader::Seek(std::uint64_t offset)
{
    m_stream.seekg(static_cast<std::streamoff>(m_start + offset));
}

void PackageReader::Read(void* buffer, std::size_t count)
{
    m_stream.read(static_cast<char*>(buffer), static_cast<std::streamsize>(count));
    Require(m_stream.good());
}

template <class T>
T PackageReader::Read()
{
    T value;
    Read(&value, sizeof value);
    return value;
}

} // namespace pack
