/*
 * Lets a vxTpDrawSweepSegment draw beads along toolpaths as the swept volumes of a vxTpDrawChain
 * and judges them by pixels just beside the lines. The fixture builds three red operations, two
 * with a bead and one without, and hands the toolpath to the chain before the volumes. Changed
 * points or feeds need SetGraphic again, changed colours just UpdateColors. The tests cover where
 * beads appear, their colours, the quality they fall back to, cuts by planes and the state of
 * OpenGL.
 */
#include <rovan/toolpath/drawing/vxTpDrawSweepSegment.h>

#include <tests/rovan/toolpath/drawing/DrawnToolpath.h>
#include <tests/rovan/view/GlState.h>

#include <gtest/gtest.h>

namespace
{

using namespace tpgraphic;
using tests::Toolpath;
using tests::ToolpathSheet;
using Keeper = Toolpath::OpKeeper;

// These also serve as masks: a colour & ~Red is black if it has no green and no blue, however dark
// the shading has made its red.
constexpr std::uint32_t Black = 0;
constexpr std::uint32_t Red = 0xFF0000;
constexpr std::uint32_t Green = 0x00FF00;
constexpr std::uint32_t Blue = 0x0000FF;

/// Three operations of six points, lit from where the viewer is. The tool lays down a bead of 4 pixels in the first
/// two.
class SweptVolumesTest : public testing::Test
{
protected:
    static constexpr std::size_t PointCount = 6;
    static constexpr int Beside = 1; ///< pixels from the middle of the way: within a bead, but not in a line

    SweptVolumesTest()
    {
        // A line of width 1 doesn't reach the pixel beside it, so colour found there belongs to a
        // bead.
        settings.SetNormalSegmentWidth(1);
        settings.SetCurrentMoveEnabled(false);
        glEnable(GL_LIGHT0);
        constexpr GLfloat none[] = {0, 0, 0, 1};
        glLightfv(GL_LIGHT0, GL_SPECULAR, none); // so that the colours are those of the moves alone
        glLightModeli(GL_LIGHT_MODEL_LOCAL_VIEWER, 0);
        for (std::size_t index = 0; index < 3; ++index)
        {
            Keeper operation;
            for (std::size_t point = 0; point < PointCount; ++point)
                operation.GetPointsPtr()->push_back(ToolpathSheet::GetPlace(index, point));
            operation.SetColor(0, {1, 0, 0});
            toolpath->AddOperation(operation);
        }
        chain.SetGraphic(toolpath);
        // One width for each operation by its index; 0 stands for no bead. The chain passes on the
        // toolpath it already has, so SetGraphic isn't repeated here.
        chain.SetSweptVolumes(std::make_unique<vxTpDrawSweepSegment>(std::vector<float>{4, 4, 0}));
    }

    // Gives access to the toolpath that the chain shares. A change made through it is seen after
    // SetGraphic, or after UpdateColors if it is a colour.
    Keeper& GetOperation(std::size_t index) { return toolpath->GetOperationByIndex(index); }
    void Draw(const DrawnSituation& situation) { sheet.Draw(chain, situation); }
    [[nodiscard]] std::uint32_t GetColorBeside(std::size_t operation, std::size_t point) const
    {
        // Halfway between this point and the next, in the picture of the last drawing.
        return sheet.GetColor(operation, point, ToolpathSheet::Distance / 2, Beside);
    }

