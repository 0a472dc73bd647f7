#pragma once

#include <concepts>
#include <type_traits>

namespace misc
{

/// Whether two numbers are nearly equal, for float and double. Up to a magnitude of 2 the tolerance decides; beyond,
/// the difference may be 1e-4 (float) or 1e-12 (double) of either number, whatever the tolerance says.
template <std::floating_point T>
[[nodiscard]] bool IsClose(const T& left, const T& right, const std::type_identity_t<T>& tolerance) noexcept;

} // namespace misc
