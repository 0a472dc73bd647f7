/*
 * Works out where jaws stop when a move clamps or releases a part, and writes those positions into
 * the moves. Close and Open build a changed copy of a move, WriteJaws carries the new jaw values
 * on through later moves, and PoseJaws brings the machine to them at an operation's first move.
 * The values first programmed are remembered on the side, because the moves themselves are
 * overwritten. Closing also notes which chuck holds which component and which parts an operation
 * has clamped; the methods at the end release, clear or pass on these notes.
 */
#include <rovan/shell/material/Clamping.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/shell/core/guards.h>
#include <rovan/shell/material/clampedparts.h>
#include <rovan/shell/material/jawchanges.h>
#include <rovan/shell/material/vxRovanClampingPositionCalculator.h>
#include <rovan/shell/motion/applystart.h>

#include <misc/messages/codes.h>

#include <algorithm>
#include <cmath>

namespace shell
{
namespace
{

using rovan::vxRovanMachDef;

constexpr auto ClampState = vxChuckJawsStateChangeAttribute::Clamp;

/// Towards one end of the way that the axis has.
float GetLimit(const Core& core, const misc::vxstring& axisName, bool isUpper)
{
    const auto axis =
        vxRovanMachDef::GetObject<rovan::mkdAxis>(axisName, core.machine.GetMachineDefinition()->GetNameMap());
    return static_cast<float>(isUpper ? axis->GetMaxValue() : axis->GetMinValue());
}

/// A jaw axis, with the value that it gets.
struct ChangedAxis
{
    misc::vxstring name;
    float value;
};

/// By the indices that the operation has for them; it may lack some.
std::vector<std::pair<std::size_t, float>> FindValues(const Core::Operation& operation,
                                                      const std::vector<ChangedAxis>& axes)
{
    std::vector<std::pair<std::size_t, float>> values;
    for (const ChangedAxis& axis : axes)
        if (const auto index = operation.axisNames.Find(axis.name))
            values.emplace_back(*index, axis.value);
    return values;
}

/// Jaws that find no part go to where they are programmed, but never open.
void CloseOnNothing(const rovan::vxRovanClampingPositionCalculator::Jaws& jaws, bool closesUpwards, Core::Move& result)
{
    // Here result already holds the programmed values. When closing upwards from 20, a programmed
    // 15 leaves the jaws at 20, while a programmed 30 moves them to 30.
    for (const auto& [index, start, target] : jaws.axes)
    {
        const float programmed = result.GetAxisValue(index);
        result.SetAxisValue(index, closesUpwards ? std::max(start, programmed) : std::min(start, programmed));
    }
}

/// Where the jaws stand before the operation: as the last one that moves them has left them. A programme that begins
/// with them doesn't say where they come from, so the machine does.
float GetValueBefore(const Core& core, const Core::Operation& operation, const misc::vxstring& axis)
{
    using Cache = opCollection::vxRovanOperationAxisCache;
    const auto& operations = *core.programme->operations;
    if (operation.index == 0)
    {
        const auto& machine = *core.machine.GetMachineDefinition();
        return static_cast<float>(
            vxRovanMachDef::GetObject<rovan::mkdAxis>(axis, machine.GetNameMap())->GetInitialValue());
    }
    // The search starts at the operation before this one. If it finds no user of the axis,
    // GetStartValue decides.
    const Core::Operation* const last =
        Cache::FindLastUser(axis, *operations.GetOperationAt(operation.index - 1), operations);
    return last != nullptr ? last->moves.back().GetAxisValue(last->GetAxisIndex(axis))
                           : static_cast<float>(GetStartValue(core, axis));
}

/// Whether the next move closes named jaws that its operation's first one has been told to close: see BuildOperations.
bool ClosesForFirst(const Core::Move& first, const Core::Move& next)
{
    return std::ranges::any_of(first.GetExtendedAttributes(),
                               [&](const auto& attribute)
                               {
                                   const auto& others = next.GetExtendedAttributes();
                                   return std::ranges::find(others, attribute) != others.end();
                               });
}

/// Where the machine stands at the move, and not where somebody has moved it by hand. A restart comes back there, too.
void PoseJaws(Core& core, const Core::Move& before, const Core::Move& now)
{
    auto& [startNames, start] = core.programme->start;
    rovan::vxMachineKinematicsProcessor::AxisValues values;
    for (std::size_t axis = 0; const auto& name : core.GetCurrentOperation().axisNames.GetList())
    {
        const float value = now.GetAxisValue(axis);
        const float old = before.GetAxisValue(axis++);
        if (value == old)
            continue;
        // An axis that no longer stands at the old value has been moved otherwise and is left
        // alone. The cast makes the machine's value comparable with the float of the move.
        if (static_cast<float>(core.processor.GetAxisValue(*name)) == old)
            values.emplace_back(*name, value);
        if (const auto found = std::ranges::find(startNames, *name); now.GetNciNr() == 1 && found != startNames.end())
            start.SetAxisValue(static_cast<std::size_t>(found - startNames.begin()), value);
    }
    if (values.empty())
        return;
    const auto setUp = SettingUp(core);
    core.processor.BeginUpdate();
    core.processor.ApplyAxisValues(values);
    core.processor.EndUpdate();
}

} // namespace

// An end position is returned as it is and not stepped past. At the last move the result is the
// end, so callers have to check IsEnd.
Clamping::Position Clamping::GetNextMove() const
{
    Position next = m_core.position.move;
    return next.IsEnd() ? next : ++next;
}

/// No way leads to an operation's first move, so the jaws that this one moves go at once.
void Clamping::ComputeClampingPositions(bool clamps)
{
    const Position current = m_core.position.move;
    // With clamps set, each closing command counts; without it, opening commands count unless they
    // are named.
    const auto isMeant = [&](const JawChange& change)
    { return (change.command.GetClampState() == ClampState) == clamps && (clamps || !change.IsNamed()); };
    if (!current.IsEnd() && current == m_core.GetCurrentOperation().moves.begin() &&
        std::ranges::any_of(FindJawChanges(m_core, *current), isMeant))
    {
        // The copy is needed because WriteJaws changes the move in place, and PoseJaws compares
        // the old values with the new ones.
        const Move before = *current;
        WriteJaws(current, clamps ? Close(current) : Open(current));
        PoseJaws(m_core, before, *current);
    }
    // This comes after the first move has been rewritten, since Close and Open let the jaws start
    // from the values of the current move.
    const Position next = GetNextMove();
    if (!next.IsEnd())
        WriteJaws(next, clamps ? Close(next) : Open(next));
}

void Clamping::EvaluateNextMoveClamping()
{
    const Position next = GetNextMove();
    // Called for what Close records on the way: holders, clamp records and the mounting record.
    // The move itself keeps its jaw values.
    if (!next.IsEnd())
        static_cast<void>(Close(next));
}

/// @returns the move with its jaws closed
Clamping::Move Clamping::Close(const Position& next)
{
    const Operation& operation = m_core.GetCurrentOperation();
    if (m_core.GetCurrentMove()->GetAxisCount() != next->GetAxisCount())
        throw exceptions::vxRovanException(codes::DifferentAxisCounts,
                                           u"Different axis count for two adjacent real complex moves");
    Move result = *next;
    const std::vector<JawChange> changes = FindJawChanges(m_core, *next);
    const auto closes = [](const JawChange& change) { return change.command.GetClampState() == ClampState; };
    if (std::ranges::none_of(changes, closes))
    {
        if (m_core.HasTfAxis())
            m_mountingRecord.Fill(m_core);
        return result;
    }
    // One calculator and one result serve all changes, so the jaws placed by earlier commands are
    // in the result that later ones go on with.
    rovan::vxRovanClampingPositionCalculator calculator(m_core, m_meshes, operation);
    for (const JawChange& change : changes)
        if (closes(change))
            CloseJaws(calculator, change, result);
    return result;
}

void Clamping::CloseJaws(rovan::vxRovanClampingPositionCalculator& calculator, const JawChange& change, Move& result)
{
    const misc::vxstring chuck = change.command.GetRevolvingSetId();
    const misc::vxstring part = change.command.GetClampTargetId();
    rovan::vxRovanClampingPositionCalculator::Jaws jaws{change.jaws, part.empty() ? Names() : Names{part}, {}};
    const Move& current = *m_core.GetCurrentMove();
    const bool isHere = current.GetNciNr() == result.GetNciNr(); // where a run before may have changed it
    for (const misc::vxstring& axis : change.axes)
        if (const auto index = m_core.GetCurrentOperation().axisNames.Find(axis))
        {
            const float programmed = GetProgrammedValue(result, *index);
            // On the way from the current move, the jaws start where that move has them. Where the
            // current move is itself the one to change, there is no way: named jaws come from
            // where earlier operations left them, others from their programmed place.
            const float start = !isHere            ? current.GetAxisValue(*index)
                                : change.IsNamed() ? GetValueBefore(m_core, m_core.GetCurrentOperation(), axis)
                                                   : programmed;
            // Set before the search, so that a result handed to FindStop has the programmed place.
            // It also remains the answer for jaws without a chuck that meet nothing.
            result.SetAxisValue(*index, programmed);
            // Named jaws aim at the programmed value, others at the axis limit in the closing
            // direction.
            jaws.axes.push_back(
                {*index, start, change.IsNamed() ? programmed : GetLimit(m_core, axis, ClosesUpwards(chuck))});
        }
    const auto stop = calculator.FindStop(jaws, ClosesForFirst(current, result) ? current : result);
    if (!stop)
    {
        // Nothing was touched, so neither a holder nor a clamp record is added.
        if (!chuck.empty())
            CloseOnNothing(jaws, ClosesUpwards(chuck), result);
        return;
    }
    // The way found is a share of the distance: from 100 towards 0 with a share of 0.25, the jaws
    // stop at 75.
    for (const auto& [index, start, target] : jaws.axes)
        result.SetAxisValue(index, std::lerp(start, target, stop->way));
    if (!chuck.empty())
        for (const misc::vxstring& touched : stop->touched)
            AddClampHolder(touched, chuck);
    RecordClamp(change, stop->touched);
}

/// @returns the move with its jaws open
Clamping::Move Clamping::Open(const Position& next)
{
    Move result = *next;
    if (m_core.GetCurrentMove()->GetAxisCount() != result.GetAxisCount())
        throw misc::vxException(0, u"Axis count mismatch between original and clamping moves");
    for (const JawChange& change : FindJawChanges(m_core, *next))
        if (change.command.GetClampState() != ClampState && !change.command.GetRevolvingSetId().empty())
        {
            OpenJaws(change, result);
            ReleaseClampHolder(change.command.GetRevolvingSetId());
        }
    return result;
}

/// As far as the command says, or as they go.
void Clamping::OpenJaws(const JawChange& change, Move& result)
{
    const bool opensUpwards = !ClosesUpwards(change.command.GetRevolvingSetId());
    const auto way = static_cast<float>(change.command.GetUnclampOffset());
    const Move& current = *m_core.GetCurrentMove();
    const bool isHere = current.GetNciNr() == result.GetNciNr();
    for (const misc::vxstring& axis : change.axes)
        if (const auto index = m_core.GetCurrentOperation().axisNames.Find(axis))
        {
            const float start = isHere ? GetProgrammedValue(result, *index) : current.GetAxisValue(*index);
            const float limit = GetLimit(m_core, axis, opensUpwards);
            // An offset of 0 opens to the limit, and any other is cut off there. Opening downwards
            // from 50 by 10 with the limit at 45 gives 45, not 40.
            if (way == 0)
                result.SetAxisValue(*index, limit);
            else
                result.SetAxisValue(*index, opensUpwards ? std::min(start + way, limit) : std::max(start - way, limit));
        }
}

// The first call for a move and axis stores the value, and later ones return it unchanged. So the
// first call has to come before WriteJaws puts the result into the move.
float Clamping::GetProgrammedValue(const Move& move, std::size_t axis)
{
    return m_programmedValues.try_emplace({move.GetNciNr(), axis}, move.GetAxisValue(axis)).first->second;
}

// Direction 0 means upwards; other directions, and chucks that the programme doesn't list, count
// as downwards.
bool Clamping::ClosesUpwards(const misc::vxstring& chuck) const
{
    const auto found = m_core.programme->revolvingSetDirections.find(chuck);
    return found != m_core.programme->revolvingSetDirections.end() && found->second == 0;
}

/// Where the command names no part, or only what carries it, the jaws have found it. The group of the part takes the
/// place of the one in which it was clamped before.
void Clamping::RecordClamp(const JawChange& change, const Names& touched)
{
    const vxRovanMachDef& machine = *m_core.machine.GetMachineDefinition();
    misc::vxstring part = change.command.GetClampTargetId();
    if (part.empty() || !rovan::vxRovanMachDefHelper::SolidKinds.Contains(machine.GetNameMap().at(part).type))
    {
        const auto isStock = [&](const misc::vxstring& name)
        { return machine.GetNameMap().at(name).type == rovan::mkdObjectType::StockGeometry; };
        // A touched stock is preferred, else the first object touched counts, so touched must not
        // be empty.
        const auto stock = std::ranges::find_if(touched, isStock);
        part = stock != touched.end() ? *stock : touched.front();
    }
    // The map makes a null entry where the operation has none yet. The records are copied, changed
    // and put back as a new object, because PropagateClampRecords lets several operations share
    // one, and the others must keep theirs.
    std::shared_ptr<const ClampRecords>& records = m_core.programme->clampRecords[m_core.GetCurrentOperation().index];
    ClampRecords changed = records ? *records : ClampRecords();
    const auto group = std::ranges::find_if(
        changed, [&](const auto& one) { return std::ranges::find(one, part, &ClampedObject::name) != one.end(); });
    std::vector<ClampedObject> clamped = FindClampedParts(machine, part, change.jaws);
    if (group != changed.end())
        *group = std::move(clamped);
    else
        changed.push_back(std::move(clamped));
    records = std::make_shared<const ClampRecords>(std::move(changed));
}

/// Into this move and all later ones, until the same jaws are told something else. Operations that don't move them
/// leave them closed.
void Clamping::WriteJaws(const Position& next, const Move& result)
{
    const Operation& current = m_core.GetCurrentOperation();
    std::vector<ChangedAxis> changed;
    // Only axes whose value differs are carried on. If there are none, the loop below returns at
    // its first move.
    for (const misc::vxstring& axis : FindJawAxes(m_core, *next))
        if (const auto index = current.axisNames.Find(axis);
            index && next->GetAxisValue(*index) != result.GetAxisValue(*index))
            changed.push_back({axis, result.GetAxisValue(*index)});

    const auto& operations = m_core.programme->operations->GetOperations();
    for (std::size_t number = current.index; number < operations.size(); ++number)
    {
        const Operation& operation = *operations[number];
        // The index of an axis can differ between operations, so it is looked up anew in each.
        auto values = FindValues(operation, changed);
        for (Position move = number == current.index ? next : operation.moves.begin(); !move.IsEnd(); ++move)
        {
            // The move itself carries the command being written, so it doesn't end it. If the same
            // jaws get another command at move 9, a change from move 5 reaches moves 5 to 8.
            if (move != next)
                if (const Names others = CollectJawAxes(operation, *move); !others.empty())
                {
                    std::erase_if(changed,
                                  [&](const ChangedAxis& axis)
                                  { return std::ranges::find(others, axis.name) != others.end(); });
                    values = FindValues(operation, changed);
                }
            if (changed.empty())
                return;
            for (const auto& [index, value] : values)
                move->SetAxisValue(index, value);
        }
    }
}

void Clamping::ClearClampRecords()
{
    const Operation& operation = m_core.GetCurrentOperation();
    const auto takesOver = [](const auto& mounting) { return !mounting.stockSource.empty(); };
    auto& records = m_core.programme->clampRecords;
    // An operation that takes over stock from a source doesn't keep earlier records: its own and
    // those of later operations go, those before it stay.
    if (!records.empty() && std::ranges::any_of(operation.mountings, takesOver))
        records.erase(records.lower_bound(operation.index), records.end());
}

void Clamping::PropagateClampRecords()
{
    auto& records = m_core.programme->clampRecords;
    const std::size_t current = m_core.GetCurrentOperation().index;
    const auto found = records.find(current);
    // Later operations follow this one even when it has no record, so theirs are dropped as well.
    if (found == records.end() || found->second == nullptr)
    {
        records.erase(records.lower_bound(current), records.end());
        return;
    }
    const std::shared_ptr<const ClampRecords> shared = found->second;
    // Later operations get the same object in place of what they had. RecordClamp makes a copy
    // before it changes one.
    for (std::size_t index = current + 1; index < m_core.programme->operations->size(); ++index)
        records[index] = shared;
}

/// Where an operation begins, the jaws of its chucks come from where those before have left them. Those that are named
/// have a place of their own there.
Clamping::Names Clamping::CollectJawAxes(const Core::Operation& operation, const Core::Move& move) const
{
    // Addresses are compared, so move must be the one stored in the operation; a copy wouldn't
    // count as the start.
    const bool isStart = &move == operation.moves.begin().Get();
    Names axes;
    for (const JawChange& change : FindJawChanges(m_core, move))
        if (!isStart || change.IsNamed())
            axes.insert(axes.end(), change.axes.begin(), change.axes.end());
    return axes;
}

void Clamping::AddClampHolder(const misc::vxstring& component, const misc::vxstring& holder)
{
    if (component.empty() || holder.empty())
        return;
    Names& holders = m_holders[component];
    if (std::ranges::find(holders, holder) == holders.end())
        holders.push_back(holder);
}

// Takes the holder from each component that it holds. A component that nobody holds any more goes
// to m_released, and its name is copied there before the entry is erased.
void Clamping::ReleaseClampHolder(const misc::vxstring& holder)
{
    if (holder.empty())
        return;
    for (auto entry = m_holders.begin(); entry != m_holders.end();)
    {
        std::erase(entry->second, holder);
        if (entry->second.empty())
        {
            m_released.push_back(entry->first);
            entry = m_holders.erase(entry);
        }
        else
            ++entry;
    }
}

// Unlike ReleaseClampHolder, this leaves the component's entry in place even when it becomes
// empty, and doesn't add it to m_released. The component must have an entry, or at throws.
void Clamping::LoseHold(const misc::vxstring& component, const misc::vxstring& holder)
{
    std::erase(m_holders.at(component), holder);
}

// With the remembered values cleared, GetProgrammedValue takes whatever a move holds at the next
// call as programmed.
void Clamping::Forget()
{
    m_mountingRecord.RememberPlaces(m_core.processor.GetObjectMap());
    m_programmedValues.clear();
    Rewind();
}

// The programmed values stay, because the moves still hold the jaw positions written into them.
void Clamping::Rewind()
{
    m_holders.clear();
    m_grips.clear();
    m_released.clear();
}

} // namespace shell
