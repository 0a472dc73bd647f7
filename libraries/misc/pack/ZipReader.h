#pragma once

#include <misc/core/vxstring.h>
#include <misc/pack/ZipFormat.h>

#include <map>
#include <string>
#include <string_view>

namespace pack
{

/// Reads a zip archive, whoever has packed it. Damage and what ZipFormat.h leaves out raise misc::vxException with
/// code 0.
class ZipReader
{
public:
    /// @param archive must live longer than the reader
    explicit ZipReader(std::string_view archive);

    [[nodiscard]] bool Has(const misc::vxstring& name) const { return m_entries.contains(name); }

    /// @throws misc::vxException also when there is no such entry
    [[nodiscard]] std::string Read(const misc::vxstring& name) const;

private:
    struct Entry
    {
        zip::EntryFields fields;
        std::uint32_t offset;
    };

    std::string_view m_archive;
    std::map<misc::vxstring, Entry> m_entries;
};

} // namespace pack
