/*
 * Checks that toolpaths recorded for a programme agree with the machine when it is taken through
 * the moves one by one. GetWorks collects the tools with their operations, Record has them
 * recorded, and ExpectAsStepped steps through the same moves and compares points and axes. This is
 * done for sample jobs, random programmes and a lathe with two channels. MillTest uses a short
 * programme with known places to check settings, tools that can't be recorded, and the graphic
 * made from a recording. A recording has an entry for each operation of the programme, also for
 * those not asked for, so indices of the programme apply.
 */
#include <rovan/toolpath/recording/recordtoolpaths.h>

#include <rovan/operations/tooljobs/associations.h>
#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/toolpath/recording/maketoolpathgraphic.h>
#include <rovan/toolpath/vxToolpathPostHelper.h>

#include <cadcam/tools/revolved/vxSpherMill.h>
#include <cadcam/tools/turning/vxRoundTurningTool.h>
#include <cadcam/values/matrices.h>

#include <samples/handover/HandOver.h>

#include <tests/rovan/shell/Simulation.h>

#include <gtest/gtest.h>

#include <numbers>
#include <numeric>
#include <random>

namespace
{

using tests::Simulation;
using tpgraphic::RecordedOperation;
using tpgraphic::Recording;
using Point = RecordedOperation::Point;
using Operations = vxRovanOperationsProgramme::Operations;
using ToolJob = vxRovanOperationDefines::ToolJob;

constexpr double Tolerance = 2e-3;     ///< what floats leave of places some metres away
constexpr double AxisTolerance = 1e-6; ///< the same for directions

// Goes on after a failure, so the text has to tell which operation and move it was.
void ExpectNear(const Point& point, const Point& expected, const std::string& where, double tolerance = Tolerance)
{
    EXPECT_NEAR(point.x, expected.x, tolerance) << where;
    EXPECT_NEAR(point.y, expected.y, tolerance) << where;
    EXPECT_NEAR(point.z, expected.z, tolerance) << where;
}

// The third column of the tool's transform relative to the workpiece is the direction of the
// tool's Z axis. It holds for where the machine stands now, so the move has to be set before.
Point GetToolAxis(Simulation& simulation, const ToolJob& job)
{
    const auto place =
        simulation.shell.GetKinematicsProcessor().GetRelativeObjectTransform(job.toolName, job.workpieceName);
    return {place(0, 2), place(1, 2), place(2, 2)};
}

/// A tool, and the operations in which it works.
struct Work
{
    ToolJob job;
    // Indices within the programme in rising order, not operation numbers such as 10 or 20.
    std::vector<std::size_t> operations;
};

// Groups the operations by tool job, in the order in which the jobs first occur. The recordings
// come back in the same order, so works and recordings are matched by index.
std::vector<Work> GetWorks(const Simulation& simulation)
{
    const auto programme = simulation.shell.GetProgramme();
    std::vector<Work> works;
    for (const auto& operation : programme->GetOperations())
    {
        auto jobs = operation->toolJobs;
        // This is asked of the whole programme: jobs are computed only if it has none. Otherwise
        // an operation without jobs belongs to no work.
        if (vxRovanToolAssociation::HasNoToolJobs(*programme))
            jobs = {vxRovanToolAssociation::ComputeToolJob(
                *operation, *programme, simulation.shell.GetMachineDefinition())};
        for (const ToolJob& job : jobs)
        {
            const auto isSame = [&](const Work& work)
            { return vxRovanToolAssociation::IsSameToolAssociation(work.job, job); };
            // The same tool on another workpiece is another job and gets a work of its own, as
            // with the turret in HandOverTest.
            auto work = std::ranges::find_if(works, isSame);
            if (work == works.end())
                work = works.insert(works.end(), {job, {}});
            work->operations.push_back(operation->index);
        }
    }
    return works;
}

std::vector<Recording> Record(Simulation& simulation, const std::vector<Work>& works,
                              const tpgraphic::vxToolpathGraphicIniParams& settings)
{
    std::vector<tpgraphic::RecordedTool> tools;
    for (const Work& work : works)
        tools.push_back({work.job, work.operations});
    auto recorded = RecordToolpaths(simulation.shell, tools, settings);
    EXPECT_EQ(recorded.failure, nullptr);
    return std::move(recorded.recordings);
}

/// Goes from move to move as a user does, and asks each time where the tools are.
void ExpectAsStepped(Simulation& simulation)
{
    const std::vector<Work> works = GetWorks(simulation);
    // Recorded before the first step, so that the stepping can't influence it. With default
    // settings the points are those of the tool's tip, with which they are compared below.
    const std::vector<Recording> recordings = Record(simulation, works, tpgraphic::vxToolpathGraphicIniParams());
    const auto programme = simulation.shell.GetProgramme();
    for (std::size_t index = 0; index < works.size(); ++index)
        for (const std::size_t number : works[index].operations)
        {
            opCollection::vxRovanCoreOperation& operation = *programme->GetOperationAt(number);
            const RecordedOperation& recorded = recordings[index].operations[number];
            // Leaves the function if the numbers differ, because the loop below uses the index of
            // each move for the recorded points.
            ASSERT_EQ(recorded.points->size(), operation.moves.size());
            for (auto move = operation.moves.begin(); !move.IsEnd(); ++move)
            {
                // Tip and axis are read from where the machine stands, so it has to be at this
                // move before they are asked for.
                simulation.shell.GetWalk().SetCurrentMove({&operation, move});
                const std::string where = "operation " + std::to_string(number) + ", move " +
                                          std::to_string(move.GetIndex()) + ", " + works[index].job.toolName.ToAscii();
                // The tip is seen from the workpiece, so the comparison also holds on machines
                // that move the part instead of the tool.
                ExpectNear((*recorded.points)[move.GetIndex()],
                           tpgraphic::vxToolpathPostHelper(simulation.shell, works[index].job)
                               .GetToolTipInWorkpieceCoordinates(),
                           where);
                ExpectNear(recorded.toolAxes[move.GetIndex()],
                           GetToolAxis(simulation, works[index].job),
                           where,
                           AxisTolerance);
            }
        }
}

TEST(RecordToolpathsTest, FollowsTheTool)
{
    for (const tests::SampleJob& job : tests::sampleJobs)
    {
        SCOPED_TRACE(job.machine);
        Simulation simulation(job.machine);
        simulation.Load(job);
        ExpectAsStepped(simulation);
    }
}

/// Each operation names its axes in an order of its own and moves some of them, and a point of its tool. The part
/// stands askew.
Operations MakeRandomOperations(const std::vector<misc::vxstring>& axes, std::mt19937& random)
{
    const auto getNumber = [&](float limit) { return std::uniform_real_distribution<float>(-limit, limit)(random); };
    Operations operations;
    for (int number = 0; number < 5; ++number)
    {
        tests::SampleJob job{"", axes, {}};
        // Shuffling and then cutting gives a random choice of axes in random order, from none to
        // all: with five axes, the remainder by 6 is 0 to 5.
        std::ranges::shuffle(job.axes, random);
        job.axes.resize(random() % (axes.size() + 1)); // without axes, the machine stands still
        // One empty operation, which takes the eight moves below. Each move gets a value from -100
        // to 100 for each axis that was kept.
        job.operations = {{}};
        for (int move = 0; move < 8; ++move)
            std::ranges::generate_n(std::back_inserter(job.operations.front().emplace_back()),
                                    std::ssize(job.axes),
                                    [&] { return getNumber(100); });
        // The axes of a job hold for all its operations, so each operation is made from a job of
        // its own and taken from the front.
        operations.push_back(tests::MakeOperations(job).front());
        operations.back().SetToolsAndCustomToolPointsForToolpathRendering(
            {{u"tool", {getNumber(10), getNumber(10), getNumber(10)}}});
        // Turns Z towards a vector whose third part stays 1, so that it is never zero or reversed.
        // The other two parts reach 1, which makes the part lean by up to about 55 degrees. The
        // shifts in X and Z come on top.
        auto place = cadcam::RotationMatrixBetweenVectors<double>({0, 0, 1}, {getNumber(1), getNumber(1), 1});
        place(0, 3) = getNumber(50);
        place(2, 3) = getNumber(50);
        operations.back().SetTransforms({{u"workpiece_transform", place}});
    }
    return operations;
}

TEST(RecordToolpathsTest, FollowsTheToolThroughRandomProgrammes)
{
    // The variable sets the number of seeds, which is 3 without it. If it isn't a number,
    // std::stoul throws and the test fails.
    const char* const count = std::getenv("ROVAN_RANDOM_TESTS");
    for (unsigned seed = 0; seed < (count != nullptr ? std::stoul(count) : 3); ++seed)
        for (const tests::SampleJob& job : tests::sampleJobs)
        {
            SCOPED_TRACE(job.machine + (", seed " + std::to_string(seed)));
            // Each machine gets a new generator, so a failure can be repeated with the seed from
            // the trace, without running the machines before it.
            std::mt19937 random(seed);
            Simulation simulation(job.machine);
            simulation.Load(MakeRandomOperations(job.axes, random));
            ExpectAsStepped(simulation);
        }
}

/// The toolpath is that of the programme, wherever the user has left the machine, which stays there.
TEST(RecordToolpathsTest, DoesNotDependOnWhereTheMachineStands)
{
    Simulation simulation("trunnion5");
    // Only X, Y and Z are programmed, so nothing in the programme says where C has to be.
    simulation.Load({"trunnion5", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {50, 0, -50}}, {{50, 0, -50}, {50, 20, -50}}}});
    const std::vector<Work> works = GetWorks(simulation);
    const tpgraphic::vxToolpathGraphicIniParams settings;
    const auto before = Record(simulation, works, settings);
    // C is turned and the part stands 200 higher, as a user might leave them. The recording must
    // not take over either.
    simulation.shell.ApplyAxisValue(u"C", 45);
    rovan::vxMachineKinematicsProcessor& machine = simulation.shell.GetKinematicsProcessor();
    machine.SetCoordinateTransformMatrix(u"workpiece_transform",
                                         rovan::mkdKinematicObject::Matrix::CreateTranslation({0, 0, 200}));
    // Taken after these changes, as this is where the part has to be when the recording is done.
    const auto place = machine.GetObjectTransform(u"workpiece");
    const auto after = Record(simulation, works, settings);
    // The points must be equal, not just near, so no rounding from the machine's present place may
    // get into them.
    for (const std::size_t operation : {0U, 1U})
        EXPECT_EQ(*after.front().operations[operation].points, *before.front().operations[operation].points);
    // Nothing of the recording may remain in the machine: C and the part are where the user left
    // them.
    EXPECT_EQ(simulation.GetAxisValue(u"C"), 45);
    EXPECT_EQ(machine.GetObjectTransform(u"workpiece"), place);
}

