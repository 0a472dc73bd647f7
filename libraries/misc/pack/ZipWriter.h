#pragma once

#include <misc/core/vxstring.h>
#include <misc/files/vxBinOutputStream.h>

#include <cstdint>
#include <string>
#include <string_view>

namespace pack
{

/// Writes a zip archive, which people can open on every system. For packages that only we read, vxPackWriter.
///
/// What the archive can't hold raises misc::vxException with code 0: all of it has less than 4 GiB, in less than 65536
/// entries.
class ZipWriter
{
public:
    /// The stream must live longer. The archive begins with its first byte.
    explicit ZipWriter(misc::vxBinOutputStream& stream) : m_stream(stream) {}

    /// @param name with "/" behind the names of folders; the caller sees to it that there is no other one of that name
    void Add(const misc::vxstring& name, std::string_view content);

    /// Only now there is an archive.
    void Finish();

private:
    void Write(const void* bytes, std::size_t count);

    misc::vxBinOutputStream& m_stream;
    std::uint64_t m_size = 0; ///< of what has been written
    std::uint32_t m_entryCount = 0;
    std::string m_directory;
};

} // namespace pack
