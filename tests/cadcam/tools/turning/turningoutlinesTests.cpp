/*
 * Checks the outlines of turning inserts and of the holders that carry them, as drawn for a given
 * insert and holder type. One test runs through the combinations and asks only for closed outlines
 * that don't cross themselves; the others compare corners, arc centres, lengths and boxes with
 * values worked out by hand. Holders come with their default dimensions, on which the expected
 * coordinates rest. For pointed inserts the centre of the tip's arc is the origin, and for grooves
 * it is the centre of a corner arc or the middle between two.
 */
#include <cadcam/contours/vx2dSelfIntersectionChecker.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/turning/centredinserts.h>
#include <cadcam/tools/turning/grooveinsert.h>
#include <cadcam/tools/turning/pointedinserts.h>

#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace
{

using namespace cadcam;
using testing::DoubleNear;
using Outline = vx2dContour<double>;
using Point = vxTPoint2d<double>;
using Points = std::vector<Point>;

constexpr double Noise = 1e-12; // some last bits of lengths around 100

const TriangleInsert Triangle = {.cornerRadius = 1, .inscribedCircleDiameter = 10};
const QuadrilateralInsert Square = {.cornerRadius = 1, .tipAngle = 90, .leftSide = 10, .rightSide = 10};
const QuadrilateralInsert Diamond = {.cornerRadius = 1, .tipAngle = 60, .leftSide = 12, .rightSide = 12};
// Each insert stands at the index of its own groove type, and the table of arc centres further
// down is indexed by that type, so the order must stay.
const GrooveInsert Grooves[] = {
    {.grooveType = 0, .cornerRadius = 0.5, .A = 8, .B = 4, .C = 5, .D = 6, .E = 0},
    {.grooveType = 1, .cornerRadius = 0.5, .A = 8, .B = 1, .C = 3, .D = 6, .E = 10},
    {.grooveType = 2, .cornerRadius = 0.5, .A = 7, .B = 2, .C = 5, .D = 6, .E = 50},
    {.grooveType = 3, .cornerRadius = 0.5, .A = 10, .B = 4, .C = 5, .D = 2, .E = 0},
    {.grooveType = 4, .cornerRadius = 0.5, .A = 10, .B = 4, .C = 5, .D = 2, .E = 20},
};
// Over the width B = 4 a slope of 50 degrees falls by 4 * tan(50) = 4.77, which is more than C =
// 3.5, so it ends below the top of the body.
const GrooveInsert TopThatCutsIntoTheBody = {2, 0.5, 7, 4, 3.5, 6, 50};
// Two corners of radius 0.5 use up the whole width B = 1. What is left between the arcs is a
// rounding error, which must not become a line or a crossing.
const GrooveInsert ArcsThatMeetButForTheLastBits = {3, 0.5, 10, 1, 5, 0.3, 0};

// All dimensions are the defaults, so a changed default moves the corners that the tests below
// expect.
vxTurningSolidDefinition MakeHolder(HolderInsertType insertType, std::uint32_t holderType)
{
    vxTurningSolidDefinitionParameters parameters{.insertType = insertType, .holderType = holderType};
    parameters.SetDefaults();
    return vxTurningSolidDefinition(parameters);
}

auto IsAt(const Point& point)
{
    return testing::AllOf(testing::Field(&Point::x, DoubleNear(point.x, Noise)),
                          testing::Field(&Point::y, DoubleNear(point.y, Noise)));
}

// In a closed outline each element starts where the one before it ends, so the starting points are
// all the corners. Both the order and the first corner matter: the same shape begun elsewhere
// fails.
void ExpectCorners(const Outline& outline, const Points& corners)
{
    Points starts;
    for (const auto& element : outline.GetElements())
        starts.push_back(element->GetStartPoint());
    std::vector<testing::Matcher<Point>> places;
    for (const Point& corner : corners)
        places.push_back(IsAt(corner));
    EXPECT_THAT(starts, testing::ElementsAreArray(places));
}

// Keeps the order of the outline; the tests rely on it when they take the first arc as the tip or
// pick others by index.
std::vector<vx2dArc<double>> GetArcs(const Outline& outline)
{
    std::vector<vx2dArc<double>> arcs;
    for (const auto& element : outline.GetElements())
        VisitGeometry(
            *element, [&](const vx2dArc<double>& arc) { arcs.push_back(arc); }, [](const vx2dGeometry<double>&) {});
    return arcs;
}

// The conditions say which holder types go with which inserts: 0 to 3 and 8 for triangles, all but
// 7 for quadrilaterals, 0, 1 and 8 for centred inserts, 0 to 2 for grooves. Type 7 is used with
// none of them.
TEST(TurningOutlines, EncloseOneAreaInEveryHolder)
{
    const auto check = [](const Outline& outline, const char* what)
    {
        EXPECT_TRUE(outline.IsClosed()) << what;
        EXPECT_FALSE(vx2dSelfIntersectionChecker::HasSelfIntersection(outline)) << what;
    };
    for (std::uint32_t holderType = 0; holderType <= 10; ++holderType)
    {
        SCOPED_TRACE(holderType);
        if (holderType <= 3 || holderType == 8)
        {
            const auto holder = MakeHolder(HolderInsertType::Triangle, holderType);
            check(GetInsertOutline(Triangle, holder), "triangle");
            check(GetHolderOutline(Triangle, holder), "holder for triangles");
        }
        if (holderType != 7)
        {
            const auto holder = MakeHolder(HolderInsertType::Square, holderType);
            // The diamond goes into the holder for squares as well: both are quadrilaterals, and
            // the outline functions take the angle from the insert.
            for (const QuadrilateralInsert& insert : {Square, Diamond})
            {
                check(GetInsertOutline(insert, holder), "quadrilateral");
                check(GetHolderOutline(insert, holder), "holder for quadrilaterals");
            }
        }
        if (holderType <= 1 || holderType == 8)
        {
            const auto holder = MakeHolder(HolderInsertType::Round, holderType);
            // Centred inserts are drawn without a holder, so only the outline of the holder
            // changes with its type.
            for (const Outline& insert : {GetRoundInsertOutline(10), GetPolygonInsertOutline(5, 10, 1)})
            {
                check(insert, "centred insert");
                check(GetCentredInsertHolderOutline(insert, holder), "holder for centred inserts");
            }
        }
        if (holderType <= 2)
        {
            const auto holder = MakeHolder(HolderInsertType::Groove, holderType);
            for (const GrooveInsert& insert : Grooves)
            {
                check(GetInsertOutline(insert, holder), "groove insert");
                check(GetHolderOutline(insert, holder), "holder for groove inserts");
            }
            check(GetInsertOutline(TopThatCutsIntoTheBody, holder), "top that cuts into the body");
            check(GetInsertOutline(ArcsThatMeetButForTheLastBits, holder), "arcs that meet");
        }
    }
}

/// Where the middle of the round tip lies, seen from its centre.
double GetTipDirection(const Outline& outline)
{
    // Works only for inserts with a corner radius of 1 whose tip comes first in the outline; the
    // two checks after this would notice another arc.
    const vx2dArc<double> tip = GetArcs(outline).front();
    EXPECT_THAT(tip.GetCenter(), IsAt({0, 0}));
    EXPECT_NEAR(tip.GetRadius(), 1, Noise);
    // An arc that starts at 90 degrees and sweeps 120 has its middle at 150. The remainder brings
    // sums of a full turn or more back below 360.
    return std::fmod(tip.GetStartAngle() + tip.GetSweepAngle() / 2, 360);
}

TEST(PointedInserts, LieInTheHolderAsItsStyleSays)
{
    // In types 0 to 3, 8 and 9 the right side of a quadrilateral keeps its direction whatever the
    // tip angle is. The diamond's tip therefore turns by half the difference of the angles, (90 -
    // 60) / 2 = 15 degrees, as from 100 to 115. In types 4 to 6 and 10 the tip lies symmetrically,
    // so both inserts point the same way.
    const struct
    {
        std::uint32_t holderType;
        double triangle; ///< directions in degrees, 0 when there is no such holder
        double square;
        double diamond;
    } cases[] = {
        {0, 150, 100, 115},
        {1, 90, 100, 115},
        {2, 90, 105, 120},
        {3, 120, 105, 120},
        {4, 0, 90, 90},
        {5, 0, 90, 90},
        {6, 0, 90, 90},
        {8, 150, 105, 120},
        {9, 0, 105, 120},
        {10, 0, 180, 180},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.holderType);
        if (c.triangle != 0)
        {
            const auto holder = MakeHolder(HolderInsertType::Triangle, c.holderType);
            EXPECT_NEAR(GetTipDirection(GetInsertOutline(Triangle, holder)), c.triangle, Noise);
        }
        const auto holder = MakeHolder(HolderInsertType::Square, c.holderType);
        EXPECT_NEAR(GetTipDirection(GetInsertOutline(Square, holder)), c.square, Noise);
        EXPECT_NEAR(GetTipDirection(GetInsertOutline(Diamond, holder)), c.diamond, Noise);
    }
}

