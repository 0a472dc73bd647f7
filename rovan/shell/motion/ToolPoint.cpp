#include <rovan/shell/motion/ToolPoint.h>

#include <rovan/machine/query/names.h>
#include <rovan/machine/scripts/MachineScripts.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/shell/core/Scope.h>
#include <rovan/verification/stock/postedarcs.h>

#include <cadcam/posted/vxArcAttributeRetriever.h>

#include <algorithm>
#include <array>
#include <cmath>

namespace shell
{

using Mode = vxCLIFRTCPCommand::Mode;

namespace
{

using Values = std::vector<float>;

Values CopyValues(const Core::Move& move)
{
    return {move.GetAxisValues().begin(), move.GetAxisValues().end()};
}

/// What the machine's scripts make of the axis values of a move.
class Scripts
{
public:
    explicit Scripts(const Core& core) : m_scripts(core.scripts), m_axisNames(core.GetCurrentOperation().axisNames) {}

    [[nodiscard]] Values Change(const Values& values) const
    {
        Core::Move move;
        move.SetAxisCount(values.size());
        for (std::size_t axis = 0; axis < values.size(); ++axis)
            move.SetAxisValue(axis, values[axis]);
        m_scripts->ChangeMove(m_axisNames, move);
        return CopyValues(move);
    }

    /// Finds out from which values the scripts make those that are wanted, where they shift axes or leave them.
    /// @param source a guess; it becomes what has been found
    /// @param isWanted whether an axis counts
    /// @returns all that the scripts make of it; nothing where it isn't what is wanted
    template <class IsWanted>
    [[nodiscard]] std::optional<Values> Trace(const Values& wanted, Values& source, const IsWanted& isWanted) const
    {
        constexpr int MostRounds = 5;
        constexpr float Rounding = 1e-3F; // in mm or degrees, of values that are floats
        for (int round = 0; round < MostRounds; ++round)
        {
            const Values made = Change(source);
            bool isThere = true;
            for (std::size_t axis = 0; axis < wanted.size(); ++axis)
                if (isWanted(axis) && !(std::abs(made[axis] - wanted[axis]) <= Rounding))
                {
                    source[axis] += wanted[axis] - made[axis];
                    isThere = false;
                }
            if (isThere)
                return made;
        }
        return {};
    }

private:
    std::shared_ptr<rovan::MachineScripts> m_scripts;
    const opCollection::AxisNames& m_axisNames;
};

/// The machine's scripts have only seen where moves end. What they let follow an axis, such as a second drive, goes
/// along with that on an arc, too. They may also have shifted the axes of the programme: then they get to see the place
/// without that.
/// @param even the values that the place had before the tip was taken to its way
void HaveOthersFollow(const Core& core, const Core::Move& previous, const Core::Move& next, const Values& even,
                      Core::Move& place)
{
    const Values values = CopyValues(place);
    if (values == even)
        return;
    const auto all = [](std::size_t /*axis*/) { return true; };
    const auto isTaken = [&](std::size_t axis) { return values[axis] != even[axis]; }; // along with the tip
    try
    {
        const Scripts scripts(core);
        const std::array ends = {CopyValues(previous), CopyValues(next)};
        std::array sources = ends;
        if (!scripts.Trace(ends[0], sources[0], all) || !scripts.Trace(ends[1], sources[1], all))
            return;
        Values source = values;
        for (std::size_t axis = 0; axis < source.size(); ++axis)
            source[axis] -= std::lerp(ends[0][axis] - sources[0][axis],
                                      ends[1][axis] - sources[1][axis],
                                      static_cast<float>(place.GetCompletionFactor()));
        const auto followed = scripts.Trace(values, source, isTaken);
        for (std::size_t axis = 0; followed && axis < values.size(); ++axis)
            if (!isTaken(axis))
                place.SetAxisValue(axis, (*followed)[axis]);
    }
    catch (const misc::vxException&)
    {
        // It only knows moves of programmes, and has changed this one when that was loaded.
    }
}

} // namespace

ToolPoint::Setting ToolPoint::FindSetting(const Core::Operation& operation, std::uint32_t nciNr) const
{
    const Programme::RTCPSettings& settings = m_core.programme->rtcpSettings;
    auto after = settings.upper_bound(nciNr);
    if (after == settings.begin())
        return {};
    const auto& [firstMove, setting] = *--after;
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
    m_processor.reset();
    m_streamArcs.ForgetTools();
    const Setting setting = GetCurrentRTCPModeSetting();
    if (setting && setting->command.GetMode() == Mode::Invalid)
        setting->status.isValid = false;
}

/// A part that nothing carries has no tool job, but the tool works on it all the same.
/// @returns null when the operation has no tool
vxRovanRTCPProcessor* ToolPoint::GetProcessor()
{
    if (m_processor)
        return m_processor.get();
    const Core::Operation& operation = m_core.GetCurrentOperation();
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    const auto job = vxRovanToolAssociation::GetToolJob(
        operation, *m_core.programme->operations, *m_core.machine.GetMachineDefinition());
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

/// On the arc or, where the tip is to be kept, on the line between the ends.
std::optional<ToolPoint::Point> ToolPoint::FindTarget(const Core::Move& previous, const Core::Move& next,
                                                      double completion, bool isKept)
{
    if (const auto arc = FindArc(previous, next))
        return arc->GetPlace(completion);
    const vxRovanRTCPProcessor* const processor = isKept ? GetProcessor() : nullptr;
    if (processor == nullptr)
        return {};
    const Point start = processor->GetToolPoint(previous.GetAxisValues());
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
    const bool hasFollowers = m_core.scripts && m_core.scripts->HaveModifiers();
    const Values even = hasFollowers ? CopyValues(partialMove) : Values();
    KeepOneTip(previous, next, partialMove);
    m_streamArcs.Follow(*previous.move, *next.move, partialMove);
    if (hasFollowers)
        HaveOthersFollow(m_core, *previous.move, *next.move, even, partialMove);
}

/// A setting that has failed before is tried again: places on the way don't depend on where the simulation has been.
void ToolPoint::KeepOneTip(const opCollection::MovePlace& previous, const opCollection::MovePlace& next,
                           Core::Move& partialMove)
{
    const bool isKept = !partialMove.IsRapid() || m_core.settings.respectsRTCPOnDuringRapidMoves;
    const Setting setting = isKept ? FindSetting(*next.operation, next.move->GetNciNr()) : Setting();
    const Mode mode = setting ? setting->command.GetMode() : Mode::Off;
    const std::optional<Point> target =
        FindTarget(*previous.move, *next.move, partialMove.GetCompletionFactor(), mode == Mode::On);
    const bool isThere = target && TakeTip(*target, *previous.move, *next.move, partialMove);
    if (mode == Mode::Off || isThere)
        return;
    constexpr std::uint32_t Unreachable = 280;
    setting->status.isValid = false;
    if (mode == Mode::On)
        setting->status.reason = rovan::Messages::GetMsg(u"vxRovan", Unreachable);
}

std::function<Core::Move(double)> ToolPoint::FollowHostArc(const Core::Move& start, const Core::Move& end)
{
    const auto arc = FindArc(start, end);
    if (!arc)
        return {};
    return [this, start, end, arc](double share)
    {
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
