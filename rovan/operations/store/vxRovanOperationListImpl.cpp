/*
 * Owns the loaded operations and gives their moves two numbers that run through the whole list:
 * the NCI number counts every entry, the block number counts a move together with its sub-moves.
 * Operations are appended first; Build then fills the empty ones, numbers the moves and marks the
 * stops, which are found by those numbers. Lookups search for the operation by the number of its
 * first move and then for the place within it. Handles share the programme link, which is unloaded
 * before the operations go.
 */
#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/messages/vxRovanResource.h>

#include <misc/messages/codes.h>

#include <algorithm>
#include <set>

namespace opCollection
{

namespace
{

using OperationPointer = std::unique_ptr<vxRovanCoreOperation>;
using Number = std::uint32_t (vxRovanCoreMove::*)() const;

/// The operation that holds the number: the last one that doesn't start above it. Null for 0 and above the last number.
template <Number GetNumber>
vxRovanCoreOperation* FindOperation(const vxRovanOperationListImpl::Operations& operations, std::uint32_t number,
                                    std::uint32_t largest) noexcept
{
    // Until the moves are numbered the largest is 0, so numbers from 1 up end here, before the
    // search reads the first move of operations that may have none yet.
    if (number > largest)
        return nullptr;
    const auto startsAbove = [](std::uint32_t wanted, const OperationPointer& operation)
    { return wanted < (operation->moves.front().*GetNumber)(); };
    // With operations that start at 1, 4 and 9, a search for 6 stops at the one starting at 9, and
    // the one before it holds the number. For 0 even the first starts above, so there is none
    // before it.
    const auto next = std::upper_bound(operations.begin(), operations.end(), number, startsAbove);
    return next != operations.begin() ? std::prev(next)->get() : nullptr;
}

/// The last move with this block number, which the operation has. Sub-moves alone can push it back from the place that
/// its number tells, so only as many places behind are searched.
CoreMoves::Position FindBlock(const vxRovanCoreOperation& operation, std::uint32_t number)
{
    const CoreMoves& moves = operation.moves;
    // One past the earliest place the move can have; the loop raises it to the start of the next
    // block. With block numbers 1 1 1 2 3 3, a search for 2 begins with behind 2 and count 3.
    // Entry 3 has block 2, so behind becomes 4; entry 4 has block 3, so behind stays and position
    // 3 is the result.
    std::size_t behind = number - moves.front().GetBlockNr() + 1;
    // Entries less blocks, which is how many places sub-moves add in the whole operation. Without
    // sub-moves it is 0 and the earliest place is the answer. The sum of behind and count never
    // exceeds moves.size(), which keeps the reads below in range.
    std::size_t count = moves.size() - operation.GetNumberOfMoves();
    while (count > 0)
    {
        const std::size_t half = count / 2;
        if (moves[behind + half].GetBlockNr() > number)
            count = half;
        else
        {
            behind += half + 1;
            count -= half + 1;
        }
    }
    return moves.GetPosition(behind - 1);
}

/// The first one in which the list isn't empty, or null.
template <class List>
const vxRovanCoreOperation* FindFirstWith(const vxRovanOperationListImpl::Operations& operations,
                                          List vxRovanCoreOperation::* list)
{
    const auto found = std::ranges::find_if(operations, [&](const auto& each) { return !((*each).*list).empty(); });
    return found != operations.end() ? found->get() : nullptr;
}

} // namespace

vxRovanOperationListImpl::vxRovanOperationListImpl(const MoveTimes* times)
    : m_programme(misc::MakeAutoPointer<LoadedProgramme>(times)), m_times(times)
{
}

vxRovanOperationListImpl::~vxRovanOperationListImpl()
{
    // Handles can outlive the list. Unloading the link they share makes their checks throw before
    // they follow a pointer into a destroyed operation.
    m_programme->Unload();
}

vxRovanCoreOperation& vxRovanOperationListImpl::AppendOperation()
{
    // Each operation is allocated on its own, so references handed out earlier survive when the
    // vector grows.
    m_operations.push_back(std::make_unique<vxRovanCoreOperation>());
    m_operations.back()->index = m_operations.size() - 1;
    // The new operation has no numbers yet, so the earlier numbering is withdrawn for the whole
    // list until Build runs again.
    m_largestNciNr = 0;
    m_largestBlockNr = 0;
    return *m_operations.back();
}

void vxRovanOperationListImpl::Build()
{
    RepairUniqueNumbers();
    // Must precede numbering, so that placeholders are numbered too, and MarkStops, which reads
    // the first move of every operation.
    AddPlaceholders();
    NumberMoves();
    m_firstWithTools = FindFirstWith(m_operations, &vxRovanCoreOperation::tools);
    m_firstWithToolJobs = FindFirstWith(m_operations, &vxRovanCoreOperation::toolJobs);
    m_axisUsers.clear();
    for (const OperationPointer& operation : m_operations)
    {
        MarkStops(*operation);
        // An axis name can occur twice in one operation. As operations are visited by ascending
        // index, a look at the last entry is enough to keep out a repeated index.
        for (const auto& name : operation->axisNames.GetList())
            if (std::vector<std::size_t>& users = m_axisUsers[*name]; users.empty() || users.back() != operation->index)
                users.push_back(operation->index);
    }
}

void vxRovanOperationListImpl::Clear()
{
    // Created before anything changes: if this throws, the list and its programme are still as
    // they were.
    auto next = misc::MakeAutoPointer<LoadedProgramme>(m_times);
    m_programme->Unload();
    m_programme = std::move(next);
    m_operations.clear();
    m_firstWithTools = nullptr;
    m_firstWithToolJobs = nullptr;
    m_axisUsers.clear();
    m_largestNciNr = 0;
    m_largestBlockNr = 0;
    m_zeroTimeMoveCount = 0;
}

/// Of several operations with one number, the first keeps it. The others, and those without, get free numbers above the
/// largest.
void vxRovanOperationListImpl::RepairUniqueNumbers()
{
    // With NoUniqueNumber already in the set, inserting it fails just as for a duplicate, so the
    // loop treats both cases alike.
    std::set<std::int32_t> numbers{vxRovanCoreOperation::NoUniqueNumber};
    for (const OperationPointer& operation : m_operations)
        if (!numbers.insert(operation->uniqueNumber).second)
            operation->uniqueNumber = vxRovanCoreOperation::NoUniqueNumber;

    // Counted unsigned, since stepping a signed number past its maximum would be undefined. After
    // 2147483647 the cast back gives -2147483648.
    auto next = static_cast<std::uint32_t>(*numbers.rbegin()); // starts again from below after the largest of all
    // A second pass is needed because a number is known to be free only when all kept ones are in
    // the set. If NoUniqueNumber lies below them, 5, 5, none, 7 becomes 5, 8, 9, 7.
    for (const OperationPointer& operation : m_operations)
    {
        if (operation->uniqueNumber != vxRovanCoreOperation::NoUniqueNumber)
            continue;
        while (!numbers.insert(static_cast<std::int32_t>(next)).second)
            ++next;
        operation->uniqueNumber = static_cast<std::int32_t>(next);
    }
}

/// An operation without moves gets one that leaves the machine where it is: where the one before ends or, at the start,
/// where the first that moves begins.
void vxRovanOperationListImpl::AddPlaceholders()
{
    const auto hasMoves = [](const OperationPointer& operation) { return !operation->moves.empty(); };
    // Looked up before the loop, so that it finds a real move and not a placeholder.
    const auto firstWithMoves = std::ranges::find_if(m_operations, hasMoves);

    for (const OperationPointer& operation : m_operations)
    {
        if (hasMoves(operation))
            continue;
        vxRovanCoreMove move;
        // No operation has a position to take over, so just the number of axes is set, from the
        // operation's own names.
        if (firstWithMoves == m_operations.end())
            move.SetAxisCount(operation->axisNames.GetCount());
        else
        {
            const bool isFirst = operation == m_operations.front();
            // The operation before has a move by now, its own or a placeholder, because the loop
            // runs in order. If only the third of four has moves, the first takes the start of the
            // third, the second copies the first, and the fourth takes the end of the third.
            const vxRovanCoreOperation& source = isFirst ? **firstWithMoves : *m_operations[operation->index - 1];
            const std::span<const float> values =
                (isFirst ? source.moves.front() : source.moves.back()).GetAxisValues();
            move.SetAxisCount(values.size());
            for (std::size_t axis = 0; axis < values.size(); ++axis)
                move.SetAxisValue(axis, values[axis]);
            // The names must come from the same source as the values, or the two would not match
            // in number and order.
            operation->axisNames = source.axisNames;
        }
        move.SetComment(rovan::Messages::GetMsg(u"vxRovan", codes::vxRovan::OperationWithoutMoves));
        operation->moves.push_back(std::move(move));
    }
}

void vxRovanOperationListImpl::NumberMoves()
{
    m_zeroTimeMoveCount = 0;
    std::uint32_t nciNumber = 0;
    std::uint32_t blockNumber = 0;
    for (const OperationPointer& operation : m_operations)
    {
        const std::uint32_t blocksBefore = blockNumber;
        operation->hasMoveIds = false;
        const vxRovanCoreMove* previous = nullptr;
        for (vxRovanCoreMove& move : operation->moves)
        {
            // Sub-moves stand before the move they belong to, so a block begins after each entry
            // that isn't one. Sub-move, sub-move, move, move gives blocks 1 1 1 2 and NCI numbers
            // 1 2 3 4. As previous is null at the start of each operation, no block reaches across
            // two.
            if (previous == nullptr || !previous->IsSubMove())
                ++blockNumber;
            move.SetNciNr(++nciNumber);
            move.SetBlockNr(blockNumber);
            // The first entry of an operation isn't counted, for it is not compared with the end
            // of the operation before.
            if (previous != nullptr && move.GetTime() == 0 &&
                !cadcam::AxisValuesEqual(move.GetAxisValues(), previous->GetAxisValues()))
                ++m_zeroTimeMoveCount;
            operation->hasMoveIds = operation->hasMoveIds || !move.GetMoveId().empty();
            previous = &move;
        }
        // Counts blocks, not entries; FindBlock derives its search range from this.
        operation->SetNumberOfMoves(blockNumber - blocksBefore);
    }
    m_largestNciNr = nciNumber;
    m_largestBlockNr = blockNumber;
}

/// A stop at a sub-move is also one at the move to which that belongs.
void vxRovanOperationListImpl::MarkStops(vxRovanCoreOperation& operation)
{
    const auto mark = [](vxRovanCoreMove& move)
    { move.SetAdditionalInfo(move.GetAdditionalInfo() | vxRovanCoreMove::StopMark); };
    const auto markStop = [&](std::size_t index)
    {
        CoreMoves::Position move = operation.moves.GetPosition(index);
        if (move.IsEnd())
            return;
        mark(*move);
        // Going forward from a sub-move leads to its move. For sub-move, sub-move, move with a
        // stop at the first, entries 0 and 2 are marked and entry 1 is not.
        while (!move.IsEnd() && move->IsSubMove())
            ++move;
        if (!move.IsEnd())
            mark(*move);
    };

    // What is 0, or lies before the operation, becomes too large an index.
    for (const std::uint32_t nciNumber : operation.stopPositions)
        markStop(std::size_t(nciNumber) - operation.moves.front().GetNciNr());
    // These numbers count the entries of this operation from 1, sub-moves included.
    for (const std::uint32_t number : operation.indexedStopCommands)
        markStop(std::size_t(number) - 1);
}

vxRovanCoreOperation* vxRovanOperationListImpl::GetOperationAt(std::size_t index) const noexcept
{
    return index < m_operations.size() ? m_operations[index].get() : nullptr;
}

void vxRovanOperationListImpl::ThrowNotFound(std::uint32_t number, const char16_t* wrongNumber) const
{
    const bool hasNumbers = m_largestNciNr != 0;
    // 0 is wrong with or without numbering and so gets the caller's text. The general text is left
    // for other numbers asked for before the moves are numbered.
    throw misc::vxException(0, hasNumbers || number == 0 ? wrongNumber : u"Error in finding move!");
}

MovePlace vxRovanOperationListImpl::GetMoveByBlockNumber(std::uint32_t number) const
{
    vxRovanCoreOperation* const operation =
        FindOperation<&vxRovanCoreMove::GetBlockNr>(m_operations, number, m_largestBlockNr);
    if (operation == nullptr)
        ThrowNotFound(number, u"Wrong block value passed to GetMoveBy..!");
    return {operation, FindBlock(*operation, number)};
}

MovePlace vxRovanOperationListImpl::GetMoveByNciNumber(std::uint32_t number) const
{
    vxRovanCoreOperation* const operation = GetOperationByNci(number);
    if (operation == nullptr)
        ThrowNotFound(number, u"Wrong nci value passed to GetMoveBy..!");
    // NCI numbers have no gaps, so the distance from the first one is the position: 13 in an
    // operation that starts at 11 is position 2.
    return {operation, operation->moves.GetPosition(number - operation->moves.front().GetNciNr())};
}

vxRovanCoreOperation* vxRovanOperationListImpl::GetOperationByNci(std::uint32_t number) const noexcept
{
    return FindOperation<&vxRovanCoreMove::GetNciNr>(m_operations, number, m_largestNciNr);
}

std::size_t vxRovanOperationListImpl::GetOperationIndexByNci(std::uint32_t number) const
{
    const vxRovanCoreOperation* const operation = GetOperationByNci(number);
    if (operation == nullptr)
        throw misc::vxException(0, u"Parent operation not found for the given move! NCI out of bounds");
    return operation->index;
}

vxRovanCoreOperation* vxRovanOperationListImpl::GetParentOperation(const CoreMoves::Position& move) const
{
    if (move.IsEnd())
        throw misc::vxException(0, u"Parent operation not found for the given move!");
    return GetOperationByNci(move->GetNciNr());
}

bool vxRovanOperationListImpl::StepMove(MovePlace& place, Direction direction) const
{
    if (place.operation == nullptr)
        return false;
    MovePlace next = place;
    if (direction == Direction::Forward)
        ++next.move;
    else
        --next.move;

    if (next.move.IsEnd())
    {
        const std::size_t index = place.operation->index;
        // Going back from operation 0, index - 1 wraps to the largest std::size_t, so
        // GetOperationAt returns null there just as it does past the last operation.
        next.operation = GetOperationAt(direction == Direction::Forward ? index + 1 : index - 1);
        if (next.operation == nullptr)
            return false;
        const CoreMoves& moves = next.operation->moves;
        // Relies on Build having given every operation a move; for an empty one, size() - 1 would
        // wrap.
        next.move = moves.GetPosition(direction == Direction::Forward ? 0 : moves.size() - 1);
    }
    place = next;
    return true;
}

void vxRovanOperationListImpl::StepMoveOrThrow(MovePlace& place, Direction direction) const
{
    const auto isOnlyMove = [&]
    { return size() == 1 && m_operations.front()->moves.size() == 1 && !place.move.IsEnd(); };
    if (!StepMove(place, direction) && !isOnlyMove())
        throw exceptions::vxRovanException(
            codes::NoMoveInDirection, u"Cannot return valid iterators, reached end going in the desired direction");
}

CoreMoves::Position vxRovanOperationListImpl::GetPreviousMove(const CoreMoves::Position& move) const
{
    MovePlace place{GetParentOperation(move), move};
    // The result can be ignored: where there is no step to take, place still holds the given move.
    StepMove(place, Direction::Backward);
    return place.move;
}

CoreMoves::Position vxRovanOperationListImpl::GetLastMove() const
{
    return --m_operations.back()->moves.end();
}

bool vxRovanOperationListImpl::IsFirstMoveOfOperation(const vxRovanCoreOperation& operation,
                                                      const CoreMoves::Position& move) noexcept
{
    return move == operation.moves.begin();
}

bool vxRovanOperationListImpl::IsLastMove(const CoreMoves::Position& move) const noexcept
{
    return move == GetLastMove();
}

std::uint32_t vxRovanOperationListImpl::GetOverallMoveCount() const
{
    // Adds up the counts that NumberMoves stores, so the sum is current only after Build.
    std::uint32_t count = 0;
    for (const OperationPointer& operation : m_operations)
        count += operation->GetNumberOfMoves();
    return count;
}

std::uint32_t vxRovanOperationListImpl::GetTotalMoveEntryCount() const noexcept
{
    // Reads the containers themselves and so needs no numbering, but placeholders are included
    // only once Build has added them.
    std::size_t count = 0;
    for (const OperationPointer& operation : m_operations)
        count += operation->moves.size();
    return static_cast<std::uint32_t>(count);
}

} // namespace opCollection
