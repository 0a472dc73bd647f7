/*
 * Checks the way of the tool tip relative to the part between the ends of moves: straight where
 * the programme asks for the tip to be kept, round where a move carries an arc, and bent where
 * neither holds. The tests load a programme, set the simulation to a share of its length or time,
 * and compare the tip or the axis values with numbers worked out by hand. Several programmes have
 * a second channel that ends a move in the middle of the first one's, so a move must also be right
 * when it is reached in pieces.
 */
#include <cadcam/posted/vxArcAttribute.h>
#include <cadcam/posted/vxShortestPathRotationAttribute.h>

#include <misc/numbers/angles.h>

#include <gtest/gtest.h>

#include <samples/handover/HandOver.h>

#include <tests/rovan/multistream/merge/StreamProgramme.h>
#include <tests/rovan/shell/Simulation.h>
#include <tests/support/TemporaryFolder.h>

#include <array>
#include <cmath>

namespace
{

using cadcam::vxMatrix;
using tests::Simulation;
using Mode = vxCLIFRTCPCommand::Mode;
using Metrics = rovan::SimulationMetrics::vxSimulationMetrics;
using Point = cadcam::vxTPoint3d<float>;

// The second operation begins where the first one ends. Rotary axes turn along with the linear
// ones, so the tip leaves the straight line unless it is kept.
const tests::SampleJob job = {
    "trunnion5",
    {u"X", u"Y", u"Z", u"A", u"C"},
    {{{0, 0, 0, 0, 0}, {50, 0, -50, -30, 45}, {50, 20, -50, -60, 90}, {0, 20, -50, -30, 0}, {0, 0, -50, 0, 45}},
     {{0, 0, -50, 0, 45}, {50, 0, -50, -45, 90}, {0, 0, -50, 0, 0}}}};

/// The tip is kept in the third move and the fourth, and in all moves of the second operation, which has another tool
/// transform.
vxRovanOperationsProgramme::Operations MakeOperations()
{
    auto operations = tests::MakeOperations(job);
    // The commands count moves from one and hold from the move they name: on from the third, off
    // again from the fifth.
    operations.front().SetIndexedRTCPCommands({{3, {Mode::On, false}}, {5, {Mode::Off, false}}});
    operations.back().SetInitializationBlock({misc::MakeAutoPointer<vxCLIFRTCPCommand>(Mode::On, false)});
    operations.back().SetTransforms({{u"tool_transform", vxMatrix<double, 4, 4>::CreateTranslation({70, 0, 400})}});
    return operations;
}

/// How far the tip is from the line between the ends of the moves, by the number of the later one.
class TipOnTheWay
{
public:
    explicit TipOnTheWay(Simulation& simulation) : m_simulation(simulation) {}

    // Goes to the end of each move in turn and notes the tip there, so the end of move n is at
    // index n - 1. Call it once, after loading and before GetDeviation; a second call would append
    // the ends again. It leaves the simulation at the last move.
    void Learn()
    {
        const auto count = static_cast<std::uint32_t>(m_simulation.shell.GetProgramme()->GetOverallMoveCount());
        for (std::uint32_t number = 1; number <= count; ++number)
        {
            m_simulation.shell.GetWalk().SetCurrentMove(m_simulation.shell.GetProgramme()->GetMoveByNciNumber(number));
            m_ends.push_back(GetTip());
        }
    }

    // Compares with the point that the tip should have reached by now, not with the nearest one on
    // the line, so a wrong pace counts as well. Half way through move 3, that is the middle
    // between the ends at index 1 and 2. Move 1 has no start: its index wraps round and at()
    // throws.
    [[nodiscard]] float GetDeviation() const
    {
        const std::uint32_t number = m_simulation.GetNciNr();
        const auto share = static_cast<float>(m_simulation.shell.GetModeStatus());
        const Point start = m_ends.at(number - 2);
        return GetLength(GetTip() - (start + share * (m_ends.at(number - 1) - start)));
    }

private:
    // Taken relative to the part, since the part may turn and travel as well as the tool.
    [[nodiscard]] Point GetTip() const
    {
        return m_simulation.shell.GetKinematicsProcessor()
            .GetRelativeObjectTransform(u"tool", u"workpiece")
            .GetTranslation();
    }

