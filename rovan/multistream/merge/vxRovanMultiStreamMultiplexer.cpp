/*
 * Merges the moves of several streams into one sequence of operations. Run goes step by step: it
 * releases streams that wait for each other, finds the time until the next move ends, lets each
 * stream bring its part into m_move, and appends the result once a move is done. When a stream
 * comes to a boundary, the gathered moves go to the end of the last operation if the same work
 * goes on, or else become a new one through the composer. m_operation, m_move and m_locations are
 * used again in each step, so the order of calls within a step matters.
 */
#include <rovan/multistream/merge/vxRovanMultiStreamMultiplexer.h>

#include <rovan/machine/query/names.h>
#include <rovan/messages/errortext.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/multistream/streams/operationnumbers.h>
#include <rovan/multistream/streams/streamerrors.h>
#include <rovan/operations/input/rtcpcommands.h>

#include <misc/messages/codes.h>

#include <algorithm>

namespace
{

using Defines = vxRovanOperationDefines;
using Operation = vxRovanCADCAMInputOperation;

/// So many steps may pass without any stream getting further.
constexpr int IdleSteps = 10;
/// For each operation of the host, at most so many are made.
constexpr std::size_t OperationFactor = 100;

OutputLayout MakeLayout(const vxRovanOperationsSynchronizationData& data, vxRovanOperationFinder& finder)
{
    OutputLayout layout;
    // The order is that of the streams and of the numbers in them, not that of the programme. It
    // decides which operation gives an axis its start value.
    for (const auto& [stream, numbers] : data.GetStreams())
        for (const std::int32_t number : numbers)
            layout.Add(finder.FindOperation(number).GetInput());
    return layout;
}

std::size_t CountMoves(vxRovanOperationFinder& finder)
{
    std::size_t count = 0;
    for (const auto& [number, operation] : finder.GetFound())
        count += operation.GetMoveCount();
    return count;
}

Operation MakeOperation(const OutputLayout& layout)
{
    Operation operation;
    operation.SetAxisNames(layout.GetAxisNames());
    return operation;
}

} // namespace

// Members build on each other: the tracker needs the finder, the layout needs the finder,
// m_operation needs the layout, and the times, usage and move need the axis names of m_operation.
// C++ initialises members in the order of their declaration, so the class must declare them in a
// fitting order.
vxRovanMultiStreamMultiplexer::vxRovanMultiStreamMultiplexer(
    const vxRovanOperationsProgramme& programme, const misc::vxAutoPointer<rovan::vxRovanMachDef>& definition,
    vxIProgressDialogHandler* progress, OutputOperations::Operations& complete,
    OutputOperations::Descriptors& descriptors)
    : m_programme(programme),
      m_progress(progress),
      m_finder(programme.GetOperations()),
      m_tracker(*programme.GetSynchronizationData(), m_finder),
      m_initialTransforms(CollectInitialTransforms(programme.GetOperations(), *definition)),
      m_layout(MakeLayout(*programme.GetSynchronizationData(), m_finder)),
      m_operation(MakeOperation(m_layout)),
      m_spindles(*definition),
      m_transitionTimes(definition, m_operation.GetAxisNames()),
      m_usage(*definition, programme.GetOperations(), m_operation.GetAxisNames()),
      m_move(m_operation, m_layout.GetStartValues(), *definition, m_spindles),
      m_locations(m_tracker.GetStreams().size()),
      m_complete(complete),
      m_output(complete, descriptors),
      m_rotaryAxes(rovan::vxRovanMachDefHelper::CollectNamesOfKind(definition->GetNameMap(),
                                                                   rovan::mkdObjectType::RotationalAxis)),
      m_composer(*definition, programme.GetSynchronizationData()->GetStreams(), m_spindles, m_initialTransforms,
                 complete)
{
    // The steps use the merged axes to find their way from an operation's values to the common
    // list. The locations must be filled before Start, which may append them.
    SetMergedAxes();
    descriptors.reserve(CountMoves(m_finder)); // there are hardly ever more
    for (std::size_t index = 0; index < m_locations.size(); ++index)
        RecordLocation(index);
}

