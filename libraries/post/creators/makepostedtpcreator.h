#pragma once

#include <post/creators/vxPostedTPCreator.h>

namespace post
{

/// Takes the class that posts for a machine of this kind.
/// @throws misc::vxException "Accessing VX_NULL pointer" for no machine
/// @throws vxcadcamException NullVector for a spindle or a rotary axis without a direction
[[nodiscard]] ROVAN_API misc::vxAutoPointer<vxPostedTPCreator>
MakePostedTPCreator(const misc::vxAutoPointer<const vxMachDef>& machine, const PostingSetup& setup);

} // namespace post
