#include <post/creators/vxPosted6axTPCreator.h>

namespace post
{

vxPosted6axTPCreator::vxPosted6axTPCreator(const vxMachDef& machine, const PostingSetup& setup)
    : vxPostedTPCreator(setup), m_builder(MakeBuilder(machine, setup))
{
}

vxPosted6axTPCreator::Builder vxPosted6axTPCreator::MakeBuilder(const vxMachDef& machine, const PostingSetup& setup)
{
    if (machine.GetMachineType() == vxMachDef::SixAxis)
        return FoldedMoveBuilder(vxMachDefUtils::CastTo<vx6axMachDef>(machine), setup);
    return vx6axRotaryMoveBuilder(machine, setup);
}

const vxMachDef& vxPosted6axTPCreator::GetMachDef() const noexcept
{
    return std::visit([](const auto& builder) -> const vxMachDef& { return builder.GetMachine(); }, m_builder);
}

vxPostedTPCreator::Solutions vxPosted6axTPCreator::Solve(const cadcam::vxCNCMove& move, const MoveNotes& notes) const
{
    const auto* const folded = std::get_if<FoldedMoveBuilder>(&m_builder);
    const auto [first, second] = folded != nullptr
                                     ? folded->BuildCandidate(move, notes, PrefersNearestToZero())
                                     : std::get<vx6axRotaryMoveBuilder>(m_builder).BuildCandidate(move, notes, false);
    return {first.Clone(), second.Clone()};
}

} // namespace post
