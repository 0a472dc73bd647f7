/*
 * Runs whole simulations of sample machines and compares the contacts told to the listener with a
 * fixed text or a separate calculation. The usual course is to switch checks on in the start-up
 * parameters, load a job that takes the spindle or a tool into something, and run, step or move by
 * hand inside TakeCollisions, which notes the move at which a contact is told. Around one and the
 * same crash the tests change metrics, tolerances, handlers and switches, and expect the contacts
 * to stay. Arcs are drawn at random, and RoundWork works out by itself whether the mill meets a
 * post.
 */
#include "Simulation.h"

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/vxMachineKinematicsProcessorPlugin.h>
#include <rovan/settings/tolerances.h>

#include <cadcam/posted/vxArcAttribute.h>

#include <misc/messages/codes.h>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/rovan/multistream/merge/StreamProgramme.h>
#include <tests/rovan/verification/stock/CutStock.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>
#include <tests/support/TemporaryFolder.h>

#include <cmath>
#include <fstream>
#include <limits>
#include <numbers>
#include <optional>
#include <random>
#include <sstream>

namespace
{

using tests::SampleJob;
using tests::Simulation;
using Metrics = rovan::SimulationMetrics::vxSimulationMetrics;

/// The second move of each operation takes the spindle 5 mm deep into the part. Its lower end is at Z + 440, the top of
/// the part at 105, that of the stock at 108.
const SampleJob crash = {
    "mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {0, 0, -340}, {0, 0, 0}}, {{100, 0, 0}, {0, 0, -340}, {0, 0, 0}}}};
// Moves are counted from 1 on through the operations, so the way down is move 2 in the first
// operation of three moves and move 5 in the second. The spindle's lower end is then at -340 + 440
// = 100, below both tops.
constexpr char CrashPlaces[] = "2 spindle/workpiece; 2 spindle/stock; 5 spindle/workpiece; 5 spindle/stock; ";

vxRovanStartUpParams WithChecks()
{
    vxRovanStartUpParams params;
    params.SetCollControlEnabled(true);
    return params;
}

/// At which moves something touches.
std::string TakeCollisions(Simulation& simulation, const std::function<void()>& work)
{
    std::string places;
    simulation.listener.react = [&](const std::string& words)
    {
        // The number is read while the listener is being called, so it is that of the move the
        // shell is at just then. The cut begins at the blank: "collision spindle/stock" at move 2
        // becomes "2 spindle/stock; ". Near misses and other words are left out.
        if (words.starts_with("collision"))
            places += std::to_string(simulation.GetNciNr()) + words.substr(words.find(' ')) + "; ";
    };
    work();
    // The handler refers to the local text, so it has to go before this function returns.
    simulation.listener.react = {};
    return places;
}

// Takes its tests through the three ways in which a run measures its progress, with the same
// contacts expected of each.
class CollisionsBy : public testing::TestWithParam<Metrics>
{
};

INSTANTIATE_TEST_SUITE_P(Metrics, CollisionsBy,
                         testing::Values(Metrics::MoveBased, Metrics::TimeBased, Metrics::LengthBased));

TEST_P(CollisionsBy, AreTheSameInEveryRunAndStep)
{
    Simulation simulation("mill3", WithChecks());
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Load(crash); }), "");
    simulation.shell.SetSimulationMetrics(GetParam());
    const auto run = [&]
    {
        // The speed changes from 0 to 8 once the run has been started, and the contacts must not
        // depend on that.
        simulation.shell.SetSimulationSpeed(0);
        simulation.shell.RunSimulation(true);
        simulation.shell.SetSimulationSpeed(8);
        simulation.Run();
    };
    EXPECT_EQ(TakeCollisions(simulation, run), CrashPlaces);
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.shell.RestartSimulation(); }), "");
    // After a restart the same contacts have to be told again, so none may be left out as known
    // from the first run.
    EXPECT_EQ(TakeCollisions(simulation, run), CrashPlaces);
    simulation.shell.RestartSimulation();
    const auto step = [&]
    {
        while (simulation.shell.IsNextMoveAvailable())
            simulation.shell.GoToNextMove();
    };
    EXPECT_EQ(TakeCollisions(simulation, step), CrashPlaces);
}

/// However many steps a move takes.
TEST_P(CollisionsBy, AreToldOnceInEachMove)
{
    Simulation simulation("mill3", WithChecks());
    simulation.Load({"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {0, 0, -340}, {20, 0, -340}}}});
    simulation.shell.SetSimulationMetrics(GetParam());
    simulation.shell.SetSimulationSpeed(GetParam() == Metrics::TimeBased ? 5 : -4);
    // The spindle gets into the part at the end of move 2 and stays at that depth throughout move
    // 3. Both pairs are told again in move 3, because it is another move, but not once more for
    // each step within it.
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }),
              "2 spindle/workpiece; 2 spindle/stock; 3 spindle/workpiece; 3 spindle/stock; ");
}

/// Of X and Z. The spindle touches the stock below -332, from X -90 to 90.
using Place = std::array<float, 2>;

/// @param count of moves, the last one maybe in part
void GoTo(Simulation& simulation, Metrics metrics, bool runs, double count)
{
    simulation.shell.SetSimulationMetrics(metrics);
    // Here the count is a share of the whole programme, from 0 to 1, which is why the caller
    // divides it: a halt after 1 of 2 moves is passed as 0.5.
    if (!runs)
        return simulation.shell.SetCurrentMoveBySimulationProgression(count);
    simulation.shell.SetSimulationSpeed(metrics == Metrics::TimeBased ? 0 : -4);
    const SimulationPosition& position = simulation.shell.GetPosition();
    // Move 1 is the place where the programme begins, so the first real way is move 2. With 0.9 of
    // it done the sum is 2 - 2 + 0.9 = 0.9. Single steps keep the run from going far beyond the
    // wanted place.
    while (double(position.move->GetNciNr()) - 2 + position.completion < count)
        simulation.Run(1);
    simulation.shell.GetSimulationController()->Pause();
}

void MoveByHand(Simulation& simulation, const Place& place, bool movesAxes)
{
    vxEnrichedPostedMove move(3);
    move.SetAxisValue(0, place[0]);
    move.SetAxisValue(2, place[1]);
    // One move takes X and Z to the place together, on a slanting way. Axis by axis the machine
    // goes round a corner instead: first along X at the old height, then along Z at the new X.
    if (!movesAxes)
        return simulation.shell.ApplyMove(move);
    simulation.shell.ApplyAxisValue(u"X", place[0], false);
    simulation.shell.ApplyAxisValue(u"Z", place[1], false);
}

