/*
 * Forwards each streambuf operation to the C library. No get area is ever set, so each read comes
 * to these overrides and the FILE keeps the only position.
 */
#include <misc/files/vxStdCIStream.h>

namespace misc
{

vxStdCIStream::MemoryBuffer::~MemoryBuffer()
{
    if (m_closes)
        std::fclose(m_file);
}

auto vxStdCIStream::MemoryBuffer::pbackfail(int_type character) -> int_type
{
    // Putting back EOF, which is what sungetc leads to here, fails and changes nothing.
    return std::ungetc(character, m_file);
}

std::streamsize vxStdCIStream::MemoryBuffer::showmanyc()
{
    // -1 promises that nothing follows; 0 only says that the number is unknown.
    return std::feof(m_file) != 0 ? -1 : 0;
}

auto vxStdCIStream::MemoryBuffer::underflow() -> int_type
{
    return std::ungetc(std::getc(m_file), m_file); // the end of the file can't be put back and comes out as itself
}

// The inherited version would advance the pointer of a get area, and there is none.
auto vxStdCIStream::MemoryBuffer::uflow() -> int_type
{
    return std::getc(m_file);
}

std::streamsize vxStdCIStream::MemoryBuffer::xsgetn(char* buffer, std::streamsize count)
{
    return static_cast<std::streamsize>(std::fread(buffer, 1, static_cast<std::size_t>(count), m_file));
}

auto vxStdCIStream::MemoryBuffer::seekoff(off_type offset, std::ios_base::seekdir direction, std::ios_base::openmode)
    -> pos_type
{
    int origin = 0;
    switch (direction)
    {
    case std::ios_base::beg:
        origin = SEEK_SET;
        break;
    case std::ios_base::cur:
        origin = SEEK_CUR;
        break;
    case std::ios_base::end:
        origin = SEEK_END;
        break;
    default:
        return pos_type(off_type(-1));
    }
    // fseek also clears the end flag, so reading can go on after a seek.
    return std::fseek(m_file, offset, origin) == 0 ? pos_type(std::ftell(m_file)) : pos_type(off_type(-1));
}

auto vxStdCIStream::MemoryBuffer::seekpos(pos_type position, std::ios_base::openmode which) -> pos_type
{
    return seekoff(position, std::ios_base::beg, which);
}

} // namespace misc
