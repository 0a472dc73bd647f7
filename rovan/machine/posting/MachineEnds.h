#pragma once

#include <misc/core/vxstring.h>

/// The objects between which posting works out the way through the machine.
struct MachineEnds
{
    misc::vxstring tool; ///< empty when the machine holds none; so is the workpiece
    misc::vxstring workpiece;

    /// Whether the workpiece was found below another object that was asked for. Where it stands on an adapter, that is
    /// the operation's and doesn't count then.
    bool isBelowRequested = false;
};