    Simulation& m_simulation;
    std::vector<Point> m_ends;
};

constexpr float Tolerance = 0.02F; // places come as floats
// By move number less one, so moves 3, 4, 7 and 8 are kept.
constexpr bool isKept[] = {false, false, true, true, false, false, true, true};

TEST(ToolPoint, GoesStraightWhereTheProgrammeAsksForThat)
{
    for (const Metrics metrics : {Metrics::LengthBased, Metrics::TimeBased})
    {
        Simulation simulation(job.machine);
        simulation.shell.GetSettings().targetTolerance = 0; // as near as numbers allow
        simulation.Load(MakeOperations());
        TipOnTheWay tip(simulation);
        tip.Learn();
        simulation.shell.SetSimulationMetrics(metrics);

        std::map<std::uint32_t, float> deviations;
        const auto look = [&]
        {
            // Finished moves say nothing about the way between, and asking for the deviation in
            // the first move would throw. The largest deviation of each move is what counts.
            if (simulation.shell.GetModeStatus() != 1)
                deviations[simulation.GetNciNr()] = std::max(deviations[simulation.GetNciNr()], tip.GetDeviation());
        };
        // From everywhere to everywhere, so that the machine often has the other operation's tool before.
        for (int step = 0; step < 400; ++step)
        {
            // As 37 and 101 share no divisor, the steps jump over all 101 places before they
            // repeat: 0, 37, 74, 10, 47 and so on, nearly four times round.
            simulation.shell.SetCurrentMoveBySimulationProgression(step * 37 % 101 / 101.0);
            look();
        }
        // Now in playing order, where the places are those that the run itself stops at.
        simulation.shell.RestartSimulation();
        simulation.listener.react = [&](const std::string& words)
        {
            if (words == "move")
                look();
        };
        simulation.Run(300);
        // The handler refers to locals that are destroyed before the simulation, so it must not
        // stay behind.
        simulation.listener.react = {};
        simulation.listener.Take();
        // Moves that were only met finished have no entry. Without this count, the loop below
        // would also pass on an empty map.
        ASSERT_EQ(deviations.size(), 6U);
        for (const auto& [number, deviation] : deviations)
        {
            SCOPED_TRACE(number);
            if (isKept[number - 1])
                EXPECT_LT(deviation, Tolerance);
            else
                EXPECT_GT(deviation, 1);
        }
    }
}

/// The gantry, whose part stands on the floor without a transform.
void LoadGantryWithoutTransform(Simulation& simulation)
{
    const tests::TemporaryFolder folder;
    std::string text = tests::ReadBytes(tests::DataFile("../samples/machines/gantry5/gantry5.xml"));
    // Cuts from the start of the element to its next closing bracket and returns the place, from
    // which the search for the end tag goes on. If the element is missing, erase throws, so a
    // changed sample can't go unnoticed.
    const auto remove = [&](const std::string& element, std::size_t from)
    {
        const std::size_t start = text.find(element, from);
        text.erase(start, text.find('>', start) + 1 - start);
        return start;
    };
    // The inner call runs first and removes the opening tag; the outer one removes the first end
    // tag after it. What stood between them stays, now without a transform round it. This relies
    // on no other transform being nested there.
    remove("</transform>", remove("<transform id=\"workpiece_transform\"", 0));
    tests::WriteBytes(folder.Path() / "machine.xml", text);
    vxIMachineStream stream(misc::vxFileName((folder.Path() / "machine.xml").string(), false).GetFullPath());
    vxRovanProcLoadMachineDefinition loading(stream);
    simulation.shell.LoadMachineDefinition(loading);
}

/// Also where nothing carries the part.
TEST(ToolPoint, IsKeptByAHead)
{
    tests::SampleJob turning = tests::sampleJobs[2];
    // Replaces the sample's own moves by three in which both rotary axes turn, also through zero.
    turning.operations = {{{0, 0, 0, 0, 0}, {100, 0, -50, 90, 30}, {0, 50, 0, -45, -60}}};
    auto operations = tests::MakeOperations(turning);
    operations.front().SetInitializationBlock({misc::MakeAutoPointer<vxCLIFRTCPCommand>(Mode::On, false)});
    Simulation simulation(turning.machine);
    LoadGantryWithoutTransform(simulation);
    simulation.Load(operations);
    TipOnTheWay tip(simulation);
    tip.Learn();
    // Drops what was said during loading and learning, so that the last check hears only the steps
    // below.
    simulation.listener.Take();
    simulation.shell.SetSimulationMetrics(Metrics::TimeBased);
    for (int step = 1; step < 20; ++step)
    {
        simulation.shell.SetCurrentMoveBySimulationProgression(step / 20.0);
        // A finished move is let through first, because GetDeviation can't be asked in the first
        // move.
        EXPECT_TRUE(simulation.shell.GetModeStatus() == 1 || tip.GetDeviation() < Tolerance) << step;
    }
    EXPECT_EQ(simulation.listener.Take().find("warning"), std::string::npos);
}

// Keeps the texts of messages whose kind isn't 0 and drops the others, so that the number of texts
// can be checked.
struct Warnings final : vxRovanPluginNotificationHandler
{
    void OnWarningMessage(const misc::vxWarningMessage& warning) override
    {
        if (warning.kind != 0)
            texts.push_back(warning.message.ToAscii());
    }

