#pragma once

#include <cadcam/solids/vxTurningSolidDefinitionParameters.h>

namespace cadcam
{

/// Multiplies the lengths among the dimensions, and leaves the angles as they are.
/// @throws vxcadcamException UnknownHolderInsert for an unknown insert, UnknownHolderType when it has no such holder
[[nodiscard]] HolderDimensions ScaleHolder(const HolderDimensions& dimensions, HolderInsertType insertType,
                                           std::uint32_t holderType, double factor);

} // namespace cadcam
