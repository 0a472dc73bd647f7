/*
 * Checks how posted moves become numbered moves of a programme. One numbering object serves
 * several operations: it counts on from one to the next, replaces unusable times and remembers
 * that it met one. It can also be given stream descriptors, of which it hands one to each move in
 * order. Message boxes are caught by a substitute locale that collects their texts. IsSubMove,
 * tested apart, decides from several marks whether a move is just a piece of another.
 */
#include <rovan/messages/vxRovanResource.h>
#include <rovan/operations/moves/vxRovanMoveNumbering.h>

#include <cadcam/posted/vxArcAttribute.h>

#include <misc/messages/vxLocaleDefault.h>

#include <tests/support/Exceptions.h>

namespace
{

using misc::MakeAutoPointer;
using misc::vxstring;
using opCollection::MultiplexedMoveDescriptor;
using opCollection::vxRovanCoreMove;
using opCollection::vxRovanMoveNumbering;
using testing::ElementsAre;

constexpr float Infinite = std::numeric_limits<float>::infinity();

struct BoxCounter final : interact::vxLocaleDefault
{
    int MsgBox(const vxstring& text, const vxstring&, unsigned int) override
    {
        texts.push_back(text);
        return 1;
    }

    std::vector<vxstring> texts;
};

// The message instance is shared by the whole programme, so the fixture sets its own for each test
// and takes it back at the end. Otherwise later tests would still write into this one.
struct vxRovanMoveNumberingTest : testing::Test
{
    vxRovanMoveNumberingTest() { rovan::Messages::SetInstance(boxes); }
    ~vxRovanMoveNumberingTest() override { rovan::Messages::SetInstance(nullptr); }

    misc::vxAutoPointer<BoxCounter> boxes = MakeAutoPointer<BoxCounter>();
};

cadcam::vxEnrichedPostedTP MakeToolpath(const std::vector<float>& times)
{
    cadcam::vxEnrichedPostedTP toolpath;
    for (const float time : times)
    {
        vxEnrichedPostedMove move(5);
        move.SetTime(time);
        toolpath.push_back(move);
    }
    return toolpath;
}

std::vector<float> GetTimes(const opCollection::CoreMoves& moves)
{
    std::vector<float> times;
    for (const vxRovanCoreMove& move : moves)
        times.push_back(move.GetTime());
    return times;
}

TEST_F(vxRovanMoveNumberingTest, LeavesOutWhatIsNoTime)
{
    vxRovanMoveNumbering numbering;
    cadcam::vxEnrichedPostedTP first = MakeToolpath({5, 6, 7});
    cadcam::vxEnrichedPostedTP second = MakeToolpath({5, -1, Infinite, std::nanf(""), -2, 3});
    // The first move of a toolpath takes no time, whatever it brings, so its 5 becomes 0. This
    // doesn't count as an invalid time.
    EXPECT_THAT(GetTimes(numbering.CreateMoves(first, false)), ElementsAre(0, 6, 7));
    EXPECT_FALSE(numbering.GetTimes().HasInvalidTime());
    EXPECT_TRUE(numbering.GetTimes().AreAllPositive());

    // Negative, infinite and NaN times become 0, while the valid 3 at the end is kept.
    EXPECT_THAT(GetTimes(numbering.CreateMoves(second, false)), ElementsAre(0, 0, 0, 0, 0, 3));
    EXPECT_TRUE(numbering.GetTimes().HasInvalidTime());
    // Four bad times lead to a single message.
    EXPECT_THAT(boxes->texts, ElementsAre(boxes->GetMsg(u"ErrorMessages", 136))) << "the user is told once";

    cadcam::vxEnrichedPostedTP third = MakeToolpath({-1, 6, 7});
    EXPECT_THAT(GetTimes(numbering.CreateMoves(third, false)), ElementsAre(0, 6, 7)) << "only the first takes none";
}

TEST_F(vxRovanMoveNumberingTest, CountsOnInTheNextOperation)
{
    for (const bool isConsumed : {false, true})
    {
        vxRovanMoveNumbering numbering;
        // Three operations of three moves start at 1, 4 and 7.
        for (std::uint32_t expected = 1; expected <= 7; expected += 3)
        {
            cadcam::vxEnrichedPostedTP toolpath = MakeToolpath({1, 1, 1});
            toolpath.front().SetComment(u"start");
            const opCollection::CoreMoves moves = numbering.CreateMoves(toolpath, isConsumed);
            EXPECT_EQ(moves.size(), 3);
            EXPECT_EQ(moves.front().GetNciNr(), expected);
            EXPECT_EQ(moves.front().GetComment(), u"start");
            // When the toolpath may be consumed, it is empty afterwards. Numbers and comments of
            // the moves are the same either way.
            EXPECT_EQ(toolpath.size(), isConsumed ? 0 : 3);
        }
    }
}

TEST(IsSubMove, AsksTheMoveThenTheStreamsThenTheArc)
{
    const std::vector<MultiplexedMoveDescriptor> none;
    // A move finds its descriptor by its number less one: move 2 is at index 1, which is a
    // sub-move, and move 3 at index 2, which isn't.
    const std::vector<MultiplexedMoveDescriptor> streams = {{true, {}}, {true, {}}, {false, {}}};
    // The first move of the programme and the last of an operation are never sub-moves, even if
    // all marks say so. Otherwise the move's own mark goes first, then the streams if there are
    // descriptors, and the arc is asked only without them. That is why the arc piece in the last
    // case isn't a sub-move.
    const struct
    {
        const char* name;
        std::uint32_t number;
        bool isMarked;
        bool isArcPiece;
        bool isLast;
        const std::vector<MultiplexedMoveDescriptor>& descriptors;
        bool expected;
    } cases[] = {{"plain", 2, false, false, false, none, false},
                 {"marked by the host", 2, true, false, false, none, true},
                 {"first of the programme", 1, true, true, false, streams, false},
                 {"last of the operation", 2, true, true, true, streams, false},
                 {"piece of an arc", 2, false, true, false, none, true},
                 {"split by other streams", 2, false, false, false, streams, true},
                 {"piece of an arc that ends a stream's move", 3, false, true, false, streams, false}};
    for (const auto& [name, number, isMarked, isArcPiece, isLast, descriptors, expected] : cases)
    {
        vxRovanCoreMove move;
        move.SetNciNr(number);
        move.SetSubMove(isMarked);
        // Even the plain move gets an arc attribute, so having an arc isn't enough and its mark
        // has to be set.
        const auto arc = MakeAutoPointer<vxArcAttribute>();
        arc->SetSubMove(isArcPiece);
        move.AddAttribute(arc);
        EXPECT_EQ(IsSubMove(move, isLast, descriptors), expected) << name;
    }
}

TEST_F(vxRovanMoveNumberingTest, ShowsWhereTheStreamsStand)
{
    const std::vector<MultiplexedMoveDescriptor> descriptors(2);
    // Moves point at the locations inside these descriptors, so the vector must outlive them and
    // mustn't reallocate.
    vxRovanMoveNumbering numbering(descriptors);
    EXPECT_EQ(numbering.CreateCoreMove({}, false).GetReferenceStreamLocations().Get(), &descriptors[0].locations);
    EXPECT_EQ(numbering.CreateCoreMove({}, true).GetReferenceStreamLocations().Get(), &descriptors[1].locations);
    // The descriptors are used up after two moves, and a third raises an error instead of reading
    // past the end.
    EXPECT_THAT([&] { (void)numbering.CreateCoreMove({}, true); },
                tests::Raises(0, u"Specified multiplexed move descriptor is not available"));
}

} // namespace
