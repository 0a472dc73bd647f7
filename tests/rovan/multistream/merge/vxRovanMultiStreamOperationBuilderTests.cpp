/*
 * Merges small programmes of parallel streams into one list of moves and checks the times, axis
 * values, attributes and reported places. The fixture owns one machine, and Merge runs a new
 * builder on it and joins the moves of all merged operations. As a rule a merged move ends where
 * some stream ends one, and longer moves of other streams are cut there by linear interpolation.
 * Axis indexes follow the order in which the streams first name their axes. Tests of descriptors,
 * warnings or a single stream use a builder of their own.
 */
#include <rovan/messages/vxRovanResource.h>
#include <rovan/multistream/merge/vxRovanMultiStreamOperationBuilder.h>

#include <cadcam/posted/vxAdditionalInfoAttribute.h>
#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>
#include <cadcam/posted/vxShortestPathRotationAttribute.h>

#include <misc/messages/codes.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/rovan/multistream/merge/StreamProgramme.h>
#include <tests/support/Exceptions.h>

#include <cmath>
#include <limits>

namespace
{

using misc::vxstring;
using Builder = vxRovanMultiStreamOperationBuilder;
using Operation = vxRovanCADCAMInputOperation;
using Operations = vxRovanOperationsProgramme::Operations;
using Data = vxRovanOperationsSynchronizationData;
using testing::ElementsAre;
using testing::Pair;
using tests::MakeStreamOperation;
using tests::MakeStreamProgramme;

class MergedStreams : public testing::Test
{
protected:
    MergedStreams()
    {
        tests::AddObjects(*machine,
                          "slide:X ( tool:T1 ) slide:Y slide:J ( fixture:jaw ) turn:C ( stock:S ) turn:D turn:E");
        auto opposite = misc::MakeAutoPointer<rovan::mkdRotationalAxis>(
            u"R", rovan::mkdAxis::Point{0, 0, -1}, rovan::mkdAxis::Point(), tests::Metric);
        machine->AddObject(opposite, {});
    }

    /// All moves in one list.
    std::vector<vxEnrichedPostedMove> Merge(const vxRovanOperationsProgramme& programme)
    {
        Builder builder(programme, machine, nullptr);
        std::vector<vxEnrichedPostedMove> moves;
        for (const Operation& operation : builder.BuildMultiStreamOperations())
            moves.insert(moves.end(), operation.GetEnrichedPostedTP()->begin(), operation.GetEnrichedPostedTP()->end());
        return moves;
    }

    // The axis must have the same index in all merged operations, or values of different axes get
    // mixed.
    static std::vector<float> GetValues(const std::vector<vxEnrichedPostedMove>& moves, std::size_t axis)
    {
        std::vector<float> values;
        for (const vxEnrichedPostedMove& move : moves)
            values.push_back(move.GetAxisValue(axis));
        return values;
    }

