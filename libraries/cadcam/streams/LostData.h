#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>

namespace cadcam
{

/// What of an old file's tools had to be changed, since such tools can't exist. Hosts know the numbers.
enum class LostData : std::uint32_t
{
    TaperMillWidened = 4,
    LolMillShoulderWidened = 19,
    LolMillFlutesLengthened = 20,
    LolMillNeckWidened = 21
};

/// The same as a sentence for the user.
[[nodiscard]] ROVAN_API misc::vxstring GetText(LostData lost);

} // namespace cadcam
