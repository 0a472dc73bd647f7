#pragma once

#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>

#include <optional>

namespace cadcam
{

/// The outlines of any tool; nothing for generic and sawing tools, freely drawn turning tools and wires with a
/// flag, which have none.
/// @throws misc::vxException "vxToolProfileContourExtractor: not implemented yet" for turning inserts, optic diamonds
/// and speed shapes; what vxRevolvedToolApproximation raises
[[nodiscard]] std::optional<vxRevolvedToolApproximation> ApproximateTool(const vxTool& tool,
                                                                         const OutlinePrecision& precision = {});

} // namespace cadcam
