#pragma once

#include <rovan/multistream/merge/MergedMove.h>
#include <rovan/operations/moves/ReferenceStreamLocation.h>

#include <optional>
#include <vector>

/// Gathers merged moves until they make an operation, and keeps the operations that are complete.
///
/// There is a descriptor for each move, in the order of the moves.
class OutputOperations
{
public:
    using Operations = vxRovanOperationsProgramme::Operations;
    using Descriptors = std::vector<opCollection::MultiplexedMoveDescriptor>;
    using Moves = cadcam::vxEnrichedPostedTP;

    /// @param complete gets the operations
    OutputOperations(Operations& complete, Descriptors& descriptors);

    /// That don't belong to a complete operation yet.
    [[nodiscard]] const Moves& GetMoves() const noexcept { return *m_moves; }
    [[nodiscard]] const misc::vxAutoPointer<Moves>& ShareMoves() const noexcept { return m_moves; }

    /// Where the machine stands before the first step, and how it got there.
    void AppendStart(const MergedMove& move, const opCollection::StreamLocations& locations);
    void Append(const MergedMove& move, const opCollection::StreamLocations& locations);

    // What streams ask for with the last move

    void StopThere();
    /// @param command none when no tip of a tool is kept
    void KeepToolPoint(const std::optional<vxCLIFRTCPCommand>& command);

    /// Lets the next operation begin where the last one has ended, if its end took time.
    void RepeatLastMove();

    /// Puts a start before a single move, for an operation leads from one place to another.
    void PadSingleMove();

    /// Lets axes turn the short way where the operation only goes on from the end of the last one.
    void TurnShortWay(const std::vector<misc::vxstring>& rotaryAxes);

    /// The moves go into the last complete operation.
    void MergeIntoLast();

    /// Adds an operation that has the moves.
    void Complete(const vxRovanCADCAMInputOperation& operation);

private:
    void Begin();

    Operations& m_complete;
    Descriptors& m_descriptors;
    misc::vxAutoPointer<Moves> m_moves;
    vxRovanCADCAMInputOperation::MoveNumbers m_stops; ///< of the moves, as the next ones
    vxRovanCADCAMInputOperation::RTCPCommands m_rtcpCommands;
    bool m_turnsShortWay = false;
};
