/*
 * Checks that the collision control treats turned parts as the space that they sweep about the
 * spindle, and not only as the shape in which they stand. The fixture moves the parts of a lathe
 * out of reach, and each test puts its own boxes in their place, loads a job and steps through it.
 * What the listener has heard of a step is then searched for the word collision. The tests cover
 * the turning modes, shapes that change with the operation, and a jaw that moves together with the
 * tool.
 */
#include "Simulation.h"

#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>

#include <tests/rovan/shell/material/boxes.h>

#include <gtest/gtest.h>

namespace
{

using Mode = vxRovanOperationDefines::TurningSpindleMode;
using Part = rovan::mkdPolygonalGeometry;

constexpr auto Metric = measures::vxUnitsFactory::Metric;

// The tests rely on contacts being found between the ends of a move, so the Dynamic mode is set
// along with the collision control.
vxRovanStartUpParams AlongTheWay()
{
    vxRovanCollisionDetectionParameters parameters;
    parameters.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
    vxRovanStartUpParams params;
    params.SetCollisionDetectionParameters(parameters);
    params.SetCollControlEnabled(true);
    return params;
}

/// A lathe of which only the tool block and what a test adds can touch anything.
struct TurningParts : testing::Test
{
    TurningParts()
    {
        // The nine parts shrink to unit cubes at Y 5000, 6000 and so on up to 13000, far from the
        // tool block and from one another.
        float place = 5000;
        for (const char* const name : {"turret",
                                       "turret_body",
                                       "main_chuck",
                                       "sub_chuck",
                                       "mh_headstock",
                                       "sub_headstock",
                                       "workpiece",
                                       "stock",
                                       "back_slide"})
            SetMesh(name, tests::MakeBox(0, 1, place, place + 1, 0, 1)), place += 1000;
    }

    [[nodiscard]] rovan::vxRovanMachDef& GetMachine()
    {
        return *simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition();
    }
    void SetMesh(const misc::vxstring& name, const tests::Mesh& mesh)
    {
        rovan::vxRovanMachDef::GetObject<Part>(name, GetMachine().GetNameMap())->SetMesh(mesh);
        // The mesh is replaced in the machine definition first, and the collision control is told
        // afterwards, so that it takes up the new shape.
        simulation.shell.GetCollisionControl().RefreshObject(name);
    }
    void Add(const rovan::vxRovanMachDef::Object& object, const rovan::vxRovanMachDef::Object& parent)
    {
        // An object has to be known to both the machine definition and the kinematics processor.
        // Its parent must have been added before it.
        GetMachine().AddObject(object, parent);
        simulation.shell.GetKinematicsProcessor().AddObject(object, parent);
    }
    /// @returns what the last of the moves touches
    std::string Run(const tests::SampleJob& job, const misc::vxstring& spindle, Mode mode)
    {
        auto operations = tests::MakeOperations(job);
        operations.front().SetStockTurningSpindleMode(spindle, mode);
        simulation.Load(operations);
        // Loading leaves the simulation on the first move, and this goes on to the last but one.
        // With five moves it takes three steps; with two it takes none. The job needs at least two
        // moves.
        for (std::size_t move = 2; move < job.operations.front().size(); ++move)
            simulation.shell.GoToNextMove();
        // Drops what was heard on the way, so that the result is about the last move alone.
        simulation.listener.Take();
        simulation.shell.GoToNextMove();
        return simulation.listener.Take();
    }

