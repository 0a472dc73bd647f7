#pragma once

#include <string>
#include <string_view>
#include <vector>

/// For the sources of this folder only.
namespace platform
{

struct FontKind
{
    bool isFixedWidth = false;
    bool isBold = false;
};

/// The system paths of all that may be a font of this system, those first that suit best.
[[nodiscard]] const std::vector<std::string>& ListFontFiles(const FontKind& kind);

/// The folders that a configuration of the system's fonts names.
/// @param text of its file
/// @param home the user's folder
[[nodiscard]] std::vector<std::string> ListConfiguredFolders(std::string_view text, const std::string& home);

} // namespace platform
