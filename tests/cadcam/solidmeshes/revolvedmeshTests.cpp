/*
 * Turns flat profiles into triangle meshes, once with float and once with double coordinates, and
 * holds the results against bodies worked out by hand. In a profile x is the distance from the
 * axis and y the height along it, unless the axis is X. The tables give a profile with the volume,
 * the number of points or the box its mesh must have. The volume is signed, so one comparison
 * covers both the size and the side to which the triangles face. The last test covers profiles and
 * tolerances that raise an error or give an empty mesh.
 */
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/errors/codes.h>
#include <cadcam/solidmeshes/revolvedmesh.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Solids.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace
{

using std::numbers::pi;
using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using Units = measures::vxMeasurable::Units;
using tests::MakeContour;

// Only the mesh has coordinates of type T. Profiles and tolerances are double in both runs, so the
// float run also shows what rounding does to closely spaced points.
template <class T>
class CreateRevolvedMesh : public testing::Test
{
public:
    static cadcam::vxTMesh<T> Revolve(const cadcam::vx2dGeometry<double>& profile, double tolerance)
    {
        return cadcam::CreateRevolvedMesh<T>(profile, tolerance, Units::Inch);
    }
};

using Numbers = testing::Types<float, double>;
TYPED_TEST_SUITE(CreateRevolvedMesh, Numbers);

TYPED_TEST(CreateRevolvedMesh, MakesClosedSolidsThatFaceOutwards)
{
    const struct
    {
        const char* name;
        // The way a profile runs must not matter. An open end that stands off the axis is closed
        // by a disc, so the wall alone gives the full cylinder of 5 * 5 * 20 * pi. A profile that
        // ends where it began gets no discs, which leaves the bore open: (100 - 25) * 20 * pi.
        Contour profile;
        // Sum of simple bodies. The steps have radii 4, 8, 2 and 6 over heights 2, 2, 2 and 3,
        // which gives 32 + 128 + 8 + 108 times pi. A doughnut has 2 * pi * pi * R * r * r, with 20
        // and 5 that is 1000 * pi * pi.
        double volume;
        // The tiny and the huge body bring their own tolerance, because 0.05 is fifty times the
        // radius of the tiny ball.
        double tolerance = 0.05;
    } cases[] = {
        {"cylinder", MakeContour(PolyLine({{0, 0}, {5, 0}, {5, 20}, {0, 20}})), 500 * pi},
        {"downwards", MakeContour(PolyLine({{0, 20}, {5, 20}, {5, 0}, {0, 0}})), 500 * pi},
        {"only its wall", MakeContour(Line({5, 0}, {5, 20})), 500 * pi},
        {"closed along the axis", MakeContour(PolyLine({{0, 0}, {5, 0}, {5, 20}, {0, 20}, {0, 3}, {0, 0}})), 500 * pi},
        {"bore", MakeContour(PolyLine({{5, 0}, {10, 0}, {10, 20}, {5, 20}, {5, 0}})), 1500 * pi},
        {"bore, clockwise", MakeContour(PolyLine({{5, 0}, {5, 20}, {10, 20}, {10, 0}, {5, 0}})), 1500 * pi},
        {"bore, closed by a hair's breadth",
         MakeContour(PolyLine({{5, 0}, {10, 0}, {10, 20}, {5, 20}, {5, 1e-13}})),
         1500 * pi},
        {"steps and an undercut",
         MakeContour(PolyLine({{0, 0}, {4, 0}, {4, 2}, {8, 2}, {8, 4}, {2, 4}, {2, 6}, {6, 6}, {6, 9}})),
         (32 + 128 + 8 + 108) * pi},
        {"hollow tip", MakeContour(PolyLine({{0, 5}, {8, 5}, {8, 0}, {10, 0}, {10, 20}})), (2000 - 320) * pi},
        {"hourglass", MakeContour(PolyLine({{3, 0}, {0, 3}, {3, 6}})), 18 * pi},
        {"ball", MakeContour(Arc({0, 10}, 10, 270, 180)), 4000 * pi / 3},
        {"ball-nosed mill", MakeContour(Arc({0, 5}, 5, 270, 90), Line({5, 5}, {5, 30})), (250. / 3 + 625) * pi},
        {"doughnut", MakeContour(Arc({20, 0}, 5, 45, 360)), 1000 * pi * pi},
        {"doughnut without a hole", MakeContour(Arc({5, 0}, 5, 180, -360)), 250 * pi * pi},
        {"repeated points", MakeContour(PolyLine({{0, 0}, {0, 0}, {5, 0}, {5, 0}, {5, 20}, {5, 20}})), 500 * pi},
        {"points that a float can hardly tell apart",
         MakeContour(PolyLine({{100, 0}, {100.00001, 0}, {100.00002, 1e-5}, {100, 10}, {99.99999, 10}, {1e-5, 10}})),
         1e5 * pi},
        {"needle", MakeContour(PolyLine({{1e-5, 0}, {1e-5, 10}, {5, 10}, {5, 20}})), 250 * pi},
        {"tiny", MakeContour(Arc({0, 0}, 1e-3, 270, 180)), 4e-9 * pi / 3, 1e-6},
        {"huge", MakeContour(Line({1e6, -1e7}, {1e6, 1e7})), 2e19 * pi, 40},
    };
    for (const auto& [name, profile, volume, tolerance] : cases)
    {
        const auto mesh = this->Revolve(profile, tolerance);
        EXPECT_EQ(mesh.GetUnits(), Units::Inch);
        EXPECT_GT(mesh.GetNumberOfTriangles(), 0) << name;
        // A surface that is off by at most the tolerance changes the volume by about its area
        // times the tolerance. The share of the volume on top leaves room for float coordinates,
        // whose error grows with the body.
        const double rounding = 1e-6 * volume;
        EXPECT_TRUE(tests::IsSolid(mesh, volume, tests::GetSurface(mesh) * tolerance + rounding)) << name;
    }
}

TYPED_TEST(CreateRevolvedMesh, HasOnePointOnTheAxisAndOneForEachDirectionElsewhere)
{
    const struct
    {
        double radius;
        double tolerance;
        // Directions in a full turn. They grow as the tolerance shrinks against the radius, but
        // stay between 10 and 360 here: a tolerance of 5 on a radius of 1 still gives 10, and
        // 1e-11 on a radius of 1000 gives 360.
        std::size_t steps;
    } cases[] = {{10, 0.01, 350},
                 {10, 0.1, 110},
                 {5, 0.001, 360},
                 {1, 0.45, 13},
                 {1, 0.5, 10},
                 {0.001, 1e-4, 30},
                 {1, 1, 10},
                 {1, 5, 10},
                 {1000, 1e-11, 360}};
    for (const auto& [radius, tolerance, steps] : cases)
    {
        const auto mesh = this->Revolve(PolyLine({{radius, 1}, {radius, 2}}), tolerance);
        // Two rings of points and the centres of two discs. With 350 steps that is 702 points, and
        // 1400 triangles: 700 for the wall and 350 for each disc. Points repeated for each
        // triangle, or at the seam of the turn, would break the count.
        EXPECT_EQ(mesh.GetPoints().size(), 2 * steps + 2) << radius;
        EXPECT_EQ(mesh.GetNumberOfTriangles(), 4 * steps) << radius;
        EXPECT_EQ(std::ranges::count(mesh.GetPoints(), cadcam::vxTPoint3d<TypeParam>{0, 0, 2}), 1) << radius;
        // One direction lies exactly along x, so the radius comes through without any rounding but
        // that to the mesh's type.
        EXPECT_EQ(mesh.GetBoundingBox().max.x, static_cast<TypeParam>(radius));
    }
}

TYPED_TEST(CreateRevolvedMesh, ReachesTheAxisFromNearby)
{
    // The point at radius 1e-4 is nearer to the axis than the tolerance of 0.01, yet the outline
    // must still run on to a single point on the axis.
    const PolyLine outline({{0, 0}, {5, 0}, {5, 1000}, {1e-4, 1000}, {0, 1000}, {0, 0}});
    const auto mesh = this->Revolve(outline, 0.01);
    EXPECT_EQ(std::ranges::count(mesh.GetPoints(), cadcam::vxTPoint3d<TypeParam>{0, 0, 1000}), 1);
}

TYPED_TEST(CreateRevolvedMesh, TurnsAboutAnyAxis)
{
    using enum cadcam::RevolutionAxis;
    using Box = cadcam::vx3dBoundingBox<TypeParam>;
    const PolyLine profile({{1, 0}, {1, 3}, {5, 3}, {5, 0}, {1, 0}}); // an area of 12 around (3, 1.5)
    const struct
    {
        // The place holds the two coordinates across the axis in the order x, y, z: x and y for Z,
        // x and z for Y, y and z for X.
        cadcam::Revolution revolution;
        // Area times the way of its centre: 12 * 2 * pi * 3 = 72 * pi about Y and Z. About X the
        // profile's y becomes the radius, so the centre is only 1.5 away and 36 * pi remain.
        // Turned inside out, the volume changes its sign.
        double volume;
        Box box;
    } cases[] = {
        {{.axis = Z, .place = {10, 20}}, 72 * pi, {{5, 15, 0}, {15, 25, 3}}},
        {{.axis = Y, .place = {10, 20}}, 72 * pi, {{5, 0, 15}, {15, 3, 25}}},
        {{.axis = X, .place = {10, 20}}, 36 * pi, {{1, 7, 17}, {5, 13, 23}}},
        {{.axis = Y, .isInsideOut = true}, -72 * pi, {{-5, 0, -5}, {5, 3, 5}}},
    };
    for (const auto& [revolution, volume, box] : cases)
    {
        const auto mesh = cadcam::CreateRevolvedMesh<TypeParam>(profile, 0.001, Units::Inch, revolution);
        EXPECT_TRUE(tests::IsSolid(mesh, volume, 0.1));
        EXPECT_LE(GetLength(mesh.GetBoundingBox().min - box.min), TypeParam(1e-3));
        EXPECT_LE(GetLength(mesh.GetBoundingBox().max - box.max), TypeParam(1e-3));
    }
}

TYPED_TEST(CreateRevolvedMesh, RefusesWhatHasNoSurface)
{
    const auto noRadius = tests::Raises(0, u"Profile could not be revolved. ( maxRadius = 0)");
    const auto noTolerance = tests::Raises(0, u"Profile could not be revolved.(tolerance = 0)");
    const PolyLine wall({{5, 0}, {5, 20}});
    // The tolerance is wrong as well, but the missing radius is reported first.
    EXPECT_THAT([&] { (void)this->Revolve(PolyLine({{0, 0}, {0, 20}}), 0); }, noRadius);
    // NaN compares false with everything, so a plain test for "not above zero" written as <= would
    // let it through.
    for (const double tolerance : {0.0, -1.0, std::nan("")})
        EXPECT_THAT([&] { (void)this->Revolve(wall, tolerance); }, noTolerance);
    // 1e39 fits a double but exceeds the largest float of about 3.4e38. It is refused in both
    // runs, as a radius and as a height.
    for (const double coordinate : {1e39, -1e39, std::nan("")})
    {
        EXPECT_THAT([&] { (void)this->Revolve(PolyLine({{5, 0}, {coordinate, 20}}), 0.01); },
                    tests::Raises(cadcam::codes::InfiniteCoordinates));
        EXPECT_THAT([&] { (void)this->Revolve(PolyLine({{5, coordinate}, {5, 20}}), 0.01); },
                    tests::Raises(cadcam::codes::InfiniteCoordinates));
    }

    // Too few points for a line are no error, in contrast to a line along the axis: the mesh is
    // just empty.
    EXPECT_EQ(this->Revolve(Contour(), 0.01).GetNumberOfTriangles(), 0);
    EXPECT_EQ(this->Revolve(PolyLine({{5, 5}}), 0.01).GetNumberOfTriangles(), 0);
}

} // namespace
