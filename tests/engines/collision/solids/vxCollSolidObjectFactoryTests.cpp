/*
 * Creates collision solids from geometry and checks them mainly through their bounding boxes,
 * which show size and place at once. Further tests cover geometry that is refused, sums and hulls
 * of two solids, and groups. Within a test the steps build on each other, since transforms and
 * group members set earlier still hold later.
 */
#include <engines/collision/solids/vxCollSolidObject.h>
#include <engines/collision/solids/vxCollSolidObjectFactory.h>
#include <engines/collision/solids/vxSolidAdaptersException.h>

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/curves/vx3dPolyLine.h>
#include <cadcam/shapes/vxBox.h>
#include <cadcam/shapes/vxClosedTorus.h>
#include <cadcam/shapes/vxCone.h>
#include <cadcam/shapes/vxCylinder.h>
#include <cadcam/shapes/vxSphere.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam;
using Object = solid::vxCollSolidObjectFactory::Object;
using Matrix = vxMatrix<double, 4, 4>;
using Point = vxTPoint3d<double>;

const solid::vxCollSolidObjectFactory factory;

// Compares both corners by distance, so the whole deviation of a corner counts, and prints the
// found corner on failure.
void ExpectBox(const Object& object, const Point& low, const Point& high)
{
    const vx3dBoundingBox<double> box = object->GetBoundingBox();
    EXPECT_LT(GetLength(box.min - low), 1e-9) << box.min.x << ' ' << box.min.y << ' ' << box.min.z;
    EXPECT_LT(GetLength(box.max - high), 1e-9) << box.max.x << ' ' << box.max.y << ' ' << box.max.z;
}

misc::vxAutoPointer<vx3dPoint<double>> At(double x, double y, double z)
{
    return misc::MakeAutoPointer<vx3dPoint<double>>(x, y, z);
}

TEST(vxCollSolidObjectFactory, PutsSolidsWhereTheGeometryIs)
{
    const auto make = [](const vx3dObject<double>& object) { return factory.CreateFromObject(object, u"part"); };
    // The point is the centre. A quarter turn about z swaps the sides 2 and 4, so the box reaches
    // 2 along x and 1 along y from (1, 2, 3).
    ExpectBox(make(vxBox<double>(At(1, 2, 3), 2, 4, 6, At(0, 0, 1), 90)), {-1, 1, 0}, {3, 3, 6});
    // A side of 0 is allowed and gives a flat solid.
    ExpectBox(make(vxBox<double>(At(1, 2, 3), 2, 0, 6, At(0, 0, 1), 0)), {0, 2, 0}, {2, 2, 6});
    ExpectBox(make(vxSphere<double>(At(1, 2, 3), 3)), {-2, -1, 0}, {4, 5, 6});
    ExpectBox(make(vxCylinder<double>(At(0, 0, 0), 2, At(0, 0, 10), ClosedSurface)), {-2, -2, 0}, {2, 2, 10});
    // An axis along x checks that the cylinder is turned and not only moved.
    ExpectBox(make(vxCylinder<double>(At(0, 0, 0), 2, At(4, 0, 0), ClosedSurface)), {0, -2, -2}, {4, 2, 2});
    ExpectBox(make(vxCone<double>(At(0, 0, 0), 2, At(0, 0, 10), ClosedSurface)), {-2, -2, 0}, {2, 2, 10});
    ExpectBox(make(vxTruncatedCone<double>(At(0, 0, 0), 1, At(0, 0, 10), 3, ClosedSurface)), {-3, -3, 0}, {3, 3, 10});
    ExpectBox(factory.CreateFrom2dGeometry(vx2dLine<double>({1, 2}, {3, 4}), u"line"), {1, 2, 0}, {3, 4, 0});

    const vxTMesh<double> cube = tests::Cube<double>();
    const Object placed = factory.CreateFromObject(cube, Matrix::CreateTranslation({5, 0, 0}), u"cube");
    ExpectBox(placed, {5, 0, 0}, {6, 1, 1});
    // Comes on top of the matrix given at creation instead of replacing it, so the cube ends at
    // (5, 7, 0).
    placed->SetTransform(Matrix::CreateTranslation({0, 7, 0}));
    ExpectBox(placed, {5, 7, 0}, {6, 8, 1});
}

TEST(vxCollSolidObjectFactory, RefusesWhatHasNoSolid)
{
    using tests::Raises;
    // Empty or too short geometry is told apart by number, a kind that isn't supported by its
    // text.
    const vxTMesh<double> empty(measures::vxUnitsFactory::Metric);
    EXPECT_THAT([&] { return factory.CreateFromObject(empty, u""); }, Raises(10000));
    EXPECT_THAT([&] { return factory.CreateFrom2dGeometry(vx2dPolyLine<double>(), u""); }, Raises(10001));
    EXPECT_THAT([&] { return factory.CreateFrom3dGeometry(vx3dPolyLine<double>({{1, 2, 3}}), u""); }, Raises(10003));
    EXPECT_THAT([&] { return factory.CreateFrom2dGeometry(vx2dArc<double>(), u""); },
                Raises(0, u"[SolidObjectCreator]: Geometry objects not implemented yet"));
}

