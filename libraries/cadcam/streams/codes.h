#pragma once

#include <cstdint>

/// What files raise that can't be read.
namespace cadcam::codes
{

inline constexpr std::uint32_t UnknownSolid = 2183;
inline constexpr std::uint32_t UnknownToolPart = 2184;
inline constexpr std::uint32_t CantReadMarkers = 2249;
inline constexpr std::uint32_t UnknownSectionType = 2253;
inline constexpr std::uint32_t UnknownFileVersion = 2335;
inline constexpr std::uint32_t UnknownToolType = 2339;
inline constexpr std::uint32_t UnknownEnumTypes = 2708;

// Parts of a longer message.
inline constexpr std::uint32_t TakeNewerSoftware = 3417;
inline constexpr std::uint32_t FileVersion = 3418;
inline constexpr std::uint32_t SoftwareVersion = 3419;

} // namespace cadcam::codes
