#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

#include <cstdio>
#include <fstream>

/// The standard library's files under the component's paths. Only regular files are opened to be read.
namespace misc
{

/// Null when the file can't be opened. The mode is that of fopen, "rb" for example.
[[nodiscard]] std::FILE* OpenFile(const vxstring& path, const char* mode);

/// Whether the stream is open is for the caller to ask.
[[nodiscard]] vxAutoPointer<std::ifstream> MakeInputFileStream(const vxstring& path, std::ios_base::openmode mode);
[[nodiscard]] vxAutoPointer<std::ofstream> MakeOutputFileStream(const vxstring& path, std::ios_base::openmode mode);

} // namespace misc
