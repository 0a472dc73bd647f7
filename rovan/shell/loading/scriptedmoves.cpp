/*
 * Lets the scripts of the machine insert moves into operations of the host, or change moves of
 * stored ones. In both cases AxisAdder first gives the moves the axes that the scripts want. After
 * an insertion there is one group for each move of the host, with its size and the place of the
 * host's move in it. From these the start position, the commands for single moves and the stream
 * moves are brought in line with the new counting.
 */
#include <rovan/shell/loading/scriptedmoves.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/scripts/MachineScripts.h>
#include <rovan/shell/loading/arctimes.h>
#include <rovan/shell/loading/buildoperation.h>

#include <algorithm>

namespace shell
{
namespace
{

using opCollection::AxisNames;
using rovan::MachineScripts;
using rovan::vxRovanMachDef;
using Input = vxRovanCADCAMInputOperation;
using Groups = std::vector<MachineScripts::Group>;

/// Gives operations the axes of the scripts that they lack. These stand where the operations before have left them,
/// else where the machine does.
class AxisAdder
{
public:
    AxisAdder(const std::set<misc::vxstring>& wanted, const vxRovanMachDef& machine)
        : m_wanted(wanted), m_machine(machine)
    {
    }

    /// To be called for one operation after the other.
    template <class Moves>
    void AddTo(AxisNames& names, Moves& moves)
    {
        AxisNames::List list = names.GetList();
        std::vector<float> values;
        // Names and values grow in the same order, which Append relies on. With axes X and Y, and
        // B and X wanted, the names become X, Y, B, and each move with values gets that of B at
        // its end.
        for (const misc::vxstring& name : m_wanted)
            if (!names.Find(name))
            {
                list.push_back(misc::MakeAutoPointer<misc::vxstring>(name));
                values.push_back(GetValue(name));
            }
        // Must come before the values are noted below: only now does Find know the added axes.
        names = AxisNames(list);
        const vxEnrichedPostedMove* last = nullptr;
        for (vxEnrichedPostedMove& move : moves)
            if (move.GetAxisCount() != 0) // else it leaves the machine where it is
            {
                Append(values, move);
                last = &move;
            }
        // Notes all wanted axes, also those that the operation had itself. If it ends with B at
        // 90, a following operation without B gets 90 in its moves. Without a move that has
        // values, the earlier ones stay valid.
        if (last != nullptr)
            for (const misc::vxstring& name : m_wanted)
                m_values[name] = last->GetAxisValue(*names.Find(name));
    }

private:
    [[nodiscard]] float GetValue(const misc::vxstring& axis) const
    {
        if (const auto left = m_values.find(axis); left != m_values.end())
            return left->second;
        return static_cast<float>(vxRovanMachDef::GetObject<rovan::mkdAxis>(axis, m_machine.GetNameMap())->GetValue());
    }

    static void Append(const std::vector<float>& values, vxEnrichedPostedMove& move)
    {
        if (values.empty())
            return;
        // Copied first, since the old values are read again after the count has changed.
        const std::vector<float> before(move.GetAxisValues().begin(), move.GetAxisValues().end());
        move.SetAxisCount(before.size() + values.size());
        for (std::size_t axis = 0; axis < before.size(); ++axis)
            move.SetAxisValue(axis, before[axis]);
        for (std::size_t axis = 0; axis < values.size(); ++axis)
            move.SetAxisValue(before.size() + axis, values[axis]);
    }

