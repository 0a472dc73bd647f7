#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <zlib.h>

namespace pack
{

/// Compresses what it is given, piece by piece, into one zlib stream in memory.
class Deflater
{
public:
    /// @param level 1 is the fastest, 9 packs tightest
    /// @throws std::bad_alloc, as do the others
    explicit Deflater(int level);
    Deflater(const Deflater&) = delete;
    Deflater& operator=(const Deflater&) = delete;
    ~Deflater();

    void Add(const void* bytes, std::uint64_t count);

    /// The whole stream. Nothing can be added afterwards.
    [[nodiscard]] std::string Finish();

    /// Of what has been added, both.
    [[nodiscard]] std::uint64_t GetSize() const noexcept { return m_size; }
    [[nodiscard]] std::uint32_t GetChecksum() const noexcept { return m_checksum; }

private:
    void Run(int flush);

    z_stream m_stream{};
    std::array<char, 1 << 16> m_block{};
    std::string m_packed;
    std::uint64_t m_size = 0;
    std::uint32_t m_checksum = 0;
};

/// The CRC-32 of zlib.
[[nodiscard]] std::uint32_t GetChecksum(const void* bytes, std::size_t count, std::uint32_t before = 0) noexcept;

} // namespace pack
