/*
 * Puts the kinds of solid definitions through what they have in common: telling them apart,
 * copying, comparing, casting, measuring and converting units. MakeOneOfEachKind supplies a table
 * with a solid of each kind and the errors that belong to it, and three tests walk through it. A
 * second table lists solids with their boxes, among them empty and endless ones. The remaining
 * tests cover what is special to mesh solids, which share their mesh between copies, and to
 * revolved solids, which bring their profile into a normal form before comparing.
 */
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/castsolid.h>
#include <cadcam/solids/copysolid.h>
#include <cadcam/solids/visitsolid.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

#include <limits>

namespace
{

using namespace cadcam;
using Units = measures::vxUnitsFactory::Units;
using Box = vx3dBoundingBox<double>;
using Outline = vx2dContour<double>;
using Points = std::vector<vxTPoint2d<double>>;
using Solid = misc::vxAutoPointer<vxSolidDefinition>;

// Starts away from the origin and at different x and y, so that swapped or lost coordinates show
// in a bounding box.
const Points Square = {{1, 2}, {4, 2}, {4, 5}, {1, 5}, {1, 2}};

struct KindCase
{
    SolidKind kind;
    Solid solid;
    // The same kind with a single difference, be it a length, a position, a flag or the type of
    // insert. It must never compare equal to the solid.
    Solid otherSize;
    // Code raised by functions that are handed this kind and can't deal with it. It names the kind
    // they got, not the one they wanted.
    std::uint32_t errorWhenUnexpected;
    // Text raised by the cast to a revolved solid, empty for the one kind where the cast succeeds.
    std::u16string castError;
};

// Each call makes new solids, so a test may change their units without disturbing another.
std::vector<KindCase> MakeOneOfEachKind()
{
    const auto makeExtruded = [](double depth)
    {
        return misc::MakeAutoPointer<vxExtrudedSolidDefinition>(
            vxExtrudedSolidDefinition::Profile{.elements = {Outline(Square)}},
            vxTPoint3d<double>{0, 0, depth},
            Units::Metric);
    };
    const auto makeContourTurning = [](double height)
    {
        return misc::MakeAutoPointer<vxContourTurningSolidDefinition>(
            Outline(Square), height, HolderHand::Left, ShankType::Rectangular, Units::Metric);
    };
    // Takes the front part of the class name: vxMesh gives "Illegal conversion of
    // vxMeshSolidDefinition& to vxRevolvedSolidDefinition& type object". Contour turning puts the
    // name of the checker in front of that.
    const auto makeMessage = [](std::u16string_view name)
    {
        return std::u16string(u"Illegal conversion of ")
            .append(name)
            .append(u"SolidDefinition& to vxRevolvedSolidDefinition& type object");
    };
    return {
        {SolidKind::Revolved,
         misc::MakeAutoPointer<vxRevolvedSolidDefinition>(8.0, 20.0, Units::Metric),
         misc::MakeAutoPointer<vxRevolvedSolidDefinition>(8.0, 21.0, Units::Metric),
         codes::UnhandledRevolvedSolid,
         u""},
        {SolidKind::Extruded,
         makeExtruded(3),
         makeExtruded(4),
         codes::UnhandledExtrudedSolid,
         makeMessage(u"vxExtruded")},
        {SolidKind::Mesh,
         misc::MakeAutoPointer<vxMeshSolidDefinition>(tests::Cube<double>()),
         misc::MakeAutoPointer<vxMeshSolidDefinition>(tests::Cube<double>({0, 0, 1})),
         codes::UnhandledMeshSolid,
         makeMessage(u"vxMesh")},
        {SolidKind::Turning,
         misc::MakeAutoPointer<vxTurningSolidDefinition>(Units::Metric),
         misc::MakeAutoPointer<vxTurningSolidDefinition>(Units::Metric, HolderInsertType::Square),
         codes::UnhandledTurningSolid,
         makeMessage(u"vxTurning")},
        {SolidKind::Wire,
         misc::MakeAutoPointer<vxWireSolidDefinition>(0.2, 50.0, Units::Metric, false),
         misc::MakeAutoPointer<vxWireSolidDefinition>(0.2, 50.0, Units::Metric, true),
         codes::UnhandledWireSolid,
         makeMessage(u"vxWire")},
        {SolidKind::ContourTurning,
         makeContourTurning(10),
         makeContourTurning(11),
         codes::UnhandledContourTurningSolid,
         u"cadcam::vxCasting2SolidDefinitionChecker<double>::Visit: " + makeMessage(u"vxContourTurning")},
    };
}

TEST(Solids, AreToldApartCopiedAndCompared)
{
    const std::vector<KindCase> kinds = MakeOneOfEachKind();
    for (const KindCase& kind : kinds)
    {
        const auto name = static_cast<int>(kind.kind);
        // The copy is made with the type that the visitor hands over, so its kind shows whether
        // that type is the solid's real one.
        EXPECT_EQ(VisitSolid(*kind.solid, []<class Kind>(const Kind& known) { return Kind(known).GetKind(); }),
                  kind.kind);

        const Solid copy = CopySolid(*kind.solid);
        EXPECT_EQ(copy->GetKind(), kind.kind);
        EXPECT_TRUE(IsSameSolid(*kind.solid, *copy)) << name;
        EXPECT_FALSE(IsSameSolid(*kind.solid, *kind.otherSize)) << name;
        // With true as second argument the numbers stay and only their unit changes, while
        // SetUnits with the unit alone converts lengths. Equal numbers in another unit are not the
        // same solid, and going back must restore equality without any rounding.
        copy->SetUnits(Units::Inch, true);
        EXPECT_FALSE(IsSameSolid(*kind.solid, *copy)) << name;
        copy->SetUnits(Units::Metric, true);
        EXPECT_TRUE(IsSameSolid(*kind.solid, *copy)) << name << ": a change of meaning changed numbers";

        // Different kinds compare as unequal without an error, even the two turning kinds. The
        // first condition skips pairs of the same kind, for which those two raise one.
        for (const KindCase& other : kinds)
            EXPECT_TRUE(other.kind == kind.kind || !IsSamePlainSolid(*kind.solid, *other.solid)) << name;
        // The plain comparison has no answer for two turning solids of the same kind and raises
        // their code instead of returning false.
        if (kind.kind == SolidKind::Turning || kind.kind == SolidKind::ContourTurning)
            EXPECT_THAT([&] { (void)IsSamePlainSolid(*kind.solid, *copy); },
                        tests::Raises<vxcadcamException>(kind.errorWhenUnexpected));
        else
            EXPECT_TRUE(IsSamePlainSolid(*kind.solid, *copy)) << name;
    }
}

TEST(Solids, AreCastOnlyToWhatTheyAre)
{
    for (const KindCase& kind : MakeOneOfEachKind())
    {
        const vxSolidDefinition& solid = *kind.solid;
        const auto expect = [&](SolidKind wanted, auto get)
        {
            // Compares addresses, because a getter must return the solid itself and not a copy.
            // For a mesh, for instance, all three getters have to raise UnhandledMeshSolid.
            if (kind.kind == wanted)
                EXPECT_EQ(&get(solid), &solid);
            else
                EXPECT_THAT([&] { (void)get(solid); }, tests::Raises<vxcadcamException>(kind.errorWhenUnexpected));
        };
        expect(SolidKind::Revolved, &GetRevolvedSolid);
        expect(SolidKind::Turning, &GetTurningSolid);
        expect(SolidKind::ContourTurning, &GetContourTurningSolid);

        // This cast reports failure by a text with code 0, unlike the getters above.
        if (kind.kind == SolidKind::Revolved)
            EXPECT_EQ(&CastToRevolvedSolidDefinition(solid), &solid);
        else
            EXPECT_THAT([&] { (void)CastToRevolvedSolidDefinition(solid); }, tests::Raises(0, kind.castError));
    }
}

TEST(Solids, ReachAsFarAsTheirBody)
{
    constexpr double Infinity = std::numeric_limits<double>::infinity();
    // An empty solid has an uninitialized box in space, but its flat box reaches from -1e308 to
    // 1e308. Code that uses the flat box can't take it for an empty one.
    constexpr double Nowhere = 1e308;
    const Outline ring(Points{{2, 3}, {5, 3}, {5, 10}, {2, 10}, {2, 3}});
    const struct
    {
        const char* name;
        Solid solid;
        // Cylinders and wires are given by their diameter, so 8 reaches from -4 to 4. A wire of
        // length -30 hangs below zero, and one without an end is infinite both ways. Lengths as
        // small as 1e-6 leave no body at all.
        Box box;
        // Never negative, even for the wire that hangs down. For the holders it is measured along
        // y, for the other solids along z.
        double height;
    } cases[] = {
        {"cylinder",
         misc::MakeAutoPointer<vxRevolvedSolidDefinition>(8.0, 20.0, Units::Metric),
         {{-4, -4, 0}, {4, 4, 20}},
         20},
        {"ring", misc::MakeAutoPointer<vxRevolvedSolidDefinition>(ring, Units::Metric), {{-5, -5, 3}, {5, 5, 10}}, 7},
        {"no length", misc::MakeAutoPointer<vxRevolvedSolidDefinition>(8.0, 1e-6, Units::Metric), {}, 0},
        {"no diameter", misc::MakeAutoPointer<vxRevolvedSolidDefinition>(-1e-6, 20.0, Units::Metric), {}, 0},
        {"wire",
         misc::MakeAutoPointer<vxWireSolidDefinition>(0.5, -30.0, Units::Metric, false),
         {{-0.25, -0.25, -30}, {0.25, 0.25, 0}},
         30},
        {"wire without an end",
         misc::MakeAutoPointer<vxWireSolidDefinition>(0.5, 30.0, Units::Metric, true),
         {{-0.25, -0.25, -Infinity}, {0.25, 0.25, Infinity}},
         Infinity},
        {"mesh",
         misc::MakeAutoPointer<vxMeshSolidDefinition>(tests::Cube<double>({1, 2, 3})),
         {{1, 2, 3}, {2, 3, 4}},
         1},
        {"empty mesh", misc::MakeAutoPointer<vxMeshSolidDefinition>(Units::Metric), {}, 0},
        {"nothing extruded", misc::MakeAutoPointer<vxExtrudedSolidDefinition>(Units::Metric), {}, 0},
        {"holder", misc::MakeAutoPointer<vxTurningSolidDefinition>(Units::Metric), {{0, 0, 0}, {0, 10, 0}}, 10},
        {"drawn holder",
         misc::MakeAutoPointer<vxContourTurningSolidDefinition>(
             Outline(Square), 7.0, HolderHand::Right, ShankType::Rectangular, Units::Metric),
         {{1, 0, 2}, {4, 7, 5}},
         7},
        {"holder to be drawn", misc::MakeAutoPointer<vxContourTurningSolidDefinition>(Units::Metric), {}, 0},
    };
    for (const auto& c : cases)
    {
        const Box box = c.solid->GetBoundingBox();
        EXPECT_EQ(box.min, c.box.min) << c.name;
        EXPECT_EQ(box.max, c.box.max) << c.name;
        EXPECT_EQ(c.solid->GetHeight(), c.height) << c.name;

        // The view from the front: x stays and z becomes the second coordinate, while y is
        // dropped.
        const vx2dBoundingBox<double> front = c.solid->Get2dBoundingBox();
        const bool isEmpty = !c.box.IsInitialized();
        EXPECT_EQ(front.min,
                  (isEmpty ? vxTPoint2d<double>{-Nowhere, -Nowhere} : vxTPoint2d<double>{c.box.min.x, c.box.min.z}))
            << c.name;
        EXPECT_EQ(front.max,
                  (isEmpty ? vxTPoint2d<double>{Nowhere, Nowhere} : vxTPoint2d<double>{c.box.max.x, c.box.max.z}))
            << c.name;
    }
}

TEST(Solids, ConvertAllTheirLengths)
{
    for (const KindCase& kind : MakeOneOfEachKind())
    {
        // Taken before the solid is converted in place, as there is no second solid to compare
        // with.
        const Box before = kind.solid->GetBoundingBox();
        kind.solid->SetUnits(Units::Inch);
        const Box after = kind.solid->GetBoundingBox();
        for (const auto axis : Axes<vxTPoint3d<double>>)
        {
            // An inch is 25.4 mm, so the cylinder's height of 20 becomes about 0.787 and must give
            // 20 again. Each axis is checked, since a kind may keep its lengths in several
            // members.
            EXPECT_NEAR(after.min.*axis * 25.4, before.min.*axis, 1e-12) << static_cast<int>(kind.kind);
            EXPECT_NEAR(after.max.*axis * 25.4, before.max.*axis, 1e-12) << static_cast<int>(kind.kind);
        }
    }
}

TEST(MeshSolid, SharesItsMeshUntilItsUnitsChange)
{
    const vxMeshSolidDefinition solid(tests::Cube<double>());
    vxMeshSolidDefinition copy = solid;
    EXPECT_EQ(&copy.GetMesh(), &solid.GetMesh());

    // Converting must give the copy a mesh of its own. Changing the shared one would alter the
    // solid it was copied from, whose cube has to keep its size of 1.
    copy.SetUnits(Units::Inch);
    EXPECT_EQ(copy.GetMesh().GetUnits(), Units::Inch);
    EXPECT_EQ(solid.GetMesh().GetUnits(), Units::Metric);
    EXPECT_EQ(solid.GetBoundingBox().max.x, 1);

    vxMeshSolidDefinition without = solid;
    // Taking the mesh away is accepted, and the error comes only when the box is asked for. A
    // solid made from units alone differs: it has an empty mesh and an empty box.
    without.SetMesh({});
    EXPECT_THAT([&] { (void)without.GetBoundingBox(); }, tests::Raises(0, u"Accessing VX_NULL pointer"));
}

TEST(RevolvedSolid, NormalizesItsProfile)
{
    // Drawn downwards, and with a double point: both ways to describe a cone.
    const Points upwards = {{0, 0}, {3, 0}, {3, 0}, {1, 6}, {0, 6}};
    const vxRevolvedSolidDefinition cone(upwards, Units::Metric);
    const vxRevolvedSolidDefinition other(Outline(Points{{0, 6}, {1, 6}, {3, 0}, {0, 0}}), Units::Metric);
    // Five points make four lines, but the repeated point has no length and drops out. Base, flank
    // and top remain.
    EXPECT_EQ(cone.GetProfile().GetElements().size(), 3);
    EXPECT_EQ(cone, other);
    EXPECT_EQ(cone.GetMaxRadius(), 3);
    EXPECT_EQ(cone.GetMinHeight(), 0);
    EXPECT_EQ(vxRevolvedSolidDefinition(Units::Metric).GetMinHeight(), 0);
}

TEST(RevolvedSolid, EqualsWhatRunsTheSameWay)
{
    const auto makeBall = [](double radius)
    {
        Outline ball;
        // Half a circle that begins and ends on the axis, from the lowest point round to the
        // highest.
        ball.PushBack(vx2dArc<double>({0, 0}, radius, 270, 180));
        return vxRevolvedSolidDefinition(ball, Units::Metric);
    };
    // Radii may differ by 5e-7 and still count as equal, but not by 5e-6.
    EXPECT_EQ(makeBall(5), makeBall(5 + 5e-7));
    EXPECT_FALSE(makeBall(5) == makeBall(5 + 5e-6));
    // A finer tolerance gives more points, so the default one must be coarser than 1e-5.
    EXPECT_GT(makeBall(5).GetPolyline(1e-5).GetPoints().size(), makeBall(5).GetPolyline().GetPoints().size());
}

} // namespace
