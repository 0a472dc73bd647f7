/*
 * Checks the predicates that tell whether a contour may serve as the profile of a solid of
 * revolution about the line x = 0. Each test walks a table of named contours and compares the
 * answer with the expected one, so a failure prints the name of its case. IsNormedProfile gets a
 * tolerance as well, while IsSelfIntersecting and NeedsReversal judge the contour alone. The cases
 * share no state and may be reordered freely.
 */
#include <cadcam/profiles/vxRevolvedProfileValidation.h>

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dPoint.h>

#include <tests/support/Contours.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam::vxRevolvedProfileValidation;
using tests::MakeContour;

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Points = std::vector<cadcam::vxTPoint2d<double>>;

// Cases at the axis scale with this value: x = -0.0005 is still accepted and x = -0.002 is
// refused. It does not excuse gaps between curves, since a gap of 0.0005 is refused too.
constexpr double Tolerance = 1e-3;

TEST(IsNormedProfile, RefusesWhatIsMissing)
{
    // An open profile has to start and end on the axis and run upwards, and the side on the axis
    // itself is left out: adding it, as in "closed along the axis", makes the profile invalid. A
    // ring off the axis must be closed exactly, run counter-clockwise and begin at its lower inner
    // corner. Two lines that continue each other are refused, but a line that runs smoothly into
    // an arc is not.
    const struct
    {
        const char* name;
        Contour profile;
        bool isNormed;
    } cases[] = {
        {"empty", {}, true},
        {"cylinder", Contour(Points{{0, 0}, {5, 0}, {5, 10}, {0, 10}}), true},
        {"downwards", Contour(Points{{0, 10}, {5, 10}, {5, 0}, {0, 0}}), false},
        {"ends off the axis", Contour(Points{{1, 0}, {5, 0}, {5, 10}, {1, 10}}), false},
        {"only one line", Contour(Points{{0, 0}, {0, 10}}), false},
        {"ball", MakeContour(Arc({0, 0}, 5, 270, 180)), true},
        {"line before an arc goes on",
         MakeContour(Line({0, 0}, {5, 0}), Arc({5, 5}, 5, 270, 90), Line({10, 5}, {0, 5})),
         true},
        {"line goes on", Contour(Points{{0, 0}, {3, 0}, {5, 0}, {5, 10}, {0, 10}}), false},
        {"small step", Contour(Points{{0, 0}, {5, 0}, {5, 2}, {5.02, 2}, {5.02, 2.02}, {0, 2.02}}), true},
        {"gap", MakeContour(Line({0, 0}, {5, 0}), Line({5, 0.0005}, {0, 10})), false},
        {"a little left of the axis", Contour(Points{{-Tolerance / 2, 0}, {5, 0}, {5, 10}, {0, 10}}), true},
        {"left of the axis", Contour(Points{{-Tolerance * 2, 0}, {5, 0}, {5, 10}, {0, 10}}), false},
        {"crossing itself", Contour(Points{{0, 0}, {5, 10}, {5, 0}, {0, 10}}), false},
        {"point", MakeContour(Line({0, 0}, {5, 0}), cadcam::vx2dPoint<double>(5, 0), Line({5, 0}, {0, 10})), true},
        {"contour inside", MakeContour(Contour(Points{{0, 0}, {5, 0}, {5, 10}, {0, 10}})), false},
        {"ring", Contour(Points{{1, 0}, {5, 0}, {5, 10}, {1, 10}, {1, 0}}), true},
        {"ring that begins elsewhere", Contour(Points{{5, 0}, {5, 10}, {1, 10}, {1, 0}, {5, 0}}), false},
        {"clockwise ring", Contour(Points{{1, 0}, {1, 10}, {5, 10}, {5, 0}, {1, 0}}), false},
        {"ring that is nearly closed", Contour(Points{{1, 0}, {5, 0}, {5, 10}, {1, 10}, {1, 0.0005}}), false},
        {"closed along the axis", Contour(Points{{0, 0}, {5, 0}, {5, 10}, {0, 10}, {0, 0}}), false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(IsNormedProfile(c.profile, Tolerance), c.isNormed) << c.name;
}

TEST(IsSelfIntersecting, LooksAtTheCleanedShape)
{
    // Merely touching counts as intersecting: the last line of "touching its own side" ends at (2,
    // 0), on the first line. Running back over a line once is no intersection, but doing so twice
    // is. The arc starts at (0, 5), turns clockwise and meets x = 2 at y = sqrt(21), about 4.58,
    // inside the first line.
    const struct
    {
        const char* name;
        Contour profile;
        bool isSelfIntersecting;
    } cases[] = {
        {"empty", {}, false},
        {"on the axis", Contour(Points{{0, 0}, {0, 10}, {0, 5}}), false},
        {"ring", Contour(Points{{1, 0}, {5, 0}, {5, 10}, {1, 10}, {1, 0}}), false},
        {"bow tie", Contour(Points{{1, 0}, {5, 10}, {5, 0}, {1, 10}, {1, 0}}), true},
        {"touching its own side", Contour(Points{{0, 0}, {5, 0}, {5, 10}, {0, 5}, {2, 0}}), true},
        {"running back along itself", Contour(Points{{0, 0}, {5, 0}, {5, 10}, {5, 4}, {0, 4}}), false},
        {"running back twice", Contour(Points{{1, 0}, {4, 2}, {7, 2}, {8, 2}, {5, 2}, {6, 4}}), true},
        {"arc across a line", MakeContour(Line({2, 0}, {2, 10}), Line({2, 10}, {0, 5}), Arc({0, 0}, 5, 90, -90)), true},
        {"inside another contour", MakeContour(Contour(Points{{1, 0}, {5, 10}, {5, 0}, {1, 10}})), true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(IsSelfIntersecting(c.profile), c.isSelfIntersecting) << c.name;
}

TEST(NeedsReversal, KnowsUpwardsFromDownwards)
{
    // An upright line off the axis needs reversal in both directions, so reversing a contour until
    // the answer is false would never end.
    const struct
    {
        const char* name;
        Points points;
        bool needsReversal;
    } cases[] = {
        {"upwards", {{0, 0}, {5, 0}, {5, 10}, {0, 10}}, false},
        {"downwards", {{0, 10}, {5, 10}, {5, 0}, {0, 0}}, true},
        {"outwards and up", {{0, 0}, {5, 10}}, false},
        {"inwards and down", {{5, 10}, {0, 0}}, false},
        {"outwards and down", {{0, 10}, {5, 0}}, true},
        {"upright line", {{5, 0}, {5, 10}}, true},
        {"the same downwards", {{5, 10}, {5, 0}}, true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(NeedsReversal(Contour(c.points)), c.needsReversal) << c.name;
    EXPECT_FALSE(NeedsReversal({}));
}

} // namespace