/// Also when the programme has halted within a move, and where it goes on.
TEST(Collisions, AreThoseOfTheWayByHand)
{
    // In "over the part" the halt at 0.9 leaves the spindle at X 200 and Z -34. The straight way
    // from there to X -200 and Z -340 is still at about Z -256 over X -90, well above -332, so
    // nothing touches. In "through the part" the halt is at about Z -340, and the way across stays
    // at that height.
    const struct
    {
        const char* name;
        std::vector<Place> programme;
        double halt; ///< after so many moves
        std::vector<Place> byHand;
        bool touches;   ///< until the host has moved it
        bool touchesOn; ///< when the programme goes on
    } cases[] = {
        {"through the part", {{200, 0}, {200, -378}}, 0.9, {{-200, -340}}, true, true},
        {"over the part", {{200, -340}, {200, 0}}, 0.9, {{-200, -340}}, false, false},
        {"through the part later", {{200, -340}, {200, 0}}, 0.9, {{200, -340}, {-200, -340}}, true, false},
        {"up before the part", {{200, -340}, {-200, -340}}, 0.1, {{160, 0}}, false, true},
        {"up between moves", {{200, 0}, {200, -340}, {-200, -340}}, 1, {{200, 0}}, false, true},
        {"up behind the part", {{200, -340}, {-200, -340}}, 0.9, {{-160, 0}}, true, false},
    };
    for (const auto& [name, programme, halt, byHand, touches, touchesOn] : cases)
        for (const Metrics metrics : {Metrics::TimeBased, Metrics::LengthBased})
            for (const bool runs : {true, false})
                for (const int axes : {0, 1, 2, 3}) // a bit for each move by hand that is made axis by axis
                {
                    SCOPED_TRACE(testing::Message()
                                 << name << (metrics == Metrics::TimeBased ? " by time" : " by length")
                                 << (runs ? ", running, " : ", ") << axes);
                    vxRovanStartUpParams params = WithChecks();
                    vxRovanCollisionDetectionParameters checks;
                    checks.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
                    params.SetCollisionDetectionParameters(checks);
                    Simulation simulation("mill3", params);
                    SampleJob job = {"mill3", {u"X", u"Y", u"Z"}, {{}}};
                    for (const auto& [x, z] : programme)
                        job.operations[0].push_back({x, 0, z});
                    simulation.Load(job);
                    // The first place is where the programme begins, so there is one way fewer
                    // than places.
                    const double count = double(programme.size() - 1);
                    const auto lead = [&]
                    {
                        GoTo(simulation, metrics, runs, runs ? halt : halt / count);
                        // The lowest bit is for the first move by hand and the next one for the
                        // second. With axes = 2 the first is made in one go and the second axis by
                        // axis; where there is just one move by hand, 2 and 3 repeat 0 and 1.
                        for (int index = 0; const Place& place : byHand)
                            MoveByHand(simulation, place, (axes >> index++ & 1) != 0);
                    };
                    // The pair with the stock alone decides, since the limits that the cases are
                    // built on, Z -332 and X -90 to 90, are those of the stock.
                    const auto isTold = [&](const std::function<void()>& work)
                    { return TakeCollisions(simulation, work).find("spindle/stock") != std::string::npos; };
                    EXPECT_EQ(isTold(lead), touches);
                    // The programme takes up its own way again instead of making for its end
                    // directly. In "up before the part" it halts at X 160. Straight from there at
                    // Z 0 to X -200 and Z -340 the spindle would be at Z -66 over X 90 and -236
                    // over X -90, clear of the stock. The contact comes from going back down to Z
                    // -340 and across.
                    EXPECT_EQ(isTold([&] { GoTo(simulation, metrics, true, count); }), touchesOn);
                }
}

/// From one side of the part to the other.
TEST(Collisions, AreNotLookedForWhereTheHostLeadsTheMachineWithoutChecks)
{
    vxRovanStartUpParams params = WithChecks();
    vxRovanCollisionDetectionParameters checks;
    checks.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
    params.SetCollisionDetectionParameters(checks);
    Simulation simulation("mill3", params);
    simulation.Load({"mill3", {u"X", u"Y", u"Z"}, {{{200, 0, -340}, {200, 0, 0}}}});
    GoTo(simulation, Metrics::TimeBased, true, 0.9);
    simulation.shell.GetCollisionControl().SetCollisionChecking(false, false);
    MoveByHand(simulation, {-200, -340}, true);
    // From here on the place reached without checks is where the next way begins. What is looked
    // at is the rise from Z -340 to -300 at X -200, beside the stock, and not the crossing before
    // it.
    simulation.shell.GetCollisionControl().SetCollisionChecking(true, false);
    EXPECT_EQ(TakeCollisions(simulation, [&] { MoveByHand(simulation, {-200, -300}, true); }), "");
}

/// The machine's own make room for the whole job.
TEST(Collisions, AreThoseOfThePartsThatAreMounted)
{
    Simulation simulation("mill3", WithChecks());
    simulation.shell.SetEditMode(true);
    tests::AddObjects(
        *simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition(), "workpiece:plate stock:raw", u"first");
    simulation.shell.SetEditMode(false);
    auto operations = tests::MakeOperations(crash);
    // The second operation alone asks for the mounting, yet the run below expects no contact in
    // moves 1 to 3 either.
    operations.back().SetMountings({vxRovanOperationDefines::Mounting(u"workpiece_transform", u"first", false)});
    simulation.Load(operations);
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }), "");
    // Without mountings the machine's own parts are back. Their pairs are now told with the names
    // the other way round than in CrashPlaces, hence a text of its own.
    simulation.Load(crash);
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }),
              "2 workpiece/spindle; 2 stock/spindle; 5 workpiece/spindle; 5 stock/spindle; ");
}

/// With the tools of that operation, unless a changed one has no room where the way begins.
TEST(Collisions, AreAlsoThoseOnTheWayToAnOperation)
{
    // The tip of the usual tool is at Z + 420, so at this Z it is 50 high, below the top of the
    // vice.
    constexpr float Low = 50 - 420; // the vice is 70 high, and reaches from X -190 to 110
    const auto makeOperation = [](float x, std::uint32_t tool, float length)
    {
        auto operation = tests::MakeOperation({u"X", u"Y", u"Z"},
                                              {{{x, 0, Low + length}}, {{x, 0, 0}}, {{x, 0, Low + length}}},
                                              {cadcam::vxEnrichedTool(tests::MakeEndMill(10), u"tool", tool)});
        vxRovanCADCAMInputOperation::Transforms transforms(1, {u"tool_transform", {}});
        // The tool hangs lower by its extra length while Z stands higher by as much, so the tip
        // ends up 50 high in either case. The length matters where the way begins, at the last
        // place of the operation before.
        transforms.front().second(2, 3) = 420 - length;
        operation.SetTransforms(transforms);
        return operation;
    };
    const auto low = makeOperation(-230, 1, 0);
    // Ends high above everything at X -290 and Z 0. On the way from there to X 115 the tip of the
    // usual tool sinks from 420 to 50 and gets below 70 from about X 93 on, which is just enough
    // to meet the end of the vice at 110.
    const auto home = tests::MakeOperation({u"X", u"Y", u"Z"},
                                           {{{-230, 0, -200}}, {{-230, 0, -100}}, {{-290, 0, 0}}},
                                           {cadcam::vxEnrichedTool(tests::MakeEndMill(10), u"tool", 1)});
    // Move 4 is the way from the first operation to the second. From the low place at Z -370 the
    // tool that is 150 longer would begin with its tip at -370 + 270 = -100, below the table's top
    // at -30, so no contact is expected of that way. From home it begins at 270 and has room. At X
    // 80 the tool ends within the vice, so the moves up and down again tell it too.
    const struct
    {
        const char* name;
        vxRovanCADCAMInputOperation before;
        vxRovanCADCAMInputOperation next;
        std::string contacts;
    } cases[] = {
        {"the same tool", low, makeOperation(150, 1, 0), "4 tool/vice; "},
        {"another tool", low, makeOperation(150, 2, 0), "4 tool/vice; "},
        {"another tool from home", home, makeOperation(115, 2, 0), "4 tool/vice; "},
        {"a longer tool from home", home, makeOperation(115, 2, 150), "4 tool/vice; "},
        {"a longer tool, which would be in the table", low, makeOperation(150, 2, 150), ""},
        {"another tool in the vice", low, makeOperation(80, 2, 0), "4 tool/vice; 5 tool/vice; 6 tool/vice; "},
    };
    using Parameters = vxRovanCollisionDetectionParameters;
    for (const auto& [name, before, next, contacts] : cases)
        for (const auto mode : {Parameters::Dynamic, Parameters::Interpolated})
        {
            SCOPED_TRACE(name);
            vxRovanStartUpParams params = WithChecks();
            Parameters checks = params.GetCollisionDetectionParameters();
            checks.SetMode(mode);
            params.SetCollisionDetectionParameters(checks);
            Simulation simulation("mill3", params);
            simulation.Load({before, next});
            simulation.shell.GetCollisionControl().AddCollisionPairs({u"tool"}, {u"spindle"}); // which always touch
            const auto step = [&]
            {
                while (simulation.shell.IsNextMoveAvailable())
                    simulation.shell.GoToNextMove();
            };
            // The whole text has to be the same in steps and in a run, including the pair that
            // always touches. What follows filters it just for the comparison with the table of
            // cases.
            const std::string inSteps = TakeCollisions(simulation, step);
            simulation.shell.RestartSimulation();
            EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }), inSteps);
            std::string ofTool;
            std::istringstream places(inSteps);
            // Reading stops at blanks, so "4 tool/vice; " gives "4" and "tool/vice;" with its
            // semicolon. Steps on the way may tell the same contact at the same move many times,
            // and such repeats in a row count once.
            for (std::string number, pair; places >> number >> pair;)
                if (const std::string place = number + " " + pair + " ";
                    pair.starts_with("tool/") && pair != "tool/spindle;" && !ofTool.ends_with(place))
                    ofTool += place;
            EXPECT_EQ(ofTool, contacts);
        }
}

