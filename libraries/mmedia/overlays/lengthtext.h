#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>

namespace mmedia
{

/// How a length of the scene is written.
struct LengthUnit
{
    misc::vxstring name;
    float divisor = 1;
    std::uint16_t decimals = 1;

    bool operator==(const LengthUnit&) const = default;
};

/// The unit and the decimals for lengths up to this one.
/// @param units as SceneSettings has them: 1 for millimetres, else inches
[[nodiscard]] LengthUnit ChooseLengthUnit(float length, std::int32_t units);

[[nodiscard]] misc::vxstring GetLengthText(float length, const LengthUnit& unit);

} // namespace mmedia
