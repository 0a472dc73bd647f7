#pragma once

#include <platform/export.h>

#include <cstdio>
#include <streambuf>

namespace misc
{

/// Reading by the means of C and of C++ in turn.
struct ROVAN_API vxStdCIStream
{
    /// Reads an open C file as a standard stream. The C library's buffer is the only one, so file and stream can be
    /// used in turn; they have one position.
    class ROVAN_API MemoryBuffer : public std::streambuf
    {
    public:
        /// @param closes whether the destructor closes the file
        MemoryBuffer(std::FILE* file, bool closes) noexcept : m_file(file), m_closes(closes) {}
        MemoryBuffer(const MemoryBuffer&) = delete;
        MemoryBuffer& operator=(const MemoryBuffer&) = delete;
        ~MemoryBuffer() override;

    protected:
        int_type pbackfail(int_type character) override;
        std::streamsize showmanyc() override;
        int_type underflow() override;
        int_type uflow() override;
        std::streamsize xsgetn(char* buffer, std::streamsize count) override;
        pos_type seekoff(off_type offset, std::ios_base::seekdir direction, std::ios_base::openmode which) override;
        pos_type seekpos(pos_type position, std::ios_base::openmode which) override;

        [[nodiscard]] std::FILE* GetFile() const noexcept { return m_file; }

    private:
        std::FILE* m_file;
        bool m_closes;
    };
};

} // namespace misc
