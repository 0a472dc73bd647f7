/*
 * Draws a toolpath of one operation onto a sheet and reads back which of its points are visible,
 * before and after it is matched to the simulation.
 */
#include <rovan/toolpath/HostToolpath.h>

#include <tests/rovan/toolpath/drawing/DrawnToolpath.h>

#include <gtest/gtest.h>

namespace
{

using namespace tpgraphic;
using tests::Toolpath;
using tests::ToolpathSheet;

TEST(HostToolpath, HidesPointsWithinMovesOnceItFollowsTheSimulation)
{
    constexpr auto Metric = measures::vxUnitsFactory::Metric;
    constexpr std::size_t PointCount = 6;
    Toolpath::OpKeeper operation;
    for (std::size_t point = 0; point < PointCount; ++point)
        for (const auto& list : {operation.GetPointsPtr(), operation.GetToolAxVecPtr()})
            list->push_back(ToolpathSheet::GetPlace(0, point));
    operation.SetColor(0, {1, 1, 1});
    const auto graphic = misc::MakeAutoPointer<Toolpath>(Metric);
    graphic->AddOperation(operation);
    HostToolpath toolpath(graphic, Metric, false);

    vxToolpathGraphicIniParams settings;
    settings.SetDrawMode(vxToolpathColorScheme::None);
    settings.SetNormalSegmentWidth(1);
    settings.SetToolTipPointsEnabled(true);
    settings.SetToolTipSize(3);
    ToolpathSheet sheet(PointCount, 1);
    // Draws anew at each call and gives one letter per point: x where the sheet has a colour, a
    // dot where it is blank. Both checks can thus share it.
    const auto read = [&]
    {
        sheet.Draw(*toolpath.GetDrawChain(), {.settings = settings, .current = {1, 0}, .showsOwnGraphics = true});
        std::string letters;
        for (std::size_t point = 0; point < PointCount; ++point)
            letters += sheet.GetColor(0, point, 0, 1) == 0 ? '.' : 'x';
        return letters;
    };
    EXPECT_EQ(read(), "xxxxxx");
    // The function picks the odd places 1, 3 and 5 as lying within moves, so of six points only 0,
    // 2 and 4 stay visible.
    toolpath.Match(*graphic, nullptr, [](const ToolpathPlace& move) { return move.point % 2 == 1; });
    EXPECT_EQ(read(), "x.x.x.");
}

} // namespace
