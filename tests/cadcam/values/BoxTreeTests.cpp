/*
 * Checks the box tree against plain loops over the same boxes. Find has to return the indices that
 * CompareWithAll collects, in the same ascending order, and AnyNear has to offer its callback just
 * the boxes within a distance of a point. The boxes are pseudo-random with whole coordinates, so
 * shared edges are common, and some tests mix in uninitialized, infinite or NaN boxes.
 */
#include <cadcam/values/BoxTree.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <random>
#include <vector>

namespace
{

using Box = cadcam::BoxTree::Box;

constexpr double Nan = std::numeric_limits<double>::quiet_NaN();
constexpr double Infinity = std::numeric_limits<double>::infinity();

// The reference answer: it tests each box in turn, so the indices come out ascending and without
// duplicates.
std::vector<std::size_t> CompareWithAll(const std::vector<Box>& boxes, const Box& query)
{
    std::vector<std::size_t> found;
    for (std::size_t index = 0; index < boxes.size(); ++index)
        if (boxes[index].IsInitialized() && boxes[index].Intersects(query))
            found.push_back(index);
    return found;
}

TEST(BoxTree, FindsWhatComparingWithAllBoxesFinds)
{
    // The standard fixes the numbers of this generator for a given seed. Taking remainders instead
    // of a library distribution keeps the boxes the same on different platforms.
    std::mt19937 random(1);
    const auto makeBox = [&random]
    {
        const auto pick = [&random](unsigned count) { return static_cast<double>(random() % count); };
        const cadcam::vxTPoint2d<double> corner{pick(100), pick(100)};
        // Sizes run from 0 to 8, so boxes without width or height occur too.
        return Box{corner, corner + cadcam::vxTPoint2d<double>{pick(9), pick(9)}};
    };
    const Box odd[] = {
        Box(), {{Nan, 20}, {30, 40}}, {{5, 5}, {6, Nan}}, {{-Infinity, 50}, {Infinity, 51}}, {{Nan, Nan}, {Nan, Nan}}};

    // The counts include the empty tree, a single box and both sides of 8 and 64.
    for (const int count : {0, 1, 3, 8, 9, 64, 65, 5000})
        for (const bool hasOddOnes : {false, true})
        {
            std::vector<Box> boxes(static_cast<std::size_t>(count));
            std::ranges::generate(boxes, makeBox);
            // Put in the middle, the odd boxes have ordinary ones before and after them, whose
            // indices must still be right.
            if (hasOddOnes)
                boxes.insert(boxes.begin() + count / 2, std::begin(odd), std::end(odd));

            const cadcam::BoxTree tree(boxes);
            const cadcam::BoxTree unsortedTree = cadcam::BoxTree::FromCurve(boxes);
            // The odd boxes serve as queries too, so NaN and infinity are tried on both sides of
            // the comparison.
            std::vector<Box> queries(std::begin(odd), std::end(odd));
            std::generate_n(std::back_inserter(queries), 100, makeBox);
            for (const Box& query : queries)
            {
                const std::vector<std::size_t> found = tree.Find(query);
                // The two ways of building may differ inside but must give the same indices in the
                // same order.
                EXPECT_EQ(found, unsortedTree.Find(query));
                // An assertion ends the test at the first wrong query instead of repeating the
                // failure for the rest.
                ASSERT_EQ(found, CompareWithAll(boxes, query))
                    << count << " boxes, " << query.min.x << "," << query.min.y << " to " << query.max.x << ","
                    << query.max.y;
            }
        }
}

TEST(BoxTree, AsksAboutAllBoxesNearAPoint)
{
    std::mt19937 random(1);
    const auto pick = [&random](unsigned count) { return static_cast<double>(random() % count); };
    std::vector<Box> boxes(1000);
    for (Box& box : boxes)
    {
        box.min = {pick(100), pick(100)};
        box.max = box.min + cadcam::vxTPoint2d<double>{pick(9), pick(9)};
    }
    // The uninitialized box must not be offered at any distance, which is why the reference skips
    // index 500.
    boxes[500] = Box();
    const cadcam::BoxTree tree(boxes);
    for (int i = 0; i < 100; ++i)
    {
        const cadcam::vxTPoint2d<double> point{pick(120), pick(120)};
        const double distance = pick(30);
        std::vector<std::size_t> near;
        for (std::size_t index = 0; index < boxes.size(); ++index)
        {
            // Clamping gives the box's nearest coordinate, so the difference is 0 within its
            // range. The inner maximum keeps the upper bound from falling below the lower one in
            // the uninitialized box, since std::clamp is undefined for such bounds.
            const double x =
                point.x - std::clamp(point.x, boxes[index].min.x, std::max(boxes[index].min.x, boxes[index].max.x));
            const double y =
                point.y - std::clamp(point.y, boxes[index].min.y, std::max(boxes[index].min.y, boxes[index].max.y));
            if (index != 500 && std::hypot(x, y) <= distance)
                near.push_back(index);
        }

        std::vector<std::size_t> asked;
        const auto ask = [&asked](std::size_t index)
        {
            asked.push_back(index);
            // Answering false keeps the search going, so the callback gets to see each candidate.
            return false;
        };
        EXPECT_FALSE(tree.AnyNear(point, distance, ask));
        // The order of the calls is left open, but an index offered twice would still fail the
        // comparison.
        std::ranges::sort(asked);
        EXPECT_EQ(asked, near);
        // A callback that accepts at once makes the result tell whether there was a candidate at
        // all.
        EXPECT_EQ(tree.AnyNear(point, distance, [](std::size_t) { return true; }), !near.empty());
    }
}

TEST(BoxTree, FindsNothingBeforeItIsBuilt)
{
    // The callback would accept anything, so false means it was not called.
    EXPECT_FALSE(cadcam::BoxTree().AnyNear({0, 0}, 1, [](std::size_t) { return true; }));
    EXPECT_TRUE(cadcam::BoxTree().Find({{0, 0}, {1, 1}}).empty());
}

} // namespace
