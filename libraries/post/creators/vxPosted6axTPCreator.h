#pragma once

#include <post/creators/FoldedMoveBuilder.h>
#include <post/creators/vx6axRotaryMoveBuilder.h>
#include <post/creators/vxPostedTPCreator.h>

#include <variant>

namespace post
{

/// Posts for a machine with three rotary axes: one that guides a saw, or one whose third axis stands still.
class ROVAN_API vxPosted6axTPCreator final : public vxPostedTPCreator
{
public:
    /// @throws vxPostException WrongKind for a machine with fewer rotary axes
    /// @throws vxcadcamException NullVector for a machine with a direction that has no length
    vxPosted6axTPCreator(const vxMachDef& machine, const PostingSetup& setup);

    [[nodiscard]] const vxMachDef& GetMachDef() const noexcept override;

private:
    using Builder = std::variant<FoldedMoveBuilder, vx6axRotaryMoveBuilder>;

    [[nodiscard]] static Builder MakeBuilder(const vxMachDef& machine, const PostingSetup& setup);

    [[nodiscard]] Solutions Solve(const cadcam::vxCNCMove& move, const MoveNotes& notes) const override;

    Builder m_builder;
};

} // namespace post
