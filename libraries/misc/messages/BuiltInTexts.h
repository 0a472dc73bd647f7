#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>
#include <span>
#include <string_view>

namespace misc
{

/// One section of the English message texts, in the form of the text resource file: a line `[Section]`, then lines
/// such as `5206 "text"`.
struct BuiltInTextFile
{
    /// The section's name.
    std::u16string_view name;
    std::u16string_view content;
};

/// All files of the folder `texts`, which are compiled in, ordered by name.
[[nodiscard]] std::span<const BuiltInTextFile> GetBuiltInTextFiles();

/// The English text of a message; null when none is built in. The case of the section doesn't matter: there are two
/// ways to ask for that of the toolpath.
[[nodiscard]] const vxstring* FindBuiltInText(const vxstring& section, std::uint32_t number);

} // namespace misc