/// The cutter and the shank of another one come out of the vice, from which its holder isn't far in the end.
TEST(Collisions, AreNotToldAsNearMissesBesideAChangedToolWithoutRoom)
{
    constexpr float Length = 150;
    constexpr float Low = 50 - 420 + Length;
    vxRovanStartUpParams params = WithChecks();
    vxRovanCollisionDetectionParameters checks = params.GetCollisionDetectionParameters();
    checks.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
    checks.SetObjectComponentsCollisionDetailsComputingEnabled(true);
    params.SetCollisionDetectionParameters(checks);
    params.SetProximityDetectionEnabled(true);
    vxRovanProximityDetectionParameters distances;
    distances.SetThreshold(200);
    params.SetToolPartsSafetyDistances(distances);
    Simulation simulation("mill3", params);
    rovan::vxRovanMachDef& machine = *simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition();
    const auto other = tests::NewObject("tool", u"other");
    // The other tool hangs on the same carrier as the usual one, so it makes the same moves and is
    // given the same shift.
    const auto carrier = machine.GetKinematicObject(u"tool_transform");
    machine.AddObject(other, carrier, {});
    // The definition and the kinematics each hold their own objects, so the new one is added to
    // both.
    simulation.shell.GetKinematicsProcessor().AddObject(other, carrier);
    rovan::vxCollisionGroup others;
    others.AddName(u"other");
    rovan::vxCollisionGroup clamps;
    clamps.AddName(u"vice");
    machine.AddCollisionGroup(u"others", others, clamps, true);
    // The group was added after the control had taken the machine, so the control takes it again
    // to watch the new pair.
    simulation.shell.GetCollisionControl().TakeMachine(
        simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition());
    const auto makeOperation = [](float x, double diameter)
    {
        auto operation = tests::MakeOperation({u"X", u"Y", u"Z"},
                                              {{{x, 0, Low}}},
                                              {cadcam::vxEnrichedTool(tests::MakeEndMill(diameter), u"tool", 1),
                                               cadcam::vxEnrichedTool(tests::MakeEndMill(10, 3), u"other", 2)});
        vxRovanCADCAMInputOperation::Transforms transforms(1, {u"tool_transform", {}});
        transforms.front().second(2, 3) = 420 - Length;
        operation.SetTransforms(transforms);
        return operation;
    };
    // Between the operations the usual tool grows from 10 to 100 in diameter, while the other one
    // stays as it is. At X 300 the axis is 190 from the end of the vice at 110, within the
    // threshold of 200, so at the end a near miss would be at hand.
    simulation.Load({makeOperation(-130, 10), makeOperation(300, 100)}); // from the vice to beside it
    simulation.listener.Take();
    simulation.Run();
    const std::string heard = simulation.listener.Take();
    // The pair is told as a contact, because the other tool starts out within the vice, and must
    // not be told as near in addition.
    EXPECT_THAT(heard, testing::HasSubstr("collision other/vice"));
    EXPECT_THAT(heard, testing::Not(testing::HasSubstr("near other/vice")));
}

/// As a damaged file may have them. Checks wouldn't come to an end with them.
TEST(Collisions, AreThereWithTolerancesThatAreNoNumbers)
{
    const auto& list = vxRovanStartUpParams().List();
    for (const auto* const setting : {&list.targetTolerance, &list.targetOffset, &list.stlTolerance})
        for (const double value : {std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::infinity()})
        {
            vxRovanStartUpParams params = WithChecks();
            params.Set(*setting, value);
            Simulation simulation("mill3", params);
            // The parameters are taken twice, once when the simulation is made and once by the
            // finished shell, so both ways meet the odd value.
            ApplyStartUpParams(simulation.shell, params);
            simulation.Load(crash);
            EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }), CrashPlaces) << setting->key.ToAscii();
        }
}

TEST(Collisions, AreThereHoweverFarNearMissesReach)
{
    for (const double value : {std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::infinity()})
    {
        vxRovanStartUpParams params = WithChecks();
        params.SetProximityDetectionEnabled(true);
        vxRovanProximityDetectionParameters distances;
        // With NaN no comparison holds, and with infinity each finite distance is below the
        // threshold. TakeCollisions leaves near misses out, so the text to expect is that of the
        // plain crash.
        distances.SetThreshold(value);
        params.SetToolPartsSafetyDistances(distances);
        Simulation simulation("mill3", params);
        simulation.Load(crash);
        EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }), CrashPlaces) << value;
    }
}

/// Such a distance is as if nobody had chosen one. The tool comes to 3 mm above the table.
TEST(Collisions, AreNearAlsoWithDistancesThatAreNoNumbers)
{
    using Distances = vxRovanProximityDetectionParameters;
    constexpr double none = std::numeric_limits<double>::quiet_NaN();
    vxRovanStartUpParams params = WithChecks();
    params.SetProximityDetectionEnabled(true);
    Distances distances;
    // At Z -447 the tip is at -27, 3 above the table's top at -30. That is within the 5 that hold
    // when nothing is chosen, so the near miss below shows that NaN has given way to them.
    distances.SetThreshold(none);
    distances.SetToolHolderProximityThreshold(none);
    distances.SetToolArborProximityThreshold(none);
    distances.SetToolShaftProximityThreshold(0.3);
    params.SetToolPartsSafetyDistances(distances);
    Simulation simulation("mill3", params);
    simulation.Load({"mill3", {u"X", u"Y", u"Z"}, {{{0, 25, 0}, {0, 25, -447}}}});
    simulation.listener.Take();
    simulation.Run();
    EXPECT_THAT(simulation.listener.Take(), testing::HasSubstr("near tool/table"));

    const Distances found = simulation.shell.GetToolPartsSafetyDistances();
    // The two thresholds without a number are back at their usual values, while the one for the
    // shaft, which was a proper number, is kept.
    EXPECT_EQ(found.GetToolHolderProximityThreshold(), Distances().GetToolHolderProximityThreshold());
    EXPECT_EQ(found.GetToolArborProximityThreshold(), Distances().GetToolArborProximityThreshold());
    EXPECT_EQ(found.GetToolShaftProximityThreshold(), 0.3);
}

