#pragma once

#include <rovan/machine/scripts/MoveScript.h>

namespace rovan
{

struct vxRovanNewMoves
{
    std::vector<opCollection::vxRovanComplexMoveData> moves;
    bool areForward = true; ///< whether they come after the move for which they were made
};

/// A script that adds moves to those of the host.
class vxRovanMoveInserter final : public MoveScript
{
public:
    explicit vxRovanMoveInserter(const vxPreprocessorRecord& record);

    /// @param next the one that follows in the programme, or the move itself. Its axes stand in the places nextPlaces
    /// @param index of the move among the host's moves of its operation, from 0
    [[nodiscard]] vxRovanNewMoves GetNewMoves(const ScriptedOperation& operation, const Places& places,
                                              const Move& move, const Places& nextPlaces, const Move& next,
                                              std::size_t index);

private:
    [[nodiscard]] static bool AreForward(Object* answer);
    void Tell(const MoveDictionary& dictionary, const Places& places, const Move& move, std::size_t index) const;

    OperationDictionary m_operation;
    MoveDictionary m_move;
    MoveDictionary m_next;
    Function m_getNewMoves;
    Reference m_indexKey;
    Reference m_timeKey;
    Reference m_newMovesKey;
};

} // namespace rovan
