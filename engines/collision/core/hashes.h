#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

namespace collision
{

using Corners = std::array<std::uint32_t, 3>; ///< of a triangle, by number; equal points have the same

/// Spreads numbers that are close together over the whole range.
[[nodiscard]] inline std::uint64_t Mix(std::uint64_t value) noexcept
{
    value = (value ^ (value >> 30)) * 0xbf58476d1ce4e5b9;
    value = (value ^ (value >> 27)) * 0x94d049bb133111eb;
    return value ^ (value >> 31);
}

/// 1 or -1 by the way in which three different numbers go round.
[[nodiscard]] inline int GetWayRound(const Corners& corners) noexcept
{
    return ((corners[0] < corners[1]) ^ (corners[1] < corners[2]) ^ (corners[0] < corners[2])) ? 1 : -1;
}

/// A number for each way round the edge between two points; those of opposite ways add up to 0.
[[nodiscard]] inline std::uint64_t HashEdge(std::uint32_t from, std::uint32_t to) noexcept
{
    const std::uint64_t hash = Mix(std::uint64_t{std::min(from, to)} << 32 | std::max(from, to));
    return from == to ? 0 : from < to ? hash : -hash;
}

}
