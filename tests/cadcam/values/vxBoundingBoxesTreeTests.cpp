/*
 * Checks a tree that holds pointers to elements and finds them by their bounding boxes. A search
 * goes either through a functor with a query box and a stop condition or through a box and a
 * callable, and visits matching elements in the order in which they were given. The boxes are
 * taken when the tree is built, so elements that move afterwards need another Build.
 */
#include <cadcam/values/vxBoundingBoxesTree.h>

#include <tests/support/Exceptions.h>

#include <boost/make_shared.hpp>
#include <boost/shared_ptr.hpp>
#include <gtest/gtest.h>

#include <cstddef>
#include <utility>
#include <vector>

namespace
{

using Box = cadcam::vx2dBoundingBox<double>;

/// A unit square on the x axis.
struct Square
{
    double x;

    [[nodiscard]] Box GetBoundingBox() const { return {{x, 0}, {x + 1, 1}}; }
};

using Tree = cadcam::vxBoundingBoxesTree<Square, misc::vxAutoPointer>;

Tree::Elements MakeSquares()
{
    Tree::Elements squares;
    // The places are out of order on purpose, so that visiting by place would differ from visiting
    // by position in the list.
    for (const double x : {7, 2, 9, 1, 5, 3})
        squares.push_back(misc::MakeAutoPointer<Square>(x));
    return squares;
}

/// Notes the places of the squares between 2 and 6, up to a number of squares.
struct Collector final : Tree::vxBoundingBoxTreeTraverserFunctor
{
    explicit Collector(std::size_t mostPlaces) : most(mostPlaces) {}

    void Visit(Square& square) override { places.push_back(square.x); }
    // The query has no height and runs along the lower sides of the squares. Touching counts, so
    // the square from 1 to 2 is found as well.
    [[nodiscard]] Box GetQueryBox() const override { return {{2, 0}, {6, 0}}; }
    // With a limit of 0 no square may be visited, so the tree has to ask this before the first
    // visit. The test for equality relies on being asked again after each one.
    [[nodiscard]] bool IsDone() const override { return places.size() == most; }

    std::size_t most;
    std::vector<double> places;
};

TEST(vxBoundingBoxesTree, VisitsElementsInTheirOrderUntilTheSearchIsDone)
{
    const Tree tree(MakeSquares());
    const std::pair<std::size_t, std::vector<double>> cases[] = {
        {0, {}}, {1, {2}}, {3, {2, 1, 5}}, {100, {2, 1, 5, 3}}};
    for (const auto& [most, expected] : cases)
    {
        Collector collector(most);
        tree.Traverse(collector);
        EXPECT_EQ(collector.places, expected);
    }
}

TEST(vxBoundingBoxesTree, TakesAnyPointer)
{
    using SharedTree = cadcam::vxBoundingBoxesTree<Square, boost::shared_ptr>;
    const SharedTree tree(
        {boost::make_shared<Square>(4.0), boost::make_shared<Square>(0.0), boost::make_shared<Square>(3.0)});
    std::vector<double> places;
    tree.Traverse({{4, 0}, {4, 0}},
                  [&places](const Square& square)
                  {
                      places.push_back(square.x);
                      // Returning true asks for the next element: the square at 3, which ends at x
                      // = 4, is still visited after the one at 4.
                      return true;
                  });
    EXPECT_EQ(places, (std::vector<double>{4, 3}));

    // A list of one null pointer is refused while the tree is being built, not at the first
    // search.
    EXPECT_THAT([] { SharedTree(SharedTree::Elements(1)); }, tests::Raises(0, u"Accessing VX_NULL pointer"));
}

TEST(vxBoundingBoxesTree, FollowsItsElementsWhenBuiltAgain)
{
    const misc::vxAutoPointer<Square> square = misc::MakeAutoPointer<Square>(0.0);
    Tree tree({square});
    // The tree points to this same square, but still has the box from 0 to 1 that it took when it
    // was built.
    square->x = 100;
    const auto isFound = [&tree]
    {
        bool found = false;
        tree.Traverse({{100, 0}, {100, 0}}, [&found](Square&) { return found = true; });
        return found;
    };
    EXPECT_FALSE(isFound());
    // Building again reads the boxes anew from the elements already held.
    tree.Build();
    EXPECT_TRUE(isFound());
}

} // namespace
