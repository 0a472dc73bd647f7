#pragma once

#include <misc/files/vxReplacingOutputStream.h>

#include <cstdint>
#include <vector>

/// Writes a file whose last 4 bytes are the checksum of all others.
class ChecksummedStream final : public misc::vxBinOutputStream
{
public:
    explicit ChecksummedStream(const misc::vxstring& path) : m_file(path) { m_block.reserve(BlockSize); }

    void Write(const char* buffer, std::size_t& count) override;

    /// Adds the checksum, and puts the file in the place of the old one.
    void Commit();

private:
    static constexpr std::size_t BlockSize = 1 << 16;

    void WriteBlock();

    misc::vxReplacingOutputStream m_file;
    std::vector<char> m_block;
    std::uint32_t m_checksum = 0;
};

/// Whether the file ends in its checksum.
[[nodiscard]] bool HasRightChecksum(const misc::vxstring& path);
