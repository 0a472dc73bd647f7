/*
 * Checks the layout of grids, knot vectors, flags and 3D polylines by reading hand-made bytes with
 * FromBytes. Counts come before the values they belong to, and a grid with no rows or a knot
 * vector with no knots raises an error. Resizing a grid is tested in memory, without a stream.
 */
#include <cadcam/streams/gridrecords.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Records.h>

namespace
{

using tests::FromBytes;
using tests::ToBytes;
// Counts take eight bytes in a stream, and ToBytes writes a value in the width of its type, so
// these must not be int.
constexpr std::size_t None = 0;
constexpr std::size_t Two = 2;
constexpr std::size_t Three = 3;

TEST(GridRecord, HasItsValuesRowByRow)
{
    const auto grid = FromBytes<vxGridMatrix<double>>(ToBytes(Two, Three, 1.0, 2.0, 3.0, 4.0, 5.0, 6.0));
    EXPECT_EQ(grid.GetRowCount(), 2);
    EXPECT_TRUE(std::ranges::equal(grid.GetRow(1), std::array{4.0, 5.0, 6.0}));

    using Point = cadcam::vxTPoint3d<double>;
    const auto points = FromBytes<vxGridMatrix<Point>>(ToBytes(Two, std::size_t{1}, Point{1, 2, 3}, Point{4, 5, 6}));
    EXPECT_EQ(points.GetRow(1)[0], (Point{4, 5, 6}));
    const auto records =
        FromBytes<vxGridMatrix<cadcam::GridRecord>>(ToBytes(std::size_t{1}, std::size_t{1}, 1.0, 2.0, 3.0, 4.0));
    EXPECT_EQ(records.GetRow(0)[0], (cadcam::GridRecord{1, 2, 3, 4}));

    EXPECT_THAT([] { return FromBytes<vxGridMatrix<double>>(ToBytes(None, Three)).GetRowCount(); },
                tests::Raises(2350));
    // Both counts are the largest std::size_t. Their product wraps round to 1, which would match
    // the single value that follows.
    EXPECT_THROW((void)FromBytes<vxGridMatrix<double>>(ToBytes(~None, ~None, 1.0)), misc::vxException) << "damaged";
}

TEST(GridRecord, KeepsWhatHasAPlace)
{
    vxGridMatrix<int> grid;
    grid.SetSize(3, 3);
    grid.GetRow(1)[2] = 7;
    // The 7 has to stay at row 1, column 2. Left at its old flat index 1 * 3 + 2 = 5, it would
    // land in column 1 of the wider grid.
    grid.SetSize(2, 4);
    EXPECT_EQ(grid.GetRowCount(), 2);
    EXPECT_TRUE(std::ranges::equal(grid.GetRow(1), std::array{0, 0, 7, 0}));
}

TEST(UVKnotVectorsRecord, HasBothDirections)
{
    const auto knots = FromBytes<vxUVKnotVectors>(ToBytes(Two, Three, 1.0, 2.0, 3.0, 4.0, 5.0));
    EXPECT_EQ(knots.GetUKnots(), (std::vector{1.0, 2.0}));
    EXPECT_EQ(knots.GetVKnots(), (std::vector{3.0, 4.0, 5.0}));
    EXPECT_THAT([] { return FromBytes<vxUVKnotVectors>(ToBytes(Two, None)).GetUKnotCount(); }, tests::Raises(2252));
    EXPECT_THAT([] { vxUVKnotVectors().SetUKnot(0, 1); }, tests::Raises(2052));
}

TEST(SmallRecord, HasItsStatedOrder)
{
    // The first byte is third, not first; the second and fourth bytes together give first and
    // second.
    EXPECT_EQ(FromBytes<cadcam::FlagsRecord>(ToBytes(true, false, false, false)), (cadcam::FlagsRecord{.third = true}));
    EXPECT_EQ(FromBytes<cadcam::FlagsRecord>(ToBytes(false, true, false, true)),
              (cadcam::FlagsRecord{.first = true, .second = true}));

    using Point = cadcam::vxTPoint3d<double>;
    // Points 1e-13 apart count as one place, so four points leave two.
    const std::string points =
        ToBytes(std::size_t{4}, Point{0, 0, 0}, Point{0, 0, 0}, Point{1e-13, 0, 0}, Point{1, 0, 0});
    EXPECT_EQ(FromBytes<cadcam::vx3dPolyLine<double>>(points).GetPoints(), (std::vector<Point>{{0, 0, 0}, {1, 0, 0}}));
}

} // namespace