/// A table that stands level turns about the tool, wherever the axes have been defined.
TEST(RecordToolpathsTest, MeasuresHowNearTheToolIsToRotaryAxes)
{
    const tests::SampleJob jobs[] = {
        {"trunnion5",
         {u"X", u"Y", u"Z", u"A", u"C"},
         {{{0, 0, 0, 0, 0}, {0, 0, 0, -30, 0}, {0, 0, 0, 0.5F, 90}, {0, 0, 0, -75, 45}}}},
        {"gantry5",
         {u"X", u"Y", u"Z", u"C", u"A"},
         {{{0, 0, 0, 0, 0}, {0, 0, 0, 0, 30}, {0, 0, 0, 90, -0.5F}, {0, 0, 0, 45, 75}}}},
    };
    for (const tests::SampleJob& job : jobs)
    {
        SCOPED_TRACE(job.machine);
        Simulation simulation(job.machine);
        simulation.Load(job);
        const auto recordings = Record(simulation, GetWorks(simulation), tpgraphic::vxToolpathGraphicIniParams());
        // The angle is that of A in degrees, without its sign: A -30 gives 30, and A 0.5 with C 90
        // gives 0.5, because C alone doesn't tilt the tool against the table. The gantry names C
        // before A, so its last column is the one that counts.
        const std::vector<float>& angles = recordings.front().operations.front().poleAngles;
        ASSERT_EQ(angles.size(), 4U);
        for (const auto& [move, angle] : {std::pair(0, 0.0), {1, 30.0}, {2, 0.5}, {3, 75.0}})
            EXPECT_NEAR(angles[move], angle, 1e-4);
    }
}

