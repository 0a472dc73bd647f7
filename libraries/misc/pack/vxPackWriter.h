#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>
#include <misc/pack/PackageFormat.h>

#include <ostream>
#include <string>
#include <string_view>
#include <vector>

namespace pack
{

/// Writes a package of files into a stream, from its present position on. PackageFormat.h tells how it lies there.
///
/// What fails raises misc::vxException with code 0, also what the format can't hold: the whole package has less than
/// 4 GiB, and so has each file.
class vxPackWriter
{
public:
    explicit vxPackWriter(misc::vxAutoPointer<std::ostream> stream);
    vxPackWriter(const vxPackWriter&) = delete;
    vxPackWriter& operator=(const vxPackWriter&) = delete;

    /// Closes the package, but can't tell when that fails.
    ~vxPackWriter();

    /// A name that is taken already stays as it is, and nothing is added.
    void AddFile(const misc::vxstring& name, const misc::vxstring& path);
    void AddData(const misc::vxstring& name, const void* data, std::uint64_t size);

    /// Only now there is a package. The stream stands at its end and belongs to the caller again.
    void Close();

private:
    struct Entry
    {
        misc::vxstring name;
        PackageRecord record;
    };

    [[nodiscard]] bool HasEntry(const misc::vxstring& name) const;
    template <class Feed>
    void AddEntry(const misc::vxstring& name, Feed feed);
    template <class Step>
    void Do(const Step& step);
    void Write(const void* bytes, std::size_t count);
    [[noreturn]] static void Fail(std::u16string_view operation, std::u16string_view message);

    misc::vxAutoPointer<std::ostream> m_stream; ///< null once closed
    std::ostream::pos_type m_start;
    std::uint32_t m_dataOffset = sizeof(PackageHeader);
    std::uint64_t m_directorySize = sizeof(PackageTrailer); ///< all that follows the data
    std::vector<Entry> m_entries;
};

} // namespace pack