/// The user is told which part isn't looked after.
TEST(Collisions, AreThereBesideAShapeWithoutAPlace)
{
    Simulation simulation("mill3", WithChecks());
    const auto broken = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>());
    std::vector<cadcam::vxTPoint3d<float>> points = broken->GetPoints();
    // One corner without a number is enough to leave the whole shape without a place. The
    // triangles stay as they were, so the mesh still looks complete.
    points.front().x = std::numeric_limits<float>::quiet_NaN();
    broken->Replace(std::move(points), std::vector(broken->GetTriangles()), {});
    auto operations = tests::MakeOperations(crash);
    for (vxRovanCADCAMInputOperation& operation : operations)
        operation.SetMeshReplacements({{u"workpiece", broken}});
    simulation.Load(operations);
    // The pair with the stock is still told at both crashes, so the broken workpiece takes no
    // other part along with it.
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }), "2 spindle/stock; 5 spindle/stock; ");
    EXPECT_THAT(simulation.log.TakeLines(),
                testing::Contains(testing::HasSubstr("The object workpiece can't take part in collision checking.")));
}

/// By moves it goes on to the end of the one in which it stands.
TEST(Collisions, AreNotToldAgainInOtherMetrics)
{
    Simulation simulation("mill3", WithChecks());
    simulation.Load({"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {0, 0, -345}, {20, 0, -345}}}});
    simulation.shell.SetSimulationMetrics(Metrics::LengthBased);
    // The two ways are 345 and 20 long, 365 together. A share of 344 / 365 therefore halts in move
    // 2 at Z -344, one short of its end and already in the part.
    const auto stand = [&] { simulation.shell.SetCurrentMoveBySimulationProgression(344 / 365.0); };
    EXPECT_EQ(TakeCollisions(simulation, stand), "2 spindle/workpiece; 2 spindle/stock; ");
    EXPECT_NEAR(simulation.GetAxisValue(u"Z"), -344, 1e-3);
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.shell.SetSimulationMetrics(Metrics::MoveBased); }), "");
    EXPECT_EQ(simulation.GetAxisValue(u"Z"), -345);
}

/// Checks are held back there, and made up for.
TEST(Collisions, AreToldOnceWhereAProgrammeBegins)
{
    Simulation simulation("mill3", WithChecks());
    const auto begin = [&]
    {
        // The machine stands in the part from the first move on, so that contact needs no way that
        // leads to it. It has to be told once, whether the catching up or the run comes to it
        // first.
        simulation.Load({"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, -340}, {20, 0, -340}}}});
        simulation.shell.MakeCatchUp([] {});
        simulation.Run();
    };
    EXPECT_EQ(TakeCollisions(simulation, begin),
              "1 spindle/workpiece; 1 spindle/stock; 2 spindle/workpiece; 2 spindle/stock; ");
}

// The programme is loaded and run through while control is off, so the control can't have gathered
// anything from it by notifications of its own. Switched on later, it must find the contacts
// without another load.
TEST(Collisions, AreThereWhenTheHostSwitchesThemOnLater)
{
    Simulation simulation("mill3");
    simulation.shell.GetCollisionControl().SetCollisionControlEnabled(false);
    simulation.Load(crash);
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }), "");
    simulation.shell.RestartSimulation();
    simulation.shell.GetCollisionControl().SetCollisionControlEnabled(true);
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }), CrashPlaces);
}

/// Gives a part of the machine another mesh.
void Reshape(Simulation& simulation, const misc::vxstring& name, const rovan::mkdPolygonalGeometry::Mesh& mesh)
{
    // The mesh goes to the object in the kinematics processor's map, and the control is then told
    // by name that it has changed.
    rovan::vxRovanMachDef::GetObject<rovan::mkdPolygonalGeometry>(
        name, simulation.shell.GetKinematicsProcessor().GetObjectMap())
        ->SetMesh(mesh, {});
    simulation.shell.GetCollisionControl().RefreshObject(name);
}

/// What is told of the tool on its way along and through a post on the saddle, which Y moves.
std::string TakeToolEvents(vxRovanCollisionDetectionParameters::CollisionDetectionMode mode,
                           const SampleJob::Moves& moves, bool isInInches)
{
    // The moves are given in millimetres and divided for a programme in inches, which is loaded
    // with that unit. Both then describe the same lengths: -453 becomes about -17.83.
    constexpr float MillimetresInAnInch = 25.4F;
    SampleJob job = crash;
    job.operations = {moves};
    for (auto& move : job.operations[0])
        for (float& value : move)
            value /= isInInches ? MillimetresInAnInch : 1;

    vxRovanStartUpParams params = WithChecks();
    params.SetProximityDetectionEnabled(true);
    vxRovanCollisionDetectionParameters parameters;
    parameters.SetMode(mode);
    params.SetCollisionDetectionParameters(parameters);
    Simulation simulation("mill3", params);
    Reshape(simulation, u"saddle", tests::Block({10, 10, 10}, {-5, 58, 205}));
    simulation.shell.GetSettings().stlTolerance = 2; // contacts may be 4 deep
    const auto units = isInInches ? measures::vxUnitsFactory::Inch : measures::vxUnitsFactory::Metric;
    // The unit has to be handed over, so the shell loads the operations directly, and the signal
    // for the loaded tool path is sent here as well.
    simulation.shell.LoadOperations(MakeOperations(job), units, {}, nullptr);
    simulation.shell.BroadcastToolPathLoadedSignal(nullptr);
    std::vector<std::pair<std::string, int>> heard; // and how often in a row
    simulation.listener.react = [&](const std::string& words)
    {
        // The words end with the pair, so this takes in contacts and near misses alike, and drops
        // what is told of other parts.
        if (!words.ends_with("tool/table") && !words.ends_with("tool/saddle"))
            return;
        const std::string line = std::to_string(simulation.GetNciNr()) + " " + words;
        // The same words at the same move are counted instead of repeated. When a near miss turns
        // into a contact a new entry begins, so the order of events stays visible.
        if (heard.empty() || heard.back().first != line)
            heard.emplace_back(line, 0);
        ++heard.back().second;
    };
    simulation.Run();
    simulation.listener.react = {};
    std::string text;
    for (const auto& [line, count] : heard)
        text += line + (count > 1 ? " * " + std::to_string(count) : "") + "; ";
    return text;
}

