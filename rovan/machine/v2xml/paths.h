#pragma once

#include <misc/core/vxstring.h>

namespace rovan
{

/// Whether there are two files of these names, and not one that can be reached by both.
[[nodiscard]] bool AreDifferentFiles(const misc::vxstring& first, const misc::vxstring& second);

/// A full path without "." and "..". The file need not exist.
/// @param folder to which a relative path belongs
[[nodiscard]] misc::vxstring MakeAbsolute(const misc::vxstring& path, const misc::vxstring& folder);

} // namespace rovan
