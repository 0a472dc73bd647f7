#pragma once

#include <post/creators/vx4axRotaryMoveBuilder.h>
#include <post/creators/vxPostedTPCreator.h>

namespace post
{

/// Posts for a machine with one rotary axis.
class ROVAN_API vxPosted4axTPCreator final : public vxPostedTPCreator
{
public:
    /// @throws vxPostException WrongKind for a machine of another kind
    /// @throws vxcadcamException NullVector for a machine with a direction that has no length
    vxPosted4axTPCreator(const vxMachDef& machine, const PostingSetup& setup);

    [[nodiscard]] const vxMachDef& GetMachDef() const noexcept override { return m_builder.GetMachine(); }

private:
    [[nodiscard]] Solutions Solve(const cadcam::vxCNCMove& move, const MoveNotes& notes) const override;

    vx4axRotaryMoveBuilder m_builder;
};

} // namespace post
