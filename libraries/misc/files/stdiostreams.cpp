/*
 * Gives C++ streams calls and results in the manner of C's file functions, so that their state
 * shows as item counts, zero or EOF.
 */
#include <misc/files/stdiostreams.h>

namespace misc
{

std::size_t StreamRead(void* buffer, std::size_t size, std::size_t count, std::istream& stream)
{
    stream.read(static_cast<char*>(buffer), static_cast<std::streamsize>(size * count));
    // Only whole items count: 10 bytes at a size of 4 give 2, though all 10 are consumed. The size
    // must not be 0.
    return static_cast<std::size_t>(stream.gcount()) / size;
}

std::size_t StreamWrite(const void* buffer, std::size_t size, std::size_t count, std::ostream& stream)
{
    return stream.write(static_cast<const char*>(buffer), static_cast<std::streamsize>(size * count)) ? count : 0;
}

int StreamSeek(std::ostream& stream, std::streamoff offset, int origin)
{
    constexpr std::ios_base::seekdir Origins[] = {std::ios_base::beg, std::ios_base::cur, std::ios_base::end};
    if (origin < 0 || origin > 2)
        return 0;
    return stream.seekp(offset, Origins[origin]) ? 0 : 1;
}

std::streamoff StreamTell(std::ostream& stream)
{
    return stream.tellp();
}

int StreamFlush(std::ostream& stream)
{
    return stream.flush() ? 0 : EOF;
}

int StreamError(const std::ios& stream)
{
    // Reaching the end sets eofbit and failbit but not badbit, so it is no error here.
    return stream.bad() ? 1 : 0;
}

int StreamGetChar(std::istream& stream)
{
    // Bytes come as 0 to 255, which keeps 0xFF apart from EOF.
    return stream.get();
}

int StreamUngetChar(int character, std::istream& stream)
{
    return stream.putback(static_cast<char>(character)) ? character : EOF;
}

} // namespace misc