    // Both are held by reference and must outlive this object.
    const std::set<misc::vxstring>& m_wanted;
    const vxRovanMachDef& m_machine;
    std::map<misc::vxstring, float> m_values; ///< after the operations before
};

/// Where the moves of the host are among those of the operation. All are counted from 0.
std::vector<std::size_t> GetPlaces(const Groups& groups)
{
    // Groups of sizes 1, 3 and 2 with places 0, 2 and 1 begin at 0, 1 and 4, so the host's moves
    // end up at 0, 3 and 5.
    std::vector<std::size_t> places;
    std::size_t begin = 0;
    for (const MachineScripts::Group& group : groups)
    {
        places.push_back(begin + group.place);
        begin += group.size;
    }
    return places;
}

/// Numbers of moves that aren't there are left out.
Input::MoveNumbers MoveNumbersOn(const Input::MoveNumbers& numbers, const std::vector<std::size_t>& places,
                                 std::size_t firstBefore, std::size_t first)
{
    // firstBefore is the number of the operation's first move in the old counting, and first that
    // in the new one. With 4 and 6 and the places 0 and 3, number 5 is the second move and becomes
    // 6 + 3 = 9.
    Input::MoveNumbers moved;
    for (const std::uint32_t number : numbers)
        if (number >= firstBefore && number - firstBefore < places.size())
            moved.push_back(static_cast<std::uint32_t>(first + places[number - firstBefore]));
    return moved;
}

Input::RTCPCommands MoveCommandsOn(const Input::RTCPCommands& commands, const std::vector<std::size_t>& places)
{
    Input::RTCPCommands moved;
    // Commands count from 1 and places from 0: with the places 0 and 3, number 2 becomes 4.
    for (const auto& [number, command] : commands)
        if (number >= 1 && number <= places.size())
            moved.emplace(places[number - 1] + 1, command);
    return moved;
}

/// The operation, and how many of its moves are done.
void MoveStartOn(const std::vector<Groups>& groups, const vxRovanOperationsProgramme::Operations& operations,
                 vxRovanOperationsProgramme::InitialPosition& start)
{
    if (!start)
        return;
    for (std::size_t index = 0; const Input& operation : operations)
    {
        const Groups& moves = groups[index++];
        if (operation.GetNumber() != start->first)
            continue;
        // The count of moves done is also the index of the next one. It becomes the new place of
        // that move, so moves inserted ahead of it count as done: with the places 0 and 3, a count
        // of 1 becomes 3.
        if (start->second < moves.size())
            start = misc::MakeAutoPointer<std::pair<std::int32_t, std::size_t>>(start->first,
                                                                                GetPlaces(moves)[start->second]);
        return;
    }
}

/// What the host says of single moves.
void RenumberCommands(const std::vector<Groups>& groups, vxRovanOperationsProgramme::Operations& operations)
{
    std::size_t firstBefore = 1;
    std::size_t first = 1;
    for (std::size_t index = 0; Input & operation : operations)
    {
        const Groups& moves = groups[index++];
        const std::vector<std::size_t> places = GetPlaces(moves);
        // Stop positions count through the whole programme, so they need the running numbers. The
        // indexed commands begin at 1 in each operation.
        operation.SetStopPositions(MoveNumbersOn(operation.GetStopPositions(), places, firstBefore, first));
        operation.SetIndexedStopCommands(MoveNumbersOn(operation.GetIndexedStopCommands(), places, 1, 1));
        operation.SetIndexedRTCPCommands(MoveCommandsOn(operation.GetIndexedRTCPCommands(), places));
        firstBefore += std::max<std::size_t>(moves.size(), 1); // an operation without moves gets one
        first += moves.empty() ? 1 : 0;
        // Two moves of the host in groups of 1 and 3 take firstBefore from 1 to 3, but first from
        // 1 to 5.
        for (const MachineScripts::Group& group : moves)
            first += group.size;
    }
}

/// While a new move is made, the streams stand where they do at the host's.
void RepeatStreamMoves(const std::vector<Groups>& groups, Programme& programme)
{
    std::vector<opCollection::MultiplexedMoveDescriptor> repeated;
    auto move = programme.streamMoves.begin();
    for (const Groups& operation : groups)
        for (const MachineScripts::Group& group : operation)
            if (move != programme.streamMoves.end())
                repeated.insert(repeated.end(), group.size, *move++);
    programme.streamMoves = std::move(repeated);
}

} // namespace

std::vector<ScriptedMoves> InsertMoves(MachineScripts& scripts, const vxRovanMachDef& machine, Programme& programme,
                                       vxRovanOperationsProgramme::Operations& operations)
{
    std::vector<ScriptedMoves> moves;
    std::vector<MachineScripts::Posted> posted(operations.size());
    AxisAdder axes(scripts.GetInserterAxes(), machine);
    // The scripts get all operations in one call, so each is prepared before any move is inserted.
    for (std::size_t index = 0; const Input& operation : operations)
    {
        MachineScripts::Posted& told = posted[index++];
        CopyInput(operation, !programme.streamMoves.empty(), told.operation);
        const Input::Toolpath& host = operation.GetEnrichedPostedTP();
        // The moves are copied into a new toolpath, so that added axes don't reach the host's.
        // Without one from the host it stays empty, but is never null.
        told.toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
        if (host) // those of streams have their times already
            *told.toolpath = programme.input ? *host : *CorrectArcTimes(host, false);
        axes.AddTo(told.operation.axisNames, *told.toolpath);
        // The pointer is shared with what the scripts are given, so moves that they insert into
        // this toolpath are in the result too.
        moves.push_back({told.operation.axisNames, told.toolpath});
    }
    const std::vector<Groups> groups = scripts.InsertMoves(posted);
    // From here on only numbers are brought up to date: the operations keep the host's moves, and
    // the caller gets the new ones as the result.
    MoveStartOn(groups, operations, programme.initialPosition);
    RenumberCommands(groups, operations);
    if (!programme.streamMoves.empty())
        RepeatStreamMoves(groups, programme);
    return moves;
}

void ChangeMoves(MachineScripts& scripts, const vxRovanMachDef& machine, const Programme& programme)
{
    // One adder serves all operations, in their order, so that axis values carry over from one to
    // the next. It has to be done before the scripts run, which then find their axes in the moves.
    AxisAdder axes(scripts.GetModifierAxes(), machine);
    for (const auto& operation : programme.operations->GetOperations())
        axes.AddTo(operation->axisNames, operation->moves);
    scripts.ChangeMoves(*programme.operations);
}

} // namespace shell
