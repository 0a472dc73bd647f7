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

/// A machine whose third rotary axis always stands at one angle posts like one that was built so, without that axis:
/// its moves have two angles. Where they keep all three, see post::FoldThirdAxis.
/// @param axes three rotary ones, of which the last is removed, and what it carries turned by its minimum
void RemoveFixedAxis(const rovan::vxRovanMachDef& definition, PostingAxes& axes, TurnedEnds& ends);
