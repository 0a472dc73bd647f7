#pragma once

#include <cstdint>

/// What vxcadcamException reports of posted moves.
namespace cadcam::codes
{

inline constexpr std::uint32_t IndexOutOfBounds = 2052;
inline constexpr std::uint32_t InvalidAxisCount = 2156;
inline constexpr std::uint32_t UnknownMoveType = 2637;
inline constexpr std::uint32_t UnknownAxisName = 3416;

} // namespace cadcam::codes
