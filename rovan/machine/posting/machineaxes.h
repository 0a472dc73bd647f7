#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/machine/posting/MachineEnds.h>
#include <rovan/machine/posting/PostingAxes.h>

#include <optional>
#include <span>

/// Finds the axes for posting among those of a machine. Points and limits are in the units of the machine.

/// Those that carry either the tool or the workpiece. What carries both moves neither against the other.
/// @throws post::vxPostException TooManyTranslationAxes for more than three linear axes, TooManyRotationAxes for more
/// than three rotary ones, MissingTranslationAxis unless three linear ones can be told apart
[[nodiscard]] PostingAxes DetectAxes(const rovan::vxRovanMachDef& definition, const MachineEnds& ends);

/// Those of these 3 to 6 names: X, Y and Z, then the rotary ones, which stay in this order.
/// @throws post::vxPostException MissingTranslationAxis or WrongAxisNames for one that the machine doesn't have
[[nodiscard]] PostingAxes FindAxes(const rovan::vxRovanMachDef& definition, const MachineEnds& ends,
                                   std::span<const misc::vxstring> names);

/// The number of a rotary axis that only stands at certain angles, and turns the same way as
/// another one: a turret, or a table that changes pallets. It brings a tool or a workpiece into place before a toolpath
/// starts, and then stands still.
[[nodiscard]] std::optional<std::size_t> FindFixedAxis(const rovan::vxRovanMachDef& definition,
                                                       const PostingAxes& axes);

/// Notes which rotary axes turn the linear ones, in the order in which they are now. Those that an axis lies along
/// don't turn it.
void FindCarriers(const rovan::vxRovanMachDef& definition, PostingAxes& axes);

/// Puts rotary axes in the order in which they follow one another along the machine.
void SortAlongMachine(const rovan::vxRovanMachDef& definition, std::span<PostingAxes::Rotary> axes);