/// Tolerances and distances keep their length, also those between the places on the way, each of which tells what
/// touches there. The tip of the tool is at Z + 420, the top of the table at -30, beside its middle slot.
TEST(Collisions, AreTheSameInInches)
{
    using Parameters = vxRovanCollisionDetectionParameters;
    // In the discrete case the tip is 7 above the table at Z -443, which is too far to be told. At
    // -447 it is 3 above it and near. At -453 it is 3 deep, which still passes as near since
    // contacts may be 4 deep, and at -456 it is 6 deep and collides.
    const struct
    {
        Parameters::CollisionDetectionMode mode;
        SampleJob::Moves moves;
        const char* expected;
    } cases[] = {
        {Parameters::Discrete,
         {{0, 25, 0}, {0, 25, -443}, {0, 25, -447}, {0, 25, -453}, {0, 25, -456}},
         "3 near tool/table; 4 near tool/table; 5 collision tool/table; "},
        {Parameters::Interpolated,
         {{0, 25, 0}, {0, 25, -220}, {0, 125, -220}},
         "3 near tool/saddle * 8; 3 collision tool/saddle * 13; 3 near tool/saddle * 8; "},
    };
    // The post is told at 8 + 13 + 8 = 29 places in a row, before, in and behind it. A step,
    // tolerance or distance that wasn't converted for inches would change these counts.
    for (const auto& [mode, moves, expected] : cases)
        for (const bool isInInches : {false, true})
            EXPECT_EQ(TakeToolEvents(mode, moves, isInInches), expected) << isInInches;
}

TEST(Collisions, AreThereAfterAFailedLoad)
{
    Simulation simulation("mill3", WithChecks());
    SampleJob wrong = crash;
    // The place without a number is the very last one, so everything before it has been in order
    // when the load fails.
    wrong.operations.back().back() = {0, std::numeric_limits<float>::quiet_NaN(), 0};
    EXPECT_THAT([&] { simulation.Load(wrong); }, tests::Raises(codes::CantSetOperation));
    EXPECT_THAT([&] { simulation.Load(vxRovanOperationsProgramme::Operations{}); },
                tests::Raises(codes::NoOperationDefined));
    simulation.listener.react = [](const std::string& words)
    {
        // The load gives the handler's exception to the caller as one with its own code,
        // CantSetOperation.
        if (words == "operation")
            throw misc::vxException(0, u"no");
    };
    EXPECT_THAT([&] { simulation.Load(crash); }, tests::Raises(codes::CantSetOperation));
    // Without this the same handler would let the next load fail too. That load has to work on the
    // simulation that has gone through all three failures.
    simulation.listener.react = {};

    simulation.Load(crash);
    EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }), CrashPlaces);
}

/// A host that switches checks off for a while gives back what it has found, wherever that was.
TEST(Collisions, AreThereWhateverTheHostSwitchesWithinNotifications)
{
    // Goes through a load, a jump to the last move and a restart, to give the listener
    // notifications from quite different situations.
    const auto work = [](Simulation& simulation)
    {
        simulation.Load(crash);
        simulation.shell.GetWalk().SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(6));
        simulation.shell.RestartSimulation();
    };
    // Each entry switches something at once and returns the work that puts it back, which is done
    // much later, after the notification has ended.
    const struct
    {
        const char* name;
        std::function<std::function<void()>(vxRovanShellCollisionControl&)> switchOff;
    } switches[] = {
        {"checking",
         [](auto& checks)
         {
             // The capture switches checking off when the inner function is made, and keeps what
             // was set before. That may itself be a passing state, for the shell holds checks back
             // while it jumps. Giving it back later must not leave checking off for good.
             return [&checks, before = checks.SetCollisionChecking(false, false)]
             { checks.SetCollisionChecking(before, false); };
         }},
        {"control",
         [](auto& checks)
         {
             const bool before = checks.IsCollisionControlEnabled();
             checks.SetCollisionControlEnabled(false);
             return [&checks, before] { checks.SetCollisionControlEnabled(before); };
         }},
        {"control on again at once",
         [](auto& checks)
         {
             // There is nothing to give back here. The empty function is returned because the
             // caller calls it in any case.
             checks.SetCollisionControlEnabled(false);
             checks.SetCollisionControlEnabled(true);
             return [] {};
         }},
    };
    // The number of notifications isn't known beforehand. It starts as 1, and each round sets it
    // to what the listener has heard, so the loop goes on until the switch has been tried in each
    // of them. With 9 heard, the places are 0 to 8.
    for (const auto& [name, switchOff] : switches)
        for (int place = 0, count = 1; place < count; ++place)
        {
            SCOPED_TRACE(std::string(name) + " in notification " + std::to_string(place));
            Simulation simulation("mill3", WithChecks());
            std::function<void()> giveBack;
            int heard = 0;
            simulation.listener.react = [&](const std::string&)
            {
                if (heard++ == place)
                    giveBack = switchOff(simulation.shell.GetCollisionControl());
            };
            work(simulation);
            count = heard;
            simulation.listener.react = {};
            giveBack();
            EXPECT_EQ(TakeCollisions(simulation, [&] { simulation.Run(); }), CrashPlaces);
        }
}

/// Where there is no further operation, the simulation goes to the first or the last move instead.
TEST(Collisions, AreThereWhereverTheHostGoes)
{
    Simulation simulation("mill3", WithChecks());
    // The first and the last move are the ones in the part, and those between are clear of it, so
    // a contact shows that the simulation has come to one end or the other.
    simulation.Load({"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, -340}, {0, 0, 0}, {50, 0, 0}, {0, 0, -340}}}});
    simulation.shell.GoToNextMove();
    simulation.listener.Take();
    simulation.shell.GoToNextOperation();
    EXPECT_EQ(simulation.listener.Take(), "collision spindle/workpiece, collision spindle/stock, move");
    // Two steps back from move 4 lead to move 2 at Z 0, away from the part, so the contact told
    // next belongs to the first move.
    simulation.shell.GoNStepsBk(2);
    simulation.listener.Take();
    simulation.shell.GoToPrevOperation();
    EXPECT_EQ(simulation.listener.Take(), "collision spindle/workpiece, collision spindle/stock, move");
}

/// While the simulation jumps, it looks at nothing. What a handler asks for then is another matter.
TEST(Collisions, AreThereWhereHandlersStep)
{
    SampleJob job = crash;
    job.operations.back().front() = {400, 0, 0}; // too far
    for (const char* const jump : {"to the end", "to the start"})
    {
        SCOPED_TRACE(jump);
        Simulation simulation("mill3", WithChecks());
        simulation.Load(job);
        // Move 3 is the last one of its operation, so the jump to the end has to enter the next
        // operation and tells the listener of it. That is where the handler comes in.
        simulation.shell.GetWalk().SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(3));
        simulation.listener.Take();
        bool hasStepped = false;
        simulation.listener.react = [&](const std::string& words)
        {
            if (words != "operation" && words != "restarted")
                return;
            // The steps made by the handler notify the listener as well. The flag is set before
            // they begin, so the handler doesn't call itself over and over.
            if (std::exchange(hasStepped, true))
                return;
            const auto& programme = *simulation.shell.GetProgramme();
            // Goes to move 4, whose X of 400 is beyond the limit, and steps on to move 5, which
            // goes into the part. Both have to be told although the jump around them is silent.
            simulation.shell.GetWalk().SetCurrentMove(programme.GetMoveByNciNumber(4));
            simulation.shell.GoToNextMove();
        };
        // The names are plain character pointers, so one side becomes a view: the letters are
        // compared and not the addresses.
        if (jump == std::string_view("to the end"))
            simulation.shell.GetWalk().SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(6));
        else
            simulation.shell.RestartSimulation();
        const std::string heard = simulation.listener.Take();
        EXPECT_NE(heard.find("limit of X"), std::string::npos) << heard;
        EXPECT_NE(heard.find("collision spindle/workpiece"), std::string::npos) << heard;
    }
}

