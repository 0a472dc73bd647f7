#pragma once

#include <rovan/toolpath/settings/vxToolpathColorScheme.h>

#include <array>
#include <string_view>

/// What belongs to each way of colouring a toolpath.
namespace tpgraphic
{

enum class ValueKind : std::uint8_t
{
    Integer,
    Real,
    Name
};

struct DrawMode
{
    std::u16string_view schemeName; ///< also the key in ini files
    ValueKind kind;
    std::u16string_view defaultEntries; ///< value, red, green, blue, and so on
};

extern const std::array<DrawMode, 22> drawModes;

[[nodiscard]] inline bool IsDrawMode(vxToolpathColorScheme::ToolpathDrawModes mode) noexcept
{
    return static_cast<std::uint32_t>(mode) < drawModes.size();
}

/// @throws vxRovanToolpathExceptionHandler "Draw mode not defined" for other numbers
[[nodiscard]] const DrawMode& GetDrawMode(vxToolpathColorScheme::ToolpathDrawModes mode);

} // namespace tpgraphic
