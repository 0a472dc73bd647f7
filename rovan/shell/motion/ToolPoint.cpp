/*
 * Corrects a move that is under way so that the tip of the tool stands on its posted arc or on the
 * straight line between its ends. FindTarget computes the point for a share of the move, and
 * TakeTip changes the partial move to reach it. The processor and m_ends are made on first need
 * for the current operation and serve until SynchronizeRTCP drops the processor. Failures go into
 * the status of the programme's settings, where WarnOfRefusal reads them.
 */
#include <rovan/shell/motion/ToolPoint.h>

#include <rovan/machine/query/names.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/shell/core/Scope.h>
#include <rovan/verification/stock/postedarcs.h>
#include <rovan/verification/stock/toolmoves.h>

#include <cadcam/posted/vxArcAttributeRetriever.h>

#include <algorithm>

namespace shell
{

using Mode = vxCLIFRTCPCommand::Mode;

ToolPoint::Setting ToolPoint::FindSetting(const Core::Operation& operation, std::uint32_t nciNr) const
{
    // A setting holds from its first move until the next entry. With entries at moves 10 and 50,
    // move 30 gets that of 10, and move 50 already its own, since upper_bound skips equal keys.
    const Programme::RTCPSettings& settings = m_core.programme->rtcpSettings;
    auto after = settings.upper_bound(nciNr);
    // Also true of an empty map; there is nothing to step back to.
    if (after == settings.begin())
        return {};
    const auto& [firstMove, setting] = *--after;
    // Settings don't reach across operations: if this one begins at move 20, the entry at 10 no
    // longer counts and the result is null. The operation must have moves.
    return firstMove >= operation.moves.front().GetNciNr() ? setting : Setting();
}

ToolPoint::Setting ToolPoint::GetCurrentRTCPModeSetting() const
{
    return m_core.GetCurrentMove() != nullptr ? FindSetting(m_core.GetCurrentOperation(), m_core.GetCurrentNciNr())
                                              : Setting();
}

void ToolPoint::ResetRTCPStatus()
{
    for (const auto& [firstMove, setting] : m_core.programme->rtcpSettings)
        if (setting)
            setting->status.isValid = true;
}

void ToolPoint::KeepRTCPStatus(const std::function<void()>& walk)
{
    std::vector<std::pair<Setting, vxCLIFRTCPCommandStatus>> before;
    for (const auto& [firstMove, setting] : m_core.programme->rtcpSettings)
        if (setting)
            before.emplace_back(setting, setting->status);
    // Has to stand before the call and live until the end of the function. As the flag is ignored,
    // a failing walk is undone like any other.
    const Scope restored(
        [&before](bool /*isFailing*/)
        {
            for (const auto& [setting, status] : before)
                setting->status = status;
        });
    walk();
}

void ToolPoint::WarnOfRefusal() const
{
    constexpr std::uint32_t CantBeKept = 263;
    if (m_core.programme->rtcpSettings.empty())
        return;
    const Setting setting = GetCurrentRTCPModeSetting();
    if (setting && !setting->status.isValid)
        m_core.Warn(rovan::ToolPointControlWarning, CantBeKept);
}

void ToolPoint::SynchronizeRTCP()
{
    // The processor was built for certain tools and axis names. m_ends may stay, as GetProcessor
    // fills it before it builds the next one.
    m_processor.reset();
    m_streamArcs.ForgetTools();
    const Setting setting = GetCurrentRTCPModeSetting();
    if (setting && setting->command.GetMode() == Mode::Invalid)
        setting->status.isValid = false;
}

/// Whether several streams work side by side. The first tool job is then that of the stream whose tip is to be kept.
bool ToolPoint::IsMerged(const Core::Operation& operation) const
{
    return !m_core.programme->streamMoves.empty() && !operation.toolJobs.empty();
}

/// A part that nothing carries has no tool job, but the tool works on it all the same.
/// @returns null when the operation has no tool
vxRovanRTCPProcessor* ToolPoint::GetProcessor()
{
    if (m_processor)
        return m_processor.get();
    const Core::Operation& operation = m_core.GetCurrentOperation();
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    const auto job = IsMerged(operation) ? operation.toolJobs.front()
                                         : vxRovanToolAssociation::GetToolJob(operation,
                                                                              *m_core.programme->operations,
                                                                              *m_core.machine.GetMachineDefinition());
    // Without a workpiece name, the job's object takes its place. Without a job, the first tool
    // serves if the machine has such an object. A null result isn't remembered, so the next call
    // tries again.
    if (!job.toolName.empty())
        m_ends = {job.toolName, job.workpieceName.empty() ? job.objectName : job.workpieceName};
    else if (!operation.tools.empty() && objects.contains(operation.tools.front().name))
        m_ends = {operation.tools.front().name, rovan::vxRovanMachDefHelper::FindWork(objects)};
    else
        return nullptr;
    m_ends.isTurning = IsTurning(m_core, m_ends.workpiece);
    m_processor = std::make_unique<vxRovanRTCPProcessor>(
        m_core.processor, opCollection::vxRovanOperationAxisCache::GetAxisNames(operation), m_ends);
    return m_processor.get();
}

/// @returns nothing for a move that goes straight
std::optional<rovan::RoundWay> ToolPoint::FindArc(const Core::Move& previous, const Core::Move& next)
{
    if (next.GetExtendedAttributes().empty())
        return {};
    const auto arc = vxArcAttributeRetriever(next.GetExtendedAttributes()).GetArcAttribute();
    const vxRovanRTCPProcessor* const processor = arc ? GetProcessor() : nullptr;
    if (processor == nullptr || m_ends.workpiece.empty())
        return {};
    const bool isPiece = previous.IsSubMove() || next.IsSubMove();
    return FollowPostedArc(m_core,
                           m_simulation,
                           m_ends,
                           *arc,
                           processor->GetToolPoint(previous.GetAxisValues()),
                           processor->GetToolPoint(next.GetAxisValues()),
                           isPiece ? rovan::ClosedArc() : rovan::GetHostClosure(m_simulation, previous, next));
}

/// @returns the blocks of moves whose arc doesn't lead from one end to the other
std::set<std::uint32_t> ToolPoint::FindWrongArcs(const Core::Operation& operation)
{
    // The operation has to be the current one, since GetProcessor knows no other. The set makes a
    // block with several bad arcs count once.
    std::set<std::uint32_t> blocks;
    const Core::Move* previous = nullptr;
    for (const Core::Move& move : operation.moves)
    {
        // The exchange comes before any continue, so that a move without an arc still serves as
        // the start of the next one. The first move has no start and is passed over.
        const Core::Move* const start = std::exchange(previous, &move);
        if (start == nullptr || move.GetExtendedAttributes().empty())
            continue;
        const auto arc = vxArcAttributeRetriever(move.GetExtendedAttributes()).GetArcAttribute();
        const vxRovanRTCPProcessor* const processor = arc && IsWay(*arc) ? GetProcessor() : nullptr;
        if (processor != nullptr && !m_ends.workpiece.empty() &&
            !FollowPostedArc(m_core,
                             m_simulation,
                             m_ends,
                             *arc,
                             processor->GetToolPoint(start->GetAxisValues()),
                             processor->GetToolPoint(move.GetAxisValues()),
                             {rovan::ClosedArc::Way::Round}))
            blocks.insert(move.GetBlockNr());
    }
    return blocks;
}

std::vector<misc::vxstring> ToolPoint::GetArcWarnings()
{
    const Core::Operation& operation = m_core.GetCurrentOperation();
    if (!m_core.programme->streamMoves.empty())
        return m_streamArcs.GetWarnings(operation);
    // Each operation is walked once until Forget is called; an empty set is remembered too and
    // means that nothing was found.
    const auto [found, isNew] = m_wrongArcs.try_emplace(operation.index);
    if (isNew)
        found->second = FindWrongArcs(operation);
    return found->second.empty() ? std::vector<misc::vxstring>() : std::vector{DescribeWrongArcs(found->second)};
}

/// On the arc or, where the tip is to be kept, on the line between the ends.
std::optional<ToolPoint::Point> ToolPoint::FindTarget(const Core::Move& previous, const Core::Move& next,
                                                      double completion, bool isKept)
{
    // An arc goes before the line and is followed whether or not a tip is to be kept.
    if (const auto arc = FindArc(previous, next))
        return arc->GetPlace(completion);
    const vxRovanRTCPProcessor* const processor = isKept ? GetProcessor() : nullptr;
    if (processor == nullptr)
        return {};
    const Point start = processor->GetToolPoint(previous.GetAxisValues());
    // A tip that goes from 10 to 30 in one coordinate is at 15 after a share of 0.25.
    return start + completion * (processor->GetToolPoint(next.GetAxisValues()) - start);
}

void ToolPoint::Keep(const opCollection::MovePlace& previous, const opCollection::MovePlace& next,
                     Core::Move& partialMove)
{
    if (next.operation != m_core.position.operation || previous.operation != next.operation ||
        partialMove.GetAxisCount() == 0)
        return;
    if (m_core.programme->rtcpSettings.empty() && m_core.programme->streamMoves.empty() &&
        next.move->GetExtendedAttributes().empty())
        return; // as most programmes, which have neither arcs nor tips to keep
    // The streams come second and so start from the partial move as KeepOneTip has left it.
    KeepOneTip(previous, next, partialMove);
    m_streamArcs.Follow(*previous.move, *next.move, partialMove);
}

/// A setting that has failed before is tried again: places on the way don't depend on where the simulation has been.
void ToolPoint::KeepOneTip(const opCollection::MovePlace& previous, const opCollection::MovePlace& next,
                           Core::Move& partialMove)
{
    const vxEnrichedPostedMove& toolMove = // merged ones are only rapid when no stream cuts
        IsMerged(*next.operation)
            ? rovan::FindToolMove(m_simulation, *next.move, next.operation->toolJobs.front().toolName)
            : *next.move;
    // When rapid moves needn't keep the tip, the setting is dropped here and the mode becomes Off;
    // an arc is still followed, but a failure isn't noted.
    const bool isKept = !toolMove.IsRapid() || m_core.settings.respectsRTCPOnDuringRapidMoves;
    const Setting setting = isKept ? FindSetting(*next.operation, next.move->GetNciNr()) : Setting();
    const Mode mode = setting ? setting->command.GetMode() : Mode::Off;
    const std::optional<Point> target =
        FindTarget(*previous.move, *next.move, partialMove.GetCompletionFactor(), mode == Mode::On);
    // The order matters: TakeTip dereferences the processor, which is sure to exist only once a
    // target has been found.
    const bool isThere = target && TakeTip(*target, *previous.move, *next.move, partialMove);
    // Past this point the setting can't be null, since a null one counts as Off.
    if (mode == Mode::Off || isThere)
        return;
    constexpr std::uint32_t Unreachable = 280;
    // An invalid command without an arc to follow ends here as well; it gets the flag but no
    // reason.
    setting->status.isValid = false;
    if (mode == Mode::On)
        setting->status.reason = rovan::Messages::GetMsg(u"vxRovan", Unreachable);
}

std::function<Core::Move(double)> ToolPoint::FollowHostArc(const Core::Move& start, const Core::Move& end)
{
    const auto arc = FindArc(start, end);
    if (!arc)
        return {};
    // The moves and the arc are copied, but the processor is reached through this object, so the
    // function mustn't be called once SynchronizeRTCP has reset it.
    return [this, start, end, arc](double share)
    {
        // Starts from even axes, which TakeTip then corrects: from 0 to 10, a share of 0.3 gives
        // 3. Whatever isn't an axis value comes from the end.
        Core::Move place = end;
        for (std::size_t axis = 0; axis < end.GetAxisCount(); ++axis)
            place.SetAxisValue(axis, std::lerp(start.GetAxisValue(axis), end.GetAxisValue(axis), float(share)));
        static_cast<void>(TakeTip(arc->GetPlace(share), start, end, place)); // an even way is better than none
        return place;
    };
}

bool ToolPoint::TakeTip(const Point& target, const Core::Move& previous, const Core::Move& next,
                        Core::Move& place) const
{
    return TakeTipTo(target, m_core, *m_processor, m_processor->GetLinearAxes(), previous, next, place);
}

} // namespace shell
