#pragma once

#include <cstdint>

namespace cadcam
{

/// What of an old file can't be kept as it was.
enum class LostData : std::uint32_t
{
};

} // namespace cadcam
