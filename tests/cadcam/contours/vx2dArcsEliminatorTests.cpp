/*
 * Checks that Eliminate replaces arcs by lines along their tangents, and what happens where those
 * tangents meet too far away or not at all. A first test pins the resulting kinds of element, L
 * for a line and A for an arc, for chosen corners, limits and options. A second one sends random
 * arcs through and checks that the result keeps their ends, stays outside their circle and does
 * not reach further than the limit allows.
 */
#include <cadcam/contours/vx2dArcsEliminator.h>

#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/errors/vxcadcamException.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <cmath>

namespace cadcam::vx2dArcsEliminator
{
namespace
{

using Arc = vx2dArc<double>;
using Contour = vx2dContour<double>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;
using tests::GetKinds;
using tests::MakeContour;

TEST(vx2dArcsEliminator, PutsTangentsInThePlaceOfArcs)
{
    // The tangents at (2, 0) and (0, 2) meet at (2, 2), each 2 * tan(45 degrees) = 2 long. A limit
    // of 2.1 therefore allows the corner, while the limit of 1 used further down cuts the tangents
    // short and needs an arc between them, or the original arc.
    const Contour corner = MakeContour(Line({2, -1}, {2, 0}), Arc({0, 0}, 2, 0, 90));
    const Contour square = Eliminate(corner, 2.1, DistantCorner::Rounded);
    ASSERT_EQ(GetKinds(square), "LLL");
    EXPECT_NEAR(GetLength(square.GetElements()[1]->GetEndPoint() - Point{2, 2}), 0, 1e-12);
    EXPECT_TRUE(square.IsValid(0));

    struct Case
    {
        const char* name;
        Contour contour;
        double limit;
        DistantCorner distantCorner;
        std::string kinds;
    };
    const Contour half = MakeContour(Arc({0, 0}, 2, 0, 180));
    const Case cases[] = {
        {"corner beyond the limit", corner, 1, DistantCorner::Rounded, "LLAL"},
        {"the same with its arc", corner, 1, DistantCorner::ArcKept, "LA"},
        {"half a circle", half, 5, DistantCorner::Rounded, "LAL"},
        {"half a circle kept", half, 5, DistantCorner::ArcKept, "A"},
        {"a whole circle", MakeContour(Arc({0, 0}, 2, 0, -360)), NoLimit, DistantCorner::Rounded, "LLLLLL"},
        {"a polyline", MakeContour(vx2dPolyLine<double>({{0, 0}, {1, 0}, {1, 1}})), 1, DistantCorner::Rounded, "LL"},
    };
    for (const Case& tested : cases)
        EXPECT_EQ(GetKinds(Eliminate(tested.contour, tested.limit, tested.distantCorner)), tested.kinds) << tested.name;

    // The tangents at the two ends of a half circle are parallel and never meet, so without a
    // limit there is no place to stop.
    EXPECT_THAT([&] { (void)Eliminate(half, NoLimit, DistantCorner::Rounded); },
                tests::Raises(0, u"Parallel lines with no extension limit found"));
    EXPECT_THAT([] { (void)Eliminate(MakeContour(Arc({0, 0}, 0, 0, 90)), 1, DistantCorner::Rounded); },
                tests::Raises<vxcadcamException>(codes::NullVector));
}

TEST(vx2dArcsEliminator, EnclosesTheArcWithoutCorners)
{
    tests::PlaneCurves curves(9, 10);
    for (int turn = 0; turn < 1000; ++turn)
    {
        const Arc arc = curves.MakeArc();
        const double limit = curves.MakeNumber(0.1, 1) * arc.GetRadius();
        const Contour around = Eliminate(MakeContour(arc), limit, DistantCorner::Rounded);
        ASSERT_TRUE(around.IsValid(0));
        ASSERT_EQ(around.GetStartPoint(), arc.GetStartPoint());
        ASSERT_EQ(around.GetEndPoint(), arc.GetEndPoint());
        for (const auto& element : around.GetElements())
        {
            // The limit is measured along the tangent from the end of the arc. With radius 2 and
            // limit 1 a corner is at most hypot(2, 1), about 2.24, from the centre.
            ASSERT_LE(GetLength(element->GetStartPoint() - arc.GetCenter()),
                      std::hypot(arc.GetRadius(), limit) * (1 + 1e-12));
            for (const double parameter : {0.3, 0.7})
            {
                // Joints alone would not show a chord that cuts through the circle, so places
                // within each element are tested too.
                const Point point = vxGeometryEvaluator::GetPointFromParameter(*element, parameter);
                ASSERT_GE(GetLength(point - arc.GetCenter()), arc.GetRadius() * (1 - 1e-12)) << turn;
            }
        }
    }
}

} // namespace
} // namespace cadcam::vx2dArcsEliminator