/// The machine refuses a move of the host, and goes on from where it was.
TEST(Collisions, AreThereAfterAMoveThatIsNone)
{
    vxRovanStartUpParams params = WithChecks();
    vxRovanCollisionDetectionParameters parameters;
    parameters.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
    params.SetCollisionDetectionParameters(parameters);
    std::string expected;
    // The order matters: the first round, with a proper place, yields the text that the second
    // one, with the refused move, is compared with.
    for (const float x : {0.0F, std::numeric_limits<float>::quiet_NaN()})
    {
        Simulation simulation("trunnion5", params);
        simulation.Load({"trunnion5",
                         {u"X", u"Y", u"Z", u"A", u"C"},
                         {{{0, 0, 0, 0, 0}, {0, 0, -300, -100, 90}, {0, 0, -420, -100, 180}}}});
        vxEnrichedPostedMove move(5);
        move.SetAxisValue(0, x);
        if (std::isnan(x))
            EXPECT_THROW(simulation.shell.ApplyMove(move), misc::vxException);
        else
            simulation.shell.ApplyMove(move);
        // Drops what the host's move has told, so that the two rounds are compared by the
        // programme's moves alone.
        simulation.listener.Take();
        simulation.shell.GoToNextMove();
        simulation.shell.GoToNextMove();
        const std::string heard = simulation.listener.Take();
        EXPECT_NE(heard.find("collision ram/disc"), std::string::npos) << heard;
        // The exchange stores the new text and returns the one before it. In the first round that
        // is the empty text, in the second that of the first round, which has to equal what was
        // heard now.
        EXPECT_EQ(std::exchange(expected, heard), std::isnan(x) ? heard : "");
    }
}

/// The first move of an operation is looked at even when somebody who hears of the operation fails.
TEST(Collisions, AreThereWhenAHandlerFailsAtAnOperation)
{
    SampleJob job = crash;
    // The second operation begins in the part, so the contact belongs to move 4, the very move at
    // which the handler throws.
    job.operations.back().front() = {0, 0, -340};
    Simulation simulation("mill3", WithChecks());
    simulation.Load(job);
    simulation.shell.GetWalk().SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(3));
    simulation.listener.Take();
    simulation.listener.react = [](const std::string& words)
    {
        if (words == "operation")
            throw misc::vxException(0, u"no");
    };
    EXPECT_THROW(simulation.shell.GoToNextMove(), misc::vxException);
    // The contacts come after the word at which the handler failed, so the look at the place is
    // made even while the exception is on its way to the caller.
    EXPECT_EQ(simulation.listener.Take(), "tools, operation, collision spindle/workpiece, collision spindle/stock");
}

using Point = cadcam::vxTPoint3d<double>;

/// An upright mill goes round over the part, which may turn meanwhile, and a small post stands somewhere.
struct RoundWork
{
    Point centre;
    int normal = 2; ///< the coordinate across the arc's plane
    double radius = 0;
    double start = 0; ///< in radians, as the next
    double angle = 0;
    double rise = 0;
    double turn = 0; ///< of the table, in degrees
    int pieceCount = 1;
    Point post;

    static constexpr double MillRadius = 5;
    static constexpr double MillLength = 200;

    [[nodiscard]] Point GetTip(double part) const
    {
        // Part runs from 0 at the beginning of the arc to 1 at its end. With radius 10, start 0
        // and an angle of pi, half of the way leads to 0, 10 and half the rise in the arc's own
        // coordinates.
        const double along = start + part * angle;
        const std::array<double, 3> way = {radius * std::cos(along), radius * std::sin(along), part * rise};
        // Exchanges the coordinates in a circle, which keeps the sense of rotation. The third
        // value, the rise, lands on the normal: with normal 0 the result is rise, cosine, sine,
        // with normal 1 sine, rise, cosine, and with 2 nothing changes.
        const auto get = [&](int coordinate) { return way.at((coordinate + 2 - normal) % 3); };
        return centre + Point{get(0), get(1), get(2)};
    }

    /// How deep the middle of the post gets into the mill; below 0 it stays at least as far away.
    [[nodiscard]] double GetDepth() const
    {
        // Looks at 2001 places on the way. On the largest circle of radius 50 they are 314 / 2000,
        // about 0.16, apart, which is fine enough beside the distances that MakeRoundWork asks
        // for.
        constexpr int Count = 2000;
        double depth = -1000;
        for (int i = 0; i <= Count; ++i)
        {
            const Point way = post - GetTip(double(i) / Count);
            // The mill stands upright with its tip below, so the depth is the smallest distance to
            // its side, its tip and its upper end. A post 3 beside the axis and 10 above the tip
            // gives min(2, 10, 190) = 2. The greatest depth on the way counts.
            depth = std::max(depth, std::min({MillRadius - std::hypot(way.x, way.y), way.z, MillLength - way.z}));
        }
        return depth;
    }

    [[nodiscard]] vxEnrichedPostedMove MakeMove(const std::string_view machine, int piece) const
    {
        const double part = double(piece) / pieceCount;
        const Point tip = GetTip(part);
        // The tip is given as seen from the part. When the table has turned by C, X and Y are
        // turned the other way so that the mill keeps to the arc on the turning part. With C at 90
        // a tip at 10, 0 needs X 0 and Y -10.
        const double turned = -part * turn * std::numbers::pi / 180;
        const std::vector<double> values = machine == "mill3"
                                               ? std::vector{tip.x, tip.y, tip.z - 420}
                                               : std::vector{std::cos(turned) * tip.x - std::sin(turned) * tip.y,
                                                             std::sin(turned) * tip.x + std::cos(turned) * tip.y,
                                                             tip.z - 490,
                                                             0.0,
                                                             part * turn};
        vxEnrichedPostedMove move(values.size());
        for (std::size_t axis = 0; axis < values.size(); ++axis)
            move.SetAxisValue(axis, static_cast<float>(values[axis]));
        move.SetTime(piece == 0 ? 0.0F : 1.0F);
        // Piece 0 is the place where the arc begins. No way leads to it, so it takes no time and
        // has no arc.
        if (piece == 0)
            return move;
        const auto arc = misc::MakeAutoPointer<vxArcAttribute>();
        arc->SetCenter(cadcam::vxTPoint3d<float>(centre));
        arc->SetAxis({normal == 0 ? 1.0F : 0, normal == 1 ? 1.0F : 0, normal == 2 ? 1.0F : 0});
        // All pieces but the last are marked as sub moves, on the arc as well as on the move, so
        // that they count as parts of one arc. The centre and axis are the same for each of them.
        arc->SetSubMove(piece != pieceCount);
        move.SetSubMove(piece != pieceCount);
        move.AddAttribute(arc);
        return move;
    }
};

RoundWork MakeRoundWork(std::mt19937& random, bool turns)
{
    // All values come from one generator with a fixed start. Drawing one more or one fewer here
    // changes this work and those of the rounds after it.
    const auto choose = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
    RoundWork work;
    work.centre = {choose(-40, 40), choose(-40, 40), choose(200, 260)};
    // With a turning table the arc lies flat, so its plane stays the same while C turns the part.
    work.normal = turns ? 2 : static_cast<int>(random() % 3);
    work.radius = choose(5, 50);
    work.start = choose(0, 2 * std::numbers::pi);
    // A third of the arcs are full circles. Without a rise these end where they begin, so in a
    // single piece the places at both ends say nothing of the way, and the arc alone does.
    work.angle = random() % 3 == 0 ? 2 * std::numbers::pi : choose(0.2, 6);
    work.rise = random() % 2 == 0 ? 0 : choose(-20, 20);
    work.turn = turns ? choose(-170, 170) : 0;
    work.pieceCount = static_cast<int>(random() % 3) + 1;
    // Draws posts near the way until one is clearly hit or clearly missed. GetDepth knows just the
    // middle of the post, whose corners are up to 1.73 away from it, so a depth between -2.5 and 1
    // is drawn again.
    const bool isHit = random() % 2 == 0;
    do
        work.post = work.GetTip(choose(0, 1)) + Point{choose(-30, 30), choose(-30, 30), choose(1, 30)};
    while (isHit ? work.GetDepth() < 1 : work.GetDepth() > -2.5); // in between, its size counts
    return work;
}

