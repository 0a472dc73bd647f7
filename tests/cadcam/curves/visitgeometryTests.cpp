/*
 * Checks the functions that pick an action by the real kind of a curve known only by its base
 * class, and the copying of such curves. VisitGeometry calls the one of the given lambdas that
 * takes the kind at hand, and VisitPair does so for two curves at once; both raise an error if
 * none fits. CopyGeometry must give an independent copy of the same kind. The last tests do the
 * same with visitor objects, which either remember what they have visited or run a default action.
 */
#include <cadcam/curves/copygeometry.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/curves/vx2dArcOrLineVisitor.h>

#include <tests/support/Exceptions.h>

#include <boost/shared_ptr.hpp>
#include <gtest/gtest.h>

#include <concepts>
#include <string>

namespace
{

using cadcam::VisitGeometry;
using cadcam::VisitPair;
using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Geometry = cadcam::vx2dGeometry<double>;
using Line = cadcam::vx2dLine<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using SinglePoint = cadcam::vx2dPoint<double>;

// Also tells the kind of copies further down, where only a base class pointer is at hand.
std::string GetKind(const Geometry& curve)
{
    return VisitGeometry(
        curve,
        [](const PolyLine&) { return "polyline"; },
        [](const Contour&) { return "contour"; },
        [](const Arc&) { return "arc"; },
        [](const Line&) { return "line"; },
        [](const SinglePoint&) { return "point"; });
}

TEST(VisitGeometry, CallsTheCaseThatFits)
{
    EXPECT_EQ(GetKind(PolyLine()), "polyline");
    EXPECT_EQ(GetKind(Contour()), "contour");
    EXPECT_EQ(GetKind(Arc()), "arc");
    EXPECT_EQ(GetKind(Line()), "line");
    EXPECT_EQ(GetKind(SinglePoint()), "point");
}

TEST(VisitGeometry, RefusesKindsWithoutACase)
{
    // With a single case, any other kind raises an error instead of giving some default value.
    const auto getRadius = [](const Geometry& curve)
    { return VisitGeometry(curve, [](const Arc& arc) { return arc.GetRadius(); }); };
    EXPECT_EQ(getRadius(Arc({0, 0}, 7, 0, 0)), 7);
    EXPECT_THAT([&] { getRadius(Line()); }, tests::Raises(0, u"Not implemented"));

    // An arc fits both cases here and must get the one for arcs. A case for the base class catches
    // all the rest, so nothing is raised.
    const auto isArc = [](const Geometry& curve)
    { return VisitGeometry(curve, [](const Arc&) { return true; }, [](const Geometry&) { return false; }); };
    EXPECT_TRUE(isArc(Arc()));
    EXPECT_FALSE(isArc(Line()));
}

TEST(VisitGeometry, LetsCasesChangeTheCurve)
{
    Line line({0, 0}, {1, 0});
    Geometry& curve = line;
    // The lambda takes a non-const reference and must get the curve itself; a change to a copy
    // would leave the line at (0, 0).
    VisitGeometry(curve, [](Line& known) { known.SetPoints({5, 5}, {6, 6}); });
    EXPECT_EQ(line.GetStartPoint(), (Geometry::Point{5, 5}));
}

TEST(VisitGeometry, HandsReferencesOn)
{
    PolyLine polyLine({{1, 2}});
    Geometry& curve = polyLine;
    // The return type auto& is needed: a plain lambda would return a copy of the points, and
    // push_back would then add to that copy only.
    VisitGeometry(curve, [](PolyLine& known) -> auto& { return known.GetPoints(); }).push_back({3, 4});
    EXPECT_EQ(polyLine.GetEndPoint(), (Geometry::Point{3, 4}));
}

// The same function works for another family of curves, in three dimensions and with float.
TEST(VisitGeometry, KnowsCurvesInSpace)
{
    const cadcam::vx3dLine<float> line({0, 0, 0}, {0, 0, 2});
    const cadcam::vx3dGeometry<float>& curve = line;
    EXPECT_EQ(VisitGeometry(curve, [](const cadcam::vx3dLine<float>& known) { return known.GetLength(); }), 2);
}

TEST(VisitPair, CallsTheCaseForBothKinds)
{
    // The cases return int and double. The result needs a type that holds both, or the 2.5 would
    // lose its fraction.
    const auto visit = [](const Geometry& first, const Geometry& second)
    {
        return VisitPair(
            first,
            second,
            [](const Line&, const Arc&) { return 1; },
            [](const Arc&, const Line&) { return 2.5; },
            [](const Arc&, const Arc&) { return 3; });
    };
    EXPECT_EQ(visit(Line(), Arc()), 1);
    EXPECT_EQ(visit(Arc(), Line()), 2.5);
    EXPECT_EQ(visit(Arc(), Arc()), 3);
    // Cases with a line as first or as second curve exist, but a case must fit both curves
    // together.
    EXPECT_THAT([&] { visit(Line(), Line()); }, tests::Raises(0, u"Not implemented"));
    EXPECT_THAT([&] { visit(PolyLine(), Arc()); }, tests::Raises(0, u"Not implemented"));
}

TEST(CopyGeometry, GivesACopyOfTheSameKindInEitherPointer)
{
    Contour contour;
    contour.PushBack(Arc({0, 0}, 1, 0, 90));
    const Geometry& source = contour;

    const misc::vxAutoPointer<Geometry> copy = cadcam::CopyGeometry(source);
    const boost::shared_ptr<Geometry> boostCopy = cadcam::CopyGeometry<boost::shared_ptr>(source);
    // Reversing the source after copying lets its arc start at (0, 1). The copies still start at
    // (1, 0), so they have elements of their own.
    contour.GetElements()[0]->Reverse();
    EXPECT_EQ(GetKind(*copy), "contour");
    EXPECT_EQ(copy->GetStartPoint(), (Geometry::Point{1, 0}));
    EXPECT_EQ(GetKind(*boostCopy), "contour");
    EXPECT_EQ(boostCopy->GetStartPoint(), (Geometry::Point{1, 0}));

    // An element without a curve can't be copied, and the error comes out of CopyGeometry rather
    // than leaving a gap in the copy.
    contour.PushBack(Contour::Element());
    EXPECT_THAT([&] { (void)cadcam::CopyGeometry(source); }, tests::Raises(0, u"Accessing VX_NULL pointer"));
}

TEST(vx2dArcOrLineVisitor, TellsArcsFromLines)
{
    const Arc arc;
    const Line line;
    cadcam::vx2dArcOrLineConstVisitor<double> visitor;
    visitor.Run(arc);
    EXPECT_EQ(visitor.GetArc(), &arc);
    EXPECT_EQ(visitor.GetLine(), nullptr);
    // The second run with the same visitor must also clear the arc of the first one. The pointers
    // lead to the visited curves themselves, not to copies.
    visitor.Run(line);
    EXPECT_EQ(visitor.GetArc(), nullptr);
    EXPECT_EQ(visitor.GetLine(), &line);
    EXPECT_THAT([&] { visitor.Run(Contour()); }, tests::Raises(0, u"Not implemented"));
}

// The visitor has no action for lines or points, so both count, whether the visitor is run on a
// curve or the curve accepts the visitor.
TEST(vx2dGeometryVisitorParam, RunsItsDefaultActionForOtherKinds)
{
    int others = 0;
    cadcam::vx2dGeometryVisitorParam<double> visitor([&] { ++others; });
    Line line;
    SinglePoint point;
    visitor.Run(line);
    point.AcceptVisitor(visitor);
    EXPECT_EQ(others, 2);
}

} // namespace