void vxRovanMultiStreamMultiplexer::Run()
try
{
    if (m_tracker.GetStreams().empty())
        return;
    Start();
    // With 3 operations in the programme, the limit is 300. It ends a run that would go on making
    // operations.
    const std::size_t limit = OperationFactor * m_programme.GetOperations().size();
    int idleSteps = 0;
    for (bool isFinished = false; !isFinished;)
    {
        // Counted first, and set back by whatever is progress: a release, a move that is done or a
        // complete operation. The eleventh step in a row without any of these ends the run with an
        // error.
        ++idleSteps;
        if (m_tracker.HasReleasableMarkerGroup())
        {
            ReleaseMarkerGroups();
            idleSteps = 0;
        }
        PrepareStep();
        const Step step = StepStreams();
        // Asked after the step, since EndMove takes the streams on to their next moves.
        isFinished = m_tracker.AreAllFinished();
        if (step.isMoveDone)
            idleSteps = 0;
        if (IsOperationComplete(step, isFinished))
        {
            CompleteOperation();
            idleSteps = 0;
        }
        if (static_cast<std::size_t>(m_operationNumber) > limit || idleSteps > IdleSteps)
            ThrowPositions();
    }
    // A wrong time doesn't stop the merging. The user gets one message at the end, however many
    // operations have one.
    if (std::ranges::any_of(m_finder.GetFound(), [](const auto& found) { return found.second.HasInvalidTime(); }))
        rovan::Messages::GetMsgAndDisplayMsgBox(rovan::ErrorMessages, codes::NegativeMoveTime);
}
catch (const misc::vxException&)
{
    throw;
}
catch (...) // the user can do more with the place than with a text of the library
{
    ThrowPositions();
}

void vxRovanMultiStreamMultiplexer::SetMergedAxes()
{
    for (auto& [number, operation] : m_finder.GetFound())
    {
        // For merged axes X, Z, C, an operation with C, X gets 2, 0. One without moves gets an
        // empty list, because the layout has left out its axes and may not know them.
        std::vector<std::size_t> axes;
        if (operation.GetMoveCount() != 0)
            for (const misc::vxstring& name : operation.GetInput().GetAxisNames())
                axes.push_back(m_operation.GetIndexForAxis(name));
        operation.SetMergedAxes(std::move(axes));
    }
}

/// Streams that first of all wait for each other have passed their first moves when they go on.
void vxRovanMultiStreamMultiplexer::Start()
{
    if (!m_tracker.HasReleasableMarkerGroup())
        return;
    // The first moves run side by side, so the start takes as long as the longest: 2 and 3.5
    // seconds give 3.5.
    for (const Stream& stream : m_tracker.GetStreams())
    {
        m_move.JoinTexts(stream);
        m_move.SetTime(std::max(m_move.GetTime(), stream.GetMoveTime()));
    }
    m_output.AppendStart(m_move, m_locations);
}

void vxRovanMultiStreamMultiplexer::ReleaseMarkerGroups()
{
    m_tracker.ReleaseMarkerGroups();
    // Tested after the release, because a stream that still waits doesn't count. Number 2 means
    // that the stream has passed the start of its operation while waiting and now sets out from
    // there.
    const auto beginsOperation = [](const Stream& stream)
    {
        return !stream.IsWaiting() && !stream.IsInFirstOperation() && stream.GetMove().number == 2 &&
               stream.GetMoveTime() > StreamOperation::LeastTime;
    };
    if (std::ranges::any_of(m_tracker.GetStreams(), beginsOperation))
        m_output.RepeatLastMove();
}

void vxRovanMultiStreamMultiplexer::PrepareStep()
{
    // Whether spindles follow was found at the end of the step before. The usage is brought up to
    // date before the streams merge, as Merge relies on it.
    m_move.Reset(m_isSpindleFollowing);
    m_usage.Update(m_tracker.GetStreams(), m_operation);
    if (m_spindles.IsActive())
        m_spindles.ChooseMaster(
            [this](const misc::vxstring& axisName)
            {
                return std::ranges::any_of(m_tracker.GetStreams(),
                                           [&](const Stream& stream)
                                           { return stream.GetOperation().GetInput().IsAxisAvailable(axisName); });
            });
}

vxRovanMultiStreamMultiplexer::Step vxRovanMultiStreamMultiplexer::StepStreams()
{
    Step step;
    // The smallest time left, so that no stream goes beyond the end of its move: with 2 and 5
    // seconds left, the step takes 2, the first stream ends its move and the other keeps 3.
    const double time = m_tracker.GetSmallestTimeLeft();
    // Chosen before the streams go on, for EndMove changes the move numbers by which commands are
    // found.
    const std::optional<vxCLIFRTCPCommand> rtcpCommand = ChooseRTCPCommand();
    std::ranges::for_each(m_tracker.GetStreams(), &Stream::BeginStep);
    for (std::size_t index = 0; index < m_locations.size(); ++index)
    {
        Stream& stream = m_tracker.GetStreams()[index];
        if (!stream.IsWaiting())
            SwitchSpindles(stream);
        // Must come before Merge, as it measures from the values in m_move, which this stream
        // hasn't changed yet in this step. Streams with a lower index have.
        TimeTransition(stream);
        m_move.Merge(stream, index, time, m_usage);
        // After Merge, so that the fraction includes this step, and before EndMove, which leads
        // the stream away from this move.
        RecordLocation(index);
        step.isOnTheWay |= stream.IsMoving() && stream.GetMove().number > 1;
        if (stream.IsMoveDone())
            EndMove(stream, step);
    }
    m_move.EndStep();
    m_spindles.EndSwitching();
    m_isSpindleFollowing = m_spindles.IsActive();

    // A step in which no move ends adds nothing to the output. Append comes first, since the
    // command and the stop are numbered by the moves there are. A stop comes only with a move that
    // is done, so it has its move.
    if (step.isMoveDone)
    {
        m_output.Append(m_move, m_locations);
        m_output.KeepToolPoint(rtcpCommand);
    }
    if (step.isStop)
        m_output.StopThere();
    return step;
}

