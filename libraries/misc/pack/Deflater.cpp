#include <misc/pack/Deflater.h>

#include <algorithm>
#include <new>
#include <utility>

namespace pack
{

std::uint32_t GetChecksum(const void* bytes, std::size_t count, std::uint32_t before) noexcept
{
    return static_cast<std::uint32_t>(crc32_z(before, static_cast<const Bytef*>(bytes), count));
}

Deflater::Deflater(int level)
{
    if (deflateInit(&m_stream, level) != Z_OK)
        throw std::bad_alloc(); // there is nothing else that it could lack
}

Deflater::~Deflater()
{
    deflateEnd(&m_stream);
}

void Deflater::Add(const void* bytes, std::uint64_t count)
{
    m_checksum = pack::GetChecksum(bytes, count, m_checksum);
    m_size += count;
    constexpr std::uint64_t MostAtOnce = 1 << 30;
    for (auto* next = static_cast<const Bytef*>(bytes); count > 0;)
    {
        const std::uint64_t part = std::min(count, MostAtOnce);
        m_stream.next_in = const_cast<Bytef*>(next); // zlib leaves it as it is
        m_stream.avail_in = static_cast<uInt>(part);
        Run(Z_NO_FLUSH);
        next += part;
        count -= part;
    }
}

std::string Deflater::Finish()
{
    Run(Z_FINISH);
    return std::move(m_packed);
}

void Deflater::Run(int flush)
{
    do
    {
        m_stream.next_out = reinterpret_cast<Bytef*>(m_block.data());
        m_stream.avail_out = static_cast<uInt>(m_block.size());
        deflate(&m_stream, flush);
        m_packed.append(m_block.data(), m_block.size() - m_stream.avail_out);
    } while (m_stream.avail_out == 0);
}

} // namespace pack
