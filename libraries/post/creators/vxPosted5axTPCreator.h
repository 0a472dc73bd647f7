#pragma once

#include <post/creators/vxPostedTPCreator.h>
#include <post/machines/machinekinds.h>

namespace post
{

/// Posts for a machine with two rotary axes.
class ROVAN_API vxPosted5axTPCreator final : public vxPostedTPCreator
{
public:
    /// @throws vxPostException WrongKind for a machine of another kind
    /// @throws vxcadcamException NullVector for a machine with a direction that has no length
    vxPosted5axTPCreator(const vxMachDef& machine, const PostingSetup& setup)
        : vxPostedTPCreator(vxMachDefUtils::CastTo<vx5axMachDef>(machine), setup)
    {
    }
};

} // namespace post
