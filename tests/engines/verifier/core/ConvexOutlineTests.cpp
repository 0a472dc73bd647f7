/*
 * Checks that the convex shapes into which outlines are split fill the same room as the outlines.
 * For each kind of revolved tool, random places are measured against all sweeps of a tool that
 * stands still, and the nearest is compared with the slower answer of Judge. For an insert drawn
 * by hand, a grid of places is compared with a distance written out as a formula. Both take the
 * shapes as a union: a place is inside if at least one shape has it.
 */
#include "../cuts.h"

#include <engines/verifier/core/carving.h>

#include <cadcam/tools/revolved/visitrevolvedtool.h>

#include <gtest/gtest.h>

#include <numbers>
#include <random>
#include <typeinfo>

namespace
{

constexpr double Tolerance = 0.01;

/// Outside, the nearest of the bodies must be as far away as the tool; inside, at least one must have the place.
template <class Kind>
void CheckKind()
{
    SCOPED_TRACE(typeid(Kind).name());
    const Kind tool;
    if (tool.GetCuttingPartLength() == 0) // drawn freely, and not yet
        return;
    const Judge judge(tool);
    // Half of the tolerance goes to the shapes, 0.005 of 0.01. The other half is left for
    // measuring in single precision.
    const cuts::Bodies bodies = cuts::MakeBodies(tool, Tolerance / 2);
    const vxRigidFrame pose = {};
    std::vector<verifier::Sweep> sweeps;
    // The motion goes from a pose to the same pose, so what is swept is the tool itself.
    verifier::AppendSweeps(sweeps, bodies, verifier::Motion(pose, pose), 1);

    const double length = tool.GetCuttingPartLength();
    const auto box = tool.GetBoundingBox(cadcam::ToolParts::CuttingPart);
    std::mt19937 random(1);
    const auto get = [&](double low, double high)
    { return std::uniform_real_distribution<float>(static_cast<float>(low), static_cast<float>(high))(random); };
    for (int round = 0; round < 500; ++round)
    {
        verifier::Places places;
        // The places fill the box of the tool and 1 mm around it, but stay within 2 of the plane y
        // = 0. So both sides of the surface are met, also close to the axis.
        for (std::size_t i = 0; i < verifier::RowLength; ++i)
        {
            places.x[i] = get(box.min.x - 1, box.max.x + 1);
            places.y[i] = get(-2, 2);
            places.z[i] = get(box.min.z - 1, box.max.z + 1);
        }
        verifier::Row nearest;
        nearest.fill(1e30F);
        for (const verifier::Sweep& sweep : sweeps)
        {
            verifier::Bounds bounds;
            verifier::GetCarving().measure(verifier::LocalSweep(sweep, {}, 2 * length), places, 1e-4F, bounds);
            // The distance to a union is the least of the distances to its parts. That holds
            // outside; inside, the parts can overlap or share seams, and the result is then not
            // the depth below the surface of the whole.
            for (std::size_t i = 0; i < nearest.size(); ++i)
                nearest[i] = std::min(nearest[i], bounds.value[i]);
        }
        for (std::size_t i = 0; i < nearest.size(); ++i)
        {
            const double expected = judge.GetDistance({places.x[i], places.y[i], places.z[i]}, pose);
            if (expected > 0)
                ASSERT_NEAR(nearest[i], expected, Tolerance) << places.x[i] << ' ' << places.y[i] << ' ' << places.z[i];
            else
                ASSERT_LT(nearest[i], Tolerance / 10) << places.x[i] << ' ' << places.y[i] << ' ' << places.z[i];
        }
    }
}

template <class... Kinds>
void CheckKinds(cadcam::visiting::KindList<Kinds...>)
{
    (CheckKind<Kinds>(), ...);
}

// The kinds come from the library's own list, so one that is added there is tested too, provided
// that it can be made without arguments.
TEST(ConvexOutline, FillsEveryKindOfRevolvedTool)
{
    CheckKinds(cadcam::RevolvedToolKinds());
}

/// An insert for grooves: a nose with a round corner, and a wider shank above it.
TEST(ConvexOutline, FillsRoundInsertsWithFewShapes)
{
    using Point = cadcam::vxTPoint2d<double>;
    constexpr double Radius = 0.5;
    // Counterclockwise: the nose is 4 wide, the shank 6 wide from height 4 to 7. The arc then
    // leads from (0, 0.5) at angle 0 to (0.5, 0) at a right angle, and the first corner closes the
    // line.
    std::vector<Point> corners = {{4, 0}, {4, 4}, {6, 4}, {6, 7}, {0, 7}};
    for (int i = 0; i <= 16; ++i)
    {
        const double angle = std::numbers::pi / 32 * i;
        corners.push_back({Radius - Radius * std::cos(angle), Radius - Radius * std::sin(angle)});
    }
    corners.push_back(corners.front());
    const cadcam::vx2dPolyLine<double> insert(corners);
    const std::vector<verifier::ConvexOutline> shapes =
        verifier::MakeConvexShapes({}, std::span(&insert, 1), Tolerance);
    // The step from nose to shank needs at least two convex shapes. A third is allowed, but the
    // sixteen chords of the arc mustn't each cost one.
    EXPECT_LE(shapes.size(), 3);

    // Below 0 inside. The nose is a box whose corner is replaced by a circle, and the shank is a
    // second box joined to it. At (0.1, 0.1) the box says -0.1, but the circle says 0.566 - 0.5 =
    // 0.066, so the place is outside.
    const auto getDistance = [](const Point& place)
    {
        const double nose = std::max({-place.x, -place.y, place.x - 4, place.y - 7});
        const double round =
            place.x < Radius && place.y < Radius ? std::hypot(place.x - Radius, place.y - Radius) - Radius : nose;
        return std::min(std::max(nose, round), std::max({-place.x, 4 - place.y, place.x - 6, place.y - 7}));
    };
    for (double x = -0.5; x < 6.5; x += 0.07)
        for (double y = -0.5; y < 7.5; y += 0.07)
        {
            // A shape is where all its half planes meet, so one line with the place on its outer
            // side is enough to leave it out.
            const auto isIn = [&](const verifier::ConvexOutline& shape)
            {
                return std::ranges::all_of(shape.lines,
                                           [&](const auto& line)
                                           { return line.normal.radius * x + line.normal.height * y <= line.offset; });
            };
            const double distance = getDistance({x, y});
            // Within 0.02 of the edge the chords may decide differently from the true arc, so
            // those places are passed over.
            if (std::abs(distance) > 2 * Tolerance)
            {
                ASSERT_EQ(std::ranges::any_of(shapes, isIn), distance < 0) << x << ' ' << y;
            }
        }
}

} // namespace
