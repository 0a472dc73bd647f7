/*
 * Checks how a region made of one outer contour and the contours inside it is built, read and
 * regrouped. The inclusion number of a contour tells how deep it lies: 0 for the outline, 1 for a
 * hole, 2 for an island in that hole. Some tests hand these numbers in or have them worked out
 * again after a contour has changed; the last one has them found from bare squares, then splits
 * the nest and gathers its contours again.
 */
#include <cadcam/polygons/orienting.h>
#include <cadcam/polygons/vx2dMultipleClosedPolyLine.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using PolyLine = cadcam::vx2dPolyLine<double>;
using Region = cadcam::vx2dMultipleClosedPolyLine<double>;

PolyLine MakeSquare(double corner, double size)
{
    const double end = corner + size;
    return PolyLine({{corner, corner}, {end, corner}, {end, end}, {corner, end}, {corner, corner}});
}

misc::vxstring GetText(const char16_t* function, const char16_t* message)
{
    return misc::vxstring(std::u16string(u"cadcam::vx2dMultipleClosedPolyLine<double>::") + function + u": " + message);
}

TEST(vx2dMultipleClosedPolyLine, HasExactlyOneOutline)
{
    // Empty contours will do, since these checks turn on the inclusion numbers alone: exactly one
    // of them must be 0, and it need not come first, as {1, 0, 1} shows.
    const std::vector<PolyLine> two(2);
    const std::vector<PolyLine> three(3);
    const auto build = [](const std::vector<PolyLine>& contours, const std::vector<std::uint64_t>& numbers)
    { return [=] { (void)Region(contours, numbers); }; };
    const auto getText = [](const char16_t* message) { return GetText(u"vx2dMultipleClosedPolyLine", message); };

    EXPECT_NO_THROW(build(three, {1, 0, 1})());
    EXPECT_THAT(build(two, {0, 0}), tests::Raises(0, getText(u"Only one outer contour is allowed.")));
    EXPECT_THAT(build(two, {1, 2}), tests::Raises(0, getText(u"There must be one outer contour.")));
    EXPECT_THAT(build({}, {}), tests::Raises(0, getText(u"There must be one outer contour.")));
    EXPECT_THAT(build(three, {0, 1}),
                tests::Raises(0, getText(u"Contour vector and inclusion number vector must have the same size.")));
}

TEST(vx2dMultipleClosedPolyLine, RefusesContoursThatItDoesntHave)
{
    const Region region({MakeSquare(0, 1)}, {0});
    const char16_t* const outOfRange = u"Contour index is out of range.";
    EXPECT_THAT([&] { (void)region.GetContour(1); }, tests::Raises(0, GetText(u"GetContour", outOfRange)));
    EXPECT_THAT([&] { (void)region.GetInclusionNumber(1); },
                tests::Raises(0, GetText(u"GetInclusionNumber", outOfRange)));
    EXPECT_THAT([&] { (void)region.IsHole(1); }, tests::Raises(0, GetText(u"IsHole", outOfRange)));
    EXPECT_THAT([&] { (void)Region().GetInclusionNumber(0); },
                tests::Raises(0, GetText(u"GetInclusionNumber", u"No contours to calculate inclusion number.")));
}

TEST(vx2dMultipleClosedPolyLine, FindsOutAgainHowItsContoursLie)
{
    Region region({MakeSquare(0, 10), MakeSquare(2, 2)}, {0, 1});
    // The new square reaches from -5 to 25 and so encloses the one from 0 to 10: outline and hole
    // change places once the numbers are calculated again.
    region.GetContour(1) = MakeSquare(-5, 30);
    region.CalculateInclusionNumbers();
    EXPECT_TRUE(region.IsHole(0));
    EXPECT_FALSE(region.IsHole(1));
}

TEST(CreateMultipleClosedPolyLines, OrientsAndSplitsNests)
{
    const std::vector<PolyLine> nest = {MakeSquare(0, 10), MakeSquare(1, 8), MakeSquare(2, 6)};
    auto regions = cadcam::CreateMultipleClosedPolyLines(nest, 0, true);
    ASSERT_EQ(regions.size(), 1);
    ASSERT_EQ(regions[0].GetContoursCount(), 3);
    for (const std::size_t i : {0, 1, 2})
    {
        EXPECT_EQ(regions[0].GetInclusionNumber(i), i);
        EXPECT_EQ(regions[0].IsHole(i), i == 1);
        EXPECT_EQ(cadcam::GetSignedArea(regions[0].GetContour(i)) > 0, i == 1);
    }

    cadcam::RegroupMultipleClosedPolyLines(regions, 0);
    EXPECT_EQ(regions.size(), 1);
    // With 0 the nest stayed whole. With 2 the contour at depth 2 leaves it and becomes the
    // outline of a region of its own, so the first region keeps two contours.
    cadcam::RegroupMultipleClosedPolyLines(regions, 2);
    ASSERT_EQ(regions.size(), 2);
    EXPECT_EQ(regions[0].GetContoursCount(), 2);
    EXPECT_FALSE(regions[1].IsHole(0));

    const auto contours = cadcam::GetAllContours(regions);
    ASSERT_EQ(contours.size(), 3);
    // The innermost square has sides of 6, and outlines have a negative signed area, hence -36.
    EXPECT_EQ(cadcam::GetSignedArea(contours[2]), -36);
    EXPECT_TRUE(cadcam::CreateMultipleClosedPolyLines({}, 2, true).empty());
}

} // namespace
