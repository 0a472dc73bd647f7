#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>

namespace cadcam
{

/// What of an old file's tools and machines had to be changed, since such ones can't exist. Hosts know the numbers.
enum class LostData : std::uint32_t
{
    TaperMillWidened = 4,
    RotaryAxesExchanged = 5,
    SecondRotaryAxisTurned = 6,
    LolMillShoulderWidened = 19,
    LolMillFlutesLengthened = 20,
    LolMillNeckWidened = 21
};

/// The same as a sentence for the user.
[[nodiscard]] ROVAN_API misc::vxstring GetText(LostData lost);

} // namespace cadcam
