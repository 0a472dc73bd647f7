#pragma once

#include <rovan/shell/core/Core.h>

namespace shell
{

/// What nothing can hit, as the machine and its job are now, in the user's words: parts that the job brings and the
/// machine lacks, and fixtures that are to be checked and have no mesh.
[[nodiscard]] std::vector<misc::vxstring> DescribeMissingParts(const Core& core);

} // namespace shell
