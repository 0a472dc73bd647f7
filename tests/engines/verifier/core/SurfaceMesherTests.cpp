#include "../cuts.h"

#include <engines/verifier/core/SurfaceMesher.h>

#include <cadcam/solidmeshes/revolvedmesh.h>
#include <cadcam/tools/revolved/vxDrill.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxSlotMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>

#include <tests/support/Solids.h>

#include <gtest/gtest.h>

#include <numbers>

namespace
{

using cuts::Poses;
using cuts::Side;
using std::numbers::pi;

constexpr double Cell = 0.2;
constexpr double Cube = Side * Side * Side;

cadcam::vxTMesh<float> MakeMesh(const verifier::Stock& stock)
{
    return verifier::SurfaceMesher(stock).MakeMesh(measures::vxMeasurable::Units::Metric);
}

TEST(SurfaceMesher, HasTheVolumeThatIsLeft)
{
    const cadcam::vxEndMill flat(MakeMillBody(6, 25, 40));
    const cadcam::vxEndMill wide(MakeMillBody(60, 25, 40));
    const cadcam::vxDrill drill(MakeMillBody(6, 25, 40), 90);
    const cadcam::vxSpherMill ball(MakeMillBody(6, 25, 40));
    const cadcam::vxSlotMill disc(MakeMillBody(8, 2, 40), {});
    const double lean = std::atan(0.75);

    struct Case
    {
        const char* name;
        const cadcam::vxRevolvedTool& tool;
        Poses poses;
        double removed;
    };
    const std::vector<Case> cases = {
        {"nothing", flat, {MakePose(-5, 3, 10), MakePose(-5, 15, 10)}, 0},
        {"slot", flat, {MakePose(5, 10, 15), MakePose(15, 10, 15)}, 5 * (60 + 9 * pi)},
        {"groove", ball, {MakePose(-5, 10, 15), MakePose(25, 10, 15)}, 20 * (2 * 6 + 4.5 * pi)},
        {"bore", drill, {MakePose(10, 10, 25), MakePose(10, 10, 5)}, pi * 9 * (12 + 1)},
        {"through bore", drill, {MakePose(10, 10, 25), MakePose(10, 10, -5)}, pi * 9 * 20},
        {"inner slot", disc, {MakePose(10, -6, 9), MakePose(10, 26, 9)}, 20 * 2 * 8},
        {"leaning slot", flat, {MakePose(-5, 10, 12, lean), MakePose(25, 10, 12, lean)}, 20 * 6 * 10},
        {"everything", wide, {MakePose(10, 10, 25), MakePose(10, 10, -1)}, Cube}};
    for (const Case& test : cases)
    {
        SCOPED_TRACE(test.name);
        const cuts::Bodies bodies = cuts::MakeBodies(test.tool, 0.001);
        verifier::Stock stock = cuts::MakeStock(Cell, 2);
        EXPECT_EQ(stock.Execute(cuts::MakeCuts(test.poses, bodies)).hasChanged, test.removed != 0);
        EXPECT_TRUE(tests::IsSolid(MakeMesh(stock), Cube - test.removed, 0.0005 * test.removed + 0.001));
    }
}

/// Some facets of a bar end just before a tile whose middle their plane passes.
TEST(SurfaceMesher, FollowsBars)
{
    for (const double cell : {0.438, 0.439, 0.45})
    {
        const std::vector<cadcam::vxTPoint2d<double>> half = {{0, 0}, {18, 0}, {18, 7.23}, {0, 7.23}, {0, 0}};
        const auto bar = cadcam::CreateRevolvedMesh<float>(cadcam::vx2dPolyLine<double>(half),
                                                           0.002,
                                                           measures::vxMeasurable::Units::Metric,
                                                           {.axis = cadcam::RevolutionAxis::X});
        const verifier::Stock stock(bar, {{0, -7.23, -7.23}, {18, 7.23, 7.23}}, cell, 2);
        const double volume = tests::GetVolume(bar);
        EXPECT_TRUE(tests::IsSolid(MakeMesh(stock), volume, 0.002 * volume)) << cell;
    }
}

TEST(SurfaceMesher, LooksAgainAtWhatWasCut)
{
    const cadcam::vxSpherMill ball(MakeMillBody(6, 25, 40));
    const cuts::Bodies bodies = cuts::MakeBodies(ball, 0.001);
    verifier::Stock stock = cuts::MakeStock(Cell, 2);
    verifier::SurfaceMesher mesher(stock);
    const auto getMesh = [&] { return mesher.MakeMesh(measures::vxMeasurable::Units::Metric); };
    EXPECT_TRUE(getMesh() == MakeMesh(stock));
    for (const double y : {2.0, 8.0, 9.0, 16.0})
    {
        stock.Execute(cuts::MakeCuts({MakePose(-5, y, 15), MakePose(25, y, 12)}, bodies));
        EXPECT_TRUE(getMesh() == MakeMesh(stock)) << y;
    }
}

}
