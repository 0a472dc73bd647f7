/*
 * Checks how a list of operations numbers its moves, finds them again and fills operations that
 * have none. The main test draws random programmes, loads each into a list, works out the expected
 * numbers separately with simple loops, and walks through both side by side. The other tests pin
 * down unique numbers, the filler moves and the exceptions for wrong requests. Moves can be found
 * by number only after Build, which has to follow the last append.
 */
#include <tests/rovan/operations/LoadedOperations.h>
#include <tests/support/Exceptions.h>

#include <algorithm>
#include <map>
#include <random>
#include <set>

namespace
{

using misc::vxstring;
using opCollection::CoreMoves;
using opCollection::Direction;
using opCollection::MovePlace;
using opCollection::vxRovanCoreMove;
using opCollection::vxRovanCoreOperation;
using opCollection::vxRovanOperationListImpl;
using testing::ElementsAre;
using tests::LoadedOperations;

/// A move as the list must have it, worked out in the plainest way.
struct ExpectedMove
{
    // The constructor of RandomProgramme draws isSubMove, value and time; the operation, blockNr
    // and isStop keep these defaults until Number works them out.
    std::size_t operation = 0;
    bool isSubMove = false;
    float value = 0;
    float time = 0;
    std::uint32_t blockNr = 0;
    bool isStop = false;
};

/// Operations with up to 40 moves, some of them without any.
class RandomProgramme
{
public:
    // The seed determines each draw, so a failing programme can be made again from the seed in the
    // trace.
    explicit RandomProgramme(unsigned int seed) : m_random(seed)
    {
        const int operationCount = Choose(1, 8);
        // Draws from -10 to 0 all become 0, so 11 of 51 possible draws give an operation without
        // moves.
        for (int operation = 0; operation < operationCount; ++operation)
            m_operations.emplace_back(static_cast<std::size_t>(std::max(0, Choose(-10, 40))));
        // The narrow ranges are on purpose: neighbouring moves often share a value or have no
        // time, and the count of zero-time moves depends on both. One move in three is a sub-move
        // on average.
        for (auto& moves : m_operations)
            for (ExpectedMove& move : moves)
                move = {.isSubMove = Choose(0, 2) == 0,
                        .value = static_cast<float>(Choose(0, 3)),
                        .time = static_cast<float>(Choose(0, 1))};
        // Stops reach from 0 to 60 while an operation has at most 40 moves, so some of them hit
        // nothing. Operations without moves get a pair too, since their filler move can be a stop
        // as well.
        for (std::size_t operation = 0; operation < m_operations.size(); ++operation)
            m_stops.push_back({static_cast<std::uint32_t>(Choose(0, 60)), static_cast<std::uint32_t>(Choose(0, 60))});
    }

    // Hands the same programme to the list that Number describes. It passes neither numbers nor
    // marks, only moves and stop positions, so whatever the test compares later has been worked
    // out by Build.
    void Load(vxRovanOperationListImpl& list) const
    {
        for (std::size_t index = 0; index < m_operations.size(); ++index)
        {
            vxRovanCoreOperation& operation = list.AppendOperation();
            operation.axisNames = opCollection::AxisNames({misc::MakeAutoPointer<vxstring>(u"X")});
            operation.stopPositions = {m_stops[index].first};
            operation.indexedStopCommands = {m_stops[index].second};
            for (const ExpectedMove& expected : m_operations[index])
            {
                vxRovanCoreMove move(vxEnrichedPostedMove(1));
                move.SetAxisValue(0, expected.value);
                move.SetTime(expected.time);
                move.SetSubMove(expected.isSubMove);
                operation.moves.push_back(move);
            }
        }
        list.Build();
    }

