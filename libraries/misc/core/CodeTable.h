#pragma once

#include <misc/core/vxstring.h>

#include <algorithm>
#include <cstdint>
#include <span>
#include <string_view>

namespace misc
{

struct CodeText
{
    std::uint32_t code;
    std::u16string_view text;
};

/// The texts that belong to error codes: a constant table of a library, in ascending order of the codes.
class CodeTable
{
public:
    /// Refuses, when the program is compiled, a table that is out of order or names a code twice.
    consteval explicit CodeTable(std::span<const CodeText> entries) : m_entries(entries)
    {
        for (std::size_t index = 1; index < entries.size(); ++index)
            if (entries[index - 1].code >= entries[index].code)
                throw "codes must ascend";
    }

    [[nodiscard]] vxstring GetText(std::uint32_t code, std::u16string_view otherwise = u"Unknown error.") const
    {
        const auto entry = std::ranges::lower_bound(m_entries, code, {}, &CodeText::code);
        return entry != m_entries.end() && entry->code == code ? entry->text : otherwise;
    }

private:
    std::span<const CodeText> m_entries;
};

} // namespace misc
