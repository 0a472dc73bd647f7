#pragma once

#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/multistream/compose/vxRovanOperationComposer.h>
#include <rovan/multistream/merge/OutputLayout.h>
#include <rovan/multistream/merge/OutputOperations.h>
#include <rovan/multistream/merge/TransitionTimes.h>
#include <rovan/multistream/streams/vxRovanStreamTracker.h>

#include <optional>

/// Runs all streams of a programme side by side. A step takes until some stream ends a move, and makes one move for the
/// whole machine; an operation is complete when some stream ends one of its own.
class vxRovanMultiStreamMultiplexer
{
public:
    using Operation = vxRovanCADCAMInputOperation;

    /// @param progress may be null
    /// @param complete gets the operations that are made
    /// @throws exceptions::vxRovanException for streams that can't run together, before anything is merged
    vxRovanMultiStreamMultiplexer(const vxRovanOperationsProgramme& programme,
                                  const misc::vxAutoPointer<rovan::vxRovanMachDef>& definition,
                                  vxIProgressDialogHandler* progress, OutputOperations::Operations& complete,
                                  OutputOperations::Descriptors& descriptors);
    vxRovanMultiStreamMultiplexer(const vxRovanMultiStreamMultiplexer&) = delete;
    vxRovanMultiStreamMultiplexer& operator=(const vxRovanMultiStreamMultiplexer&) = delete;

    /// Merges all moves.
    /// @throws exceptions::vxRovanException 5206 with the places of all streams when they get no further
    void Run();

private:
    /// What a step has brought about.
    struct Step
    {
        bool isMoveDone = false;          ///< some stream has ended a move
        bool isOperationComplete = false; ///< some stream has ended an operation
        bool isStop = false;              ///< the programme stops there
        bool isOnTheWay = false;          ///< some stream is within an operation
    };

    void SetMergedAxes();
    void Start();
    void ReleaseMarkerGroups();
    void PrepareStep();
    Step StepStreams();
    void SwitchSpindles(const Stream& stream);
    void TimeTransition(Stream& stream);
    [[nodiscard]] std::optional<vxCLIFRTCPCommand> ChooseRTCPCommand();
    void EndMove(Stream& stream, Step& step);
    void RecordLocation(std::size_t index);
    [[nodiscard]] bool ContinuesLastOperation() const;
    [[nodiscard]] bool IsOperationComplete(const Step& step, bool isFinished);
    void CompleteOperation();
    void BeginOperation(StreamParts parts);
    [[noreturn]] void ThrowPositions() const;

    const vxRovanOperationsProgramme& m_programme;
    vxIProgressDialogHandler* m_progress;
    vxRovanOperationFinder m_finder;
    vxRovanStreamTracker m_tracker;
    Operation::Transforms m_initialTransforms;
    OutputLayout m_layout;
    Operation m_operation; ///< the one that is being made; some of it stays for the next one
    std::int32_t m_operationNumber = 1;
    SpindleSynchronization m_spindles;
    bool m_isSpindleFollowing = false; ///< since the last step
    TransitionTimes m_transitionTimes;
    AxisUsage m_usage;
    MergedMove m_move;
    opCollection::StreamLocations m_locations;
    OutputOperations::Operations& m_complete;
    OutputOperations m_output;
    std::vector<std::int32_t> m_sources;          ///< the numbers of the operations of which the last one is made
    std::optional<std::size_t> m_toolPointStream; ///< that keeps the tip of its tool in the present operation
    std::optional<std::size_t> m_lastToolPointStream;
    std::vector<misc::vxstring> m_rotaryAxes;
    vxRovanOperationComposer m_composer;
};
