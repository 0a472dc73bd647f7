/*
 * Checks that additive tools are drawn as broad as the material they lay down. One test renders
 * the toolpath alone on white, saves it as a picture and compares how much of it is dark for a
 * plain line and for a bead, with other tool units and with verification on. The other asks for
 * the laid widths directly, for each sample job.
 */
#include <rovan/machine/editing/vxRovanMDef.h>
#include <rovan/toolpath/laidwidths.h>
#include <rovan/toolpath/vxToolpathBaseManager.h>

#include <platform/imagefiles.h>
#include <platform/path.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <algorithm>

namespace
{

using measures::vxUnitsFactory;

/// How many pixels the toolpath takes in a picture of its own.
/// @param cuts all stocks, of which the machine has none
std::ptrdiff_t MeasureToolpath(bool isAdditive, vxUnitsFactory::Units units, bool cuts = false)
{
    // White has the highest value in each colour component, so whatever is drawn on it can be told
    // by its darker components. The parameters must be ready before the host is made, which takes
    // them in its constructor.
    vxRovanStartUpParams params = tests::WithoutChecks();
    params.SetBgType(mmedia::vxOpenGLBackgroundImage::Color);
    params.SetBgColor({1, 1, 1});
    params.SetShowStock(0, 0);
    tests::Host host("mill3", params);
    if (cuts)
    {
        // The node is found by its name; once it is removed, verification runs on a machine
        // without a stock.
        vxRovanMDefNode stock;
        stock.Name = u"stock";
        host.facade.GetMDef()->GetNodeData(stock);
        host.facade.GetMDef()->RemoveNode(stock);
        host.facade.EnableVerification(true);
    }
    auto operations = tests::MakeOperations(tests::sampleJobs[0]);
    for (vxRovanCADCAMInputOperation& operation : operations)
    {
        // A copy is changed because the operation's tool is held by pointer, and new units would
        // otherwise reach whoever else holds it.
        const auto tool = operation.GetTools().front().GetTool()->Copy();
        tool->SetUnits(units);
        operation.SetTools({cadcam::vxEnrichedTool(tool, u"tool", 1, 0.01, {}, {}, isAdditive)});
    }
    host.facade.LoadOperations(operations, vxUnitsFactory::Metric, nullptr, nullptr);
    host.facade.GetToolpathManager()->GetIniParams().SetDrawMode(tpgraphic::vxToolpathColorScheme::Operationnumber);
    host.facade.EnableToolpath(true);

    vxIRovanViewService& view = host.facade.GetViewService();
    view.SetSceneSize(300, 200);
    // Anything but the toolpath would add dark components of its own and blur the comparison.
    for (const auto group : {ObjectGroupType::Geometries,
                             ObjectGroupType::Fixture,
                             ObjectGroupType::MachineHousing,
                             ObjectGroupType::Tools,
                             ObjectGroupType::Workpiece,
                             ObjectGroupType::InitialStock})
        view.SetObjectGroupVisualState(group, ObjectGroupVisualState::Hidden);
    view.ShowCompass(false);
    view.ShowRuler(false);
    view.FitToScreen();
    const tests::TemporaryFolder folder;
    const misc::vxstring file = platform::FromSystemPath((folder.Path() / "toolpath.png").string());
    view.SaveScreen(file, 300, 200, u"image/png");
    const auto picture = platform::LoadImage(file);
    // Colour components are counted, not whole pixels: a black pixel adds three, a pure red one
    // two, the white background none. That is enough, as the results are compared with each other
    // or with a rough lower bound.
    return std::ranges::count_if(picture->pixels, [](std::uint8_t component) { return component < 200; });
}

TEST(AdditiveTools, ShowWhatTheyLayDown)
{
    const std::ptrdiff_t line = MeasureToolpath(false, vxUnitsFactory::Metric);
    const std::ptrdiff_t bead = MeasureToolpath(true, vxUnitsFactory::Metric);
    EXPECT_GT(line, 100);
    EXPECT_GT(bead, 3 * line);
    // Neither the tool's units nor a missing stock may change the picture, so the counts must
    // match exactly.
    EXPECT_EQ(MeasureToolpath(true, vxUnitsFactory::Inch), bead);
    EXPECT_EQ(MeasureToolpath(true, vxUnitsFactory::Metric, true), bead);
}

TEST(AdditiveTools, LayDownAsMuchAsTheyAreThick)
{
    for (const tests::SampleJob& job : tests::sampleJobs)
    {
        auto operations = tests::MakeOperations(job);
        const auto tool = operations.back().GetTools().front().GetTool();
        // Just the last operation gets an additive tool; those before it keep the tools of the
        // sample.
        operations.back().SetTools({cadcam::vxEnrichedTool(tool, u"tool", 1, 0.01, {}, {}, true)});
        tests::Simulation simulation(job.machine);
        simulation.Load(operations);
        const bool isWire = job.machine == std::string_view("wireedm");
        // The widths start with 0 and go on with the tool's thickness in millimetres, 0.25 for the
        // wire and 10 for the tools of the other jobs.
        EXPECT_EQ(tpgraphic::GetLaidWidths(*simulation.shell.GetProgramme(), u"tool", vxUnitsFactory::Metric),
                  (std::vector<float>{0, isWire ? 0.25F : 10.0F}))
            << job;
    }
}

} // namespace