    ToolpathSheet sheet{static_cast<int>(PointCount), 3};
    vxToolpathGraphicIniParams settings;
    misc::vxAutoPointer<Toolpath> toolpath = misc::MakeAutoPointer<Toolpath>(measures::vxMeasurable::Units::Metric);
    vxTpDrawChain chain;
};

TEST_F(SweptVolumesTest, StandWhereToolsLayMaterialDown)
{
    // A feed holds until the next entry, so only the move from point 2 to 3 is rapid and the bead
    // has a gap there.
    GetOperation(1).GetFeedMapPtr()->insert({{0, Keeper::FeedType::Feed}, {2, Keeper::FeedType::Rapid}});
    GetOperation(1).GetFeedMapPtr()->insert({3, Keeper::FeedType::Feed});
    chain.SetGraphic(toolpath);
    // Each way of drawing has to show the same places at each of these qualities.
    for (const bool isCompatible : {false, true})
        for (const int quality : {1, 2, 6})
        {
            settings.SetSweepForceUseLists(isCompatible);
            settings.SetSweepQuality(static_cast<vxToolpathGraphicIniParams::SweepMeshQuality>(quality));
            Draw({.settings = settings});
            EXPECT_EQ(GetColorBeside(0, 2) & ~Red, Black);
            // The bead is shaded, so its red is not exact. As the check above rules out green and
            // blue, this asks for a red part above 0x70, which is 112 of 255.
            EXPECT_GT(GetColorBeside(0, 2), 0x700000U) << "in the first frame";
            EXPECT_GT(GetColorBeside(1, 1), 0x700000U);
            EXPECT_EQ(GetColorBeside(1, 2), Black) << "a rapid move";
            EXPECT_GT(GetColorBeside(1, 3), 0x700000U);
            EXPECT_EQ(GetColorBeside(2, 2), Black) << "a line alone";
            EXPECT_EQ(sheet.GetLineColor(2, 2), Red);
        }
    // Where stocks are shown, the beads are left out.
    Draw({.settings = settings, .hasStocks = true});
    EXPECT_EQ(GetColorBeside(0, 2), Black);
}

TEST_F(SweptVolumesTest, DrawNothingWithoutAWay)
{
    // Two ways to have nothing to sweep: operation 0 is rapid from its first point on, and all
    // points of operation 1 are the same.
    GetOperation(0).GetFeedMapPtr()->insert({0, Keeper::FeedType::Rapid});
    GetOperation(1).GetPointsPtr()->assign(PointCount, ToolpathSheet::GetPlace(1, 0));
    chain.SetGraphic(toolpath);
    Draw({.settings = settings});
    EXPECT_EQ(GetColorBeside(0, 2), Black);
    // An operation with a width but without a volume must not lose its line as well.
    EXPECT_EQ(sheet.GetLineColor(0, 2), Red) << "its line stays";
    EXPECT_EQ(sheet.GetLineColor(2, 2), Red) << "the others, too";
}

TEST_F(SweptVolumesTest, ShowTheColourOfEachMove)
{
    settings.SetSweepQuality(vxToolpathGraphicIniParams::SweepMeshQuality::Highest);
    // The first drawing makes the beads in red, so that the new colours below have to reach
    // volumes that already exist.
    Draw({.settings = settings});
    GetOperation(0).GetColorMapPtr()->insert_or_assign(3, Keeper::vxColor{{0, 0, 1}});
    GetOperation(0).GetColorMapPtr()->insert_or_assign(4, Keeper::vxColor{{1, 0, 0}});
    // The range holds point 3 alone. The entry at point 4 just ends the blue there; that move was
    // red before.
    chain.UpdateColors({{0, 3}, {0, 4}});
    Draw({.settings = settings});
    for (std::size_t point = 0; point + 1 < PointCount; ++point)
        EXPECT_EQ(GetColorBeside(0, point) & (point == 3 ? ~Blue : ~Red), Black) << point;

    // Two moves are now one piece.
    chain.SetSweptVolumes(std::make_unique<vxTpDrawSweepSegment>(std::vector<float>{8, 0, 0}));
    Draw({.settings = settings});
    // Moves 2 and 3 share a piece with this wider bead, and the piece is blue although move 2 is
    // red in the toolpath.
    for (std::size_t point = 0; point + 1 < PointCount; ++point)
        EXPECT_EQ(GetColorBeside(0, point) & (point == 2 || point == 3 ? ~Blue : ~Red), Black) << point;
    Draw({.settings = settings, .isHighlighted = true});
    EXPECT_EQ(GetColorBeside(0, 3) & ~Green, Black);
}

/// A way with so many corners has no room for the finest volume.
TEST_F(SweptVolumesTest, TellHowFineTheyCanBe)
{
    using Quality = vxToolpathGraphicIniParams::SweepMeshQuality;
    auto& points = *GetOperation(0).GetPointsPtr();
    // Adds 16000 points that zigzag between x = 0 and x = 9, so that the way turns at each of
    // them.
    for (int corner = 0; corner < 8000; ++corner)
        for (const float aside : {0.0F, 9.0F})
            points.emplace_back(aside, 9.0F * static_cast<float>(corner), 0.0F);
    // Pairs of the quality asked for and the one reported. 6 is lowered to 5; for 5 and 1 nothing
    // is reported, so heard keeps its initial 0.
    for (const auto& [asked, told] : {std::pair(6, 5), {5, 0}, {1, 0}})
    {
        Quality heard{};
        settings.SetSweepQuality(static_cast<Quality>(asked));
        vxTpDrawSweepSegment volumes({4, 0, 0}, [&](Quality quality) { heard = quality; });
        // Used without a chain here, so the test makes the calls itself: SetGraphic first, then
        // Prepare, after which the quality must have been reported.
        volumes.SetGraphic(toolpath);
        volumes.Prepare({.settings = settings});
        EXPECT_EQ(static_cast<int>(heard), told) << asked;
    }
}

TEST_F(SweptVolumesTest, AreCutByPlanesInTheirOwnColour)
{
    settings.SetLayerIntervalEnabled(true);
    settings.SetUpperLayerEnabled(true);
    settings.SetUpperLayerShown(true);
    settings.SetUpperLayerColor({0, 0, 1});
    settings.SetSectionPlaneTransparency(1);
    // The last component of 0 makes this a direction, so the light comes from behind and the faces
    // turned to the viewer get none of it. Full blue then shows that the colour of the cut doesn't
    // depend on the light.
    constexpr GLfloat behind[] = {0, 0, -1, 0};
    glLightfv(GL_LIGHT0, GL_POSITION, behind);
    Draw({.settings = settings, .layerThickness = 10});
    EXPECT_EQ(GetColorBeside(0, 2), Blue);
}

TEST_F(SweptVolumesTest, LeaveTheStateOfOpenGLAlone)
{
    // Taken before the first drawing, so that the making of the volumes is compared too, not just
    // their drawing.
    const tests::GlState before = tests::GlState::Get();
    Draw({.settings = settings});
    EXPECT_EQ(tests::GlState::Get().GetDifferences(before), "");
}

} // namespace
