/*
 * Feeds profiles in many conditions to normalization and checks that one ordered outline comes
 * out. Normalize changes its argument in place and tells by its result whether it succeeded;
 * ToNormedProfile returns the outcome and warns on failure. A table fixes the rules, and shuffled,
 * tangled and nearly straight input is then judged by properties that must survive: length, extent
 * and volume.
 */
#include <cadcam/profiles/vxRevolvedProfileNormalization.h>

#include <cadcam/curves/isequal.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dPoint.h>
#include <cadcam/profiles/vxRevolvedProfileValidation.h>

#include <tests/support/Contours.h>
#include <tests/support/DebugWarnings.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

namespace
{

using cadcam::vxRevolvedProfileNormalization::Normalize;
using cadcam::vxRevolvedProfileNormalization::ToNormedProfile;
using cadcam::vxRevolvedProfileValidation::IsNormedProfile;
using tests::MakeContour;

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;
using Points = std::vector<Point>;

// In the table, ends that are off by 0.0005 snap into place. The open corners of 0.01 are ten
// times wider than this and must be closed all the same.
constexpr double Tolerance = 1e-3;

// A solid outline starts on the axis at its lower end and finishes on it at the upper one; a ring
// runs anticlockwise from its lower inner corner. What lies left of the axis is cut off, so a
// profile that lies wholly there becomes empty and still counts as a success. A bare wall gets
// lines to the axis at the heights of its two ends, even if its highest corner is between them.
TEST(Normalize, LeadsFromTheAxisUpToTheAxis)
{
    const Points cylinder = {{0, 0}, {5, 0}, {5, 10}, {0, 10}};
    const Points ring = {{1, 0}, {5, 0}, {5, 10}, {1, 10}, {1, 0}};
    const struct
    {
        const char* name;
        Contour profile;
        Points expected;
    } cases[] = {
        {"empty", {}, {}},
        {"normed", Contour(cylinder), cylinder},
        {"downwards", Contour(Points(cylinder.rbegin(), cylinder.rend())), cylinder},
        {"closed", Contour(Points{{0, 0}, {5, 0}, {5, 10}, {0, 10}, {0, 0}}), cylinder},
        {"closed and clockwise", Contour(Points{{5, 10}, {5, 0}, {0, 0}, {0, 10}, {5, 10}}), cylinder},
        {"across the axis", Contour(Points{{-5, 0}, {5, 0}, {5, 10}, {-5, 10}, {-5, 0}}), cylinder},
        {"left of the axis", Contour(Points{{-5, 0}, {-1, 0}, {-1, 10}}), {}},
        {"only its wall", Contour(Points{{5, 0}, {5, 10}}), cylinder},
        {"only its wall, downwards", Contour(Points{{5, 10}, {5, 0}}), cylinder},
        {"highest in the middle, downwards",
         Contour(Points{{5, 10}, {6, 11}, {5, 0}}),
         {{0, 0}, {5, 0}, {6, 11}, {5, 10}, {0, 10}}},
        {"ends beside the axis", Contour(Points{{0.0005, 0.0005}, {5, 0}, {5, 10}, {-0.0005, 10}}), cylinder},
        {"in any order", MakeContour(Line({5, 10}, {5, 0}), Line({0, 10}, {5, 10}), Line({0, 0}, {5, 0})), cylinder},
        {"corners given as points",
         MakeContour(cadcam::vx2dPoint<double>(0, 0), cadcam::vx2dPoint<double>(5, 0), Line({5, 10}, {0, 10})),
         cylinder},
        {"corners given as points, too",
         MakeContour(cadcam::vx2dPoint<double>(0, 0),
                     Line({0, 0}, {5, 0}),
                     cadcam::vx2dPoint<double>(5, 0),
                     Line({5, 0}, {5, 10}),
                     Line({5, 10}, {-5, 10}),
                     cadcam::vx2dPoint<double>(-5, 10)),
         cylinder},
        {"ring with a point",
         MakeContour(Contour(Points{{1, 0}, {5, 0}, {5, 10}}),
                     cadcam::vx2dPoint<double>(5, 10),
                     Contour(Points{{5, 10}, {1, 10}, {1, 0}})),
         ring},
        {"contour inside", MakeContour(Contour(Points{{0, 0}, {5, 0}, {5, 10}}), Line({5, 10}, {0, 10})), cylinder},
        {"line in pieces", Contour(Points{{0, 0}, {2, 0}, {5, 0}, {5, 10}, {0, 10}}), cylinder},
        {"folded line", Contour(Points{{0, 0}, {5, 0}, {5, 10}, {3, 10}, {5, 10}, {0, 10}}), cylinder},
        {"fold that is the highest place",
         Contour(Points{{0, 0}, {5, 0}, {5, 10}, {5, 4}, {0, 4}}),
         {{0, 0}, {5, 0}, {5, 10}, {5, 4}, {0, 4}}},
        {"ring", Contour(ring), ring},
        {"clockwise ring that begins elsewhere", Contour(Points{{5, 10}, {5, 0}, {1, 0}, {1, 10}, {5, 10}}), ring},
        {"ring without its lower side", Contour(Points{{5, 0}, {5, 10}, {1, 10}, {1, 0}}), ring},
        {"the same clockwise", Contour(Points{{1, 0}, {1, 10}, {5, 10}, {5, 0}}), ring},
        {"ring that is nearly closed", Contour(Points{{1, 0}, {5, 0}, {5, 10}, {1, 10}, {1, 0.0005}}), ring},
        {"ring whose corner is open, as in drawings",
         MakeContour(Line({1, 0}, {5, 0}), Line({5, 0}, {5, 9.99}), Line({5, 10}, {1, 10}), Line({1, 10}, {1, 0})),
         ring},
        {"closed, and open in a corner",
         MakeContour(Line({5, 0}, {5, 9.99}), Line({5, 10}, {0, 10}), Line({0, 10}, {0, 0}), Line({0, 0}, {5, 0})),
         cylinder},
        {"narrow bore", Contour(Points{{0.05, 0}, {5, 0}, {5, 10}, {0.05, 10}, {0.05, 0}}), cylinder},
    };
    // A fold within a line disappears, as in the top that goes from 5 to 3 and back. The fold from
    // (5, 10) down to (5, 4) stays, because without it the profile would lose its highest place. A
    // bore of 0.05 is far wider than the tolerance but is filled nonetheless.
    for (const auto& c : cases)
    {
        // The rows are const and Normalize writes to its argument, so it gets a copy.
        Contour profile = c.profile;
        EXPECT_TRUE(Normalize(profile, Tolerance)) << c.name;
        EXPECT_TRUE(IsEqual(profile, Contour(c.expected))) << c.name;
    }
}

TEST(Normalize, PutsScatteredElementsInOrder)
{
    std::mt19937 random(1);
    // Five elements joined end to end, the arc from (3, 9) to (0, 12). No two joints coincide, so
    // the shared ends alone determine the order.
    const Contour normed = MakeContour(
        Line({0, 0}, {5, 0}), Line({5, 0}, {6, 4}), Line({6, 4}, {3, 7}), Line({3, 7}, {3, 9}), Arc({0, 9}, 3, 0, 90));
    for (int turn = 0; turn < 200; ++turn)
    {
        Contour profile = normed;
        std::ranges::shuffle(profile.GetElements(), random);
        // Turning elements at random takes away the direction as a clue too; the chain must be
        // found from whichever ends meet.
        for (const Contour::Element& element : profile.GetElements())
            if (random() % 2 == 0)
                element->Reverse();
        EXPECT_TRUE(Normalize(profile, Tolerance));
        EXPECT_TRUE(IsNormedProfile(profile, Tolerance));
        // The same count and length show that nothing was dropped, doubled or bridged on the way.
        EXPECT_EQ(profile.GetElements().size(), normed.GetElements().size());
        EXPECT_NEAR(profile.GetLength(), normed.GetLength(), Tolerance);
    }
}

/// Of a broken file. Nothing is lost of it, so that holders aren't missing from checks.
TEST(Normalize, BridgesTangles)
{
    std::mt19937 random(1);
    const auto choose = [&](int end) { return static_cast<double>(random() % static_cast<unsigned>(end)); };
    Contour profile;
    // Centres start at x = 20 and radii end at 10, so the arcs stay right of the axis and cutting
    // there can't excuse a loss.
    for (int arc = 0; arc < 500; ++arc)
        profile.PushBack(Arc({20 + choose(50), choose(100)}, 1 + choose(10), choose(360), 30 + choose(300)));
    // Taken beforehand, as Normalize overwrites the profile even when it fails.
    const auto box = profile.GetBoundingBox();
    EXPECT_FALSE(Normalize(profile, Tolerance));
    EXPECT_NEAR(profile.GetBoundingBox().max.x, box.max.x, Tolerance);
    EXPECT_NEAR(profile.GetBoundingBox().max.y, box.max.y, Tolerance);
    EXPECT_NEAR(profile.GetBoundingBox().min.y, box.min.y, Tolerance);
}

/// As drawings give it, by the tangent of a quarter of the angle that it turns.
Arc MakeBulge(const Point& start, const Point& end, double bulge)
{
    const Point half = 0.5 * (end - start);
    // Distance of the centre from the middle of the chord, in half chords. A bulge of 1 gives 0, a
    // half circle about the middle; 0.5 gives 0.75. A negative bulge puts the centre on the other
    // side, and zero must not be passed, as it would divide by zero.
    const double towardsCentre = (1 - bulge * bulge) / (2 * bulge);
    // The ends are handed over as they are: at a bulge of 1e-12 the centre is 5e11 half chords
    // away, too far to compute them from it.
    return {start + half + towardsCentre * Point{-half.y, half.x}, start, end, bulge < 0};
}

/// Of the body that the profile makes when it turns about the axis. Points of an arc are found from its ends, for the
/// centre may be too far away to tell.
double GetVolume(const Contour& profile)
{
    double volume = 0;
    for (const auto& element : profile.GetElements())
    {
        const Arc* const arc = cadcam::vxGeometryUtils::AsArc(*element);
        // Half the sweep in radians, hence 360 and not 180. Zero stands for a line from here on.
        const double halfSweep = arc != nullptr ? arc->GetSweepAngle() * std::numbers::pi / 360 : 0;
        const Point half = 0.5 * (element->GetEndPoint() - element->GetStartPoint());
        const Point middle = element->GetStartPoint() + half;
        // A line makes an exact frustum in one step; an arc is approximated by 200.
        const int steps = halfSweep == 0 ? 1 : 200;

        Point last = element->GetStartPoint();
        for (int step = 1; step <= steps; ++step)
        {
            const double angle = halfSweep * (2.0 * step / steps - 1);
            // Position along the chord in half chords, from -1 to 1. The last step is set to 1 so
            // that rounding leaves no gap before the next element.
            const double along = step == steps ? 1 : std::sin(angle) / std::sin(halfSweep);
            // Height above the chord, equal to (cos(angle) - cos(halfSweep)) / sin(halfSweep). It
            // is written as a product because for tiny sweeps both cosines round to 1 and their
            // difference would be lost.
            const double across = halfSweep == 0 ? 0
                                                 : 2 * std::sin((halfSweep + angle) / 2) *
                                                       std::sin((halfSweep - angle) / 2) / std::sin(halfSweep);
            const Point next = middle + along * half + across * Point{half.y, -half.x};
            // Volume of a frustum, with x as radius. Radius 5 over a height of 10 gives pi / 3 *
            // 10 * 75, about 785. Parts that lead downwards count as negative, so undercuts are
            // subtracted and the whole sign depends on the direction of the profile.
            volume += std::numbers::pi / 3 * (next.y - last.y) * (last.x * last.x + last.x * next.x + next.x * next.x);
            last = next;
        }
    }
    return volume;
}

TEST(Normalize, KeepsTheVolumeOfArcsThatHardlyTurn)
{
    tests::PlaneCurves random(1);
    for (int turn = 0; turn < 500; ++turn)
    {
        Contour profile(Points{{0, 0}, {random.MakeNumber(5, 40), 0}});
        for (std::size_t count = 1 + random.Choose(6); count > 0; --count)
        {
            const Point start = profile.GetEndPoint();
            // Each element rises by at least 10 and stays between radius 5 and 40, so the outline
            // begins as a simple one.
            const Point end{random.MakeNumber(5, 40), start.y + random.MakeNumber(10, 50)};
            // The exponent is random, so that arcs of all degrees of flatness come up, from a
            // bulge of 0.1 to 1e-12.
            const double bulge = std::pow(10, random.MakeNumber(-12, -1));
            if (random.Choose(4) == 0)
                profile.PushBack(Line(start, end));
            else
                profile.PushBack(MakeBulge(start, end, random.Choose(2) == 0 ? bulge : -bulge));
        }
        profile.PushBack(Line(profile.GetEndPoint(), {0, profile.GetEndPoint().y}));
        // Measured before the profile may be reversed, which would turn the sign. Normalize has to
        // restore the upward direction for the volumes to agree.
        const double volume = GetVolume(profile);

        if (random.Choose(2) == 0)
            profile.Reverse();
        const double tolerance = random.Choose(2) == 0 ? 1e-5 : Tolerance;
        ASSERT_TRUE(Normalize(profile, tolerance)) << turn;
        // A surface that shifts by the tolerance changes the volume by about area times tolerance:
        // 100 at 1e-3, but just 1 at 1e-5.
        ASSERT_NEAR(GetVolume(profile), volume, tolerance * 1e5) << turn; // of a surface below 100,000
    }
}

TEST(ToNormedProfile, WarnsOfWhatStaysWrong)
{
    // The first and the last line cross at (2.5, 5). The profile is returned as it came, and the
    // warnings must match in text and order.
    const Contour profile(Points{{0, 0}, {5, 10}, {5, 0}, {0, 10}});
    EXPECT_EQ(tests::GetDebugWarnings([&] { EXPECT_TRUE(IsEqual(ToNormedProfile(profile, Tolerance), profile)); }),
              "cadcam::vxRevolvedProfileNormalization::Normalize:\tWarning: input profile is self intersecting !!\n"
              "cadcam::vxRevolvedProfileNormalization::Normalize:\tWarning: returning self intersecting profile !!\n"
              "cadcam::vxRevolvedProfileNormalization::ToNormedProfile:\tWarning: the profile could not be normalized "
              "!!\n");
}

TEST(ToNormedProfile, LeavesTheProfileAlone)
{
    // It runs from the top down, so a normed result needs it turned, which must happen to a copy.
    const Contour profile(Points{{0, 10}, {5, 10}, {5, 0}, {0, 0}});
    const Contour before = profile;
    EXPECT_TRUE(IsNormedProfile(ToNormedProfile(profile, Tolerance), Tolerance));
    EXPECT_TRUE(IsEqual(profile, before));
}

} // namespace
