#pragma once

#include <rovan/shell/material/Equipment.h>
#include <rovan/shell/material/MountingRecord.h>
#include <rovan/shell/material/vxRovanOperationMeshKeeper.h>
#include <rovan/verification/Jaws.h>

namespace rovan
{
class vxRovanClampingPositionCalculator;
}

namespace shell
{

struct JawChange;

/// Finds out where jaws close on a part, and keeps in mind who holds what.
///
/// Where they stand is written into the moves, also into all later ones until the same jaws are told something else. So
/// they are in the right place however the simulation comes to a move.
class Clamping final : public rovan::Jaws
{
public:
    using Names = std::vector<misc::vxstring>;

    Clamping(Core& core, const vxRovanOperationMeshKeeper& meshes) : m_core(core), m_meshes(meshes) {}

    // For the move after the current one: see rovan::Jaws.

    /// @throws exceptions::vxRovanException 142 when that has another number of axes
    void ComputeClampingPositions(bool clamps) override;
    void EvaluateNextMoveClamping() override;
    /// Only where the operation takes a stock over. Operations before keep theirs.
    void ClearClampRecords() override;
    void PropagateClampRecords() override;

    /// The axes that could move jaws in this move.
    [[nodiscard]] Names CollectJawAxes(const Core::Operation& operation, const Core::Move& move) const;

    void AddClampHolder(const misc::vxstring& component, const misc::vxstring& holder);
    /// What nobody holds then is released.
    void ReleaseClampHolder(const misc::vxstring& holder);
    [[nodiscard]] const std::map<misc::vxstring, Names>& GetHolders() const noexcept { return m_holders; }
    void LoseHold(const misc::vxstring& component, const misc::vxstring& holder);
    /// Those that wait to be cut off.
    [[nodiscard]] Names& GetReleasedComponents() noexcept { return m_released; }

    /// Two chucks that hold the same component.
    struct Grip
    {
        float distance = 0;               ///< between them, along the component
        opCollection::MovePlace together; ///< the last move after which they still had it
        bool isApart = false;             ///< one has gone away since then
    };
    [[nodiscard]] std::map<misc::vxstring, Grip>& GetGrips() noexcept { return m_grips; }

    [[nodiscard]] MountingRecord& GetMountingRecord() noexcept { return m_mountingRecord; }

    /// The programme has gone.
    void Forget();
    /// The simulation starts again; who holds what in later moves stays known. After the jump to the first move.
    void Rewind();

private:
    using Operation = Core::Operation;
    using Move = Core::Move;
    using Position = opCollection::CoreMoves::Position;

    [[nodiscard]] Position GetNextMove() const;
    [[nodiscard]] Move Close(const Position& next);
    void CloseJaws(rovan::vxRovanClampingPositionCalculator& calculator, const JawChange& change, Move& result);
    [[nodiscard]] Move Open(const Position& next);
    void OpenJaws(const JawChange& change, Move& result);
    [[nodiscard]] float GetProgrammedValue(const Move& move, std::size_t axis);
    [[nodiscard]] bool ClosesUpwards(const misc::vxstring& chuck) const;
    void RecordClamp(const JawChange& change, const Names& touched);
    void WriteJaws(const Position& next, const Move& result);

    Core& m_core;
    const vxRovanOperationMeshKeeper& m_meshes;
    std::map<misc::vxstring, Names> m_holders; ///< by what they hold
    std::map<misc::vxstring, Grip> m_grips;    ///< by what they hold
    Names m_released;
    /// What the programme says of jaws, by the NCI number of the move and the index of the axis. The moves themselves
    /// have been changed, and a second run has to come to the same.
    std::map<std::pair<std::uint32_t, std::size_t>, float> m_programmedValues;
    MountingRecord m_mountingRecord;
};

} // namespace shell