/// Two channels of a lathe, and parts that go from spindle to spindle.
struct HandOverTest : testing::Test
{
    // The simulation is declared below, but members are complete before this body runs, so the
    // shell can load the programme here.
    HandOverTest() { simulation.shell.LoadOperationsProgramme(handover::MakeProgramme(), nullptr, {}, false); }

    Simulation simulation{"millturn"};
};

TEST_F(HandOverTest, FollowsBothTools)
{
    ExpectAsStepped(simulation);
}

TEST_F(HandOverTest, KnowsWhatEachToolDoesBesideTheOther)
{
    using Types = std::vector<vxEnrichedPostedMoveN::Types>;
    using enum vxEnrichedPostedMoveN::Types;
    // What the tool named "tool" goes through, with the link between its two cuts. Each work of
    // this tool is compared with the whole sequence.
    const Types turret = {APPROACH_MOVE,
                          ENTRY_MACRO_MOVE,
                          CONTOUR_MOVE,
                          RETRACT_MOVE,
                          CONNECTION_CLEAREANCE_ARREA_MOVE,
                          ENTRY_MACRO_MOVE,
                          CONTOUR_MOVE,
                          RETRACT_MOVE,
                          DWELL_MOVE};
    const Types back = {APPROACH_MOVE, ENTRY_MACRO_MOVE, CONTOUR_MOVE, RETRACT_MOVE};

    const std::vector<Work> works = GetWorks(simulation);
    const auto recordings = Record(simulation, works, tpgraphic::vxToolpathGraphicIniParams());
    ASSERT_EQ(works.size(), 3U) << "the turret works on two parts";
    for (std::size_t index = 0; index < works.size(); ++index)
    {
        Types types;
        // Notes a kind only when it changes, also from one operation to the next. It thus doesn't
        // matter into how many runs moves of the same kind are divided, and an operation without
        // runs adds nothing.
        for (const RecordedOperation& operation : recordings[index].operations)
            for (const auto& run : operation.runs)
                if (types.empty() || types.back() != run.type)
                    types.push_back(run.type);
        EXPECT_EQ(types, works[index].job.toolName == u"tool" ? turret : back);
    }
}

