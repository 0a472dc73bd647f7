#pragma once

#include <rovan/machine/posting/PostingAxes.h>

#include <post/vxGenericPostDef.h>

#include <optional>

/// Posting machines from their axes.

/// The axes as the post definition lists them.
/// @throws post::vxPostException as ValidateAxes does
[[nodiscard]] PostingAxes ListAxes(const vxGenericPostDef& definition);

/// Posting counts the point of an outer head from that of the inner one.
void RelatePointsInHead(PostingAxes& axes);

/// What the axes alone don't tell.
struct PostingMachineRequest
{
    post::vxMachDef::Units units = measures::vxUnitsFactory::Metric;
    PostingAxes::Point spindleDirection{0, 0, 1};
    post::vxMachDef::Transforms transforms = {};
    post::vxMachDef::MachineMode mode = post::vxMachDef::Milling;
    std::optional<PostingAxes::Point> sawDirection = {}; ///< of a chain saw, which has three rotary axes
};

/// Of two rotary axes in the head, the point of the first counts from that of the second.
/// @throws post::vxPostException for a machine that can't be
[[nodiscard]] misc::vxAutoPointer<post::vxMachDef> MakePostingMachine(const PostingAxes& axes,
                                                                      const PostingMachineRequest& request);
