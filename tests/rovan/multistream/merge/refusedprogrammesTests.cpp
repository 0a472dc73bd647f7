/*
 * Gives the multistream builder small programmes and checks which it refuses, with which code and
 * mostly which text, and which near misses it accepts. Build sets up a new machine from a text of
 * objects and runs the builder once; a refusal is an exception that passes through it to the
 * matcher. The marker cases hold operations and streams fixed and vary the groups. The axis tests
 * use no markers and vary what the streams move or mount.
 */
#include <rovan/multistream/merge/vxRovanMultiStreamOperationBuilder.h>

#include <misc/messages/codes.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/rovan/multistream/merge/StreamProgramme.h>
#include <tests/support/Exceptions.h>

// Programmes whose streams can't run together are refused before the simulation loads anything.

namespace
{

using Data = vxRovanOperationsSynchronizationData;

void Build(const vxRovanOperationsProgramme& programme, const std::string& objects)
{
    const auto machine = misc::MakeAutoPointer<rovan::vxRovanMachDef>(tests::Metric, true);
    tests::AddObjects(*machine, objects);
    vxRovanMultiStreamOperationBuilder(programme, machine, nullptr).BuildMultiStreamOperations();
}

/// Three streams of two operations each. All operations have three moves.
void BuildWithMarkers(const Data::StreamsSyncMarkers& markers)
{
    // Operation 21 moves X2, as 21 / 10 = 2, and runs in stream 2. Since each stream has an axis
    // of its own, no case can be refused for a shared axis instead of its markers.
    vxRovanOperationsProgramme::Operations operations;
    for (const std::int32_t number : {10, 11, 20, 21, 30, 31})
        operations.push_back(
            tests::MakeStreamOperation(number, {u"X" + misc::ToString(number / 10)}, {{0, {0}}, {1, {1}}, {1, {2}}}));
    Build(tests::MakeStreamProgramme(operations, {{1, {10, 11}}, {2, {20, 21}}, {3, {30, 31}}}, markers),
          "slide:X1 slide:X2 slide:X3");
}

TEST(RefusedProgrammes, HaveMarkersAtWhichStreamsCannotMeet)
{
    // Some cases break two rules and so pin which one is reported. The lone marker also stands on
    // move 0, and so does the second marker of the group that has stream 1 twice, yet neither is
    // reported for that. In the ring, stream 1 puts group 2 before 3, stream 2 puts 3 before 4 and
    // stream 3 puts 4 before 2; group 1 comes after them on both its streams and must not be
    // named.
    const struct
    {
        const char* name;
        // Group, then stream, then operation and move. The container has to keep two entries for
        // one stream, or the group with stream 1 twice would shrink to a lone marker.
        Data::StreamsSyncMarkers markers;
        std::uint32_t code;
        // Numbers don't have to appear as they were given: operation -50000 shows up in its text
        // as 5.
        const char* message;
    } cases[] = {
        {"one marker, which is wrong itself",
         {{1, {{1, {10, 0}}}}},
         codes::MarkerWithoutPartner,
         "The multistream program is not valid: If a marker is set on a stream then at least one corresponding marker "
         "should be set on the other streams."},
        {"move 0",
         {{1, {{1, {10, 1}}, {2, {20, 0}}}}},
         codes::MarkerOnMoveZero,
         "The multistream program is not valid. Marker found on move 0 but all the operations are starting the "
         "counting of moves from 1."},
        {"one stream twice",
         {{1, {{1, {10, 1}}, {1, {11, 0}}}}},
         codes::MarkerGroupTwiceOnStream,
         "The multistream program is not valid: One marker group contains more than one marker on one stream."},
        {"one operation twice",
         {{1, {{1, {10, 1}}, {2, {10, 1}}}}},
         codes::MarkerGroupTwiceOnOperation,
         "The multistream program is not valid: One marker group contains more than one marker on one operation."},
        {"behind the last move",
         {{1, {{1, {10, 3}}, {2, {20, 4}}}}},
         codes::MarkerBeyondOperation,
         "The multistream program is not valid: The marker for operation 20 is set on a move whose ID ( 4 ) is greater "
         "than the number of moves in the operation ( 3 )."},
        {"an operation that isn't there",
         {{1, {{1, {10, 1}}, {2, {-50000, 1}}}}},
         codes::CantBuildAtOperation,
         "The multistream program can't be built at operation 5."},
        {"an operation of another stream",
         {{1, {{1, {10, 1}}, {2, {30, 1}}}}},
         codes::CantBuildAtOperation,
         "The multistream program can't be built at operation 30."},
        {"two groups that cross",
         {{1, {{1, {10, 1}}, {2, {21, 2}}}}, {2, {{1, {11, 3}}, {2, {20, 1}}}}},
         codes::MarkerDeadlock,
         "The multistream program is not valid: The markers for operation 10 on move 1 and operation 21 on move 2 will "
         "enter into a deadlock with the markers for operation 11 on move 3 and operation 20 on move 1."},
        {"a ring of three groups, and one that waits for it",
         {{1, {{2, {21, 2}}, {3, {31, 3}}}},
          {2, {{1, {10, 1}}, {3, {31, 1}}}},
          {3, {{1, {11, 2}}, {2, {20, 2}}}},
          {4, {{2, {21, 1}}, {3, {30, 3}}}}},
         codes::MarkerDeadlock,
         "The multistream program is not valid: The markers for operation 10 on move 1 and operation 31 on move 1 will "
         "enter into a deadlock with the markers for operation 11 on move 2 and operation 30 on move 3."},
        {"a repeated group that isn't the first one given",
         {{1, {{1, {11, 1}}, {2, {21, 1}}}}, {2, {{1, {10, 1}}, {2, {20, 1}}}}, {3, {{1, {10, 1}}, {2, {20, 1}}}}},
         codes::DuplicatedMarkerGroup,
         "The multistream program is not valid: A duplicated marker group was found. This is no longer supported!"},
    };
    for (const auto& [name, markers, code, message] : cases)
        EXPECT_THAT([&] { BuildWithMarkers(markers); }, tests::Raises(code, message)) << name;

    // The last refused case also has two equal groups, but there they are groups 2 and 3. They lie
    // earlier in the streams than group 1, which doesn't help them: what counts is the order in
    // which the groups are given.
    const Data::StreamsSyncMarkers repeated = {{1, {{1, {10, 1}}, {2, {20, 1}}}}, {2, {{1, {10, 1}}, {2, {20, 1}}}}};
    EXPECT_NO_THROW(BuildWithMarkers(repeated)) << "old programmes repeat their first group";
}

TEST(RefusedProgrammes, MoveOneAxisInTwoStreams)
{
    const auto build = [](const misc::vxstring& axis)
    {
        const std::vector<tests::TimedMove> moves = {{0, {0}}, {1, {1}}, {1, {2}}};
        Build(tests::MakeStreamProgramme(
                  {tests::MakeStreamOperation(1, {axis}, moves), tests::MakeStreamOperation(2, {axis}, moves)},
                  {{1, {1}}, {2, {2}}}),
              "slide:X slide:T_f_axis turn:B turn:C ( stock:S )");
    };
    EXPECT_THAT([&] { build(u"X"); },
                tests::Raises(codes::SharedTranslationAxis,
                              "The multistream program is not valid: Two or more streams are using the X translation "
                              "axis at the same time"));
    // B and C are both added as turns, but B carries nothing. Together with the check of C below,
    // this shows that the stock makes the difference.
    EXPECT_THAT([&] { build(u"B"); },
                tests::Raises(codes::SharedRotationAxis,
                              "The multistream program is not valid: Two or more streams are using the B rotation axis "
                              "at the same time"));
    EXPECT_THAT([&] { build(u"U"); }, tests::Raises(codes::UnknownObject)) << "no such axis";
    EXPECT_NO_THROW(build(u"C")) << "turns a stock";
    EXPECT_NO_THROW(build(u"T_f_axis")) << "belongs to all streams";
}

TEST(RefusedProgrammes, MayShareAnAxisOnWhichTheyMountAStock)
{
    const auto machine = misc::MakeAutoPointer<rovan::vxRovanMachDef>(tests::Metric, true);
    // The chuck is empty and the part is added separately, so C counts as a plain rotation axis
    // until an operation mounts something on it.
    tests::AddObjects(*machine, "slide:X slide:Y turn:C ( adapter:chuck )");
    tests::AddObjects(*machine, "workpiece:W stock:S", u"part");
    const auto build = [&](const vxRovanCADCAMInputOperation::Mountings& mountings)
    {
        const std::vector<tests::TimedMove> moves = {{0, {0}}, {1, {1}}, {1, {2}}};
        vxRovanOperationsProgramme::Operations operations = {tests::MakeStreamOperation(1, {u"X"}, moves),
                                                             tests::MakeStreamOperation(2, {u"Y"}, moves),
                                                             tests::MakeStreamOperation(3, {u"C"}, moves),
                                                             tests::MakeStreamOperation(4, {u"C"}, moves)};
        // Operation 4, the second one of stream 2, is the one that mounts the part. Operation 3
        // turns C in stream 1 at the same time and needs no mounting of its own for the axis to be
        // shared.
        operations.back().SetMountings(mountings);
        vxRovanMultiStreamOperationBuilder(
            tests::MakeStreamProgramme(operations, {{1, {1, 3}}, {2, {2, 4}}}), machine, nullptr)
            .BuildMultiStreamOperations();
    };
    EXPECT_THAT([&] { build({}); }, tests::Raises(codes::SharedRotationAxis));
    EXPECT_NO_THROW(build({{"chuck", "part", false}}));
}

} // namespace
