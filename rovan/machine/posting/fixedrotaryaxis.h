#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/machine/posting/PostingAxes.h>
#include <rovan/machine/posting/fixedplaces.h>

/// What a rotary axis that stands still turns beside the other axes.
struct TurnedEnds
{
    PostingAxes::Point spindleDirection;
    std::optional<Place> toolPlace;
    std::optional<Place> workpiecePlace;
};

/// A machine with a rotary axis that always stands at one angle posts like one that was built so, without that axis:
/// its moves have one angle less. Where they keep that of a third axis, see post::FoldThirdAxis.
/// @param axes of which one is removed, and what it carries turned
/// @param index among the rotary ones
/// @param angle in degrees
void RemoveFixedAxis(const rovan::vxRovanMachDef& definition, std::size_t index, double angle, PostingAxes& axes,
                     TurnedEnds& ends);