/// A mill whose axes go the way of the tool. Its tip stands 420 above the table at the start.
struct MillTest : testing::Test
{
    // The place is given in values of the machine's axes. Recorded points are 420 higher in Z, so
    // a place at -40 is recorded at 380.
    struct Move
    {
        Point place;
        vxEnrichedPostedMoveN::Types type;
        float feedRate; ///< 0 for a rapid move
    };

    /// The same three times.
    void Load(const std::vector<Move>& moves, const misc::vxAutoPointer<cadcam::vxTool>& tool)
    {
        // The three operations share this toolpath and differ only in their numbers 10, 20 and 30.
        // What their recordings have in common or not thus comes from their places in the
        // programme.
        const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
        for (const auto& [place, type, feedRate] : moves)
        {
            vxEnrichedPostedMove move(3);
            // Axes holds pointers to the members of Point, so axis 0 takes x, 1 takes y and 2
            // takes z. This has to agree with the order of the names X, Y and Z below.
            for (std::size_t axis = 0; axis < 3; ++axis)
                move.SetAxisValue(axis, place.*cadcam::Axes<Point>[axis]);
            move.SetMoveType(type);
            move.SetFeedRate(feedRate);
            move.SetRapid(feedRate == 0);
            toolpath->push_back(move);
        }
        Operations operations;
        for (const int number : {10, 20, 30})
            operations.emplace_back(misc::vxstring(),
                                    std::vector<misc::vxstring>{u"X", u"Y", u"Z"},
                                    vxRovanCADCAMInputOperation::Tools{cadcam::vxEnrichedTool(tool, u"tool", 7)},
                                    vxRovanCADCAMInputOperation::Transforms{},
                                    toolpath,
                                    u"Test",
                                    number);
        simulation.Load(operations);
    }

