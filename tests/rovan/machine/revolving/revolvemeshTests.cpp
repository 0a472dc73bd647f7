/*
 * Sweeps meshes about an axis and checks that the result is a closed solid of the right volume.
 * The helpers build boxes and turned shapes, and the table of bodies pairs each with a volume
 * worked out by hand, which two parameterised tests use. The remaining tests cover a tilted box,
 * many small steps and meshes without volume. Volumes are compared within tolerances, as the swept
 * surfaces are made of flat triangles.
 */
#include <rovan/machine/revolving/revolvemesh.h>

#include <cadcam/solidmeshes/prism.h>
#include <cadcam/solidmeshes/revolvedmesh.h>
#include <cadcam/values/matrices.h>

#include <gtest/gtest.h>

#include <tests/support/Solids.h>

#include <functional>
#include <numbers>
#include <ostream>

namespace
{

using cadcam::vx2dPolyLine;
using Mesh = cadcam::vxTMesh<float>;
using Matrix = cadcam::vxMatrix<float, 4, 4>;
using std::numbers::pi;

constexpr auto Metric = measures::vxUnitsFactory::Metric;

/// A prism from one height to another above a rectangle.
Mesh MakeBox(double x1, double x2, double y1, double y2, double z1, double z2)
{
    // The first point is repeated at the end to close the outline.
    const vx2dPolyLine<double> outline({{x1, y1}, {x2, y1}, {x2, y2}, {x1, y2}, {x1, y1}});
    Mesh mesh(Metric);
    cadcam::CreatePrismMesh(std::span(&outline, 1), {.start = z1, .end = z2}, Metric).CopyInto(mesh);
    return mesh;
}

// The triangles are merely put together, so overlapping bodies stay separate shells within one
// mesh.
Mesh Unite(std::initializer_list<Mesh> bodies)
{
    Mesh united(Metric);
    for (const Mesh& body : bodies)
        united.Append(body);
    return united;
}

// In a point, x is the distance from the axis and y the height. A hole is turned inside out so
// that it takes volume away from the body around it.
Mesh TurnOutline(std::vector<cadcam::vxTPoint2d<double>> points, bool isHole = false)
{
    return cadcam::CreateRevolvedMesh<float>(
        vx2dPolyLine<double>(std::move(points)), 0.05, Metric, {.isInsideOut = isHole});
}

struct Body
{
    const char* name;
    Mesh mesh;
    double volume; ///< of what it sweeps about z
    double excess; ///< how much more may come out
    // Lets a failing test print the name instead of the bytes of the whole body.
    friend std::ostream& operator<<(std::ostream& out, const Body& body) { return out << body.name; }
};

// An inner radius of 0 gives a full cylinder. For the jaw, the nearest point is 10 from the axis
// and the furthest corner hypot(20, 5), about 20.6, so the volume is pi * (425 - 100) * 30, about
// 30631.
double GetTubeVolume(double inner, double outer, double height)
{
    return pi * (outer * outer - inner * inner) * height;
}

// What comes out is round to about a thousandth.
const Body bodies[] = {
    {"jaw", MakeBox(10, 20, -5, 5, 0, 30), GetTubeVolume(10, std::hypot(20, 5), 30), 0},
    {"steppedJaw",
     Unite({MakeBox(30, 50, -8, 8, 0, 20), MakeBox(12.5, 50, -8, 8, 20, 33.3)}),
     GetTubeVolume(30, std::hypot(50, 8), 20) + GetTubeVolume(12.5, std::hypot(50, 8), 13.3),
     0},
    {"blockOnTheAxis", MakeBox(-10, 20, -5, 5, -7, 7), GetTubeVolume(0, std::hypot(20, 5), 14), 0},
    {"overlappingShells",
     Unite({MakeBox(-10, 10, -10, 10, 0, 10), MakeBox(-5, 5, -5, 5, 0, 10)}),
     GetTubeVolume(0, std::hypot(10, 10), 10),
     0},
    {"tube", TurnOutline({{20, 0}, {30, 0}, {30, 40}, {20, 40}, {20, 0}}), GetTubeVolume(20, 30, 40), 0},
    {"closedHollow",
     Unite({TurnOutline({{0, 0}, {30, 0}, {30, 40}, {0, 40}}),
            TurnOutline({{0, 10}, {20, 10}, {20, 30}, {0, 30}}, true)}),
     GetTubeVolume(0, 30, 40) - GetTubeVolume(0, 20, 20),
     0},
    {"ringInTwoParts",
     Unite({MakeBox(10, 20, -5, 5, 0, 30), MakeBox(10, 20, -5, 5, 50, 60)}),
     GetTubeVolume(10, std::hypot(20, 5), 40),
     0},
    {"cone", TurnOutline({{0, 0}, {30, 0}, {0, 40}}), pi * 30 * 30 * 40 / 3, 700},
};

class ATurningBody : public testing::TestWithParam<Body>
{
};

// The names become part of the test names, so they must be unique and free of blanks.
INSTANTIATE_TEST_SUITE_P(Shapes, ATurningBody, testing::ValuesIn(bodies),
                         [](const auto& body) { return std::string(body.param.name); });

TEST_P(ATurningBody, SweepsAClosedSolid)
{
    const auto& [name, mesh, volume, excess] = GetParam();
    const Mesh swept = RevolveMesh(mesh, {{}, {0, 0, 1}});
    // The allowed range reaches from the volume to the volume plus the excess, widened by 0.2 % of
    // the volume at both ends. For the cone that is about 37624 to 38474.
    EXPECT_TRUE(tests::IsSolid(swept, volume + excess / 2, excess / 2 + 0.002 * volume));
}

TEST_P(ATurningBody, SweepsTheSameAboutAnyAxis)
{
    // The direction is about 2.29 long, so the sweep mustn't depend on a unit vector.
    const TurningAxis axis{{100, -20, 7}, {1, -2, 0.5F}};
    Mesh placed = GetParam().mesh;
    placed.Transform(cadcam::RotationMatrixBetweenVectors<float>({0, 0, 1}, axis.direction, axis.centre));
    const Mesh expected = RevolveMesh(GetParam().mesh, {{}, {0, 0, 1}});
    const Mesh swept = RevolveMesh(placed, axis);
    // Moving a body along with its axis keeps the swept volume, so the sweep about z serves as the
    // measure.
    EXPECT_TRUE(tests::IsSolid(swept, tests::GetVolume(expected), 0.01 * tests::GetVolume(expected)));
}

/// A missed collision is worse than one too many.
TEST(RevolveMesh, NeverGivesLessThanTheMesh)
{
    Mesh tilted = MakeBox(15, 40, -6, 9, -20, 20);
    tilted.Transform(cadcam::RotationMatrixAroundAxis<float>({0.6F, 0, 0.8F}, 33));
    const Mesh swept = RevolveMesh(tilted, {{}, {0, 0, 1}});
    for (const auto& corner : tilted.GetPoints())
    {
        double furthest = 0; // of what is swept at the height of the corner
        // Points of the sweep needn't lie at exactly the height of a corner, hence the band of 1
        // to either side. If none is in it, furthest stays 0 and the check fails.
        for (const auto& point : swept.GetPoints())
            if (std::abs(point.z - corner.z) < 1)
                furthest = std::max(furthest, std::hypot(double(point.x), double(point.y)));
        EXPECT_GE(furthest, std::hypot(double(corner.x), double(corner.y)) - 1e-4);
    }
    EXPECT_TRUE(tests::IsWatertight(swept));
}

/// Each has a height of its own, so there are thousands of steps.
TEST(RevolveMesh, SweepsABedOfNails)
{
    constexpr int side = 60;
    constexpr double ring = 0.25;
    // Rings of 0.25 reach out to 180, and the furthest corner is at hypot(120, 120), about 169.7,
    // so the index stays within the 720 entries.
    std::vector<double> heights(static_cast<std::size_t>(side * 3 / ring)); // of what turns there
    Mesh nails(Metric);
    for (int i = 0; i < side * side; ++i)
    {
        const double x = 2 * (i % side) + 1;
        const double y = 2 * (i / side) + 1;
        // 977 and 3600 have no common factor, so the remainders are all different and the heights
        // run from 20 to 55.99 without a repeat.
        const double height = 20 + 0.01 * (i * 977 % (side * side));
        nails.Append(MakeBox(x, x + 1, y, y + 1, 0, height));
        // All nails have positive x and y, so the nearest corner is (x, y) and the furthest (x +
        // 1, y + 1). The first nail covers the rings 5 to 11.
        const auto last = static_cast<std::size_t>(std::hypot(x + 1, y + 1) / ring);
        for (auto at = static_cast<std::size_t>(std::hypot(x, y) / ring); at <= last; ++at)
            heights[at] = std::max(heights[at], height);
    }
    double volume = 0;
    // Ring i lies between the radii i * ring and (i + 1) * ring, and the difference of their
    // squares is ring * ring * (2 * i + 1).
    for (std::size_t i = 0; i < heights.size(); ++i)
        volume += pi * ring * ring * static_cast<double>(2 * i + 1) * heights[i];
    EXPECT_TRUE(tests::IsSolid(RevolveMesh(nails, {{}, {0, 0, 1}}), 1.01 * volume, 0.02 * volume));
}

TEST(RevolveMesh, GivesNothingForWhatEnclosesNothing)
{
    EXPECT_EQ(RevolveMesh(Mesh(Metric), {{}, {0, 0, 1}}).GetNumberOfTriangles(), 0U);
    Mesh flat(Metric);
    // All corners are at height 5, so turning the triangle gives a disc without thickness.
    flat.AddTriangle({10, 0, 5}, {20, 0, 5}, {10, 10, 5});
    EXPECT_EQ(RevolveMesh(flat, {{}, {0, 0, 1}}).GetNumberOfTriangles(), 0U);
}

} // namespace
