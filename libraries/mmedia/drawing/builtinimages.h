#pragma once

#include <platform/Image.h>

#include <string_view>

namespace mmedia
{

/// An image that is always there, for who has no resource of that name. Empty for other names.
[[nodiscard]] platform::Image MakeBuiltInImage(std::u16string_view name);

} // namespace mmedia
