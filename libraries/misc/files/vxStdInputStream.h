#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>
#include <misc/files/vxBinInputStream.h>

#include <algorithm>
#include <istream>
#include <vector>

namespace misc
{

/// Reads the bytes of a file or of a standard stream.
class ROVAN_API vxStdInputStream final : public vxBinInputStream
{
public:
    /// @throws vxmiscException CantLoadFile when the file can't be opened
    explicit vxStdInputStream(const vxstring& fileName);

    /// Opens in silence: that a file can't be opened shows at the first Read.
    vxStdInputStream(const vxstring& fileName, std::ios_base::openmode mode);

    /// The stream stays the caller's. It is read ahead, so its own position tells nothing.
    explicit vxStdInputStream(std::istream* source);

    /// @throws vxmiscException UnexpectedEndOfInput when not a single byte is left
    using vxBinInputStream::Read;
    void Read(char* buffer, std::size_t& count) override
    {
        if (count > m_end - m_next)
        {
            ReadAcrossBlocks(buffer, count);
            return;
        }
        std::copy_n(m_block.data() + m_next, count, buffer);
        m_next += count;
    }
    [[nodiscard]] void* GetStreamBuffer() override { return m_source->rdbuf(); }
    [[nodiscard]] std::uint64_t GetLength() override;

private:
    void ReadAcrossBlocks(char* buffer, std::size_t& count);
    std::size_t Fetch(char* buffer, std::size_t count);

    vxAutoPointer<std::istream> m_source;
    std::vector<char> m_block;
    std::size_t m_next = 0; ///< in the block: the first byte that nobody has taken
    std::size_t m_end = 0;  ///< in the block: behind its last byte
};

} // namespace misc
