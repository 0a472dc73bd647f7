/*
 * Checks distances, depths, contact and inside tests of bodies against results that follow from
 * simple geometry. Fixed arrangements have a gap known beforehand, turned boxes are compared with
 * a formula of their own, and cubes within damaged, doubled or hollow meshes show whether the
 * inside of a solid is recognised. The last test sends bodies along fast movements whose ends are
 * both clear of the obstacle. Shapes come from the shapes helpers and are centred on the origin
 * unless moved.
 */
#include "../Rounds.h"
#include "../shapes.h"

#include <engines/collision/core/pairs.h>

#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <numbers>

/// Bodies whose distance or depth can be worked out by hand.
namespace
{

using collision::Body;
using collision::Pose;
using collision::Screw;
using collision::Vector;
using shapes::Mesh;

Pose At(double x, double y, double z)
{
    return {{}, {x, y, z}};
}

struct Arrangement
{
    const char* name;
    Mesh first;
    Mesh second;
    Pose pose;  ///< of the second
    double gap; ///< below 0 for a depth
};

std::vector<Arrangement> GetArrangements()
{
    // Its top is at z = 10, from which the gaps below follow. A box of side 10 at z = 15.5 has its
    // bottom at 10.5, so 0.5 is left.
    const Mesh block = shapes::MakeBox(40, 40, 20);
    const Mesh ball = shapes::MakeSphere(5, 200);
    const Mesh pin = shapes::MakeCylinder(3, 30, 100);
    const Pose lying = shapes::Rotate({std::numbers::pi / 2, 0, 0});
    const auto lieAt = [&](double x, double y, double z) { return Pose{lying.rotation, {x, y, z}}; };
    // Turned by 45 degrees, a box of side 10 reaches sqrt(50), about 7.07, down from its middle.
    // At 17.5 its edge is at 10.43, which is 0.43 above the block.
    const Pose onEdge = shapes::Rotate({std::numbers::pi / 4, 0, 0});
    return {
        {"boxes face to face", block, shapes::MakeBox(10, 10, 10), At(3, 2, 15.5), 0.5},
        {"boxes corner to corner", block, shapes::MakeBox(10, 10, 10), At(26, 27, 18), std::sqrt(14.0)},
        {"box on its edge", block, shapes::MakeBox(10, 10, 10), {onEdge.rotation, {0, 0, 17.5}}, 7.5 - std::sqrt(50.0)},
        {"box a little inside", block, shapes::MakeBox(10, 10, 10), At(3, 2, 14.75), -0.25},
        {"box deep inside", block, shapes::MakeBox(10, 10, 10), At(3, 2, 8), -7},
        {"ball above", block, ball, At(1, 2, 15.3), 0.3},
        {"ball in the face", block, ball, At(1, 2, 14.85), -0.15},
        {"balls apart", ball, ball, At(0, 0, 10.2), 0.2},
        {"balls in each other", ball, ball, At(0, 0, 9.65), -0.35},
        {"pin above", block, pin, lieAt(0, 0, 13.07), 0.07},
        {"pin pressed in", block, pin, lieAt(0, 0, 12.95), -0.05},
        {"pin in its bore",
         shapes::MakeTube(3.5F, 8, 20, 100),
         pin,
         At(0, 0, 0),
         0.5 * std::cos(std::numbers::pi / 100)},
        {"pin through the wall", shapes::MakeTube(3.5F, 8, 20, 100), pin, At(0.75, 0, 0), -0.25},
    };
}

TEST(KnownDistances, AreFound)
{
    constexpr double Rounding = 0.004; // by which the facets of round bodies lie below their radius
    // Each known depth is at least 0.05 away from these limits, well beyond the rounding, so
    // facets can't change the count.
    const std::vector<double> depths = {0.1, 0.2, 0.3, 1};
    for (const Arrangement& given : GetArrangements())
    {
        SCOPED_TRACE(given.name);
        const Body first(given.first);
        const Body second(given.second);
        EXPECT_NEAR(GetDistance(first, {}, second, given.pose, 10), std::max(given.gap, 0.0), Rounding);
        // Only limits strictly below the depth count: balls 0.35 deep in each other exceed 0.1,
        // 0.2 and 0.3, but not 1. For bodies that are apart the negated gap is below 0 and exceeds
        // none.
        const auto exceeded = std::ranges::count_if(depths, [&](double depth) { return -given.gap > depth; });
        EXPECT_EQ(CountExceededDepths(first, {}, second, given.pose, depths), static_cast<std::size_t>(exceeded));
    }
}

/// The shortest push out of a box is along a face normal of either, or across two edges.
double GetDepthOfBoxes(const Vector& firstSize, const Vector& secondSize, const Pose& pose)
{
    const std::array<Vector, 3> own = {Vector{1, 0, 0}, Vector{0, 1, 0}, Vector{0, 0, 1}};
    std::vector<Vector> axes(own.begin(), own.end());
    for (const Vector& axis : own)
        axes.push_back(pose.Turn(axis));
    for (std::size_t i = 0; i < 3; ++i)
        for (std::size_t j = 3; j < 6; ++j)
            if (const Vector across = Cross(axes[i], axes[j]); GetLength(across) > 1e-6)
                axes.push_back(1 / GetLength(across) * across);
    // Half the length of a box's shadow on the axis. The box's own directions start at index 0 for
    // the first box and 3 for the second, so the first six axes have to keep their order.
    const auto getReach = [&](const Vector& size, std::size_t first, const Vector& axis)
    {
        return (size.x * std::abs(Dot(axes[first], axis)) + size.y * std::abs(Dot(axes[first + 1], axis)) +
                size.z * std::abs(Dot(axes[first + 2], axis))) /
               2;
    };
    double depth = 1e9;
    for (const Vector& axis : axes)
        depth = std::min(
            depth, getReach(firstSize, 0, axis) + getReach(secondSize, 3, axis) - std::abs(Dot(pose.position, axis)));
    return depth;
}

// An answer that is too shallow fails at once. One that is too deep is tolerated, but only in
// fewer than one of 50 touching pairs.
TEST(KnownDistances, OfTurnedBoxesAreNeverCalledShallower)
{
    const tests::Rounds rounds(1000);
    std::uint64_t deeper = 0;
    std::uint64_t touching = 0;
    for (std::uint64_t seed = rounds.first; seed < rounds.last; ++seed)
    {
        SCOPED_TRACE(seed);
        shapes::Random random(seed);
        const auto getSize = [&]
        {
            // Goes through float because the mesh is made from floats; the formula then works with
            // the very same sizes.
            const auto get = [&] { return static_cast<double>(static_cast<float>(shapes::GetRandom(random, 0.2, 2))); };
            return Vector{get(), get(), get()};
        };
        const auto makeBox = [](const Vector& size)
        {
            const auto [x, y, z] = cadcam::vxTPoint3d<float>(size);
            return Body(shapes::MakeBox(x, y, z));
        };
        const Vector firstSize = getSize();
        const Vector secondSize = getSize();
        const Pose pose = shapes::GetRandomPose(random, 3, 1.8);
        const double depth = GetDepthOfBoxes(firstSize, secondSize, pose);
        const std::array<double, 4> depths = {0.01, 0.03, 0.1, 0.3};
        const auto exceeded =
            static_cast<std::size_t>(std::ranges::count_if(depths, [&](double each) { return depth > each; }));
        const std::size_t found = CountExceededDepths(makeBox(firstSize), {}, makeBox(secondSize), pose, depths);
        ASSERT_GE(found, exceeded) << depth;
        touching += depth > 0;
        deeper += found > exceeded;
    }
    // Without enough touching pairs the comparison would mostly be 0 against 0.
    EXPECT_GT(touching, (rounds.last - rounds.first) / 4);
    EXPECT_LT(deeper, touching / 50);
}

TEST(KnownDistances, TellInsideFromOutside)
{
    // Half its side is 0.5, that of the large box 5. In the plain case their surfaces are far from
    // each other, and only the test for inside can report contact.
    const Mesh small = shapes::MakeBox(1, 1, 1);
    const Mesh large = shapes::MakeBox(10, 10, 10);
    // The cavity reaches to 3 and the solid to 5, which leaves a wall 2 thick.
    const Mesh hollow = shapes::Join(large, shapes::TurnInsideOut(shapes::MakeBox(6, 6, 6)));
    const Mesh far = shapes::Move(small, 50, 0, 0);
    Mesh crooked = large;
    crooked.EditTriangles()[3].points = {
        large.GetTriangles()[3].points[1], large.GetTriangles()[3].points[0], large.GetTriangles()[3].points[2]};
    // Lacks half of one face, and nothing counts as inside it. The sphere below lacks only one
    // small triangle and is still expected to have an inside.
    Mesh open = large;
    open.EditTriangles().pop_back();
    Mesh chipped = shapes::MakeSphere(5, 30);
    chipped.EditTriangles().pop_back();
    const Mesh sheet = shapes::Move(open, 10, 0, 0); // has a wall in common with the large one

    Mesh divided = large; // one edge, for one of its triangles only
    const auto corners = large.GetTriangles()[0].points;
    const auto& from = large.GetPoints()[corners[0]];
    const auto& to = large.GetPoints()[corners[1]];
    const auto middle = static_cast<std::uint32_t>(large.GetPoints().size());
    divided.EditPoints().push_back({(from.x + to.x) / 2, (from.y + to.y) / 2, (from.z + to.z) / 2});
    // Has to be copied here, when the middle point exists but the first triangle is still whole.
    // The added triangle then has its three corners on one line and no area.
    Mesh withNeedle = divided;
    withNeedle.EditTriangles().push_back(tests::Triangle<float>(corners[0], corners[1], middle));
    Mesh withFin = large;
    // This point gets the same index as the middle point in the other mesh, as both copies started
    // with the same number of points.
    withFin.EditPoints().push_back({9, 9, 9});
    withFin.EditTriangles().push_back(tests::Triangle<float>(corners[0], corners[1], middle));
    // The first triangle becomes two with the same facing, while its neighbour across the edge
    // keeps the undivided edge. The middle point thus lies on an edge of which it is no corner.
    divided.EditTriangles()[0].points[1] = middle;
    divided.EditTriangles().push_back(tests::Triangle<float>(middle, corners[1], corners[2]));
    Mesh bothWays = shapes::Join(large, shapes::TurnInsideOut(large));
    shapes::Random random(1);
    std::ranges::shuffle(bothWays.EditTriangles(), random);
    const Mesh beside = shapes::Move(large, 10, 0, 0);
    Mesh mixed = shapes::Join(bothWays, shapes::Move(crooked, 20, 0, 0));
    std::ranges::shuffle(mixed.EditTriangles(), random);
    const Mesh pierced = // through the wall, which is 2 thick
        shapes::Join(hollow, shapes::TurnInsideOut(shapes::Move(shapes::MakeBox(3, 2, 2), 2.7F, 0, 0)));
    Mesh cut = hollow; // the cavity reaches the corner of the solid
    // Counts on eight points for each box and on the cavity's coming second, so that 15 is the
    // counterpart of corner 7.
    cut.EditPoints()[15] = cut.GetPoints()[7];
    const Mesh block = shapes::Move(shapes::MakeBox(4, 4, 4), 5, 5, 5); // has a corner in common with the cavity
    Mesh loose(measures::vxMeasurable::Units::Metric);                  // no two triangles have a corner in common
    for (const Mesh::Triangle& triangle : large.GetTriangles())
    {
        const auto count = static_cast<std::uint32_t>(loose.GetPoints().size());
        for (const std::uint32_t point : triangle.points)
        {
            auto corner = large.GetPoints()[point];
            // Shifts all three corners of a triangle alike and each triangle a little further. Two
            // triangles that follow each other differ by 6e-7, just above the step between floats
            // near 5, so the gaps stay tiny but don't vanish.
            corner.x += 2e-7F * static_cast<float>(count);
            loose.EditPoints().push_back(corner);
        }
        loose.EditTriangles().push_back(tests::Triangle<float>(count, count + 1, count + 2));
    }

    const struct
    {
        const char* name;
        Mesh around;
        Mesh inner;
        bool isTouching;
    } cases[] = {
        {"solid", large, small, true},
        {"inside out", shapes::TurnInsideOut(large), small, true},
        {"each triangle twice", shapes::Join(large, large), small, true},
        {"each triangle from both sides", shapes::Join(large, shapes::TurnInsideOut(large)), small, true},
        {"a triangle that faces the wrong way", crooked, small, true},
        {"each triangle from both sides, before a solid with a common wall",
         shapes::Join(bothWays, beside),
         small,
         true},
        {"each triangle from both sides, mixed with another solid", mixed, small, true},
        {"an edge that only one side divides", divided, small, true},
        {"a triangle without area", withNeedle, small, true},
        {"a triangle that sticks out", withFin, small, true},
        {"triangles that only nearly meet", loose, small, true},
        {"two such solids, of which one is inside out",
         shapes::Join(loose, shapes::TurnInsideOut(shapes::Move(loose, 4, 0, 0))),
         shapes::Move(small, 2, 0, 0),
         true},
        {"in the cavity", hollow, small, false},
        {"in the cavity, inside out", shapes::TurnInsideOut(hollow), small, false},
        {"in the cavity, drawn from both sides", shapes::Join(hollow, shapes::TurnInsideOut(hollow)), small, false},
        {"in what fills the cavity", shapes::Join(hollow, shapes::MakeBox(6, 6, 6)), small, true},
        {"in a round cavity", shapes::Join(large, shapes::TurnInsideOut(shapes::MakeSphere(4, 30))), small, false},
        {"in what two solids have in common, of which the lesser is inside out and sticks out",
         shapes::Join(large, shapes::TurnInsideOut(shapes::Move(shapes::MakeBox(8, 4, 4), 3, 0, 0))),
         shapes::Move(small, 2, 0, 0),
         true},
        {"in what two solids in the cavity have in common, of which one is inside out",
         shapes::Join(hollow,
                      shapes::Join(shapes::MakeBox(3, 2, 2),
                                   shapes::TurnInsideOut(shapes::Move(shapes::MakeBox(3, 3, 3), 0.7F, 0, 0)))),
         small,
         true},
        {"in a cavity into which a solid reaches that is inside out", pierced, small, false},
        {"in that solid", pierced, shapes::Move(small, 2, 0, 0), true},
        {"in a cavity that reaches a corner", cut, small, false},
        {"in a cavity that reaches a corner, inside out", shapes::TurnInsideOut(cut), small, false},
        {"in a cavity at whose corner a solid ends", shapes::Join(hollow, block), small, false},
        {"in the wall where that solid is, too", shapes::Join(hollow, block), shapes::Move(small, 4, 4, 4), true},
        {"in what two solids with a common corner share, of which one is inside out",
         shapes::Join(large, shapes::TurnInsideOut(shapes::Move(shapes::MakeBox(8, 8, 14), 1, 1, 2))),
         shapes::Move(small, 2, 0, 0),
         true},
        {"in the wall", hollow, shapes::Move(small, 4, 0, 0), true},
        {"only a second piece", large, shapes::Join(far, small), true},
        {"one of two overlapping solids, of which one is inside out",
         shapes::Join(large, shapes::TurnInsideOut(shapes::Move(large, 4, 0, 0))),
         shapes::Move(small, 2, 0, 0),
         true},
        {"behind an open surface", open, small, false},
        {"where a small triangle is missing", chipped, small, true},
        {"in what comes after an open surface and touches it", shapes::Join(sheet, large), small, true},
        {"nothing", large, Mesh(measures::vxMeasurable::Units::Metric), false},
    };
    for (const auto& given : cases)
    {
        SCOPED_TRACE(given.name);
        const Body around(given.around);
        const Body inner(given.inner);
        // Asked both ways round, since the body that contains the other may be the first or the
        // second.
        EXPECT_EQ(AreTouching(around, {}, inner, {}), given.isTouching);
        EXPECT_EQ(AreTouching(inner, {}, around, {}), given.isTouching);
    }
}

/// Cubes with a side of 1 that lie on a grid, each drawn by itself. Where two touch, there are two walls, or edges with
/// four triangles.
TEST(KnownDistances, TellInsideFromOutsideWhereSolidsTouch)
{
    using Place = std::array<int, 3>;
    const auto getCube = [](const Place& place)
    {
        return shapes::Move(shapes::MakeBox(1, 1, 1), // whose faces are divided alike, also seen from the other side
                            static_cast<float>(place[0]),
                            static_cast<float>(place[1]),
                            static_cast<float>(place[2]));
    };
    const auto turnOne = [](Mesh mesh) // at the bottom, where no other cube is
    {
        auto& points = mesh.EditTriangles()[0].points;
        std::swap(points[0], points[1]);
        return mesh;
    };
    // Puts a point on an edge of the first triangle and splits only that triangle; the neighbour
    // keeps the whole edge.
    const auto divideOne = [](Mesh mesh)
    {
        const auto corners = mesh.GetTriangles()[0].points;
        const auto middle = static_cast<std::uint32_t>(mesh.GetPoints().size());
        mesh.EditPoints().push_back(0.5F * (mesh.GetPoints()[corners[0]] + mesh.GetPoints()[corners[1]]));
        mesh.EditTriangles()[0].points[1] = middle;
        mesh.EditTriangles().push_back(tests::Triangle<float>(middle, corners[1], corners[2]));
        return mesh;
    };
    const auto repeatOne = [](Mesh mesh)
    {
        mesh.EditTriangles().push_back(mesh.GetTriangles()[0]);
        return mesh;
    };
    // Each triangle is there a second time, facing the other way, so its facing alone can't tell
    // the sides apart.
    const auto drawTwice = [](const Mesh& mesh) { return shapes::Join(mesh, shapes::TurnInsideOut(mesh)); };
    const auto keep = [](const Mesh& mesh) { return mesh; };
    const struct
    {
        const char* name;
        // The other cube stays sound, so a wrong answer shows whether the damage to one solid
        // spreads to its neighbour.
        std::function<Mesh(const Mesh&)> spoil; ///< the first cube
    } cases[] = {{"sound", keep},
                 {"a triangle that faces the wrong way", turnOne},
                 {"an edge that only one side divides", divideOne},
                 {"both", [&](const Mesh& mesh) { return divideOne(turnOne(mesh)); }},
                 {"a triangle that stands there twice", repeatOne},
                 {"from both sides", drawTwice}};
    for (const auto& [name, spoil] : cases)
        for (const Place& next : {Place{1, 0, 0}, Place{0, 1, 0}, Place{1, 1, 0}, Place{1, 0, 1}, Place{1, 1, 1}})
        {
            SCOPED_TRACE(testing::Message() << name << ", " << next[0] << next[1] << next[2]);
            const Body body(shapes::Join(spoil(getCube({0, 0, 0})), getCube(next)));
            EXPECT_FALSE(body.HasOpenPieces());
            // The point is well within the cube, whose half side is 0.5. As its three offsets
            // differ, it isn't on the planes through the middle and the diagonals of the faces.
            const auto look = [&](const Place& place)
            { return body.IsInside({place[0] + 0.1, place[1] + 0.2, place[2] + 0.15}); };
            for (int i = 0; i < 27; ++i)
            {
                // Runs through the 27 places from -1 to 1 in each direction: 13 is the first cube
                // at 0, 0, 0 and 14 the place at 1, 0, 0. The cells around the pair have to be
                // outside.
                const Place place = {i % 3 - 1, i / 3 % 3 - 1, i / 9 - 1};
                EXPECT_EQ(look(place), place == Place() || place == next) << i;
            }
        }
}

TEST(KnownDistances, OfThinPlatesDontHideThemFromFastBodies)
{
    const Body plate(shapes::MakeBox(1000, 1000, 0.001F));
    const Body ball(shapes::MakeSphere(5, 40));
    const Screw resting(At(0, 0, 0));
    // The ball is clear of the plate at both ends and covers 2300 on its way, so looking at the
    // ends or at a few poses between them would miss the contact.
    EXPECT_TRUE(AreTouchingOnTheWay(plate, resting, ball, {At(0, 0, 2000), At(30, 0, -300)}));
    // Stops just short: the ball's radius of 5 and half the plate's thickness make 5.0005, which
    // leaves a little less than 0.01.
    EXPECT_FALSE(AreTouchingOnTheWay(plate, resting, ball, {At(0, 0, 2000), At(30, 0, 5.01)}));
    // Passes along the plate at the same small height for a length of 800, so an estimate that is
    // too generous would report contact.
    EXPECT_FALSE(AreTouchingOnTheWay(plate, resting, ball, {At(-400, 0, 5.01), At(400, 0, 5.01)}));

    // A bar turns over a peg, and is away from it before and after.
    const Body bar(shapes::MakeBox(200, 2, 2));
    const Body peg(shapes::MakeCylinder(1, 10, 20));
    // The bar's ends go round at a radius of about 100 and pass 45 degrees within the turn of 2
    // radians. The peg's middle is 98.99 from the centre and its near side about 98, so the bar
    // hits it.
    EXPECT_TRUE(AreTouchingOnTheWay(bar, {{}, shapes::Rotate({0, 0, 2})}, peg, Screw(At(70, 70, 0))));
    // Here the peg's middle is 101.82 away and its near side 100.82, while the corners of the bar
    // reach only 100.005.
    EXPECT_FALSE(AreTouchingOnTheWay(bar, {{}, shapes::Rotate({0, 0, 2})}, peg, Screw(At(72, 72, 0))));
}

} // namespace