TEST(vxCollSolidObjectFactory, CombinesSolids)
{
    const Object box = factory.CreateFromObject(vxBox<double>(At(0, 0, 0), 2, 2, 2, At(0, 0, 1), 0), u"Head");
    const Object ball = factory.CreateFromObject(vxSphere<double>(At(0, 0, 0), 3), u"Tool");
    box->SetTransform(Matrix::CreateTranslation({10, 0, 0}));
    ball->SetTransform(Matrix::CreateTranslation({0, 5, 0}));
    box->SetTag(2);
    ball->SetTag(3);
    Object sum = factory.CreateMinkowskiSum(box, ball);
    // Positions and extents both add up: the centre is (10, 5, 0), and 1 + 3 gives 4 to each side.
    ExpectBox(sum, {6, 1, -4}, {14, 9, 4});
    EXPECT_EQ(sum->GetName(), u"Head + Tool");
    // The tags are added as well: 2 + 3.
    EXPECT_EQ(sum->GetTag(), 5);
    // The hull is not stretched from one solid to the other. Both are centred at the sum of their
    // positions, so the larger extent, 3, decides.
    ExpectBox(factory.CreateConvexHull(box, ball), {7, 2, -3}, {13, 8, 3});

    Matrix turned;
    // Even this small entry beside the diagonal makes the transform more than a shift, and the sum
    // is refused.
    turned[1] = 2e-6;
    ball->SetTransform(turned);
    EXPECT_THAT([&] { return factory.CreateMinkowskiSum(box, ball); }, tests::Raises<vxSolidAdaptersException>(6302));
    // A solid made from a mesh can't be combined like this, unlike the box and the ball.
    const Object cube = factory.CreateFromObject(tests::Cube<double>(), u"cube");
    EXPECT_THAT([&] { return factory.CreateConvexHull(box, cube); }, tests::Raises<vxSolidAdaptersException>(6301));
    EXPECT_THAT([&] { return factory.CreateConvexHull(box, nullptr); }, tests::Raises(0, u"Accessing VX_NULL pointer"));
}

TEST(vxCollGroup, MovesItsSolidsTogetherAndHoldsEachOnce)
{
    const auto ball = misc::MakeAutoPointer<vxSphere<double>>(At(0, 0, 0), 1);
    // The same geometry twice gives two separate solids; only adding the same solid again is
    // refused.
    const Object vise = factory.CreateGroupFromObjects({ball, ball}, u"Vise");
    auto& group = dynamic_cast<collision::vxCollGroup<double>&>(*vise);
    ASSERT_EQ(group.GetObjects().size(), 2U);
    EXPECT_EQ(group.GetObjects()[1]->GetName(), u"Vise [shape 2]");
    // A lone solid gets no number in its name.
    const Object single = factory.CreateGroupFromObjects({ball}, u"Vise");
    EXPECT_EQ(dynamic_cast<collision::vxCollGroup<double>&>(*single).GetObjects()[0]->GetName(), u"Vise [shape]");

    const auto raisesDouble = tests::Raises(0, u"collision::One can't add objects that are already in the group");
    EXPECT_THAT([&] { group.AddObject(group.GetObjects()[0]); }, raisesDouble);
    // A clone of the group counts as holding the same solids, so it is refused too.
    EXPECT_THAT([&] { group.AddObject(vise->Clone()); }, raisesDouble);
    group.AddObject(single);
    const Object empty = factory.CreateGroup({}, u"");
    EXPECT_FALSE(empty->GetBoundingBox().IsInitialized());
    // An empty group brings no solid that could be there already, so adding it twice raises
    // nothing.
    group.AddObject(empty);
    group.AddObject(empty);
    // A group can't hold itself, even when it is empty.
    EXPECT_THAT([&] { dynamic_cast<collision::vxCollGroup<double>&>(*empty).AddObject(empty); },
                tests::Raises(0, u"collision::One can't add a group to what it holds"));
    group.RemoveObject(empty);
    // The two balls and what came with single remain.
    EXPECT_EQ(group.GetObjects().size(), 3U);

    vise->SetTransform(Matrix::CreateTranslation({9, 0, 0}));
    ExpectBox(vise, {8, -1, -1}, {10, 1, 1});
    // Though created apart, single moves along, because it was added to the group.
    ExpectBox(single, {8, -1, -1}, {10, 1, 1});
    const Object copy = group.GetObjects()[0]->Clone();
    // A clone has its own transform: putting it back to the origin must leave the group where it
    // is.
    copy->SetTransform({});
    ExpectBox(copy, {-1, -1, -1}, {1, 1, 1});
    ExpectBox(vise, {8, -1, -1}, {10, 1, 1});
}

} // namespace
