#pragma once

#include <rovan/toolpath/settings/vxToolpathGraphicIniParams.h>

#include <set>
#include <span>

/// Which colours tools and operations have, by their numbers.
namespace tpgraphic
{

/// Gives these numbers colours, and no others: in their order those that the mode has, and where these run out, the
/// ones that are built in.
/// @param mode Toolnumber or Operationnumber
void SetNumbers(vxToolpathGraphicIniParams& settings, vxToolpathColorScheme::ToolpathDrawModes mode,
                const std::set<std::uint32_t>& numbers);

/// Leaves only the first colours, with the values that they have.
/// @returns false when there aren't as many; then nothing changes
bool KeepFirst(vxToolpathGraphicIniParams& settings, vxToolpathColorScheme::ToolpathDrawModes mode, std::size_t count);

/// Leaves as many colours as there are operations, with the values that they have. When there are too few, all begin
/// anew with those that are built in.
/// @param numbers of the loaded operations in their order
void FitToOperations(vxToolpathGraphicIniParams& settings, std::span<const std::uint32_t> numbers);

/// The scheme takes the place of the one with the same mode. One without a mode is left out.
void SetScheme(vxToolpathGraphicIniParams& settings, const vxToolpathColorScheme& scheme);

} // namespace tpgraphic