TEST(PointedInserts, HaveTheirSize)
{
    // Upright: an arc takes 2 * (cot(angle / 2) - angle / 2) of the length of the sides around it, for a radius of 1.
    const auto triangle = GetInsertOutline(Triangle, MakeHolder(HolderInsertType::Triangle, 1));
    EXPECT_NEAR(triangle.GetLength(), 30 * std::sqrt(3) - 6 * std::sqrt(3) + 2 * std::numbers::pi, Noise);
    // The arc centres form a triangle with sides of 10 * sqrt(3) - 2 * sqrt(3) = 8 * sqrt(3) and a
    // height of 12. Half a side, or the height, plus the radius of 1 gives the limits of the box.
    EXPECT_THAT(triangle.GetBoundingBox().max, IsAt({std::sqrt(3) * 4 + 1, 1}));
    EXPECT_NEAR(triangle.GetBoundingBox().min.y, -13, Noise);

    // The left side is the longer one, and the tip points to the left.
    const auto parallelogram = GetInsertOutline({.cornerRadius = 1, .tipAngle = 90, .leftSide = 12, .rightSide = 6},
                                                MakeHolder(HolderInsertType::Parallelogram, 10));
    const std::vector<vx2dArc<double>> arcs = GetArcs(parallelogram);
    ASSERT_EQ(arcs.size(), 4);
    // At a right angle each corner takes 1 from both ends of a side, so the centres lie 12 - 2 =
    // 10 and 6 - 2 = 4 from the tip. Along the diagonals that is sqrt(50) and sqrt(8) in x and y.
    // The outline runs anticlockwise, hence the long left side, which points downwards here, comes
    // first.
    EXPECT_THAT(arcs[1].GetCenter(), IsAt({std::sqrt(50), -std::sqrt(50)}));
    EXPECT_THAT(arcs[3].GetCenter(), IsAt({std::sqrt(8), std::sqrt(8)}));
}

