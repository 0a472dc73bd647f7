/*
 * Checks boxes, volumes, surfaces, centres and visitors of the solid shapes. Shapes hold their
 * centres through shared pointers and keep a computed bounding box, so several tests move a centre
 * from outside and look at what the shape notices. Rod is a minimal shape that exercises the
 * centreline base class by itself, and KindNamer shows which visitor overload a shape calls.
 * Expected values are worked out by hand from the radii, heights and surface flags.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/shapes/vxBox.h>
#include <cadcam/shapes/vxClosedTorus.h>
#include <cadcam/shapes/vxCone.h>
#include <cadcam/shapes/vxCylinder.h>
#include <cadcam/shapes/vxSphere.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <string>
#include <type_traits>

namespace
{

constexpr double Pi = std::numbers::pi;

using Point = cadcam::vxTPoint3d<double>;
using Box = cadcam::vx3dBoundingBox<double>;

// The parameters do not take part in deduction, so At(0, 0, 0) makes a point of doubles although
// the arguments are ints. Points of floats have to be asked for with At<float>.
template <class T = double>
misc::vxAutoPointer<cadcam::vx3dPoint<T>> At(std::type_identity_t<T> x, std::type_identity_t<T> y,
                                             std::type_identity_t<T> z)
{
    return misc::MakeAutoPointer<cadcam::vx3dPoint<T>>(x, y, z);
}

// Compares corners by distance, because turned and tilted shapes carry rounding errors that an
// exact comparison would not forgive.
void ExpectNear(const Box& box, const Box& expected)
{
    EXPECT_NEAR(GetLength(box.min - expected.min), 0, 1e-13);
    EXPECT_NEAR(GetLength(box.max - expected.max), 0, 1e-13);
}

/// A shape that knows no more than its height.
class Rod final : public cadcam::vxCenterlineShape<double>
{
public:
    explicit Rod(double height) : vxCenterlineShape(height, cadcam::LateralSurface) {}

    using vx3dShape::AcceptVisitor;
    void AcceptVisitor(cadcam::vx3dShapeVisitor<double>& /*visitor*/) const override {}
    [[nodiscard]] double GetVolume() const override { return 0; }
    // Distinct powers of two show which surfaces were added. With only the lateral surface
    // switched on the sum is 4, so the third argument is the lateral one.
    [[nodiscard]] double GetSurfaceArea() const override { return AddSurfaces(1, 2, 4); }

private:
    // The centres serve directly as smallest and largest corner, which holds only while the rod
    // points upwards from its first centre.
    [[nodiscard]] Box ComputeBoundingBox() const override
    {
        return {GetCenter1()->GetPoint(), GetCenter2()->GetPoint()};
    }
};

TEST(vxCenterlineShape, ReachesUpFromTheOrigin)
{
    EXPECT_EQ(Rod(7).GetBoundingBox(), (Box{{0, 0, 0}, {0, 0, 7}}));
    EXPECT_EQ(Rod(7).GetSurfaceArea(), 4);
    // A height of 0 puts both centres in the origin, which the base class refuses on construction.
    EXPECT_THAT([] { Rod(0); }, tests::Raises(0, u"center1 and center2 should be not equal"));
}

