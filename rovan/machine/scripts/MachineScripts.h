#pragma once

#include <rovan/machine/scripts/vxRovanMoveInserter.h>
#include <rovan/machine/scripts/vxRovanMoveModifier.h>

#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <memory>

namespace rovan
{

/// The scripts that a machine brings along. Some add moves to those of a programme, others change moves.
///
/// The interpreter is loaded with the first machine that needs it. Scripts work on the thread that calls them.
class MachineScripts
{
public:
    using Units = MoveScript::Units;
    using AxisValues = vxRovanMoveModifier::AxisValues;

    /// None.
    MachineScripts() = default;
    /// Carries all of them out, in their order.
    /// @throws exceptions::vxRovanException without an interpreter, and for a script that isn't one
    explicit MachineScripts(const std::vector<vxPreprocessorRecord>& records);
    ~MachineScripts();
    MachineScripts(const MachineScripts&) = delete;
    MachineScripts& operator=(const MachineScripts&) = delete;

    [[nodiscard]] bool HaveInserters() const noexcept { return !m_inserters.empty(); }
    [[nodiscard]] bool HaveModifiers() const noexcept { return !m_modifiers.empty(); }
    [[nodiscard]] const std::set<misc::vxstring>& GetInserterAxes() const noexcept { return m_inserterAxes; }
    [[nodiscard]] const std::set<misc::vxstring>& GetModifierAxes() const noexcept { return m_modifierAxes; }

    /// Those of the machine. They are metric until then.
    void SetUnits(Units units);

    // A move without axis values leaves the machine where it is, and no script hears of it.

    /// What the host has posted for an operation. It has all axes of the inserters.
    struct Posted
    {
        opCollection::vxRovanCoreOperation operation; ///< without moves
        vxRovanCADCAMInputOperation::Toolpath toolpath;
    };
    /// What has become of a move of the host.
    struct Group
    {
        std::size_t size = 1;  ///< with the new moves
        std::size_t place = 0; ///< of the host's own move, from 0
    };
    /// Puts new moves before or after those for which the inserters have made them. Of several inserters, the first one
    /// that has any for a move decides.
    /// @returns for each operation its moves of before
    std::vector<std::vector<Group>> InsertMoves(std::vector<Posted>& programme);

    // Each move goes through all modifiers before the next one does.

    /// @param operations have all axes of the modifiers
    void ChangeMoves(const opCollection::vxRovanOperationListImpl& operations);
    /// A move that isn't in the programme.
    /// @param axes of its values
    /// @throws exceptions::vxRovanException when an axis of the modifiers is missing
    void ChangeMove(const opCollection::AxisNames& axes, opCollection::vxRovanCoreMove& move);

    /// The values are those of all axes of the machine.
    void OnMachineLoaded(AxisValues& values);
    void OnClose(const AxisValues& values);

private:
    std::vector<std::unique_ptr<vxRovanMoveInserter>> m_inserters;
    std::vector<std::unique_ptr<vxRovanMoveModifier>> m_modifiers;
    std::set<misc::vxstring> m_inserterAxes;
    std::set<misc::vxstring> m_modifierAxes;
};

} // namespace rovan