TEST(PointedInserts, HaveHoldersOfManyShapes)
{
    const auto triangleHolder = [](std::uint32_t holderType)
    { return GetHolderOutline(Triangle, MakeHolder(HolderInsertType::Triangle, holderType)); };
    ExpectCorners(triangleHolder(0), {{0, 0}, {0, -30}, {4, -30}, {4, -100}, {30, -100}, {30, -10}, {20, 0}});
    // The left side of the holder follows the arc centres of the upright triangle, which lie 4 *
    // sqrt(3) to the side and 12 below the tip.
    const double left = -4 * std::sqrt(3);
    ExpectCorners(triangleHolder(1),
                  {{0, 0},
                   {left, -12},
                   {left, -30},
                   {left + 4, -30},
                   {left + 4, -100},
                   {left + 30, -100},
                   {left + 30, -(left + 30) / std::sqrt(3)}});
    // Differs from type 0 on the left only: a sloping line from (0, -10) to (4, -30) takes the
    // place of the step.
    ExpectCorners(triangleHolder(8), {{0, 0}, {0, -10}, {4, -30}, {4, -100}, {30, -100}, {30, -10}, {20, 0}});

    const auto squareHolder = [](std::uint32_t holderType)
    { return GetHolderOutline(Square, MakeHolder(HolderInsertType::Square, holderType)); };
    const double sine = 0.5; // of the 30 degrees by which the holder types 2 and 3 lean
    const double cosine = std::sqrt(0.75);
    // The square's side of 10 is 8 long between the arc centres. The holder follows it for that
    // length, leaning 30 degrees, and then goes straight down.
    ExpectCorners(squareHolder(2),
                  {{0, 0},
                   {-8 * sine, -8 * cosine},
                   {-8 * sine, -30},
                   {4, -30},
                   {4, -100},
                   {30, -100},
                   {30, -30 / std::sqrt(3)}});
    ExpectCorners(squareHolder(4), {{0, 0}, {-15, -15}, {-15, -100}, {15, -100}, {15, -15}});
    ExpectCorners(squareHolder(9), {{0, 0}, {0, -26}, {4, -30}, {4, -100}, {30, -100}, {30, -20}, {10, 0}});

    // While the left side of the insert leans to the right, the holder follows it all the way down.
    const QuadrilateralInsert narrow = {.cornerRadius = 1, .tipAngle = 15, .leftSide = 30, .rightSide = 30};
    // The right side points to 330 degrees and the left one to 330 - 15 = 315, so it runs down to
    // the right at 45 degrees and reaches (30, -30), where the shank begins. The shank keeps its
    // width of 26 and moves along with it.
    ExpectCorners(GetHolderOutline(narrow, MakeHolder(HolderInsertType::Diamond, 8)),
                  {{0, 0}, {30, -30}, {30, -100}, {56, -100}, {56, -36 / std::sqrt(3) - 20}, {36, -36 / std::sqrt(3)}});
}

