#pragma once

#include <platform/Image.h>

namespace platform
{

/// Offers the picture to other programs on the screen that DISPLAY names, until something else is copied or this
/// process ends. They get it as PNG or BMP.
/// @returns false when there is no screen, or the picture is empty
bool CopyToClipboard(const Image& image);

} // namespace platform
