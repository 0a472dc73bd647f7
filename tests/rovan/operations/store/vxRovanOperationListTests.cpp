
/*
 * Checks the handles through which callers read a loaded programme: the list, its operations, and
 * the iterators over operations, moves and tools. They refer to data that the implementation list
 * owns, so the tests care most about what happens where there is nothing to refer to: at the end,
 * in an empty list, or after the programme has been cleared or destroyed. Reading through such a
 * handle must raise an exception and not reach other data.
 */
#include <tests/rovan/operations/LoadedOperations.h>
#include <tests/support/Exceptions.h>

namespace
{

using misc::MakeAutoPointer;
using misc::vxstring;
using opCollection::vxRovanComplexMoveIterator;
using opCollection::vxRovanOperation;
using opCollection::vxRovanOperationIterator;
using opCollection::vxRovanToolIterator;
using tests::LoadedOperations;

const auto raisesNullAccess = tests::Raises(0, u"Accessing VX_NULL pointer");

TEST(vxRovanOperationList, ShowsTheLoadedOperations)
{
    // In the text, m is a move, s a sub-move and the bar separates operations: 7 entries in 5
    // blocks.
    const LoadedOperations loaded("msm|mss|m");
    loaded.list->GetOperationAt(1)->comment = u"Drill";
    const opCollection::vxRovanOperationList& list = loaded.handle;
    EXPECT_EQ(list.size(), 3);
    EXPECT_EQ(list.GetOverallMoveCount(), 5);

    std::vector<std::uint32_t> counts;
    for (vxRovanOperationIterator operation = list.GetOperationListBegin(); operation != list.GetOperationListEnd();
         operation++)
    {
        EXPECT_EQ(list.GetOperationIndex(operation), counts.size());
        counts.push_back(operation->GetNumberOfMoves());
    }
    EXPECT_EQ(counts, (std::vector<std::uint32_t>{2, 2, 1}));
    // Here 7 is the NCI number of the last entry, which belongs to the third operation.
    EXPECT_EQ(list.GetOperationIndex(7), 2);

    // The next move is found also where an operation ends in sub-moves.
    std::vector<std::uint32_t> numbers;
    vxRovanComplexMoveIterator move = list.GetTheFirstMove();
    // Each step goes to the entry that ends the next block, so 2 and 5 are skipped, while 6 is a
    // sub-move that ends its operation. The loop stops on the last move, 7, without adding it.
    for (; !(move == list.GetTheLastMove()); move = list.GetNextMove(move))
        numbers.push_back(move->GetNciNr());
    EXPECT_EQ(numbers, (std::vector<std::uint32_t>{1, 3, 4, 6}));
    // At the last move the step returns the same move, so a loop has to compare with
    // GetTheLastMove to come to an end.
    EXPECT_EQ(list.GetNextMove(move), move);

    vxRovanOperationIterator operation;
    list.GetMoveByBlockNumber(3, operation, move);
    EXPECT_EQ(operation->GetOperationComment(), u"Drill");
    EXPECT_EQ(move->GetNciNr(), 4);
    // There are 5 blocks, and a failed search leaves the caller's iterator as it was.
    EXPECT_THAT([&] { list.GetMoveByBlockNumber(6, operation, move); },
                tests::Raises(0, u"Wrong block value passed to GetMoveBy..!"));
    EXPECT_EQ(move->GetNciNr(), 4);
}

TEST(vxRovanOperationList, SaysThatItIsEmpty)
{
    const opCollection::vxRovanOperationList list(MakeAutoPointer<opCollection::vxRovanOperationListImpl>());
    EXPECT_TRUE(list.Empty());
    const auto raisesEmpty =
        tests::Raises(149, u"An operation was attempted that is undefined when operation list is empty.");
    EXPECT_THAT([&] { (void)list.GetTheFirstNonEmptyOperation(); }, raisesEmpty);
    EXPECT_THAT([&] { (void)list.GetTheLastNonEmptyOperation(); }, raisesEmpty);
    EXPECT_THAT([&] { (void)list.GetTheFirstMove(); }, raisesEmpty);
    EXPECT_THAT([&] { (void)list.GetTheLastMove(); }, raisesEmpty);
}

TEST(vxRovanOperationIterator, ComparesAndStepsOnlyWhereItStands)
{
    const LoadedOperations loaded("m|m");
    // An iterator made without a list equals another such one, but raises as soon as it is read or
    // stepped.
    vxRovanOperationIterator nowhere;
    vxRovanOperationIterator operation = loaded.handle.GetOperationListBegin();
    EXPECT_EQ(nowhere, vxRovanOperationIterator());
    EXPECT_NE(nowhere, operation);
    EXPECT_THAT([&] { (void)nowhere->GetUniqueNumber(); }, raisesNullAccess);
    EXPECT_THAT([&] { ++nowhere; }, raisesNullAccess);
    EXPECT_THAT([&] { nowhere--; }, raisesNullAccess);
    // The old position is returned while the iterator goes on, so the next step already reaches
    // the end of the two operations.
    EXPECT_EQ(operation++, loaded.handle.GetOperationListBegin());
    EXPECT_EQ(++operation, loaded.handle.GetOperationListEnd());
    EXPECT_THAT([&] { (void)operation->GetUniqueNumber(); }, raisesNullAccess);
}

TEST(vxRovanOperation, EndsWithTheProgramme)
{
    for (const bool isDestroyed : {false, true})
    {
        // Held by pointer so that the programme can be destroyed while the handles taken from it
        // live on.
        auto loaded = std::make_unique<LoadedOperations>("m|m");
        loaded->list->GetOperationAt(0)->tools.emplace_back();
        const vxRovanOperationIterator iterator = loaded->handle.GetOperationListBegin();
        const vxRovanOperation operation = loaded->handle.GetTheFirstNonEmptyOperation();
        const vxRovanToolIterator tools = operation.GetToolsBegin();
        const vxRovanTool tool = *tools;
        EXPECT_EQ(iterator->GetToolsCount(), 1);

        // Both ways of losing the programme count: the list is gone, or it still exists but holds
        // other operations. In the second case the handles must not silently show the new
        // programme.
        if (isDestroyed)
            loaded.reset();
        else
        {
            loaded->list->Clear();
            loaded->Append("mmm"); // the next programme is none of theirs
            loaded->list->Build();
        }
        EXPECT_THAT([&] { (void)iterator->GetToolsCount(); }, raisesNullAccess);
        EXPECT_THAT([&] { (void)operation.GetAxisNames(); }, raisesNullAccess);
        EXPECT_THAT([&] { (void)operation.GetComplexMoveListBegin(); }, raisesNullAccess);
        EXPECT_THAT([&] { (void)tools->GetNumber(); }, raisesNullAccess);
        EXPECT_THAT([&] { (void)tool.GetName(); }, raisesNullAccess);
        // Empty still answers after the operation is gone, and raises nothing.
        EXPECT_FALSE(operation.Empty());
    }
    EXPECT_THAT([] { (void)vxRovanOperation().GetOperationNumber(); }, raisesNullAccess);
}

TEST(vxRovanOperation, KnowsWhetherMovesHaveIds)
{
    LoadedOperations loaded("mm|m");
    // One id on one move is enough for its operation, and the other operation is not affected.
    loaded.GetMove(2).SetMoveId(u"N20");
    loaded.list->Build();
    EXPECT_TRUE(loaded.handle.GetTheFirstNonEmptyOperation().HasMoveIds());
    EXPECT_FALSE(loaded.handle.GetTheLastNonEmptyOperation().HasMoveIds());
}

} // namespace
