#pragma once

#include <rovan/shell/position/Metrics.h>

namespace shell
{

/// How far the simulation is, as it is written over the picture: an icon for what it steps by, and two numbers.
struct ProgressSheet
{
    misc::vxstring icon; ///< its name in the host's resource file
    misc::vxstring text;

    /// Both are empty without a programme.
    [[nodiscard]] static ProgressSheet Build(Core& core, Metrics& metrics);
};

/// With a blank before each three digits: 12 345.68.
[[nodiscard]] misc::vxstring FormatGrouped(std::uint32_t value);
/// @param precision decimals
[[nodiscard]] misc::vxstring FormatGrouped(double value, unsigned short precision);

/// Such as 01:02:05.4.
/// @param time in seconds
[[nodiscard]] misc::vxstring FormatClock(double time);

} // namespace shell
