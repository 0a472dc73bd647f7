/*
 * Checks the pair of planes that cuts a toolpath down to the wanted layers. Each case adjusts
 * fresh settings, and the distances of the planes along the section normal are compared with
 * numbers worked out by hand.
 */
#include <rovan/toolpath/drawing/sectionplanes.h>

#include <cadcam/errors/vxcadcamException.h>

#include <gtest/gtest.h>

#include <functional>

namespace
{

using namespace tpgraphic;
using Graphic = rovan::vxToolPathGraphic<float>;
using Settings = vxToolpathGraphicIniParams;

struct Case
{
    const char* name;
    std::function<void(Settings&)> prepare;
    // The lower edge lies half of this below zero. For 4 that is -2, and two layers lead up to -2
    // + 2 * 4 = 6. A manual thickness changes the steps but not the edge: -2 + 2 * 1 = 0.
    float layerThickness;
    float upper;
    float lower;
};

/// Layers are counted from 0 up to 100, unless the case says otherwise.
const Case cases[] = {
    {"layers as thick as the tool", [](Settings&) {}, 4, 6, -2},
    {"layers of another thickness",
     [](Settings& settings)
     {
         settings.SetLayerThicknessManual(true);
         settings.SetManualLayerThickness(1);
     },
     4,
     0,
     -2},
    {"one layer",
     [](Settings& settings)
     {
         settings.SetSectionBySingleLayerEnabled(true);
         settings.SetSingleLayerValue(3);
     },
     1,
     2.5F,
     1.5F},
    {"more layers than there are", [](Settings& settings) { settings.SetUpperLayerValue(1000); }, 1, 100.5F, -0.5F},
    {"where the tool is",
     [](Settings& settings)
     {
         settings.SetLayerIntervalEnabled(false);
         // The tool stands at height 10, and half of 6 on either side gives 13 and 7.
         settings.SetCurrentLayerEnabled(true);
     },
     6,
     13,
     7},
};

TEST(SectionPlanes, KeepTheLayersThatAreWanted)
{
    Graphic graphic(measures::vxMeasurable::Units::Metric);
    Graphic::OpKeeper operation;
    operation.GetPointsPtr()->assign({{0, 0, 0}, {5, 5, 10}});
    graphic.AddOperation(operation);
    for (const Case& shown : cases)
    {
        SCOPED_TRACE(shown.name);
        Settings settings;
        settings.SetLayerIntervalEnabled(true);
        // The length must not matter: unscaled, the height of 10 would count as 70.
        settings.SetSectionNormal({0, 0, 7}); // as long as it likes
        shown.prepare(settings);
        const DrawnSituation situation{.settings = settings, .current = {0, 1}, .layerThickness = shown.layerThickness};
        const std::vector<SectionPlane> planes = GetSectionPlanes(graphic, situation);
        ASSERT_EQ(planes.size(), 2U);
        EXPECT_FLOAT_EQ(planes[0].distance, shown.upper);
        // The upper plane keeps what is below it, the lower one what is above, so the layers
        // between them remain.
        EXPECT_FALSE(planes[0].keepsUpperSide);
        EXPECT_FLOAT_EQ(planes[1].distance, shown.lower);
        EXPECT_TRUE(planes[1].keepsUpperSide);
        // The situation refers to these settings, so it sees the change. A normal without a
        // direction is refused.
        settings.SetSectionNormal({});
        EXPECT_THROW((void)GetSectionPlanes(graphic, situation), vxcadcamException);
    }
}

TEST(SectionPlanes, CutNothingUnlessLayersAreWanted)
{
    const Graphic graphic(measures::vxMeasurable::Units::Metric);
    Settings settings;
    EXPECT_TRUE(GetSectionPlanes(graphic, {.settings = settings}).empty());
    settings.SetCurrentLayerEnabled(true);
    // A tool place outside the graphic gives no planes, not an exception.
    EXPECT_TRUE(GetSectionPlanes(graphic, {.settings = settings, .current = {3, 0}}).empty()) << "the tool isn't there";
}

} // namespace
