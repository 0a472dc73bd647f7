#pragma once

#include <rovan/toolpath/data/vxToolPathGraphic.h>

namespace rovan
{

/// Takes over what somebody has marked in another toolpath of the same way: contacts, near misses, and what is free of
/// them. The target keeps its own marks where the source has none.
/// @returns false, and nothing happens, unless both have as many points in each operation
bool CopyCollisionInfo(vxToolPathGraphic<float>& target, const vxToolPathGraphic<float>& source);

} // namespace rovan
