#pragma once

#include <rovan/tools/DescribedSimulation.h>

#include <misc/core/vxstring.h>

#include <optional>

namespace externalTools
{

/// What an external tool is told in the place of a text such as "%mode%". Pictures and reports are made for it, in
/// files that only this user can read.
/// @returns nothing for an unknown placeholder
/// @throws whatever keeps them from being made
[[nodiscard]] std::optional<misc::vxstring> FillPlaceholder(const misc::vxstring& placeholder,
                                                            const DescribedSimulation& simulation);

} // namespace externalTools
