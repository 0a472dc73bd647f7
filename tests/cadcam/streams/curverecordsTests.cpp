/*
 * Checks how 2D curves, 2D boxes and 3D shapes are laid out in a stream. Expected bytes are put
 * together by hand with ToBytes and compared with what the writer makes, or handed to FromBytes to
 * see which object comes back. A curve begins with an int for its kind, and a contour holds the
 * whole records of its elements. Older layouts are chosen by the version given to FromBytes.
 */
#include <cadcam/curves/copygeometry.h>
#include <cadcam/curves/isequal.h>
#include <cadcam/shapes/vxBox.h>
#include <cadcam/shapes/vxClosedTorus.h>
#include <cadcam/shapes/vxCone.h>
#include <cadcam/shapes/vxCylinder.h>
#include <cadcam/shapes/vxSphere.h>
#include <cadcam/streams/curverecords.h>
#include <cadcam/streams/shaperecords.h>

#include <misc/core/vxRangeException.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Records.h>

namespace
{

using namespace cadcam;
using tests::FromBytes;
using tests::ToBytes;

template <class T>
using Curve = misc::vxAutoPointer<vx2dGeometry<T>>;
using Contour = vx2dContour<double>;
using Point = vxTPoint2d<double>;

/// A point as curves hold it.
template <class... T>
std::string Corners(const vxTPoint2d<T>&... points)
{
    // A point is itself a curve of kind 0, so each has an int 0 before its coordinates. The fold
    // has no start value and needs at least one point to compile.
    return (ToBytes(0, points) + ...);
}

std::string CurveToBytes(const vx2dGeometry<double>& curve)
{
    return ToBytes(CopyGeometry(curve));
}

TEST(CurveRecord, HasTheStatedBytes)
{
    const Point a{1, 2};
    const Point b{3, 4};
    EXPECT_EQ(CurveToBytes(vx2dPoint<double>(a)), Corners(a));
    EXPECT_EQ(CurveToBytes(vx2dLine<double>(a, b)), ToBytes(1) + Corners(a, b));
    EXPECT_EQ(CurveToBytes(vx2dPolyLine<double>({a, b, a})), ToBytes(5, std::size_t{3}) + Corners(a, b, a));
    // Radius 2 and a sweep of 90 degrees from 0 lead from (2, 0) to (0, 2). Bytes are compared
    // without a tolerance, so the x of the end has to be exactly 0.
    const vx2dArc<double> arc({0, 0}, 2, 0, 90);
    EXPECT_EQ(CurveToBytes(arc),
              ToBytes(2) + Corners(Point{0, 0}) + ToBytes(2.0, 0.0, 90.0) + Corners(Point{2, 0}, Point{0, 2}));
    EXPECT_EQ(CurveToBytes(tests::MakeContour(vx2dPoint<double>(a))), ToBytes(4, std::size_t{1}) + Corners(a));
    EXPECT_EQ(CurveToBytes(Contour()), ToBytes(Contour()));
}

TEST(CurveRecord, ComesBackAsItWas)
{
    vx2dArc<double> reversed({1, 2}, 3, 30, 200);
    reversed.Reverse();
    const Contour inner = tests::MakeContour(vx2dPolyLine<double>({{0, 0}, {0.1, 1}}), vx2dPoint<double>(5, 6));
    const Contour contour = tests::MakeContour(
        vx2dLine<double>({0.1, 0.2}, {1, 2}), vx2dArc<double>({0, 0}, {1, 0}, {0, 1}, true), inner, reversed);
    const auto read = FromBytes<Contour>(ToBytes(contour));
    ASSERT_EQ(read.GetElements().size(), 4U);
    for (std::size_t index = 0; index < 3; ++index)
        EXPECT_TRUE(IsEqual(*read.GetElements()[index], *contour.GetElements()[index])) << index;
    const vx2dGeometry<double>& arc = *read.GetElements()[3];
    EXPECT_EQ(arc.GetStartPoint(), reversed.GetStartPoint());
    EXPECT_EQ(arc.GetEndPoint(), reversed.GetEndPoint());
    EXPECT_EQ(ToBytes(read), ToBytes(contour));
}

TEST(CurveRecord, DiffersInOldFiles)
{
    const Point a{1, 0};
    const Point b{0, 1};
    // Kind, centre, radius, start angle and sweep, without end points. Version 921 reads this
    // short form like 913, although 914 and 920 have the end points.
    const std::string arc = ToBytes(2) + Corners(Point{0, 0}) + ToBytes(1.0, 0.0, 90.0);
    for (const std::uint32_t version : {3U, 913U, 921U})
        EXPECT_EQ(FromBytes<Curve<double>>(arc, {.version = version})->GetStartPoint(), a) << version;
    for (const std::uint32_t version : {914U, 920U, 922U})
        EXPECT_EQ(FromBytes<Curve<double>>(arc + Corners(a, b), {.version = version})->GetEndPoint(), b) << version;

    const std::size_t two = 2;
    using PolyLine = vx2dPolyLine<double>;
    const auto count = [](const std::string& bytes, std::uint32_t version)
    { return FromBytes<PolyLine>(bytes, {.version = version}).GetPoints().size(); };
    // In version 391 the count is that of the lines, so 2 stands for three points; in 392 it is
    // that of the points. Zero means no points in either sense, not one.
    EXPECT_EQ(count(ToBytes(5, two) + Corners(a, b), 392), 2U);
    EXPECT_EQ(count(ToBytes(5, two) + Corners(a, b, a), 391), 3U) << "as many lines";
    EXPECT_EQ(count(ToBytes(5, std::size_t{0}), 391), 0U);
    EXPECT_EQ(count(ToBytes(5, two) + Corners(a, b, a), 49), 3U);
    // In version 48 an int 2 and bare coordinates make a polyline, with no kind before each point.
    EXPECT_EQ(count(ToBytes(2, a, b), 48), 2U);
    // Neighbours in the same place merge, so b, b, a, a, b becomes b, a, b; the later b stays.
    EXPECT_EQ(FromBytes<PolyLine>(ToBytes(5, std::size_t{5}) + Corners(b, b, a, a, b)).GetPoints(),
              (std::vector{b, a, b}))
        << "points in the same place";
}

TEST(CurveRecord, ReadsFloats)
{
    const vxTPoint2d<float> a{1, 2};
    const vxTPoint2d<float> b{3, 4};
    const auto contour = FromBytes<vx2dContour<float>>(ToBytes(4, std::size_t{1}, 1) + Corners(a, b));
    EXPECT_EQ(contour.GetEndPoint(), b);
}

TEST(BoxRecord, HasAnyTwoCorners)
{
    const auto box = FromBytes<vx2dBoundingBox<double>>(ToBytes(Point{5, 1}, Point{2, 7}));
    EXPECT_EQ(box.min, (Point{2, 1}));
    EXPECT_EQ(box.max, (Point{5, 7}));
}

TEST(CurveRecord, RefusesWhatItCantBe)
{
    // The zeros behind the bytes keep the reader from running out of data, so the error has to
    // come from the kind.
    const auto isRefused = [](const std::string& bytes, const char16_t* message)
    { EXPECT_THAT([&] { FromBytes<Curve<double>>(bytes + std::string(100, '\0')); }, tests::Raises(0, message)); };
    for (const int kind : {-1, 7, 10, 1 << 30})
        isRefused(ToBytes(kind), u"Unknown geometric type");
    isRefused(ToBytes(3), u"Please define >> operator for spline.");
    isRefused(ToBytes(6), u"Please define >> operator for closed contour.");
    isRefused(ToBytes(8), u"Please define >> operator for ellipse.");
    isRefused(ToBytes(9), u"Please setup a valid Bezier object.");
    isRefused(ToBytes(1, 1), u"Unknown geometric type"); // a line where the line has its start

    // Each level is 12 bytes, an int 4 and a count of 1. The zeros that follow would read as a
    // point, so the error has to come from a limit on the depth, without which a recursive reader
    // could use up the stack.
    std::string nested;
    for (int depth = 0; depth < 100'000; ++depth)
        nested += ToBytes(4, std::size_t{1});
    isRefused(nested, u"Unknown geometric type");
    // 999 contours around an empty one make 1000 levels, which still have to be read.
    EXPECT_NO_THROW(FromBytes<Curve<double>>(nested.substr(0, 999 * 12) + ToBytes(4, std::size_t{0})));

    EXPECT_THAT(([] { FromBytes<Contour>(ToBytes(5, std::size_t{0})); }),
                tests::Raises(0, u"Geometry type is differs from expected geometry type"));
    // A sweep of 361 degrees is more than a full circle. The end points are there, so the error
    // comes from the sweep.
    const std::string tooLong = ToBytes(2) + Corners(Point{0, 0}) + ToBytes(1.0, 0.0, 361.0);
    EXPECT_THROW(FromBytes<Curve<double>>(tooLong + Corners(Point{1, 0}, Point{1, 0})), misc::vxRangeException<double>);
}

TEST(ShapeRecord, HasItsValuesInTheStatedOrder)
{
    using Space = vxTPoint3d<double>;
    using Shape = misc::vxAutoPointer<vx3dShape<double>>;
    const Space origin{0, 0, 0};
    const Space up{0, 0, 8};
    // The pointer argument carries only the type to cast to, so null is enough.
    const auto read = []<class Kind>(const std::string& bytes, Kind*)
    { return misc::DynamicPointerCast<Kind>(FromBytes<Shape>(bytes)); };
    const auto box = read(ToBytes(0, up, 1.0, 2.0, 3.0, up, 45.0), static_cast<vxBox<double>*>(nullptr));
    EXPECT_EQ(box->GetCenter()->GetPoint(), up);
    EXPECT_EQ(box->GetSize(), (Space{1, 2, 3}));
    EXPECT_EQ(box->GetAngle(), 45);
    EXPECT_EQ(read(ToBytes(1, up, 7.0), static_cast<vxSphere<double>*>(nullptr))->GetRadius(), 7);
    const auto cylinder = read(ToBytes(2, origin, up, 7.0, 3), static_cast<vxCylinder<double>*>(nullptr));
    EXPECT_EQ(cylinder->GetRadius(), 7);
    EXPECT_EQ(cylinder->GetSurfaces(), 3U);
    // A cone has its radius between the two centres, while a cylinder has both centres first.
    const auto cone = read(ToBytes(3, origin, 7.0, up, 1), static_cast<vxCone<double>*>(nullptr));
    EXPECT_EQ(cone->GetRadius1(), 7);
    EXPECT_EQ(cone->GetCenter2()->GetPoint(), up);
    const auto frustum = read(ToBytes(4, origin, up, 7.0, 5.0, 7), static_cast<vxTruncatedCone<double>*>(nullptr));
    EXPECT_EQ(frustum->GetRadius1(), 7);
    EXPECT_EQ(frustum->GetRadius2(), 5);
    EXPECT_EQ(read(ToBytes(5, origin, up, 7.0), static_cast<vxClosedTorus<double>*>(nullptr))->GetRingRadius(), 7);
    EXPECT_THAT([] { FromBytes<Shape>(ToBytes(6)); }, tests::Raises(0, u"Unknown geometric type"));
}

} // namespace
