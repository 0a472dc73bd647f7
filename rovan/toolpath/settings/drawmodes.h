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

/// The machine's rotary axes that a mode is about. Machines that lack one don't have the mode.
enum class RotaryAxes : std::uint8_t
{
    None,
    First,
    Second,
    Both
};

/// What tells the colour of a point.
enum class ColourSource : std::uint8_t
{
    Colouring,     ///< its own, as ColourToolpaths has made it
    Interferences, ///< what has touched there, which the simulation finds out as it runs
    Feeds
};

struct DrawMode
{
    std::u16string_view schemeName; ///< also the key in ini files
    ValueKind kind;
    std::uint32_t caption;              ///< a text of the section "Toolpath", into which the names of the axes go
    std::u16string_view defaultEntries; ///< value, red, green, blue, and so on
    RotaryAxes axes = RotaryAxes::None;
    ColourSource colourSource = ColourSource::Colouring;
    bool hasThickLines = false; ///< and thick points, where something stands out

    /// Whether something is measured, to which the values of the colours can be fitted.
    [[nodiscard]] bool IsAdjustable() const noexcept { return kind == ValueKind::Real; }
};

extern const std::array<DrawMode, 22> drawModes;

[[nodiscard]] inline bool IsDrawMode(vxToolpathColorScheme::ToolpathDrawModes mode) noexcept
{
    return static_cast<std::uint32_t>(mode) < drawModes.size();
}

/// @throws vxRovanToolpathExceptionHandler "Draw mode not defined" for other numbers
[[nodiscard]] const DrawMode& GetDrawMode(vxToolpathColorScheme::ToolpathDrawModes mode);

} // namespace tpgraphic
