#pragma once

#include <misc/core/vxstring.h>

namespace rovan
{

/// The path in the capitals in which the disk has it, so that nobody needs to search the folder for it again. What is
/// not on the disk keeps its name.
[[nodiscard]] misc::vxstring GetExactName(const misc::vxstring& path);

/// The full path, which leads to the same file whatever folder the process is in. The file need not exist.
/// @param folder to which a relative path belongs; empty for the current one
[[nodiscard]] misc::vxstring MakeAbsolute(const misc::vxstring& path, const misc::vxstring& folder = {});

} // namespace rovan