    misc::vxAutoPointer<rovan::vxRovanMachDef> machine =
        misc::MakeAutoPointer<rovan::vxRovanMachDef>(tests::Metric, true);
};

TEST_F(MergedStreams, SliceLongMovesAndSayWhereEachStreamStands)
{
    // Stream 5 has one move of 4, stream 6 has moves of 1 and 3. The cut at 1 puts X at 0.1 * 1 /
    // 4 = 0.025. The streams are numbered 5 and 6, so a descriptor that held an index instead of
    // the number would show.
    const vxRovanOperationsProgramme programme =
        MakeStreamProgramme({MakeStreamOperation(1, {u"X"}, {{0, {0}}, {4, {0.1F}}}),
                             MakeStreamOperation(2, {u"Y"}, {{0, {0}}, {1, {1}}, {3, {7}}})},
                            {{5, {1}}, {6, {2}}});
    Builder builder(programme, machine, nullptr);
    const Operations& operations = builder.BuildMultiStreamOperations();
    ASSERT_EQ(operations.size(), 1);
    EXPECT_THAT(operations.front().GetAxisNames(), ElementsAre(u"X", u"Y"));

    const auto& moves = *operations.front().GetEnrichedPostedTP();
    const auto getLocations = [&](std::size_t move)
    {
        std::vector<std::tuple<std::uint64_t, std::int32_t, std::uint64_t, double>> locations;
        for (const auto& location : builder.GetMultiplexedMovesDescriptors().at(move).locations)
            locations.emplace_back(
                location.stream, location.operation->GetNumber(), location.moveNumber, location.fraction);
        return locations;
    };
    ASSERT_EQ(moves.size(), 3);
    EXPECT_EQ(std::next(moves.begin())->GetTime(), 1);
    EXPECT_FLOAT_EQ(std::next(moves.begin())->GetAxisValue(0), 0.025F);
    // The fraction tells how far the original move has come, not the share of this slice: stream 5
    // stands at 0.25 of its second move here and at 1, not 0.75, after the next slice.
    EXPECT_THAT(getLocations(1), ElementsAre(std::tuple(5, 1, 2, 0.25), std::tuple(6, 2, 2, 1)));
    EXPECT_EQ(moves.back().GetTime(), 3);
    // Compared exactly, unlike the cut before it: the last slice must take the given end and not a
    // sum of interpolated steps.
    EXPECT_EQ(moves.back().GetAxisValue(0), 0.1F) << "to the last bit";
    EXPECT_THAT(getLocations(2), ElementsAre(std::tuple(5, 1, 2, 1), std::tuple(6, 2, 3, 1)));
}

TEST_F(MergedStreams, KeepTimeWhereALongMoveMeetsManyShortOnes)
{
    std::vector<tests::TimedMove> shortMoves = {{0, {0}}};
    // The short moves last 10000 * 0.0001 = 1 in all. Near 5000 neighbouring floats lie about
    // 0.0005 apart, so taking 0.0001 from a float remainder of 5000 would change nothing, and the
    // total would come out near 5001.
    for (int move = 0; move < 10000; ++move)
        shortMoves.push_back({0.0001F, {1}});
    double time = 0;
    for (const vxEnrichedPostedMove& move : Merge(MakeStreamProgramme(
             {MakeStreamOperation(1, {u"X"}, {{0, {0}}, {5000, {1}}}), MakeStreamOperation(2, {u"Y"}, shortMoves)},
             {{1, {1}}, {2, {2}}})))
        time += move.GetTime();
    EXPECT_NEAR(time, 5000, 0.01);
}

TEST_F(MergedStreams, EndMovesWhereTheHostSaysThoughTheirTimesAreRounded)
{
    // As floats, 1.3 + 0.9 ends about 0.0000001 before 2.2. A merge that took both ends for one
    // and stopped X at the earlier would leave it just short of 1000, where it turns back.
    const std::vector<vxEnrichedPostedMove> moves =
        Merge(MakeStreamProgramme({MakeStreamOperation(1, {u"X"}, {{0, {0}}, {2.2F, {1000}}, {1, {0}}}),
                                   MakeStreamOperation(2, {u"Y"}, {{0, {0}}, {1.3F, {1}}, {0.9F, {2}}, {1, {3}}})},
                                  {{1, {1}}, {2, {2}}}));
    EXPECT_THAT(GetValues(moves, 0), testing::Contains(1000.0F));
}

TEST_F(MergedStreams, JoinTextsAndTakeTheSlowestFeed)
{
    Operation first = MakeStreamOperation(1, {u"X"}, {{0, {0}}, {1, {1}}, {1, {2}}});
    Operation second = MakeStreamOperation(2, {u"Y"}, {{0, {0}}, {1, {1}}, {1, {2}}});
    const auto set = [](Operation& operation, const vxstring& comment, const vxstring& id, float feedRate, bool isRapid)
    {
        vxEnrichedPostedMove& move = operation.GetEnrichedPostedTP()->back();
        move.SetComment(comment);
        move.SetMoveId(id);
        move.SetFeedRate(feedRate);
        move.SetRapid(isRapid);
    };
    set(first, u"A", u"1", 300, true);
    set(second, u"B", u"2", 200, false);
    const vxEnrichedPostedMove move = Merge(MakeStreamProgramme({first, second}, {{1, {1}}, {2, {2}}})).back();
    EXPECT_EQ(move.GetComment(), u"A+B");
    EXPECT_EQ(move.GetMoveId(), u"1 + 2");
    EXPECT_EQ(move.GetFeedRate(), 200);
    EXPECT_FALSE(move.IsRapid());
}

TEST_F(MergedStreams, GiveTimeToTheWayToTheNextOperation)
{
    Operation next = MakeStreamOperation(2, {u"X"}, {{0, {11}}, {1, {12}}});
    // The first move of operation 2 brings no time, so the way from 1 to 11 is timed by this feed:
    // 10 / 5 = 2, from time 1 to 3. Stream 2 ends a move at 2, where X is half way, at 6.
    next.GetEnrichedPostedTP()->front().SetFeedRate(5);
    const std::vector<vxEnrichedPostedMove> moves =
        Merge(MakeStreamProgramme({MakeStreamOperation(1, {u"X"}, {{0, {0}}, {1, {1}}}),
                                   next,
                                   MakeStreamOperation(3, {u"Y"}, {{0, {0}}, {2, {2}}, {8, {2}}})},
                                  {{1, {1, 2}}, {2, {3}}}));
    double time = 0;
    std::map<double, float> places;
    for (const vxEnrichedPostedMove& move : moves)
        places[time += move.GetTime()] = move.GetAxisValue(0);
    EXPECT_THAT(places, ElementsAre(Pair(0, 0), Pair(1, 1), Pair(2, 6), Pair(3, 11), Pair(4, 12), Pair(10, 12)))
        << "a way of 10 at 5 a second, with a stop on the way where the other stream ends a move";
}

TEST_F(MergedStreams, TimeTheWayToARepeatedOperationEachTime)
{
    // Stream 1 runs this operation twice. The first way leads from 1 to 11 and takes 10 / 5 = 2,
    // the second from 31 back to 11 and takes 20 / 5 = 4, so one time per operation isn't enough.
    Operation repeated = MakeStreamOperation(2, {u"X"}, {{0, {11}}, {1, {31}}});
    repeated.GetEnrichedPostedTP()->front().SetFeedRate(5);
    std::map<long, float> places; // by whole seconds: starts take some microseconds
    double time = 0;
    for (const vxEnrichedPostedMove& move :
         Merge(MakeStreamProgramme({MakeStreamOperation(1, {u"X"}, {{0, {0}}, {1, {1}}}), repeated}, {{1, {1, 2, 2}}})))
        places[std::lround(time += move.GetTime())] = move.GetAxisValue(0);
    EXPECT_THAT(places, ElementsAre(Pair(0, 0), Pair(1, 1), Pair(3, 11), Pair(4, 31), Pair(8, 11), Pair(9, 31)));
}

TEST_F(MergedStreams, ReachEveryPlaceWhileAnotherStreamBeginsAnOperation)
{
    Operation next = MakeStreamOperation(3, {u"X"}, {{0, {11}}, {1, {12}}});
    next.GetEnrichedPostedTP()->front().SetFeedRate(5);
    // At time 1 stream 1 jumps from 1 to 7 without time, just when stream 2 sets out for operation
    // 3. The 7 must stay the end of a move, or Y would go from 1 straight on to 2.
    const std::vector<vxEnrichedPostedMove> moves =
        Merge(MakeStreamProgramme({MakeStreamOperation(1, {u"Y"}, {{0, {0}}, {1, {1}}, {0, {7}}, {1, {2}}}),
                                   MakeStreamOperation(2, {u"X"}, {{0, {0}}, {1, {1}}}),
                                   next},
                                  {{1, {1}}, {2, {2, 3}}}));
    EXPECT_THAT(GetValues(moves, 0), testing::Contains(7));
}

TEST_F(MergedStreams, KeepJawsAndRotations)
{
    // The other stream cuts this move of 4 at 1. C gets 270 * 1 / 4 = 67.5 there, while J is
    // already at 8 and not at 2, because the move clamps a jaw.
    Operation clamp = MakeStreamOperation(1, {u"J", u"C"}, {{0, {0, 0}}, {4, {8, 270}}});
    vxEnrichedPostedMove& move = clamp.GetEnrichedPostedTP()->back();
    move.AddAttribute(misc::MakeAutoPointer<vxChuckJawsStateChangeAttribute>(std::vector<vxstring>{u"jaw"},
                                                                             vxChuckJawsStateChangeAttribute::Clamp));
    move.AddAttribute(misc::MakeAutoPointer<vxShortestPathRotationAttribute>(std::vector<vxstring>{u"C"}));
    const std::vector<vxEnrichedPostedMove> moves = Merge(MakeStreamProgramme(
        {clamp, MakeStreamOperation(2, {u"Y"}, {{0, {0}}, {1, {1}}, {3, {2}}})}, {{1, {1}}, {2, {2}}}));
    EXPECT_THAT(GetValues(moves, 0), ElementsAre(0, 8, 8)) << "jaws clamp at once";
    EXPECT_THAT(GetValues(moves, 1), ElementsAre(0, 67.5F, 270));
    // Both slices of the cut move must carry the shortest path attribute. It is the one extended
    // attribute on them, so the jaw change must not appear in this list.
    for (const vxEnrichedPostedMove& merged : {moves[1], moves[2]})
    {
        ASSERT_EQ(merged.GetExtendedAttributes().size(), 1);
        const auto paths =
            misc::DynamicPointerCast<vxShortestPathRotationAttribute>(merged.GetExtendedAttributes().front());
        EXPECT_THAT(paths->GetAxisNames(), ElementsAre(u"C"));
    }
}

/// Spindle D leads in all operations from 2 to 3.
TEST_F(MergedStreams, LetOneSpindleFollowAnother)
{
    // The coupling set at operation 2 shows from operation 3 on: D at 40 and 50 gives 40 + 10 = 50
    // and 50 + 10 = 60. The end set at 4 holds from the first move there, and the slave stays at
    // 60 while D goes on.
    const auto follow = [this](const vxstring& slave)
    {
        Data::SpindleSyncInfo start;
        start.mode = Data::SpindleSyncInfo::Start;
        start.masterAxis = u"D";
        start.slaveAxis = slave;
        start.offset = 10;
        Data::SpindleSyncInfo end;
        end.mode = Data::SpindleSyncInfo::End;
        const std::vector<vxEnrichedPostedMove> moves =
            Merge(MakeStreamProgramme({MakeStreamOperation(1, {u"D", slave}, {{0, {0, 0}}, {1, {10, 0}}}),
                                       MakeStreamOperation(2, {u"D"}, {{1, {20}}, {1, {30}}}),
                                       MakeStreamOperation(3, {u"D"}, {{1, {40}}, {1, {50}}}),
                                       MakeStreamOperation(4, {u"D"}, {{1, {60}}, {1, {70}}})},
                                      {{1, {1, 2, 3, 4}}},
                                      {},
                                      {{2, start}, {4, end}}));
        // D differs at each place, so it can serve as the key; places with the same D would
        // overwrite each other.
        std::map<float, float> slaves;
        for (const vxEnrichedPostedMove& move : moves)
            slaves[move.GetAxisValue(0)] = move.GetAxisValue(1);
        return slaves;
    };
    EXPECT_THAT(
        follow(u"E"),
        ElementsAre(
            Pair(0, 0), Pair(10, 0), Pair(20, 0), Pair(30, 0), Pair(40, 50), Pair(50, 60), Pair(60, 60), Pair(70, 60)));
    // The offset is turned along with the angle: -(50 + 10) = -60, not -50 + 10.
    EXPECT_EQ(follow(u"R").at(50), -60) << "an axis that points the other way";
}

TEST_F(MergedStreams, LetOnlySpindlesStayWhereAnOperationStartsWithoutTime)
{
    Data::SpindleSyncInfo pair;
    pair.mode = Data::SpindleSyncInfo::Start;
    pair.masterAxis = u"D";
    pair.slaveAxis = u"E";
    // Operation 2 starts without time at D 0 and Y 5, while D stands at 90. Y must take its start
    // value, but D stays where it is, as it would otherwise have to turn back by 90 in no time.
    const std::vector<vxEnrichedPostedMove> moves =
        Merge(MakeStreamProgramme({MakeStreamOperation(1, {u"D", u"Y"}, {{0, {0, 0}}, {1, {90, 1}}}),
                                   MakeStreamOperation(2, {u"D", u"Y"}, {{0, {0, 5}}, {2, {90, 6}}, {0, {90, 7}}}),
                                   MakeStreamOperation(3, {u"E"}, {{0, {0}}, {1, {0}}})},
                                  {{1, {1, 2}}, {2, {3}}},
                                  {},
                                  {{2, pair}}));
    std::map<float, float> spindles;
    double time = 0;
    for (const vxEnrichedPostedMove& move : moves)
    {
        spindles[move.GetAxisValue(1)] = move.GetAxisValue(0);
        time += move.GetTime();
    }
    EXPECT_THAT(spindles, ElementsAre(Pair(0, 0), Pair(1, 90), Pair(5, 90), Pair(6, 90), Pair(7, 90)));
    EXPECT_NEAR(time, 3, 0.001);
}

TEST_F(MergedStreams, GiveUpARotaryAxisThatAnotherOneMoves)
{
    // Both streams turn C at once. C carries a stock, so the clash ends in a warning and not in a
    // refusal; stream 2 loses its 50, 60 and 70 but keeps Y, which has index 2 after C and X.
    const vxRovanOperationsProgramme programme =
        MakeStreamProgramme({MakeStreamOperation(1, {u"C", u"X"}, {{0, {0, 0}}, {1, {10, 1}}, {1, {20, 2}}}),
                             MakeStreamOperation(2, {u"C", u"Y"}, {{0, {50, 0}}, {1, {60, 1}}, {1, {70, 2}}})},
                            {{1, {1}}, {2, {2}}});
    Builder builder(programme, machine, nullptr);
    const Operation operation = builder.BuildMultiStreamOperations().front();
    EXPECT_THAT(operation.GetWarningMessages(),
                ElementsAre(u"Two or more streams use the rotary axis C at the same time."));
    const std::vector<vxEnrichedPostedMove> moves = Merge(programme);
    EXPECT_THAT(GetValues(moves, 0), ElementsAre(0, 10, 20)) << "the first stream keeps it";
    EXPECT_THAT(GetValues(moves, 2), ElementsAre(0, 1, 2));
}

TEST_F(MergedStreams, LeaveTheProgrammeAsItIs)
{
    // Makes an equal programme from scratch on each call. Moves are reached through a pointer, so
    // a copy taken before the merge could share them and change along, and the comparison would
    // prove nothing.
    const auto make = []
    {
        // The times include a negative one here and an infinite one in operation 3. The marker
        // joins the second moves of operations 1 and 3, so the infinite move is also one at which
        // the streams meet.
        Operation operation = MakeStreamOperation(1, {u"X"}, {{-3, {0}}, {0, {7}}});
        operation.GetEnrichedPostedTP()->back().AddAttribute(misc::MakeAutoPointer<vxAdditionalInfoAttribute>());
        operation.GetEnrichedPostedTP()->back().SetFeedRate(1);
        Operation single = MakeStreamOperation(2, {u"X"}, {{0, {20}}});
        single.GetEnrichedPostedTP()->back().SetFeedRate(1);
        return MakeStreamProgramme(
            {operation,
             single,
             MakeStreamOperation(
                 3, {u"Y"}, {{0, {0}}, {std::numeric_limits<float>::infinity(), {1}}, {1, {2}}, {0, {3}}})},
            {{1, {1, 2}}, {2, {3}}},
            {{1, {{1, {1, 2}}, {2, {3, 2}}}}});
    };
    const vxRovanOperationsProgramme programme = make();
    const std::vector<vxEnrichedPostedMove> moves = Merge(programme);
    EXPECT_EQ(programme, make());
    EXPECT_EQ(Merge(programme), moves) << "the next time it is loaded";
    // Written as a range so that infinity and NaN fail too.
    for (const vxEnrichedPostedMove& move : moves)
        EXPECT_TRUE(move.GetTime() >= 0 && move.GetTime() < 100) << move.GetTime();
    EXPECT_EQ(moves.back().GetAxisValue(0), 20);
    EXPECT_EQ(moves.back().GetAxisValue(1), 3);
}

TEST_F(MergedStreams, CanRunByThemselves)
{
    // All three have the number 1, so the streams must find them by the unique numbers 100 to 102
    // set below.
    Operations operations = {MakeStreamOperation(1, {u"X"}, {{0, {1}}, {1, {2}}}),
                             MakeStreamOperation(1, {u"X", u"Y"}, {{0, {3, 4}}, {1, {5, 6}}}),
                             MakeStreamOperation(1, {u"C"}, {{0, {7}}})};
    std::int32_t number = 100;
    for (Operation& operation : operations)
        operation.SetUniqueNumber(number++);
    const vxRovanOperationsProgramme programme = MakeStreamProgramme(operations, {{1, {101, 999, 100}}, {2, {102}}});

    Builder builder(programme, machine, nullptr);
    Builder::AxisValues startValues;
    std::vector<std::int32_t> numbers;
    for (const Operation& operation : builder.BuildOperationsFromStream(1, startValues))
        numbers.push_back(operation.GetUniqueNumber());
    EXPECT_THAT(numbers, ElementsAre(101, 100)) << "in the order of the stream, without what isn't there";
    // Start values cover the whole programme: C comes from stream 2. X is 1 from operation 100,
    // the first in the programme, though stream 1 begins with 101, where X is 3. The order is that
    // of first appearance, not of the alphabet.
    EXPECT_THAT(startValues, ElementsAre(Pair(u"X", 1), Pair(u"Y", 4), Pair(u"C", 7)));
    EXPECT_THAT([&] { Builder(programme, machine, nullptr).BuildOperationsFromStream(3, startValues); },
                tests::Raises(codes::StreamSynchronisationFailed));
}

TEST_F(MergedStreams, MayHaveNothingToDo)
{
    // A stream without operations, and below it an operation without moves, give an empty list and
    // no exception.
    EXPECT_TRUE(Merge(MakeStreamProgramme({}, {{1, {}}})).empty());
    EXPECT_TRUE(Merge(MakeStreamProgramme({MakeStreamOperation(1, {u"X"}, {})}, {{1, {1}}})).empty());
}

TEST_F(MergedStreams, AreNothingWithoutSynchronisation)
{
    const vxRovanOperationsProgramme programme({MakeStreamOperation(1, {u"X"}, {{0, {1}}})});
    Builder builder(programme, machine, nullptr);
    // The addresses are compared: without streams the builder hands back the programme's own list
    // and not a copy, so the result is valid no longer than the programme lives.
    EXPECT_EQ(&builder.BuildMultiStreamOperations(), &programme.GetOperations());
    EXPECT_TRUE(builder.GetMultiplexedMovesDescriptors().empty());
}

} // namespace
