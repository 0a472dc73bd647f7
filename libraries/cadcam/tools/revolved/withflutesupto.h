#pragma once

#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

#include <algorithm>

namespace cadcam
{

/// The body with flutes that reach at least this high.
[[nodiscard]] inline MillBody WithFlutesUpTo(double height, MillBody body)
{
    body.fluteLength = std::max(body.fluteLength, height);
    return body;
}

} // namespace cadcam
