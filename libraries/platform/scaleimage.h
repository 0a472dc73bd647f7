#pragma once

#include <platform/Image.h>

namespace platform
{

/// Smoothly, whether it shrinks or grows. Neither size may be empty.
[[nodiscard]] Image ScaleImage(const Image& image, const PixelSize& size);

} // namespace platform
