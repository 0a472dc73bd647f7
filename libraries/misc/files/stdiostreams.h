#pragma once

#include <cstddef>
#include <istream>
#include <ostream>

/// Standard streams for code that was written for C files: arguments and results are those of fread, fwrite, fseek,
/// ftell, fflush, ferror, getc and ungetc, with a stream in the file's place.
namespace misc
{

/// The size is not 0.
std::size_t StreamRead(void* buffer, std::size_t size, std::size_t count, std::istream& stream);

/// The count, or 0 when the stream did not take all.
std::size_t StreamWrite(const void* buffer, std::size_t size, std::size_t count, std::ostream& stream);

/// The origin is 0 for the beginning, 1 for the present position, 2 for the end; nothing happens for another one.
/// @returns 1 when the stream has failed, else 0
int StreamSeek(std::ostream& stream, std::streamoff offset, int origin);
std::streamoff StreamTell(std::ostream& stream);
int StreamFlush(std::ostream& stream);
int StreamError(const std::ios& stream);
int StreamGetChar(std::istream& stream);
int StreamUngetChar(int character, std::istream& stream);

} // namespace misc
