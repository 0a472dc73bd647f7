#pragma once

#include <post/machines/vxMachDef.h>
#include <post/vxMachDynamics.h>
#include <post/vxQDLParam.h>

#include <array>
#include <cstdint>

namespace post
{

/// How moves are posted, besides the machine that they are posted for. Lengths are in the units of the machine; only
/// parameters and dynamics know their own.
struct ROVAN_API PostingSetup
{
    /// The turn in which an angle is given.
    enum class AngleMode : std::uint32_t
    {
        AsComputed,
        From0To360,
        From180To180
    };

    vxQDLParam parameters;
    vxMachDef::Point offset = {}; ///< added to every point of the toolpath
    double toolLength = 0;
    std::array<AngleMode, 3> angleModes = {}; ///< of the rotary axes
    vxMachDynamics dynamics{};                ///< which tell how long the moves of a toolpath take
};

} // namespace post
