#pragma once

#include <string>

/// For the sources of this folder only.
namespace platform
{

struct FontKind
{
    bool isFixedWidth = false;
    bool isBold = false;
};

/// The system path of the best font file that is installed.
/// @throws std::system_error when there is none
[[nodiscard]] const std::string& FindFontFile(const FontKind& kind);

} // namespace platform
