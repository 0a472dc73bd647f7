#pragma once

#include <rovan/machine/scripts/MoveScript.h>

namespace rovan
{

/// A script that changes where moves take its axes.
class vxRovanMoveModifier final : public MoveScript
{
public:
    using AxisValues = std::vector<std::pair<misc::vxstring, double>>;

    /// A move, with what the script needs to know of it.
    struct Told
    {
        const ScriptedOperation& operation;
        const Places& places;
        opCollection::vxRovanCoreMove& move;
    };

    explicit vxRovanMoveModifier(const vxPreprocessorRecord& record);

    /// The count is told in the next calls.
    void SetGlobalMoveCount(std::size_t count);

    /// @param next the one that follows in the programme, or the move itself. The script may change it, too
    void ProcessMove(const Told& move, const Told& next);

    /// The script may let the axes start elsewhere.
    void OnMachineLoaded(AxisValues& values);
    void OnClose(const AxisValues& values);

private:
    void Tell(const MoveDictionary& dictionary, const Told& told) const;
    [[nodiscard]] std::vector<Reference> TellMachine(const Function& function, const AxisValues& values);

    OperationDictionary m_operation;
    OperationDictionary m_nextOperation;
    MoveDictionary m_move;
    MoveDictionary m_next;
    Reference m_machine;
    bool m_takesNext = true;
    Function m_processMove;
    Function m_onMachineLoaded; ///< empty when the script has none, as the next
    Function m_onClose;
    Reference m_blockKey;
    Reference m_nciKey;
};

} // namespace rovan