TEST(vx3dShape, KnowsItsBoxVolumeAndSurface)
{
    // A disc of radius r reaches r * sqrt(1 - a * a) along a coordinate axis, where a is that
    // component of the unit normal. For the direction (1, 1, 1) a * a is 1/3, which gives 2 *
    // sqrt(2/3), about 1.633.
    const double reach = 2 * std::sqrt(2.0 / 3);
    const cadcam::vxBox<double> cube;
    const cadcam::vxBox<double> turnedBox(At(0, 0, 0), 100, 50, 50, At(0, 0, 2), 90);
    const cadcam::vxSphere<double> sphere(At(1, 2, 3), 2);
    const cadcam::vxCylinder<double> cylinder(At(0, 0, 0), 2, At(0, 0, 10), 7);
    const cadcam::vxCylinder<double> diagonal(At(0, 0, 0), 2, At(3, 3, 3), 7);
    // The flags choose what counts as surface, not what counts as volume. The cup has a side of 4
    // pi and one end of pi, together 5 pi, and the cylinder without surfaces still has a volume of
    // 2 pi.
    const cadcam::vxCylinder<double> cup(At(0, 0, 0), 1, At(0, 0, 2), cadcam::LateralSurface | cadcam::EndFace1);
    const cadcam::vxCylinder<double> bare(At(0, 0, 0), 1, At(0, 0, 2), 0);
    // The slant height is 5, from radius 3 and height 4, so the surface is 15 pi for the side and
    // 9 pi for the base.
    const cadcam::vxCone<double> cone(At(0, 0, 0), 3, At(0, 0, 4), 7);
    // The volume is pi * 4 / 3 * (1 + 1 * 4 + 16) = 28 pi. Only the end of radius 4 counts as
    // surface, hence 16 pi.
    const cadcam::vxTruncatedCone<double> truncatedCone(At(0, 0, 0), 1, At(0, 0, 4), 4, cadcam::EndFace2);

    const struct
    {
        const char* name = nullptr;
        // A reference keeps the dynamic type of the shape. The shapes are locals declared before
        // the table, so they outlive it.
        const cadcam::vx3dShape<double>& shape;
        Box box;
        double volume = 0, surface = 0;
    } cases[] = {
        {"cube", cube, {{-25, -25, -25}, {25, 25, 25}}, 125000, 15000},
        {"turned box", turnedBox, {{-25, -50, -25}, {25, 50, 25}}, 250000, 25000},
        {"sphere", sphere, {{-1, 0, 1}, {3, 4, 5}}, 32 * Pi / 3, 16 * Pi},
        {"cylinder", cylinder, {{-2, -2, 0}, {2, 2, 10}}, 40 * Pi, 48 * Pi},
        {"diagonal cylinder",
         diagonal,
         {{-reach, -reach, -reach}, {3 + reach, 3 + reach, 3 + reach}},
         4 * Pi * std::sqrt(27),
         (8 + 4 * std::sqrt(27)) * Pi},
        {"cup", cup, {{-1, -1, 0}, {1, 1, 2}}, 2 * Pi, 5 * Pi},
        {"cylinder without surfaces", bare, {{-1, -1, 0}, {1, 1, 2}}, 2 * Pi, 0},
        {"cone", cone, {{-3, -3, 0}, {3, 3, 4}}, 12 * Pi, 24 * Pi},
        {"truncated cone", truncatedCone, {{-4, -4, 0}, {4, 4, 4}}, 28 * Pi, 16 * Pi},
    };
    for (const auto& [name, shape, box, volume, surface] : cases)
    {
        SCOPED_TRACE(name);
        ExpectNear(shape.GetBoundingBox(), box);
        EXPECT_DOUBLE_EQ(shape.GetVolume(), volume);
        EXPECT_DOUBLE_EQ(shape.GetSurfaceArea(), surface);
    }
}

TEST(vx3dShape, KeepsItsBoxUntilItIsUpdated)
{
    const auto center = At(0, 0, 0);
    const cadcam::vxSphere<double> sphere(center, 1);
    const Box before = sphere.GetBoundingBox();
    // The sphere shares this point but is not told of the move, so its box stays as computed until
    // UpdateBoundingBox is called.
    center->SetPoint({10, 0, 0});
    EXPECT_EQ(sphere.GetBoundingBox(), before);
    sphere.UpdateBoundingBox();
    EXPECT_EQ(sphere.GetBoundingBox(), (Box{{9, -1, -1}, {11, 1, 1}}));
}

TEST(vxBox, TurnsItsCornersAboutItsAxis)
{
    const cadcam::vxBox<double> box(At(10, 0, 0), 2, 4, 6, At(1, 1, 0), 180);
    // Half the sizes are 1, 2 and 3, so this corner lies at (1, -2, -3) from the centre before
    // turning. Half a turn about (1, 1, 0) swaps x and y and negates z, giving (-2, 1, 3), and the
    // centre adds 10 to x. The last point is thus a direction, not a place.
    EXPECT_NEAR(GetLength(box.GetCorner(true, false, false) - Point{8, 1, 3}), 0, 1e-14);
    EXPECT_THAT([] { (void)cadcam::vxBox<double>(At(0, 0, 0), 1, 1, 1, At(0, 0, 0), 0).GetBoundingBox(); },
                tests::Raises(cadcam::codes::NullVector));
}

TEST(vxCylinder, FitsIntoItsBoxWhenItHardlyTilts)
{
    // The rim rises by radius times tilt, 2000 * 2e-4 = 0.4, beyond both ends. The squared length
    // of the axis, 1 + 4e-8, rounds to 1 in floats, so a reach taken from 1 - z * z would come out
    // as 0 and the plate would stick out of its box.
    const cadcam::vxCylinder<float> plate(At<float>(0, 0, 0), 2000, At<float>(0, 2e-4F, 1), 7);
    EXPECT_FLOAT_EQ(plate.GetBoundingBox().min.z, -0.4F);
    EXPECT_FLOAT_EQ(plate.GetBoundingBox().max.z, 1.4F);
}

TEST(vxClosedTorus, HasABoxButNoVolumeYet)
{
    const cadcam::vxClosedTorus<double> torus;
    EXPECT_EQ(torus.GetTubeRadius(), 25);
    // The tube radius of 25 gives the height of 50, and the outer reach of 125 leaves 100 for the
    // circle in the middle of the tube.
    EXPECT_EQ(torus.GetBoundingBox(), (Box{{-125, -125, 0}, {125, 125, 50}}));
    const auto raisesNotYet = tests::Raises(0, u"This function is not implemented yet.");
    EXPECT_THAT([&] { (void)torus.GetVolume(); }, raisesNotYet);
    EXPECT_THAT([&] { (void)torus.GetSurfaceArea(); }, raisesNotYet);
}

