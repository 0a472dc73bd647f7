/*
 * Tests the choice between a workpiece model that is cut from above and one that can be cut from
 * all sides. A case names a machine and the operations to load; the stock and tool are then looked
 * up in the simulated machine and handed to the choice together with its shell. The simpler model
 * is expected where neither the axes, the tool nor a turning stock bring a cut from another side.
 */
#include <rovan/verification/precision/workpiecemodel.h>

#include <cadcam/tools/revolved/vxLolMill.h>

#include <tests/rovan/shell/Simulation.h>

#include <gtest/gtest.h>

namespace rovan
{
namespace
{

using Operations = vxRovanOperationsProgramme::Operations;

const tests::SampleJob& mill = tests::sampleJobs[0];
const tests::SampleJob& trunnion = tests::sampleJobs[1];

Operations WithTool(const tests::SampleJob& job, const misc::vxAutoPointer<cadcam::vxTool>& tool)
{
    Operations operations = tests::MakeOperations(job);
    // Replaces the tools of the last operation and leaves its moves as they are, so that a
    // different choice can come only from the tool.
    operations.back().SetTools({cadcam::vxEnrichedTool(tool, u"tool", 2)});
    return operations;
}

Operations WithSpindle(const tests::SampleJob& job, vxRovanOperationDefines::TurningSpindleMode mode)
{
    vxRovanOperationDefines::SpindleInformation spindle;
    spindle.SetMode(mode);
    Operations operations = tests::MakeOperations(job);
    operations.back().SetSpindleInformation({spindle});
    return operations;
}

WorkpieceModel Choose(tests::Simulation& simulation)
{
    const auto& objects = simulation.shell.GetKinematicsProcessor().GetObjectMap();
    const auto stock = vxRovanMachDef::GetObject<mkdStockGeometry>(u"stock", objects);
    const auto tool = vxRovanMachDef::GetObject<mkdHeldTool>(u"tool", objects);
    // The arrays hold plain pointers, so the owning pointers above must live until the choice is
    // made.
    const mkdStockGeometry* const stocks[] = {stock.Get()};
    const mkdHeldTool* const tools[] = {tool.Get()};
    return ChooseWorkpieceModel(simulation.shell, stocks, tools);
}

TEST(ChooseWorkpieceModel, TakesTheSimplerOneOnlyWhereAllCutsComeFromAbove)
{
    using Mode = vxRovanOperationDefines::TurningSpindleMode;
    // The fourth axis stands still within either operation, but at 0 in the first and at 90 in the
    // second. That makes two directions, although no single operation swings the tool.
    const tests::SampleJob indexed{
        "trunnion5", trunnion.axes, {{{0, 0, 0, 0, 0}, {9, 0, 0, 0, 0}}, {{0, 0, 0, 90, 0}}}};
    // The same five-axis machine with both rotary axes left at 0: the moves decide, not what the
    // machine could do.
    const tests::SampleJob upright{"trunnion5", trunnion.axes, {{{0, 0, 0, 0, 0}, {9, 0, 0, 0, 0}}, {{9, 9, 0, 0, 0}}}};
    const struct
    {
        const char* name;
        const char* machine;
        Operations operations;
        WorkpieceModel model;
    } cases[] = {
        {"three axes", "mill3", MakeOperations(mill), WorkpieceModel::FromAbove},
        {"undercuts",
         "mill3",
         WithTool(mill, misc::MakeAutoPointer<cadcam::vxLolMill>()),
         WorkpieceModel::FromAllSides},
        {"the stock turns", "mill3", WithSpindle(mill, Mode::TurningClockwise), WorkpieceModel::FromAllSides},
        {"it could", "mill3", WithSpindle(mill, Mode::NotTurning), WorkpieceModel::FromAbove},
        {"five axes", "trunnion5", MakeOperations(trunnion), WorkpieceModel::FromAllSides},
        {"from two sides", "trunnion5", MakeOperations(indexed), WorkpieceModel::FromAllSides},
        {"always upright", "trunnion5", MakeOperations(upright), WorkpieceModel::FromAbove},
    };
    for (const auto& [name, machine, operations, model] : cases)
    {
        tests::Simulation simulation(machine);
        simulation.Load(operations);
        EXPECT_EQ(Choose(simulation), model) << name;
    }
}

TEST(ChooseWorkpieceModel, DecidesForTheGeneralOneWithoutAProgramme)
{
    tests::Simulation simulation("mill3");
    EXPECT_EQ(Choose(simulation), WorkpieceModel::FromAllSides);
}

} // namespace
} // namespace rovan
