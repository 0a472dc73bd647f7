#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>
#include <map>

namespace misc
{

/// Texts by the number of their message, in sections.
using MessageTexts = std::map<vxstring, std::map<std::uint32_t, vxstring>>;

/// Null when there is no such message.
[[nodiscard]] const vxstring* FindText(const MessageTexts& texts, const vxstring& section, std::uint32_t number);

/// Reads a text resource file line by line:
///
///     ( a comment
///     [ErrorMessages]
///     5206 "The operation %s is not in the program."
///
/// Double quotes keep blanks and full stops together; a text can't hold one itself. A later text replaces an earlier
/// one of the same number, and messages before the first section belong to a section called " ".
class MessageTextReader
{
public:
    enum class Menus
    {
        None,
        Skipped ///< blocks from `menu 4 {` to a line that ends in "}" hold no messages
    };

    /// The texts are added to those that are there. The file name is for errors only.
    MessageTextReader(MessageTexts& texts, vxstring fileName, Menus menus);

    /// @throws vxException with file, line number and line when the line is neither of the above
    void ReadLine(vxstring line);

private:
    void Read(const vxstring& line);
    [[nodiscard]] bool SkipMenu(const vxstring& line);

    MessageTexts& m_texts;
    vxstring m_fileName;
    Menus m_menus;
    std::uint32_t m_lineNumber = 0;
    std::uint32_t m_openMenu = 0; ///< 0 outside of menus
    vxstring m_section = u" ";
};

} // namespace misc
