/*
 * Checks the drawn toolpath for each sample job, once by its pixels and once by its points. The
 * fixture takes one picture with the toolpath and one without it, and counts the pixels that
 * differ. In both tests nothing of the toolpath exists until a draw mode is set and
 * RefreshColoring is called.
 */
#include <rovan/toolpath/vxToolpathCoreManager.h>
#include <rovan/view/mkdToolpathCustomGraphic.h>

#include <platform/imagefiles.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using State = ObjectGroupVisualState;
using Group = ObjectGroupType;

class ToolpathGraphic : public testing::TestWithParam<SampleJob>
{
protected:
    /// By what is missing without it.
    std::size_t CountToolpathPixels()
    {
        // The hidden picture comes second, so the toolpath is left hidden after each count.
        const platform::Image with = TakePicture(State::Visible);
        const platform::Image without = TakePicture(State::Hidden);
        std::size_t count = 0;
        // A pixel has three bytes and counts once, however many of them differ. Both pictures have
        // the same size, so one index serves for both.
        for (std::size_t pixel = 0; pixel < with.pixels.size(); pixel += 3)
            count += std::equal(&with.pixels[pixel], &with.pixels[pixel] + 3, &without.pixels[pixel]) ? 0 : 1;
        return count;
    }

    Host host{GetParam().machine};

private:
    platform::Image TakePicture(State toolpath)
    {
        vxIRovanViewService& view = host.facade.GetViewService();
        view.SetObjectGroupVisualState(Group::Toolpath, toolpath);
        const std::u16string file = (m_folder.Path() / "picture.png").u16string();
        view.SaveScreen(misc::vxFileName(file, false).GetFullPath(), 400, 300, u"image/png");
        return platform::LoadImage(file).value();
    }

    TemporaryFolder m_folder;
};

TEST_P(ToolpathGraphic, IsSeenWhenSomebodyWantsIt)
{
    vxIRovanViewService& view = host.facade.GetViewService();
    host.Load(GetParam());
    // With these groups hidden, they can't cover the line.
    for (const Group group : {Group::Geometries, Group::Tools, Group::Stock, Group::InitialStock, Group::Workpiece})
        view.SetObjectGroupVisualState(group, State::Hidden);
    EXPECT_EQ(CountToolpathPixels(), 0U);
    tpgraphic::vxToolpathBaseManager& toolpaths = *host.facade.GetToolpathManager();
    toolpaths.GetIniParams().SetDrawMode(tpgraphic::vxToolpathColorScheme::Feed);
    toolpaths.RefreshColoring();
    // The count above left the toolpath hidden, so it is shown again before the view is fitted.
    view.SetObjectGroupVisualState(Group::Toolpath, State::Visible);
    view.FitToScreen();
    EXPECT_GT(CountToolpathPixels(), 20U);
}

TEST_P(ToolpathGraphic, HasOneLineThroughAllThatIsShown)
{
    host.Load(GetParam());
    auto& toolpaths = dynamic_cast<tpgraphic::vxToolpathCoreManager&>(*host.facade.GetToolpathManager());
    const auto& objects = toolpaths.GetSimulation()->GetKinematicsProcessor().GetObjectMap();
    // The default target must hold a toolpath geometry, as the cast to a reference below throws
    // std::bad_cast otherwise.
    const auto place = objects.at(toolpaths.GetDefaultTargetName()).position->GetValue();
    const rovan::mkdToolpathCustomGraphic graphic(dynamic_cast<rovan::mkdToolpathGeometry&>(*place));
    // Asks for the geometry anew on each call, because it changes with what is shown. It may be
    // called only after the coloring, as there is no object to dereference before that.
    const auto getPoints = [&]
    { return dynamic_cast<cadcam::vx3dPolyLine<float>&>(*graphic.GetGeometryObject()).GetPoints(); };
    EXPECT_FALSE(graphic.GetGeometryObject());

    toolpaths.GetIniParams().SetDrawMode(tpgraphic::vxToolpathColorScheme::Feed);
    toolpaths.RefreshColoring();
    const auto& operations = *toolpaths.GetToolpaths().front().graphic->GetOperationsVectorPtr();
    EXPECT_EQ(getPoints().front(), operations.front().GetPointsPtr()->front());
    EXPECT_EQ(getPoints().back(), operations.back().GetPointsPtr()->back());

    // From here the line must end with the first operation and no longer with the last one.
    toolpaths.RenderSingleOperation();
    EXPECT_EQ(getPoints().front(), operations.front().GetPointsPtr()->front());
    EXPECT_EQ(getPoints().back(), operations.front().GetPointsPtr()->back());
}

// The machine becomes part of the test's name, so the sample jobs need different machines, named
// with letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Machines, ToolpathGraphic, testing::ValuesIn(sampleJobs),
                         [](const auto& info) { return std::string(info.param.machine); });

} // namespace