    std::vector<std::string> texts;
};

/// Half round, as high as the tip stands.
TEST(ToolPoint, WarnsOfArcsThatDontLeadToTheirEnds)
{
    // The arc leads from 25 to -25 along X. About a centre at 0 both ends are 25 away; about 5
    // they are 20 and 30 away, so no circle meets both. Round an axis along X, the ends would
    // differ in height. All zeros pass as no arc at all, while a centre without an axis does not.
    const struct
    {
        const char* name;
        Point centre;
        Point axis;
        bool isRight;
    } cases[] = {{"right", {0, 0, 0}, {0, 0, 1}, true},
                 {"right, with a centre elsewhere on the axis", {0, 0, 70}, {0, 0, -1}, true},
                 {"only its time", {0, 0, 0}, {0, 0, 0}, true},
                 {"centre beside", {5, 0, 0}, {0, 0, 1}, false},
                 {"axis along the way", {0, 0, 0}, {1, 0, 0}, false},
                 {"no axis", {0, 0, 10}, {0, 0, 0}, false}};
    for (const bool isBesideOthers : {false, true})
        for (const auto& [name, centre, axis, isRight] : cases)
        {
            SCOPED_TRACE(std::string(name) + (isBesideOthers ? ", beside another channel" : ""));
            Simulation simulation("trunnion5");
            const auto arc = misc::MakeAutoPointer<vxArcAttribute>();
            // Raises the centre to the tip's height. Without an axis it stays as given, since the
            // case of all zeros would otherwise get a centre.
            arc->SetCenter(axis == Point() ? centre : centre + Point(0, 0, simulation.shell.GetToolTip().z));
            arc->SetAxis(axis);
            auto milling = tests::MakeStreamOperation(1, {u"X", u"Y"}, {{0, {25, 0}}, {1, {-25, 0}}, {1, {0, 0}}});
            // The second move is the half round, and its number is what the warning has to end
            // with.
            std::next(milling.GetEnrichedPostedTP()->begin())->AddAttribute(arc);
            milling.SetTools({cadcam::vxEnrichedTool(misc::MakeAutoPointer<cadcam::vxEndMill>(), u"tool")});
            const auto warnings = misc::MakeAutoPointer<Warnings>();
            // Has to listen before the programme is loaded, as nothing is played afterwards and
            // the warning comes with the loading.
            simulation.shell.GetNotificationDispatcher().AddHandler(warnings);
            if (isBesideOthers)
                simulation.shell.LoadOperationsProgramme(
                    tests::MakeStreamProgramme(
                        {milling, tests::MakeStreamOperation(2, {u"A"}, {{0, {0}}, {1.5F, {0}}})},
                        {{1, {1}}, {2, {2}}}),
                    nullptr,
                    {},
                    false);
            else
                simulation.Load({milling});
            // Must stop the test when the count is wrong, as the next line reads the first text.
            ASSERT_EQ(warnings->texts.size(), isRight ? 0U : 1U);
            EXPECT_TRUE(isRight || warnings->texts[0].ends_with(": 2")) << warnings->texts[0];
        }
}

/// Half round, while another channel ends a move.
TEST(ToolPoint, WarnsOfArcsOnWhichTheAxesOfAChannelCantKeepIt)
{
    const auto arc = misc::MakeAutoPointer<vxArcAttribute>();
    arc->SetAxis({0, 0, 1});
    for (const bool hasY : {true, false})
    {
        // Half round about the z axis needs Y on the way, though both ends have it at 0. With X
        // and Z alone the channel can reach the end but not follow the arc.
        const misc::vxstring second = hasY ? u"Y" : u"Z";
        auto milling = tests::MakeStreamOperation(1, {u"X", second}, {{0, {25, 0}}, {1, {-25, 0}}});
        milling.GetEnrichedPostedTP()->back().AddAttribute(arc);
        milling.SetTools({cadcam::vxEnrichedTool(misc::MakeAutoPointer<cadcam::vxEndMill>(), u"tool")});
        // Ends after 0.3 of the arc's 1 second, so the arc is cut at 54 of its 180 degrees.
        const auto other = tests::MakeStreamOperation(2, {u"A"}, {{0, {0}}, {0.3F, {0}}});
        Simulation simulation("trunnion5");
        simulation.shell.LoadOperationsProgramme(
            tests::MakeStreamProgramme({milling, other}, {{1, {1}}, {2, {2}}}), nullptr, {}, false);
        EXPECT_EQ(simulation.listener.Take().find("warning 2") != std::string::npos, !hasY);
    }
}

/// The part turns under the turret, while the other channel ends a move of its own.
TEST(ToolPoint, IsKeptForTheChannelThatAsksForThat)
{
    // Straight only if the turret itself asks for it and its move is not rapid. In the last case
    // the other channel asks, which must not bend the turret's axes.
    const struct
    {
        bool isTurretKept;
        bool isRapid;
        bool isStraight;
    } cases[] = {{true, false, true}, {true, true, false}, {false, false, false}};
    for (const auto& [isTurretKept, isRapid, isStraight] : cases)
    {
        SCOPED_TRACE(testing::Message() << isTurretKept << isRapid);
        const std::vector<misc::vxstring> turretAxes = {u"X", u"Y", u"C1"};
        const std::vector<misc::vxstring> backAxes = {u"X2", u"Z2"};
        std::vector turret = {tests::MakeStreamOperation(1, turretAxes, {{0, {-75, 0, 0}}, {1, {-80, 10, 0}}}),
                              tests::MakeStreamOperation(2, turretAxes, {{0, {-80, 10, 0}}, {2, {-125, 20, 90}}})};
        // Its second operation runs from 1 to 3 seconds like the turret's, but ends a move at 1.8,
        // in the middle of the turret's only one.
        std::vector back = {
            tests::MakeStreamOperation(3, backAxes, {{0, {120, 0}}, {1, {110, 0}}}),
            tests::MakeStreamOperation(4, backAxes, {{0, {110, 0}}, {0.8F, {100, 0}}, {1.2F, {90, 0}}})};
        turret[1].GetEnrichedPostedTP()->back().SetRapid(isRapid);
        (isTurretKept ? turret : back)[1].SetIndexedRTCPCommands({{1, {Mode::On, false}}});
        for (auto& operation : turret)
            handover::SetWork(operation, u"tool", u"workpiece");
        for (auto& operation : back)
            handover::SetWork(operation, u"back_tool", u"workpiece");
        Simulation simulation("millturn");
        simulation.shell.LoadOperationsProgramme(
            tests::MakeStreamProgramme({turret[0], turret[1], back[0], back[1]}, {{1, {1, 2}}, {2, {3, 4}}}),
            nullptr,
            {},
            false);
        // Makes progression a share of time: both channels take 1 + 2 seconds, so dividing by 3
        // turns seconds into progression.
        simulation.shell.SetSimulationMetrics(Metrics::TimeBased);
        const auto getTip = [&](double second)
        {
            simulation.shell.SetCurrentMoveBySimulationProgression(second / 3);
            return simulation.shell.GetKinematicsProcessor()
                .GetRelativeObjectTransform(u"tool", u"workpiece")
                .GetTranslation();
        };
        const Point start = getTip(1);
        const Point way = getTip(3) - start;
        // Before, at and after the other channel's end of move at 1.8, so both pieces of the
        // turret's move are looked at.
        for (const double second : {1.3, 1.8, 2.5})
        {
            // The move starts at 1 and takes 2 seconds: 1.3 gives a share of 0.15, and X = -80 -
            // 45 * 0.15 = -86.75 where the axes simply run evenly.
            const auto share = static_cast<float>(second - 1) / 2;
            const float deviation = GetLength(getTip(second) - (start + share * way));
            if (isStraight)
                EXPECT_LT(deviation, Tolerance) << second;
            else
                EXPECT_NEAR(simulation.GetAxisValue(u"X"), -80 - 45 * share, 0.01) << second;
        }
    }
}

/// From 350 to 10 degrees, while the other channel ends a move after a quarter of that.
TEST(ToolPoint, TurnsTheShortWayBesideAnotherChannel)
{
    using Names = std::vector<misc::vxstring>;
    for (const Names& names : {Names{u"C1"}, Names()}) // none means all
    {
        auto turret = tests::MakeStreamOperation(1, {u"X", u"C1"}, {{0, {-75, 350}}, {4, {-75, 10}}});
        turret.GetEnrichedPostedTP()->back().AddAttribute(
            misc::MakeAutoPointer<vxShortestPathRotationAttribute>(names));
        // Cuts the turret's move at 1 of its 4 seconds. The rest must go on from 355 upwards, not
        // turn back towards 10.
        const auto back = tests::MakeStreamOperation(2, {u"X2"}, {{0, {120}}, {1, {110}}});
        Simulation simulation("millturn");
        simulation.shell.LoadOperationsProgramme(
            tests::MakeStreamProgramme({turret, back}, {{1, {1}}, {2, {2}}}), nullptr, {}, false);
        simulation.shell.SetSimulationMetrics(Metrics::TimeBased);
        // The short way is 20 degrees in 4 seconds, so 5 a second: 352.5 after half a second and
        // 365 after three. The value runs past 360 on the way, and only the end shows the
        // programmed 10.
        for (const auto& [second, angle] : {std::pair(0.5, 352.5), {1, 355}, {3, 365}, {4, 10}})
        {
            simulation.shell.SetCurrentMoveBySimulationProgression(second / 4);
            EXPECT_NEAR(simulation.GetAxisValue(u"C1"), angle, 0.01) << second << " s, " << names.size();
        }
    }
}

/// The turret mills round a part, and the back tool another one, which its spindle moves.
TEST(ToolPoint, FollowsTheArcOfItsOwnChannel)
{
    const auto makeArc = [](const vxArcAttribute::Point& centre, const vxArcAttribute::Point& axis)
    {
        const auto arc = misc::MakeAutoPointer<vxArcAttribute>();
        arc->SetCenter(centre);
        arc->SetAxis(axis);
        return arc;
    };
    auto turret = tests::MakeStreamOperation(1, {u"X", u"Y"}, {{0, {-75, 0}}, {2, {-125, 0}}});
    turret.GetEnrichedPostedTP()->back().AddAttribute(makeArc({190, 0, 0}, {0, 0, 1}));
    handover::SetWork(turret, u"tool", u"workpiece");
    auto back = tests::MakeStreamOperation(2, {u"X2", u"Z2"}, {{0, {120, -30}}, {3, {80, -30}}});
    back.GetEnrichedPostedTP()->back().AddAttribute(makeArc({-140, 0, 700}, {0, 1, 0}));
    handover::SetWork(back, u"back_tool", u"first_workpiece");
    // Puts the second part under the transform that the back tool's work is relative to, so its
    // arc has to be followed on a part that moves.
    back.SetMountings({handover::Mounting(u"sub_workpiece_transform", u"first_part", false)});
    Simulation simulation("millturn");
    simulation.shell.LoadOperationsProgramme(
        tests::MakeStreamProgramme({turret, back}, {{1, {1}}, {2, {2}}}), nullptr, {}, false);
    simulation.shell.SetSimulationMetrics(Metrics::TimeBased);
    // The sine of 60 degrees, which is how far the back tool gets round in each of its three
    // seconds.
    const float half = std::sqrt(3.0F) / 2;
    // The turret needs 2 seconds for a radius of 25 about X = -100, so it is at the top, Y = 25,
    // after one, and then waits at its end. The back tool goes round X2 = 100 with a radius of 20:
    // after one second it is at 100 + 20 * 0.5 = 110 and about 17.3 above -30, after two at 90 and
    // equally high.
    const struct
    {
        int second;
        std::vector<float> values;
    } places[] = {{1, {-100, 25, 110, -30 + 20 * half}}, {2, {-125, 0, 90, -30 + 20 * half}}, {3, {-125, 0, 80, -30}}};
    for (const auto& [second, values] : places)
    {
        simulation.shell.SetCurrentMoveBySimulationProgression(second / 3.0);
        for (std::size_t axis = 0; axis < values.size(); ++axis)
            EXPECT_NEAR(simulation.GetAxisValue(std::array{u"X", u"Y", u"X2", u"Z2"}.at(axis)), values[axis], 0.01)
                << axis << " after " << second << " s";
    }
}

} // namespace
