#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/machine/posting/MachineEnds.h>
#include <rovan/machine/posting/PostingAxes.h>

#include <optional>

using Place = post::vxMachDef::Matrix;

/// Where fixed transforms put the tool and the workpiece, seen from the last axis that carries them. Nothing where
/// there are none. For machines of versions before 1.8, only the nearest transform counts, as their post definitions
/// expect it.
[[nodiscard]] std::optional<Place> GetToolPlace(const rovan::vxRovanMachDef& definition, const MachineEnds& ends);
[[nodiscard]] std::optional<Place> GetWorkpiecePlace(const rovan::vxRovanMachDef& definition, const MachineEnds& ends);

/// Where a transform around axes moves them against the other end of the machine, moves the rotary ones, and the place
/// that they carry, as much.
/// @throws post::vxPostException UnsupportedTransform when it also turns them
void MoveByTransformsAbove(const rovan::vxRovanMachDef& definition, const MachineEnds& ends, PostingAxes& axes,
                           std::optional<Place>& toolPlace, std::optional<Place>& workpiecePlace);
