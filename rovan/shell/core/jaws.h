#pragma once

#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>
#include <cadcam/posted/vxRovanComplexMoveData.h>

#include <algorithm>

namespace shell
{

/// Whether jaws close or open at the move.
[[nodiscard]] inline bool ChangesJaws(const vxEnrichedPostedMove& move)
{
    return std::ranges::any_of(move.GetExtendedAttributes(),
                               [](const auto& attribute)
                               { return dynamic_cast<const vxChuckJawsStateChangeAttribute*>(attribute.Get()); });
}

} // namespace shell
