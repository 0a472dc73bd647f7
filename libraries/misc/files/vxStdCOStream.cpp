/*
 * Hands blocks to fwrite and flushes by fflush, whose 0 or EOF serves as the result of sync.
 */
#include <misc/files/vxStdCOStream.h>

namespace misc
{

std::streamsize vxStdCOStream::MemoryBuffer::xsputn(const char* bytes, std::streamsize count)
{
    return static_cast<std::streamsize>(std::fwrite(bytes, 1, static_cast<std::size_t>(count), GetFile()));
}

int vxStdCOStream::MemoryBuffer::sync()
{
    return std::fflush(GetFile());
}

} // namespace misc
