#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// For the sources of this folder only.
namespace platform
{

/// Shows a message box on the X11 screen that DISPLAY names and waits for its answer. Nothing when there is no screen,
/// or when it goes away.
[[nodiscard]] std::optional<int> AskOnScreen(std::u16string_view text, std::u16string_view caption, std::uint32_t type);

/// Breaks a text at its line ends and, where a line is longer than that many units, at a blank or, failing that,
/// anywhere.
[[nodiscard]] std::vector<std::u16string> WrapText(std::u16string_view text, std::size_t width);

} // namespace platform