/// How the tip of a tool is kept in the next step. In one operation, only one stream can do that.
std::optional<vxCLIFRTCPCommand> vxRovanMultiStreamMultiplexer::ChooseRTCPCommand()
{
    using Mode = vxCLIFRTCPCommand::Mode;
    std::optional<vxCLIFRTCPCommand> chosen;
    for (std::size_t index = 0; index < m_locations.size(); ++index)
    {
        const Stream& stream = m_tracker.GetStreams()[index];
        const vxCLIFRTCPCommand* const command =
            stream.IsMoving() ? FindRTCPCommand(stream.GetOperation().GetInput(), stream.GetMove().number) : nullptr;
        if (command == nullptr || command->GetMode() == Mode::Off)
            continue;
        // The first stream with a command holds the tool point until the operation ends. If
        // streams 0 and 2 both have one, 0 takes it, and 2 then turns the choice into Invalid. The
        // same happens when 2 comes alone while 0 holds it.
        if (!m_toolPointStream)
            m_toolPointStream = index;
        chosen.emplace(m_toolPointStream == index && !chosen ? *command : vxCLIFRTCPCommand(Mode::Invalid, false));
    }
    return chosen;
}

void vxRovanMultiStreamMultiplexer::SwitchSpindles(const Stream& stream)
{
    const StreamOperation::SpindleSyncInfo* const info = stream.GetOperation().GetSpindleSyncInfo();
    if (info == nullptr || !m_spindles.Switch(*info))
        return;
    Operation::SpindleModes modes = m_operation.GetStockTurningSpindleMode();
    // The names stay, and each mode goes back to its default.
    for (auto& [name, mode] : modes)
        mode = Defines::TurningSpindleMode();
    if (modes != m_operation.GetStockTurningSpindleMode())
        m_operation.SetStockTurningSpindleMode(modes);
}

/// Gives time to the way to a new operation where the host gives none.
void vxRovanMultiStreamMultiplexer::TimeTransition(Stream& stream)
{
    if (stream.IsWaiting() || stream.IsInFirstOperation() || stream.GetMove().number != 1 ||
        stream.GetMoveTime() >= StreamOperation::LeastTime)
        return;

    const StreamOperation& operation = stream.GetOperation();
    const std::span<const float> from = m_move.GetAxisValues();
    const std::span<const float> ends = stream.GetAxisValues(stream.GetMove());
    // Begins with where the machine stands, so axes that the operation doesn't have add nothing to
    // the way. If its axes are 0 and 2 of three, 1 keeps its value.
    std::vector<float> to(from.begin(), from.end());
    for (std::size_t axis = 0; axis < ends.size(); ++axis)
        to[operation.GetMergedAxes()[axis]] = ends[axis];

    // With a result of 0 the move keeps the time of the host. Any other is raised to the least
    // time if it is shorter.
    const float time = m_transitionTimes.Compute(from, to, stream.GetMove().posted->GetFeedRate());
    if (time != 0)
        stream.SetMoveTime(std::max(time, StreamOperation::LeastTime));
}

void vxRovanMultiStreamMultiplexer::EndMove(Stream& stream, Step& step)
{
    step.isMoveDone = true;
    // What has ended must be asked before the tracker steps on: afterwards the stream stands at
    // another move, perhaps in another operation.
    step.isStop |= stream.GetOperation().StopsAfter(stream.GetMove());
    step.isOperationComplete |= !stream.IsFinished() && stream.IsBeforeNextOperation();
    m_tracker.Step(stream);

    // The flag is shared by all streams of the step, so a boundary found for an earlier stream
    // leads here to the second branch as well. Without a boundary, an operation with a single move
    // still ends the merged one. With a boundary where the same work goes on, it ends only if a
    // stream that doesn't wait stands at the first move of its operation.
    if (!step.isOperationComplete)
        step.isOperationComplete = stream.GetOperation().GetMoveCount() == 1;
    else if (ContinuesLastOperation())
        step.isOperationComplete =
            std::ranges::any_of(m_tracker.GetStreams(),
                                [](const Stream& other) { return other.GetMove().number == 1 && !other.IsWaiting(); });
}

