/*
 * Adds pieces of a revolved body to a composite profile and checks the outline that results.
 * Profiles are drawn as a half section, with x as the radius and y along the axis: solid pieces
 * start and end at x = 0, rings are closed loops. Fixed pieces have their outline written out,
 * while random ones are checked by sampling points in the pieces and in the composite. The last
 * tests give normalization inputs that are costly or might keep it going, where returning at all
 * is part of what is checked.
 */
#include <cadcam/profiles/vxRevolvedProfileComposition.h>

#include <cadcam/curves/isequal.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/meeting/pointlocation.h>
#include <cadcam/curves/meeting/vxIsIntersect.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/profiles/profilesteps.h>
#include <cadcam/profiles/vxRevolvedProfileNormalization.h>

#include <tests/support/DebugWarnings.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <algorithm>

namespace
{

using cadcam::vxRevolvedProfileComposition::AddProfile;

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;
using Points = std::vector<Point>;

constexpr double Tolerance = 1e-5;

// Open towards the axis: the side at x = 0 is not drawn, as in the outlines that are expected
// below.
Points MakeCylinder(double radius, double bottom, double top)
{
    return {{0, bottom}, {radius, bottom}, {radius, top}, {0, top}};
}

// The first corner is repeated to close the loop, since the bore is a wall of its own.
Points MakeRing(double bore, double radius, double bottom, double top)
{
    return {{bore, bottom}, {radius, bottom}, {radius, top}, {bore, top}, {bore, bottom}};
}

// The outline is that of the union, in one chain from the lowest place on the axis to the highest.
// Over a gap it runs along the axis, as from (0, 10) to (0, 12). A bore that stays open is
// followed down to the face beneath it, while a bore of 4 sunk into the shank of radius 5
// disappears.
TEST(AddProfile, JoinsPieces)
{
    const Points shank = MakeCylinder(5, 0, 10);
    const struct
    {
        const char* name;
        Points piece;
        Points expected;
    } cases[] = {
        {"nothing", {}, shank},
        {"on top", MakeCylinder(8, 10, 20), {{0, 0}, {5, 0}, {5, 10}, {8, 10}, {8, 20}, {0, 20}}},
        {"underneath", MakeCylinder(8, -9, 0), {{0, -9}, {8, -9}, {8, 0}, {5, 0}, {5, 10}, {0, 10}}},
        {"above a gap",
         MakeCylinder(8, 12, 20),
         {{0, 0}, {5, 0}, {5, 10}, {0, 10}, {0, 12}, {8, 12}, {8, 20}, {0, 20}}},
        {"overlapping", MakeCylinder(8, 5, 20), {{0, 0}, {5, 0}, {5, 5}, {8, 5}, {8, 20}, {0, 20}}},
        {"overlapping from the same height", MakeCylinder(8, 0, 5), {{0, 0}, {8, 0}, {8, 5}, {5, 5}, {5, 10}, {0, 10}}},
        {"ring on top", MakeRing(3, 8, 10, 12), {{0, 0}, {5, 0}, {5, 10}, {8, 10}, {8, 12}, {3, 12}, {3, 10}, {0, 10}}},
        {"with a pocket that is deeper than the gap beside the shank",
         {{0, 19}, {8, 19}, {8, 10}, {20, 10}, {20, 30}, {0, 30}},
         {{0, 0}, {5, 0}, {5, 10}, {0, 10}, {0, 19}, {8, 19}, {8, 10}, {20, 10}, {20, 30}, {0, 30}}},
        {"inside", MakeCylinder(3, 2, 8), shank},
        {"the same", shank, shank},
        {"ring around it", MakeRing(4, 8, 2, 3), {{0, 0}, {5, 0}, {5, 2}, {8, 2}, {8, 3}, {5, 3}, {5, 10}, {0, 10}}},
    };
    for (const auto& c : cases)
    {
        const Contour pieces[] = {Contour(shank), Contour(c.piece)};
        // The flag doubles as an index, so each pair is joined in both orders and must give the
        // same outline.
        for (const bool isReversed : {false, true})
        {
            Contour composite;
            EXPECT_TRUE(AddProfile(composite, pieces[isReversed], Tolerance)) << c.name;
            EXPECT_TRUE(AddProfile(composite, pieces[!isReversed], Tolerance)) << c.name;
            EXPECT_TRUE(IsEqual(composite, Contour(c.expected))) << c.name;
        }
    }
}

// The faces near 50 differ by at most 5e-6, less than the tolerance. The narrowest cylinder is
// swallowed, which leaves five lines: bottom, wall of radius 8, step in to 7, wall, top. An
// unclosed sliver would add more.
TEST(AddProfile, IgnoresSliversBetweenFaces)
{
    Contour composite;
    for (const Points& piece :
         {MakeCylinder(3, 50.000005, 55), MakeCylinder(8, 35, 50.00001), MakeCylinder(7, 50.0000099, 65)})
        EXPECT_TRUE(AddProfile(composite, Contour(piece), Tolerance));
    EXPECT_EQ(composite.GetElements().size(), 5);
}

// Between the shank of radius 5 and the bore of 6 lies a gap of 1 at the same height, which no
// single outline can cross. The call reports this but still has to keep the ring.
TEST(AddProfile, TellsWhatItCannotJoin)
{
    Contour composite(MakeCylinder(5, 0, 10));
    const auto addRing = [&] { EXPECT_FALSE(AddProfile(composite, Contour(MakeRing(6, 8, 2, 3)), Tolerance)); };
    // The ring is added while the warnings are gathered, so the box below must be read after this.
    EXPECT_EQ(tests::GetDebugWarnings(addRing),
              "cadcam::vxRevolvedProfileComposition::AddToCompositeProfile:\tWarning: horizontal non-overlapping "
              "profiles could not be connected !!\n");
    EXPECT_EQ(composite.GetBoundingBox().max.x, 8) << "the ring is kept";
}

TEST(AddProfile, LosesNoRingAboveACone)
{
    // At radius 6 the slope is at a height of about 22.6, well below the ring at 24. The boxes of
    // the two touch although the bodies don't.
    Contour composite(Points{{0, 0}, {8, 0}, {8, 22}, {1, 24}, {0, 24}});
    EXPECT_FALSE(AddProfile(composite, Contour(MakeRing(6, 10, 24, 28)), Tolerance));
    EXPECT_EQ(composite.GetBoundingBox().max.y, 28);
}

TEST(AddProfile, LeavesThePieceAlone)
{
    // Drawn from the top down, against the direction of the composites, so that turning it in
    // place would show.
    const Contour piece(Points{{0, 10}, {5, 10}, {5, 0}, {0, 0}});
    const Contour before = piece;
    Contour composite;
    EXPECT_TRUE(AddProfile(composite, piece, Tolerance));
    EXPECT_TRUE(AddProfile(composite, piece, Tolerance));
    EXPECT_TRUE(IsEqual(piece, before));
}

/// A solid body or a ring with steps and slopes, sometimes with a round top, drawn in either direction. Corners lie on
/// a coarse grid, so that many bodies touch.
Contour MakeBody(tests::PlaneCurves& random)
{
    // Yields multiples of 0.5, which makes shared faces and corners likely.
    const auto choose = [&](std::size_t count) { return 0.5 * static_cast<double>(random.Choose(count)); };
    const double bore = random.Choose(4) == 0 ? 0.5 + choose(4) : 0;
    double y = choose(20);
    Points points = {{bore, y}};
    for (std::size_t steps = 1 + random.Choose(3); steps > 0; --steps)
    {
        const double radius = bore + 0.5 + choose(8);
        // After a straight wall the next radius may be the same, and the repeated corner would
        // make a line of no length.
        if (points.back() != Point{radius, y})
            points.push_back({radius, y});
        // Each step rises by at least 0.5, so the outline cannot cross itself.
        y += 0.5 + choose(10);
        points.push_back({random.Choose(3) == 0 ? bore + 0.5 + choose(8) : radius, y});
    }
    const double topRadius = points.back().x;
    // A round top has to end on the axis, so rings don't get one. With radius 2 at a height of 10
    // the arc runs from (2, 10) to (0, 12) and replaces the flat top.
    const bool isRound = bore == 0 && random.Choose(3) == 0;
    if (!isRound)
        points.push_back({bore, y});
    if (bore > 0)
        points.push_back(points.front());

    Contour body(points);
    if (isRound)
        body.PushBack(Arc({0, y}, topRadius, 0, 90));
    if (random.Choose(4) == 0)
        body.Reverse();
    return body;
}

// Inside and outside need a closed outline: a solid body is closed along the axis, a ring already
// is. The polygon's 1e-4 is finer than the 1e-3 with which points are located, so rounding off
// arcs should not decide a result.
cadcam::vx2dPolyLine<double> GetOutline(const Contour& profile)
{
    cadcam::vx2dPolyLine<double> outline = cadcam::PolygonizeGeometry(profile, 1e-4);
    if (!outline.IsClosed())
        outline.Close();
    return outline;
}

TEST(AddProfile, KeepsTheShapeOfRandomBodies)
{
    using cadcam::PointLocation;
    int joined = 0;
    for (std::uint32_t seed = 0; seed < 300; ++seed)
    {
        tests::PlaneCurves random(seed);
        Contour composite;
        std::vector<cadcam::vx2dPolyLine<double>> bodies;
        bool isJoined = true;
        for (std::size_t count = 2 + random.Choose(3); count > 0 && isJoined; --count)
        {
            const Contour body = MakeBody(random);
            bodies.push_back(GetOutline(body));
            // One failure ends the seed, since a composite of parts that lie apart has no single
            // outline to sample.
            isJoined = AddProfile(composite, body, Tolerance);
        }
        if (!isJoined)
            continue; // rings may lie apart
        ++joined;

        const cadcam::vx2dPolyLine<double> whole = GetOutline(composite);
        for (int turn = 0; turn < 100; ++turn)
        {
            const Point point{random.MakeNumber(0, 7), random.MakeNumber(0, 30)};
            const PointLocation location = GetPointLocation(point, whole, 1e-3);
            const auto isInside = [&](const auto& body)
            { return GetPointLocation(point, body, 1e-3) == PointLocation::Inside; };
            const auto isBeyond = [&](const auto& body)
            {
                // Looks outwards from just left of the point. If the ray meets no part of a body,
                // the point lies outside of that body and not in a hollow that has a wall further
                // out.
                const cadcam::vx2dLine<double> ray(point - Point{1e-3, 0}, {100, point.y});
                return cadcam::vxIsIntersect::GetIntersectionParameters(ray, body).empty();
            };
            const bool isLost = location == PointLocation::Outside && std::ranges::any_of(bodies, isInside);
            // Hollows inside may be filled, since no profile has any.
            const bool isAdded = location == PointLocation::Inside && std::ranges::all_of(bodies, isBeyond);
            EXPECT_FALSE(isLost || isAdded) << "seed " << seed << " at " << point.x << ", " << point.y;
        }
    }
    // Seeds that don't join are skipped, so without this count the test could pass with nothing
    // compared.
    EXPECT_GT(joined, 200);
}

TEST(Normalize, EndsForManyPiecesThatLieApart)
{
    Contour profile;
    // Each strip is 0.5 wide and the next begins 1 further out, so none touch, yet nearly every
    // box covers its neighbours. All four lines of each strip must survive.
    for (int index = 0; index < 60; ++index) // slanted, so that their boxes overlap
    {
        const double x = 1 + index;
        const Contour loop(Points{{x, 0}, {x + 0.5, 0}, {x + 50.5, 50}, {x + 50, 50}, {x, 0}});
        std::ranges::copy(loop.GetElements(), std::back_inserter(profile.GetElements()));
    }
    cadcam::vxRevolvedProfileNormalization::Normalize(profile, Tolerance);
    EXPECT_GE(profile.GetElements().size(), 60 * 4);
}

TEST(Normalize, EndsForArcsThatOnlyTouch)
{
    tests::PlaneCurves random(350, 100); // two of these arcs came together and apart again for ever
    Contour profile;
    for (std::size_t count = 1 + random.Choose(4); count > 0; --count)
        profile.PushBack(random.MakeArc());
    cadcam::vxRevolvedProfileNormalization::Normalize(profile, Tolerance);
    // Whether the arcs could be normalized is left open; it matters that the call returns and
    // leaves a valid profile.
    EXPECT_TRUE(profile.IsValid(0));
}

TEST(Normalize, EndsForHugeArcs)
{
    // United with the lines, a row of millions of points took minutes and gigabytes.
    Contour profile(Points{{-30, 15}, {0, 15}, {-15, -15}});
    profile.PushBack(Line({15, -15}, {-14, -7}));
    profile.PushBack(Line({-14, -7}, {19, 2}));
    profile.PushBack(Arc({9.1e8, 4.15e8}, 1e9, 204.5, 180));
    cadcam::vxRevolvedProfileNormalization::Normalize(profile, Tolerance);
    // The arc reaches x = 1.91e9, so this fails if it is dropped to save work.
    EXPECT_GT(profile.GetBoundingBox().max.x, 1e9);

    const Contour half({misc::MakeAutoPointer<Arc>(Point{0, 0}, 1e9, 270, 180)});
    // Keeping chords within 1e-5 of such a circle would take about eleven million of them. The
    // limit demands that the tolerance gives way for huge radii.
    EXPECT_LT(cadcam::vxRevolvedProfileNormalization::PolygonizeProfile(half, Tolerance).GetPoints().size(), 20'000);
}

} // namespace
