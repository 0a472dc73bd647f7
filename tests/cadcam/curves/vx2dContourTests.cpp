/*
 * Checks how a contour is built from points, how it holds its elements and what it answers about
 * its ends, length, box and validity. Much of this turns on ownership: copy construction and
 * CopyContours clone the elements, nested contours included, while assignment shares them and
 * moving hands them on. A change made through an element therefore shows in contours that share
 * it, but reversing a contour as a whole must not.
 */
#include <cadcam/curves/copygeometry.h>
#include <cadcam/curves/vx2dContour.h>
#include <cadcam/errors/codes.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <vector>

namespace
{

using Contour = cadcam::vx2dContour<double>;
using Arc = cadcam::vx2dArc<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;

Contour MakeContour(const std::vector<Point>& points)
{
    return Contour(points);
}

/// A quarter arc and a line back to the origin.
Contour MakeSample()
{
    Contour contour;
    // Runs from (1, 0) to (0, 1), where the line goes on, so the elements join but the ends stay
    // apart. The length is pi / 2 + 1.
    contour.PushBack(Arc({0, 0}, 1, 0, 90));
    contour.PushBack(Line({0, 1}, {0, 0}));
    return contour;
}

TEST(vx2dContour, IsMadeOfLinesBetweenPoints)
{
    const Contour contour = MakeContour({{0, 0}, {3, 0}, {3, 4}});
    ASSERT_EQ(contour.GetElements().size(), 2);
    EXPECT_EQ(contour.GetElements()[1]->GetStartPoint(), (Point{3, 0}));
    EXPECT_EQ(contour.GetLength(), 7);

    EXPECT_TRUE(MakeContour({}).GetElements().empty());
    const Contour single = MakeContour({{1, 2}});
    ASSERT_EQ(single.GetElements().size(), 1);
    EXPECT_NE(dynamic_cast<const cadcam::vx2dPoint<double>*>(single.GetElements()[0].Get()), nullptr);

    const auto contours = cadcam::PolyLinesToContours<double>({PolyLine({{0, 0}, {1, 0}}), PolyLine()});
    ASSERT_EQ(contours.size(), 2);
    EXPECT_EQ(contours[0].GetEndPoint(), (Point{1, 0}));
    EXPECT_TRUE(contours[1].GetElements().empty());
}

TEST(vx2dContour, CopiesDeeplyButSharesWhenAssigned)
{
    Contour original = MakeSample();
    original.PushBack(MakeSample()); // nested
    const Contour copy = original;
    // Declared first, since initializing it from the original would call the copy constructor and
    // clone.
    Contour assigned;
    assigned = original;
    EXPECT_EQ(assigned.GetElements(), original.GetElements());

    // Turned in place, the arc starts at (0, 1) instead of (1, 0). The assigned contour sees that;
    // the copy doesn't, not even in its nested contour.
    for (const auto& element : original.GetElements())
        element->Reverse();
    EXPECT_EQ(assigned.GetElements()[0]->GetStartPoint(), (Point{0, 1}));
    EXPECT_EQ(copy.GetElements()[0]->GetStartPoint(), (Point{1, 0}));
    EXPECT_EQ(copy.GetElements()[2]->GetStartPoint(), (Point{1, 0}));
}

TEST(vx2dContour, MayBecomeOneOfItsElements)
{
    Contour contour;
    contour.PushBack(MakeSample());
    contour.PushBack(Line());
    // Assigning drops the old elements, the source among them, so the new ones must be held before
    // the old are released.
    contour = static_cast<const Contour&>(*contour.GetElements()[0]); // which nobody else keeps
    EXPECT_EQ(contour.GetLength(), MakeSample().GetLength());
}

TEST(vx2dContour, HandsItsElementsOnWhenMoved)
{
    std::vector<Contour> contours(1, MakeSample());
    const auto element = contours[0].GetElements()[0];
    // Forces a reallocation. The vector would copy the contour if its move constructor might
    // throw, and a copy has another arc.
    contours.reserve(contours.capacity() + 1);
    EXPECT_EQ(contours[0].GetElements()[0], element);

    const auto copies = cadcam::CopyContours(contours);
    EXPECT_NE(copies[0].GetElements()[0], element);
    EXPECT_EQ(copies[0].GetStartPoint(), contours[0].GetStartPoint());
}

TEST(vx2dContour, LeavesOthersTheirElementsWhenReversed)
{
    Contour reversed;
    const Contour original = MakeSample();
    reversed = original;
    // The elements are still shared here, so turning them in place would turn the original too.
    reversed.Reverse();
    EXPECT_EQ(reversed.GetStartPoint(), (Point{0, 0}));
    EXPECT_EQ(reversed.GetEndPoint(), (Point{1, 0}));
    EXPECT_TRUE(reversed.IsValid(0));
    EXPECT_EQ(original.GetStartPoint(), (Point{1, 0}));
    EXPECT_TRUE(original.IsValid(0));
}

TEST(vx2dContour, StaysAsItWasWhenItCannotBeReversed)
{
    Contour contour = MakeSample();
    // The point lies where the arc starts, so the contour stays valid, but a point can't be
    // reversed. Whatever was turned before the failure must not show afterwards.
    contour.GetElements().insert(contour.GetElements().begin(), MakeContour({{1, 0}}).GetElements()[0]);
    EXPECT_THAT([&] { contour.Reverse(); }, tests::Raises(0, u"Not implemented"));
    EXPECT_TRUE(contour.IsValid(0));
    EXPECT_EQ(contour.GetEndPoint(), (Point{0, 0}));
}

TEST(vx2dContour, IsValidWhenItsElementsJoin)
{
    Contour contour;
    contour.PushBack(Line({0, 0}, {1, 0}));
    // The gap of 1e-9 is too wide for tolerance 0 but not for 1e-6. Though the contour returns to
    // the origin, it doesn't count as closed.
    contour.PushBack(Line({1, 1e-9}, {0, 0}));
    EXPECT_FALSE(contour.IsValid(0));
    EXPECT_TRUE(contour.IsValid(1e-6));
    EXPECT_FALSE(contour.IsClosed());

    EXPECT_FALSE(MakeSample().IsClosed());
    EXPECT_TRUE(MakeContour({{0, 0}, {1, 0}, {0, 1}, {0, 0}}).IsClosed());
    contour.PushBack(Contour());
    EXPECT_FALSE(contour.IsValid(1e-6));
}

TEST(vx2dContour, HasABoxThatFollowsItsElements)
{
    const Contour contour = MakeSample();
    EXPECT_EQ(contour.GetBoundingBox(), (cadcam::vx2dBoundingBox<double>{{0, 0}, {1, 1}}));
    // The contour isn't told of this change, so a box kept from the first call would be out of
    // date.
    static_cast<Line&>(*contour.GetElements()[1]).SetPoints({0, 1}, {0, -5});
    EXPECT_EQ(contour.GetBoundingBox(), (cadcam::vx2dBoundingBox<double>{{0, -5}, {1, 1}}));
}

TEST(vx2dContour, MayBeEmpty)
{
    Contour empty;
    EXPECT_EQ(empty.GetLength(), 0);
    EXPECT_FALSE(empty.GetBoundingBox().IsInitialized());
    EXPECT_FALSE(empty.IsValid(1));
    EXPECT_NO_THROW(empty.Reverse());
    EXPECT_THAT([&] { (void)empty.GetStartPoint(); }, tests::Raises(cadcam::codes::NoContourEnds));
    EXPECT_THAT([&] { (void)empty.GetEndPoint(); }, tests::Raises(cadcam::codes::NoContourEnds));
    EXPECT_THAT([&] { (void)empty.IsClosed(); }, tests::Raises(cadcam::codes::EmptyContour));
}

} // namespace
