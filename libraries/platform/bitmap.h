#pragma once

#include <platform/Image.h>

#include <string>

/// For the sources of this folder only.
namespace platform
{

/// A BMP file: two headers of 14 and 40 bytes, and the rows, the lowest first.
/// @param channels 3 or 4, whatever the picture has
[[nodiscard]] std::string EncodeBitmap(const Image& image, int channels);

} // namespace platform