TEST(CentredInserts, ReachIntoTheirHolders)
{
    const Outline round = GetRoundInsertOutline(10);
    ExpectCorners(GetCentredInsertHolderOutline(round, MakeHolder(HolderInsertType::Round, 0)),
                  {{-4, 0}, {-4, -30}, {-15, -41}, {-15, -100}, {15, -100}, {15, -41}, {4, -30}, {4, 0}});
    ExpectCorners(GetCentredInsertHolderOutline(round, MakeHolder(HolderInsertType::Round, 1)),
                  {{-4, 0}, {-4, -48}, {0, -52}, {0, -100}, {26, -100}, {26, -52}, {4, -30}, {4, 0}});
    // The height over which the left edge moves 4 to the right, from -2 to 2, when it leans 20
    // degrees from the vertical: about 10.99.
    const double slope = 4 / std::tan(std::numbers::pi / 9);
    ExpectCorners(GetCentredInsertHolderOutline(round, MakeHolder(HolderInsertType::Round, 8)),
                  {{-2, 2}, {-2, slope - 28}, {2, -28}, {2, -98}, {28, -98}, {28, -18}, {8, 2}});

    for (const std::size_t corners : {5, 6, 8})
    {
        const Outline polygon = GetPolygonInsertOutline(corners, 10, 1);
        // Half the angle that one side spans at the centre. The arc centres lie on a smaller
        // polygon with an inscribed radius of 5 - 1 = 4, so its sides are 8 * tan(angle) long and
        // its corners 4 / cos(angle) from the middle. All arcs together make one full circle.
        const double angle = std::numbers::pi / static_cast<double>(corners);
        EXPECT_EQ(GetArcs(polygon).size(), corners);
        EXPECT_NEAR(
            polygon.GetLength(), 8 * static_cast<double>(corners) * std::tan(angle) + 2 * std::numbers::pi, Noise);
        // Holds only when a corner points straight up, so it checks the position too.
        EXPECT_NEAR(polygon.GetBoundingBox().max.y, 4 / std::cos(angle) + 1, Noise);
    }
}

TEST(GrooveInserts, CutWithTheirTooth)
{
    const auto upright = MakeHolder(HolderInsertType::Groove, 0);
    // The tooth is B = 4 wide, from -0.5 to 3.5, and its top lies at the radius, 0.5. It reaches
    // down by C = 5 to -4.5, the whole insert by A = 8 to -7.5, and the body is D = 6 wide. Its
    // left edge continues that of the tooth, which gives the corner at (-0.5, -4.5) without a
    // turn.
    ExpectCorners(
        GetInsertOutline(Grooves[0], upright),
        {{5.5, -7.5}, {5.5, -4.5}, {3.5, -4.5}, {3.5, 0}, {3, 0.5}, {0, 0.5}, {-0.5, 0}, {-0.5, -4.5}, {-0.5, -7.5}});
    // The right corner comes before the left one, as the outline runs anticlockwise. For types 0
    // and 3 they are B - 2 * 0.5 = 3 apart. The sloping teeth of types 2 and 4 have a single
    // rounded corner.
    const Points centres[] = {{{3, 0}, {0, 0}}, {{0.5, 0}, {-0.5, 0}}, {{0, 0}}, {{3, 0}, {0, 0}}, {{0, 0}}};
    for (const GrooveInsert& insert : Grooves)
    {
        SCOPED_TRACE(insert.grooveType);
        const Outline outline = GetInsertOutline(insert, upright);
        std::vector<testing::Matcher<Point>> places;
        for (const Point& centre : centres[insert.grooveType])
            places.push_back(IsAt(centre));
        Points found;
        for (const auto& arc : GetArcs(outline))
            found.push_back(arc.GetCenter());
        EXPECT_THAT(found, testing::ElementsAreArray(places));
        // Whatever the type, the top lies one radius above the arc centres, and A is the full
        // height.
        EXPECT_NEAR(outline.GetBoundingBox().max.y, 0.5, Noise);
        EXPECT_NEAR(outline.GetBoundingBox().min.y, 0.5 - insert.A, Noise);
    }
}

