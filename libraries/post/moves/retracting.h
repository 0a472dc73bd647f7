#pragma once

#include <post/machines/vxMachDef.h>
#include <post/moves/vxPostedMove.h>

namespace post
{

struct RetractOptions
{
    /// What a move needs before it is of use here.
    enum class Update
    {
        ToolpathPoint, ///< from the axis values
        MachinePoint,  ///< from the point of the toolpath
        Nothing
    };

    Update update = Update::Nothing;
    bool findsOrientation = false; ///< from the angles, for a move without any
    bool ignoresY = false;         ///< for a machine that doesn't move there
    double margin = 0;             ///< which stays free before the limits
};

/// The move with the tool drawn back along its axis, until a linear axis is at its limit.
/// @param offset as GetMachinePoint takes it, like the tool length
/// @throws vxPostException NegativeOffset for a negative margin, InvalidVector for a move without orientation
[[nodiscard]] ROVAN_API misc::vxAutoPointer<vxPostedMove>
RetractToMachineLimits(const vxPostedMove& move, const vxMachDef& machine, const vxMachDef::Point& offset,
                       double toolLength, const RetractOptions& options);

} // namespace post