TEST(vxCenterlineShape, NeedsTwoPlaces)
{
    const auto raisesEqual = tests::Raises(0, u"center1 and center2 should be not equal");
    EXPECT_THAT([] { cadcam::vxCylinder<double>(At(1, 2, 3), 1, At(1, 2, 3), 7); }, raisesEqual);
    // How close two centres may lie depends on shape and number type: a distance of 1e-7 is too
    // small for a torus of floats, but enough for a torus of doubles or a cylinder of floats.
    EXPECT_THAT([] { cadcam::vxClosedTorus<float>(At<float>(0, 0, 0), At<float>(0, 0, 1e-7F), 1); }, raisesEqual);
    EXPECT_NO_THROW(cadcam::vxClosedTorus<double>(At(0, 0, 0), At(0, 0, 1e-7), 1));
    EXPECT_NO_THROW(cadcam::vxCylinder<float>(At<float>(0, 0, 0), 1, At<float>(0, 0, 1e-7F), 7));
    EXPECT_THAT([] { cadcam::vxCylinder<double>(At(1, 2, 3), 1, nullptr, 7); },
                tests::Raises(0, u"Accessing VX_NULL pointer"));
}

TEST(vxCenterlineShape, MovesToOtherCentres)
{
    cadcam::vxCylinder<double> cylinder(At(0, 0, 0), 2, At(0, 0, 10), 7);
    cylinder.SetCenter2(At(0, 0, 4));
    ExpectNear(cylinder.GetBoundingBox(), {{-2, -2, 0}, {2, 2, 4}});
    // The new first centre would coincide with the second one set above. The refusal must leave
    // the cylinder as it was, which the unchanged box below shows.
    EXPECT_THAT([&] { cylinder.SetCenter1(At(0, 0, 4)); },
                tests::Raises(0, u"center1 and center2 should be not equal"));
    ExpectNear(cylinder.GetBoundingBox(), {{-2, -2, 0}, {2, 2, 4}});
    // Sets both centres in one call, so only the final pair has to differ. The axis now runs along
    // x, and the radius of 2 spreads over y and z instead.
    cylinder.SetCenters(At(5, 0, 4), At(8, 0, 4));
    EXPECT_EQ(cylinder.GetHeight(), 3);
    ExpectNear(cylinder.GetBoundingBox(), {{5, -2, 2}, {8, 2, 6}});
}

TEST(vxCenterlineShape, GetsCentresOfItsOwnWhenAssigned)
{
    const auto center = At(0, 0, 0);
    const cadcam::vxCylinder<double> source(center, 3, At(0, 0, 4), cadcam::EndFace1);
    const cadcam::vxCylinder<double> constructed = source;
    cadcam::vxCylinder<double> assigned;
    assigned = source;
    // The copy constructor shares the centres, so the constructed cylinder shrinks from 4 to 3
    // along with its source. Assignment gave the other one points of its own, and it stays at 4.
    center->SetPoint({0, 0, 1});
    EXPECT_EQ(constructed.GetHeight(), 3);
    EXPECT_EQ(assigned.GetHeight(), 4);
    EXPECT_EQ(assigned.GetRadius(), 3);
    EXPECT_EQ(assigned.GetSurfaces(), cadcam::EndFace1);
}

/// Tells the kind of the last shape that it met.
struct KindNamer final : cadcam::vx3dShapeVisitor<float>
{
    void Visit(const cadcam::vxBox<float>&) override { kind = "box"; }
    void Visit(const cadcam::vxCylinder<float>&) override { kind = "cylinder"; }
    void Visit(const cadcam::vxClosedTorus<float>&) override { kind = "torus"; }
    void Visit(const cadcam::vxTruncatedCone<float>&) override { kind = "truncated cone"; }
    void Visit(const cadcam::vxSphere<float>&) override { kind = "sphere"; }

    std::string kind;
};

TEST(vx3dShape, TellsItsKind)
{
    const auto getKind = [](const cadcam::vx3dShape<float>& shape)
    {
        KindNamer namer;
        // The shape picks the Visit overload by its dynamic type, although the lambda knows only
        // the base class.
        shape.AcceptVisitor(namer);
        return namer.kind;
    };
    EXPECT_EQ(getKind(cadcam::vxBox<float>()), "box");
    EXPECT_EQ(getKind(cadcam::vxCylinder<float>()), "cylinder");
    EXPECT_EQ(getKind(cadcam::vxClosedTorus<float>()), "torus");
    // A cone has no overload of its own and arrives as a truncated cone, so a visitor cannot tell
    // the two apart by overload.
    EXPECT_EQ(getKind(cadcam::vxCone<float>()), "truncated cone");
    EXPECT_EQ(getKind(cadcam::vxSphere<float>()), "sphere");
}

} // namespace
