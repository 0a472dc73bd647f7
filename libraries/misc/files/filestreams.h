#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxException.h>
#include <misc/core/vxstring.h>

#include <cerrno>
#include <cstdio>
#include <fstream>
#include <system_error>

/// The standard library's files under the component's paths. Only regular files are opened to be read.
namespace misc
{

/// Null when the file can't be opened. The mode is that of fopen, "rb" for example.
[[nodiscard]] std::FILE* OpenFile(const vxstring& path, const char* mode);

/// Whether the stream is open is for the caller to ask.
[[nodiscard]] vxAutoPointer<std::ifstream> MakeInputFileStream(const vxstring& path, std::ios_base::openmode mode);
[[nodiscard]] vxAutoPointer<std::ofstream> MakeOutputFileStream(const vxstring& path, std::ios_base::openmode mode);

/// Does something with a stream of the standard library, which itself doesn't tell why it fails.
/// @param step returns whether all has gone well
/// @throws error, with the system's reason as its history
template <class Step, class Error>
void RequireOfStream(const Step& step, Error error)
{
    errno = 0;
    if (step())
        return;
    if (const int reason = errno; reason != 0)
        error.AddToHistory({{0, std::generic_category().message(reason)}});
    throw error;
}

} // namespace misc
