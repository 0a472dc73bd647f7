#pragma once

namespace misc
{

/// The value itself.
/// @throws vxRangeException<float> unless it lies in 0 to 1
[[nodiscard]] float CheckFraction(float value);

} // namespace misc