TEST(GrooveInserts, StandOnTheirHolders)
{
    const auto holderFor = [](const GrooveInsert& insert, std::uint32_t holderType)
    { return GetHolderOutline(insert, MakeHolder(HolderInsertType::Groove, holderType)); };
    // The holder begins at the foot of the tooth, 0.5 - C = -4.5, and not below the body, so the
    // two outlines overlap and leave no gap.
    ExpectCorners(holderFor(Grooves[0], 0),
                  {{-0.5, -4.5},
                   {-0.5, -34.5},
                   {-10.5, -44.5},
                   {-10.5, -104.5},
                   {15.5, -104.5},
                   {15.5, -44.5},
                   {5.5, -34.5},
                   {5.5, -4.5}});
    // For this insert the holder reaches 1 beyond the tooth on both sides, from -1.5 to 4.5.
    ExpectCorners(holderFor(Grooves[3], 1),
                  {{-1.5, -4.5}, {-1.5, -104.5}, {24.5, -104.5}, {24.5, -54.5}, {4.5, -34.5}, {4.5, -4.5}});
    // Lying down, the tooth points to the left.
    ExpectCorners(holderFor(Grooves[0], 2),
                  {{4.5, -0.5}, {14.5, -0.5}, {14.5, -94.5}, {34.5, -94.5}, {34.5, 5.5}, {4.5, 5.5}});
    // Holder type 2 turns everything by 90 degrees, from (x, y) to (-y, x), so the top of the
    // tooth at y = 0.5 ends up at x = -0.5.
    EXPECT_NEAR(
        GetInsertOutline(Grooves[0], MakeHolder(HolderInsertType::Groove, 2)).GetBoundingBox().min.x, -0.5, Noise);
}

TEST(TurningOutlines, NeedAHolderForTheInsert)
{
    // Type 4 goes with quadrilaterals only, so triangles, centred inserts and grooves must all
    // fail in it.
    const auto forSquares = MakeHolder(HolderInsertType::Square, 4);
    const auto expect = [](auto get, const char16_t* message) { EXPECT_THAT(get, tests::Raises(0, message)); };
    const std::u16string converter = u"TypedExtrudedToolHolderSolidDefinitionConverter::";
    expect([&] { (void)GetInsertOutline(Triangle, forSquares); },
           u"TypeExtrudedToolCuttingPartDefinitionGetter::GetStartAngle: Unexpected triangle insert holder type tool.");
    expect([&] { (void)GetHolderOutline(Triangle, forSquares); },
           (converter + u"Convert: Unexpected triangle insert solid definition type.").c_str());
    // The outline of the round insert itself needs no holder, so the error can only come from that
    // of the holder.
    expect([&] { (void)GetCentredInsertHolderOutline(GetRoundInsertOutline(1), forSquares); },
           (converter + u"RoundHolderProfile: Unexpected round insert solid definition type.").c_str());
    expect([&] { (void)GetHolderOutline(Grooves[0], forSquares); },
           (converter + u"Convert: Unexpected groove insert solid definition type.").c_str());
    GrooveInsert unknown = Grooves[0];
    // The first value beyond the known types 0 to 4. The holder for squares is no obstacle to this
    // test: the error names the groove type and not the holder.
    unknown.grooveType = 5;
    expect([&] { (void)GetInsertOutline(unknown, forSquares); },
           u"TypeExtrudedToolCuttingPartDefinitionGetter::BuildGrooveInsertContour: Unexpected groove tool insert "
           u"type.");
}

} // namespace
