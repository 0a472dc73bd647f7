/*
 * Checks how named transforms and programme moves change the places and axes of a small mill. One
 * group of tests drives a motion object of its own on a copy of the machine, and reads places from
 * that copy's kinematics. The other sends moves through the whole shell, and looks at the axis
 * values, the completion and what the listener heard. Those moves need a placed operation first.
 */
#include <rovan/shell/motion/Motion.h>

#include <tests/rovan/shell/Simulation.h>
#include <tests/support/Exceptions.h>

#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>

#include <limits>

namespace
{

using tests::Simulation;
using Matrix = cadcam::vxMatrix<float, 4, 4>;

// Does nothing when asked to run, pause or stop: the core needs a facade to refer to, and these
// tests play nothing.
struct NoFacade final : vxRovanFacadeLink
{
    void PauseSimulation() override {}
    void RunSimulation(bool /*pausesAtProgramStops*/) override {}
    void StopSimulation(bool /*rewinds*/) override {}
};

/// A room for itself, with a machine of its own.
struct MotionTest : testing::Test
{
    // The clone keeps the motion under test apart from the simulation's own machine. The processor
    // comes second, as it is given the very definition that the core's machine holds by then.
    MotionTest()
    {
        core.machine.SetMachineDefinition(
            simulation.shell.GetMachineDefinitionHolder().GetSimulationCopy()->Clone(false));
        core.processor.SetMachineDefinition(*core.machine.GetMachineDefinition());
    }

    [[nodiscard]] cadcam::vxTPoint3d<float> GetPlace(const misc::vxstring& name) const
    {
        return core.processor.GetObjectTransform(name).GetTranslation();
    }

    // The order matters: the core is built from the simulation and the facade, and the motion from
    // the core. They are destroyed the other way round, so none outlives what it was built from.
    Simulation simulation{"mill3"};
    NoFacade facade;
    shell::Core core{simulation.shell, facade, nullptr};
    shell::Motion motion{core};
};

TEST_F(MotionTest, NamedTransformsMoveWhatTheyCarry)
{
    const auto shift = Matrix::CreateTranslation({0, 0, 7});
    // A name that the machine lacks is passed over, and the transform beside it still takes
    // effect.
    motion.ApplyNamedTransforms({{u"tool_transform", shift}, {u"nowhere", shift}}, false);
    EXPECT_EQ(GetPlace(u"tool").z, 7);

    const auto vice = GetPlace(u"vice");
    // The vice is refused unless the flag allows it, and a refusal must leave it where it was.
    EXPECT_ANY_THROW(motion.ApplyNamedTransforms({{u"vice", shift}}, false));
    EXPECT_EQ(GetPlace(u"vice"), vice);
    motion.ApplyNamedTransforms({{u"vice", shift}}, true);
    EXPECT_EQ(GetPlace(u"vice").z, vice.z + 7);
    // Adds to the shift of 7 that is already there, giving 14.
    motion.ApplyGeometryTransforms({{u"vice", shift}, {u"nowhere", shift}});
    EXPECT_EQ(GetPlace(u"vice").z, vice.z + 14);
    // Takes back both shifts at once, the one by name and the one by geometry.
    motion.ResetGeometryTransforms();
    EXPECT_EQ(GetPlace(u"vice"), vice);
}

TEST_F(MotionTest, ListsAxesByKindAndName)
{
    std::string names;
    // Joining the names checks their number and their order in one comparison.
    for (const vxRovanAxis& axis : motion.GetAvailableAxes())
        names += axis.GetAxisName().ToAscii();
    EXPECT_EQ(names, "XYZ");
}

// A change to a move, and a text that has to equal all that the listener hears of it; empty means
// that nothing may be said.
struct MoveCase
{
    const char* name;
    std::function<void(opCollection::vxRovanCoreMove&)> change;
    const char* heard;
};

TEST(Moves, TellWhatIsWrongWithThem)
{
    const auto jaws = misc::vxAutoPointer<vxExtendedMoveAttribute>(
        misc::MakeAutoPointer<vxChuckJawsStateChangeAttribute>(u"chuck", vxChuckJawsStateChangeAttribute::Clamp, 0));
    const MoveCase cases[] = {
        {"as it is", [](auto&) {}, ""},
        {"beyond a limit", [](auto& move) { move.SetAxisValue(0, 1000); }, "limit of X"},
        {"a part of it",
         [](auto& move)
         {
             move.SetAxisValue(0, 1000);
             move.SetCompletionFactor(0.5);
         },
         ""},
        {"jaws that nobody shows", [&](auto& move) { move.AddAttribute(jaws); }, "warning 1200"},
    };
    Simulation simulation("mill3");
    simulation.Place(tests::sampleJobs[0]);
    for (const MoveCase& each : cases)
    {
        SCOPED_TRACE(each.name);
        // A copy, so that a change such as X = 1000 stays out of the programme and of the next
        // case.
        opCollection::vxRovanCoreMove move = simulation.shell.GetProgramme()->GetOperationAt(0)->moves.front();
        each.change(move);
        simulation.shell.ApplyMove(move);
        EXPECT_EQ(simulation.listener.Take(), each.heard);
        // The axis takes the move's value even beyond its limit, and also at a completion of 0.5:
        // the limit is reported, not enforced, and the factor does not scale the value.
        EXPECT_EQ(simulation.GetAxisValue(u"X"), move.GetAxisValue(0));
        EXPECT_EQ(simulation.shell.GetModeStatus(), move.GetCompletionFactor());
    }
}

TEST(Moves, AreRefusedBeforeAnythingMoves)
{
    Simulation simulation("mill3");
    const auto apply = [&](std::initializer_list<float> values)
    {
        vxEnrichedPostedMove move(values.size());
        for (std::size_t axis = 0; const float value : values)
            move.SetAxisValue(axis++, value);
        simulation.shell.ApplyMove(opCollection::vxRovanCoreMove(std::move(move)));
    };
    // Three good values, so only the lack of an operation can be the reason.
    EXPECT_ANY_THROW(apply({10, 10, 10})); // without an operation
    simulation.Place(tests::sampleJobs[0]);
    EXPECT_THAT([&] { apply({10, 10}); }, tests::Raises(0, u"There are fewer axis values than axes"));
    // The bad value comes last, so the check has to see all axes before the first one moves;
    // otherwise X would end at 10 instead of 0.
    EXPECT_THAT([&] { apply({10, 10, std::numeric_limits<float>::quiet_NaN()}); },
                tests::Raises(0, u"An axis value is not a finite number"));
    EXPECT_EQ(simulation.GetAxisValue(u"X"), 0);
}

} // namespace
