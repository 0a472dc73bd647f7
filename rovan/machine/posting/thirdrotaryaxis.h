#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/machine/posting/PostingAxes.h>
#include <rovan/machine/posting/fixedplaces.h>

/// What a fixed rotary axis turns beside the other axes.
struct TurnedEnds
{
    PostingAxes::Point spindleDirection;
    std::optional<Place> toolPlace;
    std::optional<Place> workpiecePlace;
};

/// A machine whose third rotary axis always stands at one angle posts like one that was built so, without that axis.
/// @param axes three rotary ones, of which the last is removed, and what it carries turned by its minimum
void FoldThirdAxis(const rovan::vxRovanMachDef& definition, PostingAxes& axes, TurnedEnds& ends);