    // Set up before the body of the constructor runs, which already changes meshes in it.
    tests::Simulation simulation{"millturn", AlongTheWay()};
};

/// The part reaches out to one side, and the tool passes on another one.
TEST_F(TurningParts, TouchWhatStandsBesideThem)
{
    // At rest the block spans X -10 to 10, and the tool block ends up at X 60 to 70, so they don't
    // meet. Turned about the spindle, the block sweeps radii from 50 to about 80.6, right across
    // the tool block.
    const auto block = tests::MakeBox(-10, 10, 50, 80, -100, 200);
    SetMesh("tool_block", tests::MakeBox(260, 270, -5, 5, 100, 110));
    const tests::SampleJob job = {"millturn", {u"X"}, {{{0}, {-200}}}};
    // The spindle may be named by the stock that it turns, and then the main chuck has to be swept
    // just as well.
    const struct
    {
        const char* part;
        const char* spindle;
    } cases[] = {
        {"stock", "stock"}, {"main_chuck", "stock"}, {"main_chuck", "main_spindle"}, {"sub_chuck", "sub_spindle"}};
    for (const auto& [part, spindle] : cases)
        for (const Mode mode : {Mode::Turning, Mode::TurningCounterClockwise, Mode::NotTurning})
        {
            SCOPED_TRACE(std::string(part) + " turned by " + spindle + " in mode " + std::to_string(int(mode)));
            simulation.shell.UnloadSimulation();
            // The former mesh is kept and put back after the run, so that each case has a single
            // part in the way. The programme is unloaded before either change.
            const auto before = rovan::vxRovanMachDef::GetObject<Part>(part, GetMachine().GetNameMap())->GetMesh();
            SetMesh(part, block);
            EXPECT_EQ(Run(job, spindle, mode).find("collision") != std::string::npos, mode != Mode::NotTurning);
            simulation.shell.UnloadSimulation();
            SetMesh(part, before);
        }
}

/// The next ones are swept while the simulation is still busy with this one.
TEST_F(TurningParts, TouchAsEachOperationBringsThem)
{
    SetMesh("tool_block", tests::MakeBox(260, 270, -5, 5, 100, 110));
    simulation.shell.GetCollisionControl().AddCollisionPairs({u"workpiece"}, {u"tool_block"});
    // Has equal and different neighbours, so both a change of shape and a repeated one occur
    // between operations.
    const bool reachOut[] = {false, true, true, false, true, false, false, false, true, false};
    auto operations = tests::MakeOperations({"millturn", {u"X"}, {std::size(reachOut), {{0}, {-200}}}});
    for (std::size_t index = 0; vxRovanCADCAMInputOperation & operation : operations)
    {
        operation.SetStockTurningSpindleMode("", Mode::Turning);
        // A height of 80 crosses the tool block at X 60 to 70 when turned. A height of 30 sweeps a
        // radius of about 31.6 and stays clear.
        operation.SetMeshReplacements(
            {{u"workpiece", tests::MakeBox(-10, 10, 0, reachOut[index++] ? 80.0F : 30.0F, -100, 200)}});
    }
    simulation.Load(operations);
    // Expects the simulation on the first move of the operation. The step goes to the second one,
    // where the tool block has come in.
    const auto look = [&](std::size_t index)
    {
        SCOPED_TRACE(index);
        simulation.listener.Take();
        simulation.shell.GoToNextMove();
        EXPECT_EQ(simulation.listener.Take().find("collision") != std::string::npos, reachOut[index]);
    };
    // After look has ended on the second move of an operation, the step in the loop's head leads
    // to the first move of the next.
    for (std::size_t index = 0; index < operations.size(); ++index, simulation.shell.GoToNextMove())
        look(index);
    // Goes back from the last operation but one to the first. Each must be judged by its own shape
    // again, although later ones have replaced it since.
    for (std::size_t index = operations.size() - 1; index-- > 0;)
    {
        simulation.shell.GoToPrevOperation();
        look(index);
    }
}

/// A jaw opens while the tool goes away along the spindle. In the end it would have room.
TEST_F(TurningParts, TouchWhatStandsInTheWayOfTheirJaws)
{
    // The jaw hangs on this axis and the axis on the main spindle, so the jaw is turned and
    // shifted at once.
    const auto axis = misc::MakeAutoPointer<rovan::mkdTranslationalAxis>(u"J", rovan::mkdAxis::Point{1, 0, 0}, Metric);
    axis->SetMinValue(-100);
    axis->SetMaxValue(100);
    Add(axis, GetMachine().GetKinematicObject(u"main_spindle"));
    Add(misc::MakeAutoPointer<rovan::mkdFixture>(
            u"jaw", tests::MakeBox(-80, -50, -10, 10, 0, 300), misc::vxstring(), Metric),
        axis);
    simulation.shell.GetCollisionControl().AddCollisionPairs({u"jaw"}, {u"tool_block"});
    // The jaw's outer end goes from radius 80 to 130 while the tool block goes from Z 100 to 400,
    // beyond the jaw's end at Z 300.
    const tests::SampleJob job = {"millturn", {u"Z", u"J"}, {{{0, 0}, {300, -50}}}};
    // At a fifth of the way the jaw reaches radius 90 while the tool block is only at Z 160, so
    // they touch. It never reaches 140.
    for (const auto& [radius, touches] : {std::pair(90, true), std::pair(140, false)})
    {
        SCOPED_TRACE(radius);
        SetMesh("tool_block", tests::MakeBox(radius, radius + 5, -5, 5, 100, 110));
        EXPECT_EQ(Run(job, "stock", Mode::Turning).find("collision") != std::string::npos, touches);
    }
}

} // namespace
