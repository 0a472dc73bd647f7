#pragma once

#include <cstdint>

/// The numbers of what vxPostException reports, by name. The texts stand in its table.
namespace post::codes
{

inline constexpr std::uint32_t PoleAngleToleranceOutOfLimits = 5009;
inline constexpr std::uint32_t DuplicateAxis = 5036;
inline constexpr std::uint32_t MissingTranslationAxis = 5037;
inline constexpr std::uint32_t InvalidAxisCount = 5065;
inline constexpr std::uint32_t MissingRotationAxis = 5066;
inline constexpr std::uint32_t DuplicateAxisName = 5122;

} // namespace post::codes
