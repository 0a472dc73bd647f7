/*
 * Checks how polygons are arranged by which of them lie inside others: the container of each, its
 * depth, the grouping of nests, the selection of outer and inner polygons and their orientation.
 * Most tests use three squares nested in one another, listed in varying order because results
 * refer to polygons by their place in the input. Random nests of known depth cover larger inputs,
 * and further tests pin down which input is refused.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/polygons/nesting.h>
#include <cadcam/polygons/orienting.h>

#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <algorithm>

namespace
{

using cadcam::Polygons;
using Numbers = std::vector<std::uint64_t>;
using PolyLine = cadcam::vx2dPolyLine<double>;

// Closed and counterclockwise from its lower left corner, so its signed area is positive.
PolyLine MakeSquare(double x, double y, double size)
{
    return PolyLine({{x, y}, {x + size, y}, {x + size, y + size}, {x, y + size}, {x, y}});
}

const PolyLine Outer = MakeSquare(0, 0, 10);
const PolyLine Hole = MakeSquare(1, 1, 8);
const PolyLine Island = MakeSquare(2, 2, 3);

TEST(CalculateInclusionNumbers, CountsThePolygonsAround)
{
    const struct
    {
        const char* name;
        Polygons polygons;
        // The place of the innermost polygon around each one, or its own place if there is none.
        // For Island, Hole, Outer this is 1, 2, 2: Outer at place 2 refers to itself.
        Numbers containing;
        // How many polygons lie around each one. Of two equal polygons the first counts as inside
        // the second, so they get 1 and 0 and not 1 each.
        Numbers inclusionNumbers;
    } cases[] = {
        {"nothing", {}, {}, {}},
        {"nested", {Outer, Hole}, {0, 0}, {0, 1}},
        {"nested, from inside", {Island, Hole, Outer}, {1, 2, 2}, {2, 1, 0}},
        {"apart", {Outer, MakeSquare(20, 0, 10)}, {0, 1}, {0, 0}},
        {"touching from inside", {Outer, MakeSquare(0, 0, 5)}, {0, 0}, {0, 1}},
        {"touching from outside", {Outer, MakeSquare(10, 0, 5)}, {0, 1}, {0, 0}},
        {"the same", {Outer, Outer}, {1, 1}, {1, 0}},
    };
    for (const auto& c : cases)
        for (const bool validate : {false, true})
        {
            EXPECT_EQ(cadcam::CalculateContainingPolygons(c.polygons, validate), c.containing) << c.name;
            EXPECT_EQ(cadcam::CalculateInclusionNumbers(c.polygons, validate), c.inclusionNumbers) << c.name;
        }
}

/// Fills squares with smaller ones and notes how deep each lies.
class Nest
{
public:
    explicit Nest(std::uint32_t seed, double size) : m_random(seed) { Fill(0, 0, size, 0); }

    Polygons polygons;
    // Runs parallel to polygons: each insertion goes to the same place in both.
    Numbers depths;

private:
    // Splits the square into two by two cells and puts at most one smaller square into each. A
    // square starts at most 0.1 of a cell from the cell's corner and is at most 0.85 of it wide,
    // so it ends by 0.95 and touches neither its neighbours nor the square around it. With size
    // 10, the right cells start at 5 and their squares end by 9.75.
    void Fill(double x, double y, double size, std::uint64_t depth)
    {
        for (int cell = 0; cell < 4; ++cell)
        {
            // Squares get depths 0 to 3, as the call with depth 4 adds none. Choose runs before
            // the depth is tested, so swapping the two conditions would change the nests that
            // follow from a seed.
            if (m_random.Choose(3) == 0 || depth > 3)
                continue;
            const double half = size / 2;
            const double left = x + cell % 2 * half + half * m_random.MakeNumber(0.01, 0.1);
            const double bottom = y + cell / 2 * half + half * m_random.MakeNumber(0.01, 0.1);
            const double side = half * m_random.MakeNumber(0.6, 0.85);
            // A random place mixes the levels, so the depth can't be read off the order of the
            // list.
            const std::size_t place = m_random.Choose(polygons.size() + 1);
            polygons.insert(polygons.begin() + static_cast<std::ptrdiff_t>(place), MakeSquare(left, bottom, side));
            depths.insert(depths.begin() + static_cast<std::ptrdiff_t>(place), depth);
            // Must come before the recursion, whose insertions can move this polygon away from its
            // place. Reversing some squares makes sure that depth doesn't depend on direction.
            if (m_random.Choose(2) == 0)
                polygons[place].Reverse();
            Fill(left, bottom, side, depth + 1);
        }
    }

    tests::PlaneCurves m_random;
};

TEST(CalculateInclusionNumbers, FindsItsWayInLargeNests)
{
    for (const double size : {1e-4, 1.0, 1e5})
        for (std::uint32_t seed = 0; seed < 50; ++seed)
        {
            const Nest nest(seed, size);
            // Every tenth seed also runs with validation.
            ASSERT_EQ(cadcam::CalculateInclusionNumbers(nest.polygons, seed % 10 == 0), nest.depths)
                << size << " " << seed;
        }
}

TEST(CalculateContainingPolygons, RefusesWhatBoundsNoRegion)
{
    // Its first and third edges cross at (0.5, 0.5).
    const PolyLine eight({{0, 0}, {1, 1}, {1, 0}, {0, 1}, {0, 0}});
    const PolyLine open({{0, 0}, {1, 0}, {1, 1}});
    const PolyLine crossing = MakeSquare(5, 5, 8);

    // The returned callable holds its own copy of the polygons, so it can run after the list
    // passed in is gone.
    const auto validate = [](const Polygons& polygons)
    { return [=] { (void)cadcam::CalculateContainingPolygons(polygons, true); }; };
    EXPECT_THAT(validate({Outer, eight}), tests::Raises(0, u"Input polygon must not have selfintersections."));
    EXPECT_THAT(validate({Outer, crossing}), tests::Raises(0, u"Contours must not have intersection."));
    EXPECT_THAT(validate({Outer, open}), tests::Raises(cadcam::codes::OpenPolyLine));
    EXPECT_THAT(validate({Outer, PolyLine()}),
                tests::Raises(0,
                              u"`anonymous-namespace'::IsPolygonInsidePolygonCalculate: "
                              u"IsPolygonInsidePolygon: empty inner polygon isn't supported."));

    // Without validation crossing polygons raise nothing, and neither counts as inside the other.
    EXPECT_EQ(cadcam::CalculateContainingPolygons({Outer, crossing}, false), (Numbers{0, 1}));
    // The two smaller squares overlap each other, but each still counts only Outer around it.
    EXPECT_EQ(cadcam::CalculateInclusionNumbers({Outer, MakeSquare(1, 1, 4), MakeSquare(3, 3, 5)}, false),
              (Numbers{0, 1, 1}));

    EXPECT_THAT([&] { cadcam::ValidateNestedPolygons(open, Hole); },
                tests::Raises(0, u"Outer contour must be closed."));
    EXPECT_THAT([&] { cadcam::ValidateNestedPolygons(Hole, open); },
                tests::Raises(0, u"Inner contour must be closed."));
    // With an empty outer polygon even an open inner one raises nothing.
    EXPECT_NO_THROW(cadcam::ValidateNestedPolygons(PolyLine(), open));
}

TEST(ValidateSiblingPolygons, RefusesHolesThatOverlap)
{
    const PolyLine first = MakeSquare(1, 1, 4);
    const auto validate = [&](const PolyLine& second, const Numbers& containing)
    { return [=] { cadcam::ValidateSiblingPolygons({Outer, first, second}, containing); }; };
    EXPECT_THAT(validate(MakeSquare(3, 3, 4), {0, 0, 0}), tests::Raises(0, u"Contours must not have common area."));
    // The last pair of parentheses runs the check; without it the line would only build the
    // callable and could not fail.
    EXPECT_NO_THROW(validate(MakeSquare(5, 1, 4), {0, 0, 0})()); // they only touch
    // The squares overlap as in the first case, but here each is its own container, so they aren't
    // siblings in one outer polygon.
    EXPECT_NO_THROW(validate(MakeSquare(3, 3, 4), {0, 1, 2})());
}

TEST(GroupPolygonsByInclusion, SplitsNestsAtEachModulus)
{
    const Polygons polygons = {Island, Outer, Hole, MakeSquare(20, 0, 1)};
    const struct
    {
        // Nests are cut wherever the depth is a multiple of it, and the numbers in a group are the
        // depths modulo it. With 2, Island at depth 2 starts a group of its own with number 0,
        // while Outer and Hole stay together as 0 and 1. With 0 nests stay whole.
        std::uint64_t modulus;
        std::vector<Numbers> groups; ///< the places of the polygons
        std::vector<Numbers> inclusionNumbers;
    } cases[] = {
        {0, {{0, 1, 2}, {3}}, {{2, 0, 1}, {0}}},
        {1, {{0}, {1}, {2}, {3}}, {{0}, {0}, {0}, {0}}},
        {2, {{0}, {1, 2}, {3}}, {{0}, {0, 1}, {0}}},
    };
    for (const auto& c : cases)
    {
        const auto groups = cadcam::GroupPolygonsByInclusion(polygons, c.modulus, true);
        ASSERT_EQ(groups.size(), c.groups.size()) << c.modulus;
        for (std::size_t i = 0; i < groups.size(); ++i)
        {
            EXPECT_EQ(groups[i].inclusionNumbers, c.inclusionNumbers[i]) << c.modulus;
            ASSERT_EQ(groups[i].polygons.size(), c.groups[i].size()) << c.modulus;
            for (std::size_t k = 0; k < c.groups[i].size(); ++k)
                EXPECT_EQ(groups[i].polygons[k].GetPoints(), polygons[c.groups[i][k]].GetPoints()) << c.modulus;
        }
    }
    EXPECT_TRUE(cadcam::GroupPolygonsByInclusion({}, 2, true).empty());
}

TEST(GetInnerPolygons, SelectsByInclusion)
{
    const Polygons polygons = {Island, Outer, Hole};
    EXPECT_EQ(cadcam::GetInnerPolygons(polygons).size(), 2);
    EXPECT_EQ(cadcam::GetOuterPolygons(polygons).at(0).GetPoints(), Outer.GetPoints());
    // Numbers that are passed in replace the calculated ones: two zeros select two polygons,
    // though only Outer is outermost.
    EXPECT_EQ(cadcam::GetOuterPolygons(polygons, {0, 0, 1}).size(), 2);
    EXPECT_THAT([&] { (void)cadcam::GetOuterPolygons(polygons, {0}); },
                tests::Raises(0, u"Contour vector and inclusion number vector must have the same size."));
}

TEST(OrientByInclusion, LetsHolesRunTheOtherWay)
{
    for (const bool outerClockwise : {true, false})
    {
        Polygons polygons = {Outer, Hole, Island};
        cadcam::OrientByInclusion(polygons, outerClockwise);
        // The areas are 100, 64 and 9, and a clockwise polygon has a negative one, so the sign
        // must alternate with depth.
        EXPECT_EQ(cadcam::GetSignedArea(polygons[0]), outerClockwise ? -100 : 100);
        EXPECT_EQ(cadcam::GetSignedArea(polygons[1]), outerClockwise ? 64 : -64);
        EXPECT_EQ(cadcam::GetSignedArea(polygons[2]), outerClockwise ? -9 : 9);
    }
}

} // namespace
