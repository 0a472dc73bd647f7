#pragma once

#include <cstdint>

namespace cadcam
{

inline constexpr std::uint32_t OldestStreamVersion = 3;

/// What is written, and the newest that can be read.
inline constexpr std::uint32_t NewestStreamVersion = 2003;

/// @throws misc::vxException 2335 for a version that can't be read; the text names it
void CheckStreamVersion(std::uint32_t version);

} // namespace cadcam
