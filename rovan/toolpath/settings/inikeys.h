#pragma once

#include <rovan/toolpath/settings/ToolpathSettings.h>

#include <span>

/// The plain settings in an ini file. Names are as files have them, misspelt ones too.
namespace tpgraphic
{

struct IniKey
{
    std::u16string_view name;
    std::u16string_view defaultText; ///< what a file without the key says
    /// Makes a setting of any text, however little sense it makes.
    void (*read)(ToolpathSettings& settings, const misc::vxstring& text, std::u16string_view defaultText);
    /// Null for what files can say and never get.
    misc::vxstring (*write)(const ToolpathSettings& settings);
};

/// In the order in which they are read and written: the tip of the tool takes parts of its colour from the axis.
extern const std::span<const IniKey> iniKeys;

} // namespace tpgraphic