    // Asks for the same operations with each of the tools. Unlike the function above, it leaves a
    // failure to the test. It uses the settings of the fixture, so these have to be changed before
    // the call.
    [[nodiscard]] tpgraphic::ToolpathRecordings Record(const std::vector<misc::vxstring>& tools,
                                                       const std::vector<std::size_t>& operations)
    {
        std::vector<tpgraphic::RecordedTool> asked;
        for (const misc::vxstring& tool : tools)
        {
            asked.push_back({GetWorks(simulation).front().job, operations});
            // Only the name is replaced, so that an unknown tool is the one thing wrong with an
            // otherwise real job.
            asked.back().job.toolName = tool;
        }
        return RecordToolpaths(simulation.shell, asked, settings);
    }

    Simulation simulation{"mill3"};
    tpgraphic::vxToolpathGraphicIniParams settings;
};

// Two rapid moves at Z 0, one down to -40 at 200, and two cuts at 800 and 600. The tests below
// count on these five points and their feed rates.
const std::vector<MillTest::Move> wayIntoPart = {{{0, 0, 0}, vxEnrichedPostedMoveN::APPROACH_MOVE, 0},
                                                 {{30, 20, 0}, vxEnrichedPostedMoveN::APPROACH_MOVE, 0},
                                                 {{30, 20, -40}, vxEnrichedPostedMoveN::ENTRY_MACRO_MOVE, 200},
                                                 {{10, 20, -40}, vxEnrichedPostedMoveN::CONTOUR_MOVE, 800},
                                                 {{10, 10, -40}, vxEnrichedPostedMoveN::CONTOUR_MOVE, 600}};

TEST_F(MillTest, DrawsToolsFromTheirTipsOrCentres)
{
    using enum tpgraphic::ToolpathSettings::ToolpathPosition;
    constexpr float Radius = 4;
    const auto ball = misc::MakeAutoPointer<cadcam::vxSpherMill>(
        cadcam::MillBody{.diameter = 2 * Radius,
                         .fluteLength = 20,
                         .shoulderLength = 30,
                         .holder = cadcam::vxHolderDefinition(30, 30, measures::vxUnitsFactory::Metric),
                         .arbor = cadcam::vxArborDefinition(measures::vxUnitsFactory::Metric),
                         .units = measures::vxUnitsFactory::Metric});
    const auto insert = misc::MakeAutoPointer<cadcam::vxRoundTurningTool>(measures::vxUnitsFactory::Metric);
    // The centre of the ball is 4 above its tip, so an axis of 25 runs from 4 to 29 there. For the
    // round insert, the length stays 25 even when the radius is asked for. Its recording from the
    // centre isn't usable, but still has points at the tip.
    const struct
    {
        misc::vxAutoPointer<cadcam::vxTool> tool;
        tpgraphic::ToolpathSettings::ToolpathPosition position;
        bool isAsLongAsRadius;
        float start; ///< above the tip
        float end;
        bool isUsable;
    } cases[] = {
        {ball, ToolTip, false, 0, 25, true},
        {ball, ToolTip, true, 0, Radius, true},
        {ball, ToolCenter, false, Radius, Radius + 25, true},
        {insert, ToolTip, false, 0, 25, true},
        {insert, ToolTip, true, 0, 25, true}, // or nobody would see it
        {insert, ToolCenter, false, 0, 25, false},
    };
    for (const auto& each : cases)
    {
        // The tool comes with the programme, so each case has to load it again.
        Load(wayIntoPart, each.tool);
        settings.SetToolpathPosition(each.position);
        settings.SetToolAxisByRadius(each.isAsLongAsRadius);
        settings.SetToolAxisLength(25);
        const auto recorded = Record({u"tool"}, {0});
        ASSERT_EQ(recorded.failure, nullptr);
        const Recording& recording = recorded.recordings.front();
        EXPECT_EQ(recording.isUsable, each.isUsable);
        // The third point of the way: the height of 420 at the start and the programmed Z of -40
        // make 380.
        const Point tip = {30, 20, 420 - 40};
        const RecordedOperation& operation = recording.operations.front();
        ExpectNear(operation.points->at(2), tip + Point(0, 0, each.start), "point");
        ExpectNear(operation.toolEnds->at(2), tip + Point(0, 0, each.end), "end");
    }
}