/// Another channel makes moves that take these times, each in an operation of its own.
vxRovanOperationsProgramme MakeStreams(const vxRovanCADCAMInputOperation& milling, const std::vector<float>& times)
{
    vxRovanOperationsProgramme::Operations operations = {milling};
    std::list<std::int32_t> numbers;
    for (const float time : times)
    {
        // The numbers begin at 20, apart from the 10 of the milling operation, so that the streams
        // below can name their operations without a clash.
        numbers.push_back(20 + static_cast<std::int32_t>(numbers.size()));
        // A goes from 0 to 0: the other channel takes time but moves nothing. It can divide the
        // arc and can't cause contacts itself.
        operations.push_back(tests::MakeStreamOperation(numbers.back(), {u"A"}, {{0, {0}}, {time, {0}}}));
    }
    return tests::MakeStreamProgramme(operations, {{1, {10}}, {2, numbers}});
}

/// @param metrics nothing when the host applies the moves itself
/// @param otherTimes of the moves of another stream; without any, there is none
/// @param stopsOver has the host take hold of the machine before the first move and within it
std::string FindPost(const RoundWork& work, const std::string& machine,
                     vxRovanCollisionDetectionParameters::CollisionDetectionMode mode, std::optional<Metrics> metrics,
                     const std::vector<float>& otherTimes = {}, bool stopsOver = false)
{
    vxRovanStartUpParams params = WithChecks();
    vxRovanCollisionDetectionParameters parameters;
    parameters.SetMode(mode);
    parameters.SetInterpolatedCheckingParameters({1, 3});
    params.SetCollisionDetectionParameters(parameters);
    Simulation simulation(machine, params);
    const double height = machine == "mill3" ? 0 : -10; // of the part on the table
    // The post takes the place of the vice or the chuck, so their usual shapes can't touch the
    // mill and it is the one thing of that name to be met. It is a cube of 2 with the chosen point
    // in its middle.
    Reshape(simulation,
            machine == "mill3" ? u"vice" : u"chuck",
            tests::Block({2, 2, 2}, cadcam::vxTPoint3d<float>(work.post - Point{1, 1, 1 + height})));

    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    // When the host makes the moves itself, just the beginning of the arc is loaded, and the
    // pieces from 1 on come from applyMoves.
    for (int piece = 0; piece <= (metrics ? work.pieceCount : 0); ++piece)
        toolpath->push_back(work.MakeMove(machine, piece));
    // The mill has the same radius and length as in GetDepth, or else the calculation and the
    // simulation would speak of different tools.
    const auto tool = tests::MakeEndMill(2 * RoundWork::MillRadius, RoundWork::MillLength);
    const std::vector<misc::vxstring> axes = {u"X", u"Y", u"Z", u"A", u"C"};
    const vxRovanCADCAMInputOperation milling(
        {},
        {axes.begin(), axes.begin() + (machine == "mill3" ? 3 : 5)},
        vxRovanCADCAMInputOperation::Tools{cadcam::vxEnrichedTool(tool, u"tool", 1)},
        {},
        toolpath,
        u"Test",
        10);
    if (otherTimes.empty())
        simulation.Load({milling});
    else
        simulation.shell.LoadOperationsProgramme(MakeStreams(milling, otherTimes), nullptr, {}, false);
    const auto applyMoves = [&]
    {
        for (int piece = 1; piece <= work.pieceCount; ++piece)
            simulation.shell.ApplyMove(work.MakeMove(machine, piece));
    };
    if (!metrics)
        return TakeCollisions(simulation, applyMoves);
    simulation.shell.SetSimulationMetrics(*metrics);
    simulation.shell.SetSimulationSpeed(4);
    const auto stopOver = [&]
    {
        simulation.shell.ApplyMove(work.MakeMove(machine, 0));
        // By time or length ten steps leave the machine within the arc. By moves a step goes to
        // the end of a move, so there the hold is taken before the first one.
        if (metrics != Metrics::MoveBased)
            simulation.Run(10);
        simulation.shell.GetSimulationController()->Pause();
        simulation.shell.GetSettings().isInAutomaticMode = false;
        // X is set to the value it already has. The host has then taken hold of the machine
        // without moving it, and the rest of the arc has to be looked at as if nothing had
        // happened.
        simulation.shell.ApplyAxisValue(u"X", simulation.GetAxisValue(u"X"), true);
        simulation.shell.GetSettings().isInAutomaticMode = true;
        simulation.Run();
    };
    if (stopsOver)
        return TakeCollisions(simulation, stopOver);
    return TakeCollisions(simulation, [&] { simulation.Run(); });
}

/// A post on a half circle is found, one in its middle isn't, wherever the arc lies and whatever turns.
TEST(Collisions, AreThoseOfTheArc)
{
    using Parameters = vxRovanCollisionDetectionParameters;
    std::mt19937 random{5}; // NOLINT: the same in each run
    for (int round = 0; round < 12; ++round)
    {
        // Odd rounds turn the part on the machine with rotary axes, even ones keep it still on the
        // mill.
        const bool turns = round % 2 == 1;
        const RoundWork work = MakeRoundWork(random, turns);
        for (const auto mode : {Parameters::Dynamic, Parameters::Interpolated})
            for (const Metrics metrics : {Metrics::MoveBased, Metrics::TimeBased, Metrics::LengthBased})
            {
                SCOPED_TRACE(testing::Message()
                             << "round " << round << ", mode " << mode << ", metrics " << static_cast<int>(metrics));
                for (const bool stopsOver : {false, true})
                {
                    const std::string found =
                        FindPost(work, turns ? "trunnion5" : "mill3", mode, metrics, {}, stopsOver);
                    // The blank before the name belongs to the number in front, as in "2
                    // tool/vice; ". By the way posts are drawn the depth is at least 1 or at most
                    // -2.5, so the comparison with 0 is never a close one.
                    EXPECT_EQ(found.find(" tool/") != std::string::npos, work.GetDepth() > 0) << stopsOver << found;
                }
            }
        // Without metrics the host applies the pieces itself, so there is no run that could place
        // steps on the arc. This is asked of the dynamic mode alone.
        const std::string found = FindPost(work, turns ? "trunnion5" : "mill3", Parameters::Dynamic, {});
        EXPECT_EQ(found.find(" tool/") != std::string::npos, work.GetDepth() > 0) << "round " << round << ": " << found;
    }
}

void LoadMachineInInches(Simulation& simulation)
{
    const tests::TemporaryFolder folder;
    const std::string file = (folder.Path() / "inch.xml").string();
    // The stream is a temporary and closes at the end of this statement, so the file is complete
    // before it is read. The folder lasts until the machine has been loaded.
    std::ofstream(file) << R"(<?xml version="1.0"?>
<machine_definition><machine_data name="Mill" version="1.8" units="inch" controller=""/></machine_definition>)";
    vxIMachineStream stream(misc::vxstring(file.c_str()));
    vxRovanProcLoadMachineDefinition loading(stream);
    simulation.shell.LoadMachineDefinition(loading);
}