void vxRovanMultiStreamMultiplexer::RecordLocation(std::size_t index)
{
    const Stream& stream = m_tracker.GetStreams()[index];
    const StreamOperation& operation = stream.GetOperation();
    const StreamMove& move = stream.GetMove();
    m_locations[index] = {stream.GetId(),
                          operation.GetPosition(),
                          move.posted,
                          stream.GetCompletedFraction(),
                          operation.GetPostedNumber(move)};
}

/// Whether the streams still work on the operations of which the last one is made, with the same parts.
bool vxRovanMultiStreamMultiplexer::ContinuesLastOperation() const
{
    // Compares with what CompleteOperation has kept: the stream that holds the tool point, the
    // numbers of the operations and the comment. A part in which no stream holds the tool point
    // fits too. Parts that mount something need an operation of their own.
    if (m_complete.empty())
        return false;
    const std::vector<StreamPart> parts = m_tracker.GetParts();
    return (!m_toolPointStream || m_toolPointStream == m_lastToolPointStream) &&
           std::ranges::none_of(parts, &StreamPart::mounts) &&
           std::ranges::equal(
               parts, m_sources, {}, [](const StreamPart& part) { return part.operation->GetNumber(); }) &&
           JoinComments(parts) == m_complete.back().GetComment();
}

bool vxRovanMultiStreamMultiplexer::IsOperationComplete(const Step& step, bool isFinished)
{
    // Refers to the toolpath in the making, so it sees a move that PadSingleMove adds.
    // MergeIntoLast replaces that toolpath, and the reference mustn't be used after it.
    const OutputOperations::Moves& moves = m_output.GetMoves();
    bool isComplete = step.isOperationComplete && !moves.empty();
    if (moves.size() == 1 && (isComplete || step.isOnTheWay || moves.front().GetTime() != 0))
        m_output.PadSingleMove();

    // Streams are about to be released together. The operation ends before that if parts have to
    // be waited for, or if a stream has finished or stands before its next operation.
    if (!isComplete && moves.size() > 1 && m_tracker.HasReleasableMarkerGroup())
        isComplete = m_tracker.HaveToWaitForParts() ||
                     std::ranges::any_of(m_tracker.GetStreams(),
                                         [](const Stream& stream)
                                         { return stream.IsFinished() || stream.IsBeforeNextOperation(); });
    m_output.TurnShortWay(m_rotaryAxes);
    if (!isComplete && !isFinished)
        return false;

    // The moves have gone into the last operation, so the caller gets false: there is nothing to
    // compose, and the operation number stays.
    if (ContinuesLastOperation())
    {
        m_output.MergeIntoLast();
        BeginOperation(m_tracker.GetParts());
        return false;
    }
    // At the end of the run, a single move without time may still be there, which the test above
    // has passed over. Without moves no operation is made.
    m_output.PadSingleMove();
    return !moves.empty();
}

void vxRovanMultiStreamMultiplexer::CompleteOperation()
{
    m_operation.SetEnrichedPostedTP(m_output.ShareMoves());
    std::vector<StreamPart> parts = m_tracker.GetParts();
    // The index of the stream is used for the parts, so GetParts must give one for each stream, in
    // the same order.
    if (m_toolPointStream)
        parts[*m_toolPointStream].keepsToolPoint = true;
    // Kept before BeginOperation clears it, for ContinuesLastOperation compares with it.
    m_lastToolPointStream = m_toolPointStream;
    m_composer.Compose(m_operation, m_operationNumber, parts);
    m_output.Complete(m_operation);
    ++m_operationNumber;
    m_sources.clear();
    for (const StreamPart& part : parts)
        m_sources.push_back(GetOperationNumber(*part.operation));
    if (m_progress != nullptr)
        m_progress->SetInfo(vxRovanOperationComposer::GetProgressText(parts));

    // The same object serves for the next operation, so what belongs to this one is taken out
    // after Complete has copied it. The axis names stay. Letting go of the toolpath leaves it to
    // the complete operation, to which MergeIntoLast may add moves.
    m_operation.SetEnrichedPostedTP({});
    m_operation.SetToolJobs({});
    m_operation.SetToolsAndCustomToolPointsForToolpathRendering({});
    m_operation.SetWarningMessages({});
    BeginOperation(parts);
}

/// @param parts of the one before
void vxRovanMultiStreamMultiplexer::BeginOperation(StreamParts parts)
{
    // Needed after a merge into the last operation as well as after a new one: the next part
    // chooses its tool point stream and gathers its axis usage afresh.
    m_tracker.EndMergedOperation(parts);
    m_toolPointStream.reset();
    m_usage.Reset();
}

void vxRovanMultiStreamMultiplexer::ThrowPositions() const
{
    // Run comes here for both of its limits and for exceptions that aren't a misc::vxException, so
    // the user learns where each stream stands.
    ThrowStreamError(codes::CantBuildAtOperation, {m_tracker.DescribePositions()});
}
