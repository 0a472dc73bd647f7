#pragma once

#include <post/creators/vxPostedTPCreator.h>

namespace post
{

/// Posts for a machine with three rotary axes: one that guides a saw, or one whose third axis stands still.
class ROVAN_API vxPosted6axTPCreator final : public vxPostedTPCreator
{
public:
    /// @throws vxPostException WrongKind for a machine with fewer rotary axes
    /// @throws vxcadcamException NullVector for a machine with a direction that has no length
    vxPosted6axTPCreator(const vxMachDef& machine, const PostingSetup& setup);
};

} // namespace post
