#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>
#include <memory>

namespace misc
{

/// Reads a large file from front to back while a thread of its own reads ahead, so that the disk works while the
/// caller computes. For one caller thread.
class ROVAN_API vxBufferedBinaryIFStream
{
public:
    /// Sizes are in bytes. The buffer is rounded up to whole pages, but holds no more of them than the file.
    /// @throws vxException when the file can't be opened or a size makes no sense
    vxBufferedBinaryIFStream(const vxstring& fileName, std::uint64_t bufferSize, std::uint64_t pageSize);
    vxBufferedBinaryIFStream(const vxBufferedBinaryIFStream&) = delete;
    vxBufferedBinaryIFStream& operator=(const vxBufferedBinaryIFStream&) = delete;
    ~vxBufferedBinaryIFStream();

    /// Waits for the bytes and returns how many there were: fewer than asked for only at the end that the file had
    /// when it was opened.
    /// @throws vxmiscException UnexpectedEndOfInput when the file can't be read so far any more
    std::size_t Read(void* destination, std::size_t count);

private:
    class Data;
    std::unique_ptr<Data> m_data;
};

} // namespace misc
