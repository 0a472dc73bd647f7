#pragma once

#include <misc/files/vxStdCIStream.h>

#include <ostream>

namespace misc
{

/// Writes into a C file that is open for it. It takes blocks and texts; to put a single character sets the bad state.
class ROVAN_API vxStdCOStream final : public std::ostream
{
public:
    class ROVAN_API MemoryBuffer final : public vxStdCIStream::MemoryBuffer
    {
    public:
        using vxStdCIStream::MemoryBuffer::MemoryBuffer;

    protected:
        std::streamsize xsputn(const char* bytes, std::streamsize count) override;
        int sync() override;
    };

    /// @param closes whether the destructor closes the file; flush first, for only that tells of a failure
    vxStdCOStream(std::FILE* file, bool closes) : std::ostream(nullptr), m_buffer(file, closes) { rdbuf(&m_buffer); }

private:
    MemoryBuffer m_buffer;
};

} // namespace misc
