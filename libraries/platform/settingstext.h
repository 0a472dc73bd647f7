#pragma once

#include <platform/SettingsSection.h>

#include <string>
#include <string_view>

/// The settings as text in UTF-8, with a line each for a section, named by its whole path, and for each of its values:
///
///     rovan settings 1
///     ["Software\VX\Viewer"]
///     "Title" = "100%0025 zoom"
///     "Zoom" = 100
///     "Near" = hex 0000803f
///     end
namespace platform
{

[[nodiscard]] std::string FormatSettings(const SettingsSection& root);

/// @throws std::system_error for bytes that FormatSettings would not have written; none at all are no settings
[[nodiscard]] SettingsSection ParseSettings(std::string_view bytes);

} // namespace platform