/// Unless the host has chosen steps, they are a millimetre long: an inch would hide a clamp.
TEST(Collisions, AreLookedForAsOftenOnMachinesInInches)
{
    Simulation simulation("mill3");
    EXPECT_NEAR(simulation.shell.GetStepsOnTheWay().GetMaxDistance(), 1, 1e-6);
    // The machine changes its unit after the simulation has been made, so the length of the steps
    // has to follow the machine and can't be settled once at the start.
    LoadMachineInInches(simulation);
    EXPECT_NEAR(simulation.shell.GetStepsOnTheWay().GetMaxDistance(), 1 / 25.4, 1e-6);
}

/// A tenth of an inch would hide contacts.
TEST(Collisions, CountFromTheSameDepthOnMachinesInInches)
{
    Simulation simulation("mill3", WithChecks());
    // The usual value counts as not chosen: it stands for 0.1 mm and is converted for a machine in
    // inches. The tolerance of collisions follows it.
    simulation.shell.GetSettings().targetTolerance = UsualTargetTolerance;
    EXPECT_EQ(simulation.shell.GetTolerances().target, 0.1);
    LoadMachineInInches(simulation);
    EXPECT_NEAR(simulation.shell.GetTolerances().target, 0.1 / 25.4, 1e-9);
    EXPECT_NEAR(simulation.shell.GetTolerances().collision, 0.1 / 25.4, 1e-9);
    // Any other value is the host's choice and is taken as it is, in the unit of the machine.
    simulation.shell.GetSettings().targetTolerance = 0.01; // chosen in inches
    EXPECT_EQ(simulation.shell.GetTolerances().target, 0.01);
}

/// What the host has chosen is in the unit of the machine, all else in millimetres.
TEST(Collisions, AreNearAtTheSameDistanceOnMachinesInInches)
{
    using Distances = vxRovanProximityDetectionParameters;
    using Lengths = std::array<double, 4>;
    // A general distance of 0.3 is in inches, 7.62 mm, and leaves those of the tool's parts at
    // their usual millimetres. Choosing one part of the tool makes the three of them count as
    // chosen: the 0.5 and 0.2 of the others are then inches too, 12.7 and 5.08 mm, while the
    // general one stays at 5 mm.
    const struct
    {
        const char* name;
        std::function<void(Distances&)> choose;
        Lengths millimetres;
    } cases[] = {{"nothing", [](Distances&) {}, {5, 2, 0.5, 0.2}},
                 {"all", [](Distances& distances) { distances.SetThreshold(0.3); }, {0.3 * 25.4, 2, 0.5, 0.2}},
                 {"a part of the tool",
                  [](Distances& distances) { distances.SetToolHolderProximityThreshold(0.1); },
                  {5, 0.1 * 25.4, 0.5 * 25.4, 0.2 * 25.4}}};
    for (const auto& [name, choose, millimetres] : cases)
    {
        vxRovanStartUpParams params = WithChecks();
        Distances distances;
        choose(distances);
        params.SetToolPartsSafetyDistances(distances);
        Simulation simulation("mill3", params);
        LoadMachineInInches(simulation);
        const Distances found = simulation.shell.GetToolPartsSafetyDistances();
        const Lengths inches = {found.GetThreshold(),
                                found.GetToolHolderProximityThreshold(),
                                found.GetToolArborProximityThreshold(),
                                found.GetToolShaftProximityThreshold()};
        for (std::size_t i = 0; i < inches.size(); ++i)
            EXPECT_NEAR(inches[i] * 25.4, millimetres[i], 1e-6) << name << ", " << i;
    }
}

/// Another channel ends its moves first, meanwhile or later, and so divides the arc.
TEST(Collisions, AreThoseOfTheArcBesideAnotherChannel)
{
    using Parameters = vxRovanCollisionDetectionParameters;
    std::mt19937 random{25}; // NOLINT: the same in each run
    for (int round = 0; round < 6; ++round)
    {
        const RoundWork work = MakeRoundWork(random, round % 2 == 1);
        // Each piece of the arc takes a time of 1, and there are up to three. The single move of 5
        // outlasts them, and that of 0.4 ends within the first piece. The six moves end at 0.1,
        // 0.23, 0.73, 1.43, 1.63 and 2.73, so even an arc in one piece is divided three times.
        for (const std::vector<float>& times : {std::vector{5.0F}, {0.4F}, {0.1F, 0.13F, 0.5F, 0.7F, 0.2F, 1.1F}})
            for (const Metrics metrics : {Metrics::MoveBased, Metrics::TimeBased, Metrics::LengthBased})
            {
                SCOPED_TRACE(testing::Message() << "round " << round << ", " << times.size() << " other moves, metrics "
                                                << static_cast<int>(metrics));
                const std::string found = FindPost(work, "trunnion5", Parameters::Dynamic, metrics, times);
                EXPECT_EQ(found.find(" tool/") != std::string::npos, work.GetDepth() > 0) << found;
            }
    }
}

/// The sub spindle goes through a post at the main one, and no tool moves along its part.
TEST(Collisions, AreFoundOnTheWayOfAnyAxis)
{
    using Parameters = vxRovanCollisionDetectionParameters;
    // The places are X, Z and Z2. Z2 takes the block on the sub spindle from 700 to 100, through
    // the one at 400 to 420 on the main spindle. Both ends are clear, and X and Z stand still.
    const std::vector<std::vector<float>> moves = {{0, 300, 0}, {0, 300, -600}};
    for (const auto mode : {Parameters::Dynamic, Parameters::Interpolated})
        for (const bool isNextOperation : {false, true})
        {
            SCOPED_TRACE(testing::Message() << "mode " << mode << (isNextOperation ? ", to the next operation" : ""));
            vxRovanStartUpParams params = WithChecks();
            Parameters parameters;
            parameters.SetMode(mode);
            params.SetCollisionDetectionParameters(parameters);
            Simulation simulation("millturn", params);
            Reshape(simulation, u"main_chuck", tests::Block({20, 20, 20}, {-10, -10, 400}));
            Reshape(simulation, u"sub_chuck", tests::Block({20, 20, 20}, {-10, -10, 700}));
            SampleJob job = {"millturn", {u"X", u"Z", u"Z2"}, {moves}};
            // With each place in an operation of its own, the same way leads from one operation to
            // the next. Moves are counted on, so the contact belongs to move 2 in either case.
            if (isNextOperation)
                job.operations = {{moves.front()}, {moves.back()}};
            simulation.Load(job);
            const std::string found = TakeCollisions(simulation, [&] { simulation.Run(); });
            EXPECT_NE(found.find("2 main_chuck/sub_chuck; "), std::string::npos) << found;
        }
}

/// The moves of the samples are meant to be safe.
TEST(Collisions, DoNotHappenInSampleJobs)
{
    for (const SampleJob& job : tests::sampleJobs)
    {
        SCOPED_TRACE(job.machine);
        Simulation simulation(job.machine, WithChecks());
        // The load is part of what is listened to, so a sample that begins in a contact would show
        // up as well.
        const auto work = [&]
        {
            simulation.Load(job);
            simulation.Run();
        };
        EXPECT_EQ(TakeCollisions(simulation, work), "");
    }
}

} // namespace
