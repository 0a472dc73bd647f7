/*
 * Checks that a move behaves as a plain value with a variable number of axes, and that a toolpath
 * holds only moves with equally many. Copies have their own axis values and texts but share the
 * attribute objects. The tests go through resizing, copying, moving and comparing, and then
 * through the toolpath, which takes its number of axes from the first move it gets.
 */
#include <cadcam/posted/vxCustomerMoveAttribute.h>
#include <cadcam/posted/vxEnrichedPostedTP.h>
#include <cadcam/posted/vxThreadAttribute.h>

#include <tests/support/Exceptions.h>

#include <functional>
#include <limits>

namespace
{

using cadcam::vxEnrichedPostedTP;
using Move = opCollection::vxRovanComplexMoveData;

Move MakeMove(const std::vector<float>& axisValues)
{
    Move move(axisValues.size());
    for (std::size_t i = 0; i < axisValues.size(); ++i)
        move.SetAxisValue(i, axisValues[i]);
    return move;
}

std::vector<float> GetValues(const Move& move)
{
    return {move.GetAxisValues().begin(), move.GetAxisValues().end()};
}

// Five and nine axes: the tests assign between them in both directions, so that the target has to
// grow as well as shrink.
const std::vector<float> Few = {1, 2, 3, 4, 5};
const std::vector<float> Many = {1, 2, 3, 4, 5, 6, 7, 8, 9};

TEST(vxRovanComplexMoveData, SetsItsNumberOfAxes)
{
    Move move = MakeMove({1, 2, 3});
    // A count of 0 changes nothing, whereas setting the present count again resets the values to
    // 0.
    move.SetAxisCount(0);
    EXPECT_EQ(GetValues(move), (std::vector<float>{1, 2, 3}));
    move.SetAxisCount(3);
    EXPECT_EQ(GetValues(move), std::vector<float>(3));
    for (const std::size_t count : {9, 2, 65535, 1000, 6, 7})
    {
        move.SetAxisCount(count);
        EXPECT_EQ(GetValues(move), std::vector<float>(count));
        // Writing to the last axis shows that there is room up to the end. It also leaves an 8
        // behind, which must be gone after the next change of count.
        move.SetAxisValue(count - 1, 8);
        EXPECT_EQ(move.GetAxisValue(count - 1), 8);
    }

    // 65535 was accepted above. 65541 is 65536 + 5 and would turn into 5 if it were cut to 16
    // bits; it has to be refused instead, and the move keeps its 7 axes.
    EXPECT_THAT([&] { move.SetAxisCount(65541); }, tests::Raises<vxcadcamException>(2156));
    EXPECT_EQ(move.GetAxisCount(), 7);
    EXPECT_THAT([&] { move.SetAxisValue(7, 1); }, tests::Raises<vxcadcamException>(2052));
    EXPECT_THAT([&] { (void)move.GetAxisValue(7); }, tests::Raises<vxcadcamException>(2052));
    EXPECT_THAT([] { (void)Move().GetAxisValue(0); }, tests::Raises<vxcadcamException>(2052));
}

TEST(vxRovanComplexMoveData, IsAValue)
{
    for (const auto& [values, others] : {std::pair(Few, Many), {Many, Few}, {Many, Many}, {Few, Few}})
    {
        Move source = MakeMove(values);
        source.SetComment(u"first cut");
        source.AddAttribute(misc::MakeAutoPointer<vxCustomerMoveAttribute>());
        Move copy = source;
        Move assigned = MakeMove(others);
        // The target has an id and the source has none, so the assignment must clear it and not
        // merely take over what is set.
        assigned.SetMoveId(u"N5");
        assigned = source;
        EXPECT_EQ(assigned, source);

        // These changes come after the copies were made and must not reach them.
        source.SetComment(u"");
        source.SetAxisValue(0, 100);
        for (const Move* other : {&copy, &assigned})
        {
            EXPECT_EQ(GetValues(*other), values);
            EXPECT_EQ(other->GetComment(), u"first cut");
            EXPECT_EQ(other->GetMoveId(), u"");
            EXPECT_EQ(other->GetExtendedAttributes(), source.GetExtendedAttributes()) << "attributes are shared";
        }

        Move taken = MakeMove(others);
        // Moves into a target with other contents, then into one that has just been moved from.
        taken = std::move(copy);
        copy = std::move(assigned);
        EXPECT_EQ(taken, copy);
        // Assigning a move to itself, or handing it its own attributes, must not destroy what is
        // being read.
        copy = *&copy;
        copy.SetAttributes(copy.GetExtendedAttributes());
        EXPECT_EQ(taken, copy);
    }
}

TEST(vxRovanComplexMoveData, ComparesAllThatItHolds)
{
    // Each entry changes a new move in a way that no other entry does, so two moves are equal only
    // if the same entry was applied to both. The attribute entries make a new object at each call,
    // so equality there comes from comparing contents, not pointers.
    const std::function<void(Move&)> changes[] = {
        [](Move& move) { move.SetAxisValue(0, 1.00001F); },
        [](Move& move) { move.SetAxisCount(6); },
        [](Move& move) { move.SetComment(u"c"); },
        [](Move& move) { move.SetMoveId(u"N1"); },
        [](Move& move) { move.SetRapid(true); },
        [](Move& move) { move.SetPhantom(true); },
        [](Move& move) { move.SetSubMove(true); },
        [](Move& move) { move.SetFeedRate(1); },
        [](Move& move) { move.SetSpindleSpeed(1); },
        [](Move& move) { move.SetTime(1); },
        [](Move& move) { move.SetMoveType(vxEnrichedPostedMoveN::TOOL_CHANGE_MOVE); },
        [](Move& move) { move.SetMoveType(Move::Types(-1)); },
        [](Move& move) { move.SetMoveType(Move::Types(1 << 13)); },
        [](Move& move) { move.AddAttribute(misc::MakeAutoPointer<vxCustomerMoveAttribute>()); },
        [](Move& move) { move.AddAttribute(misc::MakeAutoPointer<vxThreadAttribute>()); },
    };
    const std::size_t count = std::size(changes);
    for (std::size_t left = 0; left < count; ++left)
        for (std::size_t right = 0; right < count; ++right)
        {
            Move one = MakeMove(Few);
            changes[left](one);
            Move other = MakeMove(Few);
            changes[right](other);
            EXPECT_EQ(one == other, left == right) << left << ' ' << right;
        }

    Move near = MakeMove(Few);
    // 1.0000005 is within the tolerance for axis values, while 1.00001 in the list above is not. A
    // comment that was set and cleared again counts as none.
    near.SetAxisValue(0, 1.0000005F);
    near.SetComment(u"gone again");
    near.SetComment(u"");
    EXPECT_EQ(near, MakeMove(Few));
}

TEST(vxRovanComplexMoveData, KeepsEveryType)
{
    Move move;
    // Types come back unchanged even if they are negative or lie around 8191, which is 2^13 - 1.
    // The same move is used throughout, so from the second type on each is set on a move that has
    // been moved from.
    for (const int type : {13, -1, 0, 8190, 8191, 8192, std::numeric_limits<int>::min(), 7})
    {
        move.SetMoveType(Move::Types(type));
        EXPECT_EQ(Move(move).GetMoveType(), type);
        const Move taken = std::move(move);
        EXPECT_EQ(taken.GetMoveType(), type);
        EXPECT_NO_THROW((void)move.GetMoveType()) << "what was moved from can still be asked";
    }
}

TEST(vxRovanComplexMoveData, SharesOneEmptyText)
{
    // Addresses are compared, not contents: a move without a comment refers to the one shared
    // empty text.
    EXPECT_EQ(&opCollection::GetEmptyString(), &opCollection::GetEmptyString());
    EXPECT_EQ(&Move().GetComment(), &opCollection::GetEmptyString());
    EXPECT_TRUE(opCollection::GetEmptyString().empty());
}

TEST(vxEnrichedPostedTP, TakesMovesWithTheAxesOfTheFirst)
{
    vxEnrichedPostedTP toolpath;
    toolpath.push_back(MakeMove(Few));
    // The first move has fixed the number of axes at five, so one with nine is refused and the
    // toolpath stays as it was.
    EXPECT_THAT([&] { toolpath.push_back(MakeMove(Many)); }, tests::Raises<vxcadcamException>(2156));
    EXPECT_EQ(toolpath.size(), 1);

    // Clearing also lifts the limit, and the next first move may have nine axes.
    toolpath.clear();
    toolpath.push_back(MakeMove(Many));
    toolpath.push_back(MakeMove(Many));
    vxEnrichedPostedTP copy = toolpath;
    EXPECT_EQ(copy, toolpath);
    // The copy has its own moves, so changing one makes it differ from the original.
    copy.back().SetTime(1);
    EXPECT_NE(copy, toolpath);
}

} // namespace
