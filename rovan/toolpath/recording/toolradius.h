#pragma once

#include <rovan/machine/model/mkdHeldTool.h>

#include <optional>

namespace tpgraphic
{

/// How far the centre of the tool lies above its tip, in the units of the machine: not always half the diameter.
/// Nothing for saws that are drawn freely, and for turning inserts.
[[nodiscard]] std::optional<float> FindToolRadius(const rovan::mkdHeldTool& holder);

} // namespace tpgraphic
