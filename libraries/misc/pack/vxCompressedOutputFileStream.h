#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/files/vxBinOutputStream.h>

#include <cstdint>
#include <cstdio>
#include <memory>
#include <ostream>

namespace pack
{

/// Compresses all that is written to it. What fails raises misc::vxException with code 0.
class vxCompressedOutputFileStream final : public misc::vxBinOutputStream
{
public:
    enum class Method : std::uint32_t
    {
        Bzip2 = 1, ///< as vxCompressedFile reads it; the file must be able to seek
        Zlib = 2   ///< "ZLIB", the compressed and the original length in 4 bytes each, and one zlib stream: up to 4 GiB
    };

    /// Writes into an open C file, from its present position on.
    /// @param closes whether the file is closed in the end
    vxCompressedOutputFileStream(std::FILE* file, Method method, bool closes);
    vxCompressedOutputFileStream(const vxCompressedOutputFileStream&) = delete;
    vxCompressedOutputFileStream& operator=(const vxCompressedOutputFileStream&) = delete;

    /// Closes, but can't tell when that fails.
    ~vxCompressedOutputFileStream() override;

    /// Goes on in another stream, after Close. misc::Borrow keeps it the caller's.
    void Open(misc::vxAutoPointer<std::ostream> target, Method method);

    using vxBinOutputStream::Write;
    void Write(const char* buffer, std::size_t& count) override;

    /// Only now everything has been written.
    void Close();

private:
    class Writer;
    class BZIPWriter;
    class ZLIBWriter;

    std::unique_ptr<Writer> m_writer; ///< null once closed
};

} // namespace pack
