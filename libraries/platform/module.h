#pragma once

#include <string_view>

namespace platform
{

/// Finds a function of a shared library, which stays loaded from then on.
/// @param path the full one: nothing is looked for elsewhere
/// @returns null when the library has no such function
/// @throws std::system_error when the library can't be loaded
[[nodiscard]] void* LoadFunction(std::u16string_view path, const char* name);

} // namespace platform
