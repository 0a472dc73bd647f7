#pragma once

#include <misc/core/vxstring.h>

#include <vector>

/// Names of objects in one attribute, with commas between them. A name that holds a comma or a double quote stands in
/// quotes, and its own quotes are doubled: `table,"5"" chuck"`.
namespace rovan
{

/// Empty pieces are left out. A quote without a partner reaches to the end.
[[nodiscard]] std::vector<misc::vxstring> SplitNames(std::u16string_view text);

[[nodiscard]] misc::vxstring JoinNames(const std::vector<misc::vxstring>& names);

} // namespace rovan