    /// In their order, so that the first has the NCI number 1.
    [[nodiscard]] std::vector<ExpectedMove> Number() const
    {
        // Moves are appended operation by operation, and the steps below rely on it: all.size() is
        // both the count of moves before the current operation and, later, the number of its last
        // move.
        std::vector<ExpectedMove> all;
        std::uint32_t blockNr = 0;
        for (std::size_t operation = 0; operation < m_operations.size(); ++operation)
        {
            const std::size_t first = all.size();
            std::vector<ExpectedMove> moves = m_operations[operation];
            // An operation without moves gets one that stands where the programme stands: at the
            // value of the move before it or, at the very start, at the first value that follows.
            if (moves.empty())
                moves.push_back({.value = all.empty() ? GetFirstValue() : all.back().value});
            // A block is a run of sub-moves together with the move that ends it, and each
            // operation opens a new one even if the previous ended in sub-moves. For example,
            // move, sub-move, move gets the blocks 1, 2, 2, and the next operation begins with 3.
            bool startsBlock = true;
            for (ExpectedMove& move : moves)
            {
                blockNr += startsBlock ? 1 : 0;
                startsBlock = !move.isSubMove;
                move.operation = operation;
                move.blockNr = blockNr;
                all.push_back(move);
            }
            // The first stop counts over the whole programme, the second from the start of this
            // operation. With 3 moves before it, an indexed stop of 2 becomes 5 and marks index 4.
            // The bounds drop 0, numbers of earlier operations and numbers beyond this operation's
            // end.
            for (const std::size_t stop : {std::size_t(m_stops[operation].first), first + m_stops[operation].second})
                if (stop > first && stop <= all.size())
                    MarkStop(all, stop - 1);
        }
        return all;
    }

private:
    int Choose(int smallest, int largest) { return std::uniform_int_distribution(smallest, largest)(m_random); }

    // Gives 0 when no operation has a move.
    [[nodiscard]] float GetFirstValue() const
    {
        for (const auto& moves : m_operations)
            if (!moves.empty())
                return moves.front().value;
        return 0;
    }

    // Marks the move that was hit and also the move that ends its block, but not the sub-moves
    // between. If the first of sub-move, sub-move, move is hit, the first and the third are
    // marked. A block that ends in sub-moves has no such move, so just the one hit is marked. It
    // has to run before the next operation is appended, as the caller does.
    static void MarkStop(std::vector<ExpectedMove>& all, std::size_t index)
    {
        all[index].isStop = true;
        const std::uint32_t block = all[index].blockNr;
        for (; index < all.size() && all[index].blockNr == block; ++index)
            if (!all[index].isSubMove)
                all[index].isStop = true;
    }