TEST_F(MillTest, LeavesOutWhatItCannotRecord)
{
    Load(wayIntoPart, misc::MakeAutoPointer<cadcam::vxEndMill>());
    // The tool that fails comes first, to show that the next one is recorded all the same.
    const auto recorded = Record({u"unknown", u"tool"}, {0, 2});
    EXPECT_NE(recorded.failure, nullptr);
    // One digit for each operation of the programme. The unknown tool has none, and the other one
    // has 0 and 2, while operation 1, which wasn't asked for, still keeps its place.
    for (const auto& [recording, expected] : {std::pair(0, "000"), {1, "101"}})
    {
        std::string included;
        for (const RecordedOperation& operation : recorded.recordings[recording].operations)
            included += operation.isIncluded ? '1' : '0';
        EXPECT_EQ(included, expected);
    }
}

TEST_F(MillTest, MakesToolpathsWithTheKindsOfTheirMoves)
{
    Load(wayIntoPart, misc::MakeAutoPointer<cadcam::vxEndMill>());
    const auto recorded = Record({u"tool"}, {0, 2});
    const auto graphic = tpgraphic::MakeToolpathGraphic(recorded.recordings.front());
    // Operation 1 remains as a dummy, so that the indices are those of the programme. It adds no
    // points: two operations with five each make 10.
    ASSERT_EQ(graphic->GetOperationsVectorPtr()->size(), 3U);
    EXPECT_EQ(graphic->GetPointsCounter(), 10U);
    EXPECT_TRUE(graphic->GetOperationByIndex(1).IsDummy());

    for (const std::size_t index : {0U, 2U})
    {
        const auto& operation = graphic->GetOperationByIndex(index);
        EXPECT_TRUE(operation.IsOperationOK());
        // Index 0 has number 10 and index 2 has number 30, so a left out operation doesn't shift
        // the numbers.
        EXPECT_EQ(operation.GetOperationNumber(), 10 * (index + 1));
        // The way from a point to the next one belongs to the move that ends there.
        std::string kinds;
        // Each point gives a digit for the move type and one for the feed type of the way onwards.
        // 13 is the rapid approach to the second point, 22 the entry at a feed rate, and 72 a cut.
        for (std::size_t point = 0; point < wayIntoPart.size(); ++point)
            kinds += std::to_string(operation.GetMoveType(point)) +
                     std::to_string(static_cast<int>(operation.GetFeedType(point))) + " ";
        // The last point keeps the move type of the cut before it, which is 7. Its feed type is 1
        // in operation 0, which a dummy follows, and 2 in operation 2, with which the programme
        // ends.
        EXPECT_EQ(kinds, index == 0 ? "13 22 72 72 71 " : "13 22 72 72 72 ") << "nothing leads to the next operation";
    }

    const tpgraphic::ToolpathExtents extents = recorded.recordings.front().GetExtents();
    // The smallest and the largest feed rate. 600 lies between them, and the rapid moves with
    // their 0 don't count.
    EXPECT_EQ(extents.feedRates, (tpgraphic::ToolpathExtents::FeedRates{200, 800}));
    // The way begins at (0, 0, 420) and goes out to 30 in X, 20 in Y and down to 380, so the
    // corners come from different points.
    ExpectNear(extents.box.min, {0, 0, 380}, "minimum");
    ExpectNear(extents.box.max, {30, 20, 420}, "maximum");
}

} // namespace