    std::mt19937 m_random;
    std::vector<std::vector<ExpectedMove>> m_operations;
    std::vector<std::pair<std::uint32_t, std::uint32_t>> m_stops; ///< over all moves, and in the operation
};

TEST(vxRovanOperationListImpl, NumbersAndFindsTheMovesOfRandomProgrammes)
{
    // Stops after the first seed that fails, so that one fault does not flood the output with
    // thousands of programmes.
    for (unsigned int seed = 0; seed < 3000 && !HasFailure(); ++seed)
    {
        SCOPED_TRACE(seed);
        const RandomProgramme programme(seed);
        const std::vector<ExpectedMove> expected = programme.Number();
        vxRovanOperationListImpl list;
        programme.Load(list);

        std::uint32_t zeroTimes = 0;
        std::vector<std::uint32_t> movesOfOperation(list.size());
        // Build gives even an empty first operation a move, so begin() is a place to start from.
        // Dereferencing it before Build could fail.
        MovePlace place{list.GetOperationAt(0), list.GetOperationAt(0)->moves.begin()};
        for (std::uint32_t number = 1; number <= expected.size(); ++number)
        {
            const ExpectedMove& move = expected[number - 1];
            ASSERT_EQ(place.move->GetNciNr(), number);
            ASSERT_EQ(place.move->GetBlockNr(), move.blockNr);
            ASSERT_EQ(place.move->GetAxisValue(0), move.value);
            ASSERT_EQ(place.move->GetAdditionalInfo(), move.isStop ? 0x80 : 0);
            ASSERT_EQ(place.operation->index, move.operation);

            ASSERT_EQ(list.GetMoveByNciNumber(number), place);
            ASSERT_EQ(list.GetParentOperation(place.move), place.operation);
            // Searching by block number leads to the last entry of a block, not to its first. In
            // move, sub-move, move, block 2 is found at number 3. Each block is counted once,
            // here, for the operation that holds it.
            const bool closesBlock = number == expected.size() || expected[number].blockNr != move.blockNr;
            if (closesBlock)
            {
                ASSERT_EQ(list.GetMoveByBlockNumber(move.blockNr), place);
                ++movesOfOperation[move.operation];
            }
            if (number > 1)
            {
                ASSERT_EQ(list.GetPreviousMove(place.move)->GetNciNr(), number - 1);
                const ExpectedMove& previous = expected[number - 2];
                // A move counts when it takes no time although its value differs from the one
                // before, and both belong to the same operation. Going from 1 to 2 in time 0
                // counts, staying at 2 does not, and neither does the first move of an operation.
                if (previous.operation == move.operation && move.time == 0 && move.value != previous.value)
                    ++zeroTimes;
            }
            ASSERT_EQ(list.IsLastMove(place.move), number == expected.size());
            // This assertion also drives the loop: it takes place on to the next number, across
            // the ends of operations, and gives false at the last move.
            ASSERT_EQ(list.StepMove(place, Direction::Forward), number != expected.size());
        }

        // These counts are in blocks, so sub-moves add nothing of their own unless they end an
        // operation; GetTotalMoveEntryCount below counts each entry.
        for (const auto& operation : list.GetOperations())
            EXPECT_EQ(operation->GetNumberOfMoves(), movesOfOperation[operation->index]);
        EXPECT_EQ(list.GetOverallMoveCount(), expected.back().blockNr);
        EXPECT_EQ(list.GetTotalMoveEntryCount(), expected.size());
        EXPECT_EQ(list.GetZeroTimeMoveCount(), zeroTimes);
    }
}

TEST(vxRovanOperationListImpl, GivesEveryOperationItsOwnNumber)
{
    constexpr std::int32_t None = vxRovanCoreOperation::NoUniqueNumber;
    constexpr std::int32_t Largest = std::numeric_limits<std::int32_t>::max();
    using Numbers = std::vector<std::int32_t>;
    // A number that is missing or already taken is replaced by one after the largest given: the
    // second 5 becomes 6, and beside 7 the missing ones become 8 and 9. After the largest possible
    // value the count goes on just above None, where None + 1 is taken, so None + 2 is used.
    // Numbers that are given once stay, negative ones too.
    for (const auto& [given, expected] : {std::pair<Numbers, Numbers>{{5, 5, 2}, {5, 6, 2}},
                                          {{None, 7, None, -3}, {8, 7, 9, -3}},
                                          {{None, None}, {None + 1, None + 2}},
                                          {{Largest, Largest, None + 1}, {Largest, None + 2, None + 1}}})
    {
        vxRovanOperationListImpl list;
        for (const std::int32_t number : given)
            list.AppendOperation().uniqueNumber = number;
        list.Build();
        Numbers numbers;
        for (const auto& operation : list.GetOperations())
            numbers.push_back(operation->uniqueNumber);
        EXPECT_EQ(numbers, expected);
    }
}

TEST(vxRovanOperationListImpl, LetsEmptyOperationsStandStill)
{
    const auto makeNames = [](const std::vector<vxstring>& names)
    {
        opCollection::AxisNames::List list;
        for (const vxstring& name : names)
            list.push_back(misc::MakeAutoPointer<vxstring>(name));
        return opCollection::AxisNames(list);
    };
    for (const bool hasMoves : {false, true})
    {
        vxRovanOperationListImpl list;
        for (int index = 0; index < 4; ++index)
            list.AppendOperation().axisNames = makeNames({u"X", u"Y"});
        vxRovanCoreOperation& turning = *list.GetOperationAt(2);
        turning.axisNames = makeNames({u"C", u"X", u"Z"});
        // Just the operation at index 2 may have moves, with 4 and then 5 on its first axis C, so
        // that the fillers before and after it must differ.
        for (const float value : {4.0F, 5.0F})
            if (hasMoves)
            {
                vxRovanCoreMove move(vxEnrichedPostedMove(3));
                move.SetAxisValue(0, value);
                turning.moves.push_back(move);
            }
        list.Build();

        // The operations before it take its first value, 4, and the one after it its last, 5. They
        // also take over its three axes, since a value of C would mean nothing under X and Y. If
        // no operation has moves, they keep their own two axes and stand at 0.
        for (const auto& [index, value] : {std::pair(0U, 4.0F), {1U, 4.0F}, {3U, 5.0F}})
        {
            const vxRovanCoreOperation& operation = *list.GetOperationAt(index);
            ASSERT_EQ(operation.moves.size(), 1);
            EXPECT_EQ(operation.GetNumberOfMoves(), 1);
            EXPECT_EQ(operation.moves.front().GetAxisCount(), hasMoves ? 3 : 2);
            EXPECT_EQ(operation.moves.front().GetAxisValue(0), hasMoves ? value : 0);
            EXPECT_EQ(operation.moves.front().GetComment(), u"This operation has no moves.");
            EXPECT_EQ(operation.HasAxis(u"C"), hasMoves);
        }
    }
}

TEST(vxRovanOperationListImpl, RefusesWhatItDoesNotHold)
{
    const LoadedOperations loaded("msm|m");
    vxRovanOperationListImpl& list = *loaded.list;
    const auto expectNothing =
        [&](std::uint32_t nciNumber, std::uint32_t blockNumber, const vxstring& nciText, const vxstring& blockText)
    {
        EXPECT_THAT([&] { (void)list.GetMoveByNciNumber(nciNumber); }, tests::Raises(0, nciText));
        EXPECT_THAT([&] { (void)list.GetMoveByBlockNumber(blockNumber); }, tests::Raises(0, blockText));
        EXPECT_THAT([&] { (void)list.GetOperationIndexByNci(nciNumber); },
                    tests::Raises(0, u"Parent operation not found for the given move! NCI out of bounds"));
        EXPECT_EQ(list.GetOperationByNci(nciNumber), nullptr);
    };
    const vxstring wrongNci = u"Wrong nci value passed to GetMoveBy..!";
    const vxstring wrongBlock = u"Wrong block value passed to GetMoveBy..!";
    const vxstring noMoves = u"Error in finding move!";
    // The programme has 4 moves in 3 blocks, so 0 and 5, or 0 and 4, lie just outside the valid
    // numbers.
    expectNothing(0, 0, wrongNci, wrongBlock);
    expectNothing(5, 4, wrongNci, wrongBlock);
    EXPECT_THAT([&] { (void)list.GetParentOperation({}); },
                tests::Raises(0, u"Parent operation not found for the given move!"));

    // The failed step must leave the place where it was, so that a caller can go on using it.
    MovePlace last = list.GetMoveByNciNumber(4);
    EXPECT_THAT([&] { list.StepMoveOrThrow(last, Direction::Forward); }, tests::Raises(143));
    EXPECT_EQ(last, list.GetMoveByNciNumber(4));
    MovePlace end{list.GetOperationAt(0), list.GetOperationAt(0)->moves.end()};
    EXPECT_THAT([&] { list.StepMove(end, Direction::Forward); },
                tests::Raises(0, u"vxMemoryPoolList::const_iterator will run out of scope (operator ++)"));
    const LoadedOperations single("m");
    // Going back from the first move raises nothing, unlike going forward from the last.
    MovePlace only = single.list->GetMoveByNciNumber(1);
    EXPECT_NO_THROW(single.list->StepMoveOrThrow(only, Direction::Backward));

    // Nobody finds moves before they are numbered.
    list.AppendOperation();
    // One appended operation is enough to make the whole list unsearchable until Build: 1 was
    // valid before and is refused now, with another text than a wrong number gets. After Clear the
    // searches still fail, but the count is 0 and raises nothing.
    expectNothing(1, 1, noMoves, noMoves);
    EXPECT_THAT([&] { (void)list.GetOverallMoveCount(); }, tests::Raises(165));
    list.Clear();
    expectNothing(1, 1, noMoves, noMoves);
    EXPECT_EQ(list.GetOverallMoveCount(), 0);
}

TEST(vxRovanCoreOperation, FindsAxesByTheirNames)
{
    const LoadedOperations loaded("m");
    const vxRovanCoreOperation& operation = *loaded.list->GetOperationAt(0);
    EXPECT_EQ(operation.GetAxisIndex(u"X"), 0);
    // Names must match exactly, including upper and lower case.
    for (const char16_t* const unknown : {u"x", u"", u"Y"})
        EXPECT_THAT([&] { (void)operation.GetAxisIndex(unknown); }, tests::Raises(114, u"Could not find axis name."));
}

TEST(vxRovanCoreOperation, KeepsStopsWhenTheMarksAreCleared)
{
    const LoadedOperations loaded("mm");
    // All nine low bits are set. Clearing takes away the lower seven, 0x7F, and leaves the stop
    // bit 0x80 and the bit 0x100 above it, which gives 0x180.
    loaded.GetMove(2).SetAdditionalInfo(0x1FF);
    loaded.list->GetOperationAt(0)->ClearMoveMarks();
    EXPECT_EQ(loaded.GetMove(2).GetAdditionalInfo(), 0x180);
}

} // namespace
