/*
 * Draws triangular and four-sided inserts and their holders, in one frame whose origin is the
 * centre of the tip's arc. An insert starts as corners with the tip upwards; Place then moves the
 * arc's centre to the origin, turns the tip into the direction that GetTipDirection picks by
 * holder type, and rounds the corners. A holder's corners are written straight into the final
 * frame and stay sharp. The two switches for one insert therefore belong together: a new tip
 * direction calls for new holder corners under the same type.
 */
#include <cadcam/tools/turning/pointedinserts.h>

#include <cadcam/curves/making/transforming.h>
#include <cadcam/errors/raising.h>
#include <cadcam/tools/turning/roundedpolygon.h>
#include <cadcam/values/matrices.h>
#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>
#include <misc/numbers/fasttrigonometry.h>

#include <numbers>

namespace cadcam
{

namespace
{

using misc::CosDeg;
using misc::SinDeg;
using misc::TanDeg;
using Point = vxTPoint2d<double>;
using Corners = std::vector<Point>;

/// The direction of the tip, counter-clockwise from the x axis.
double GetTipDirection(const TriangleInsert&, const vxTurningSolidDefinition& holder)
{
    // At 150 one side of the 60 degree tip runs along the x axis and the other falls at 60 degrees
    // below it; type 3 tilts both clockwise by F.
    switch (holder.GetHolderType())
    {
    case 0:
    case 8:
        return 150;
    case 1:
    case 2:
        return 90;
    case 3:
        return 150 - holder.GetDimensions().F;
    default:
        ThrowAt(u"TypeExtrudedToolCuttingPartDefinitionGetter::GetStartAngle",
                u"Unexpected triangle insert holder type tool.");
    }
}

double GetTipDirection(const QuadrilateralInsert& insert, const vxTurningSolidDefinition& holder)
{
    // The left side lies along the end of the holder, or leans out from it by one of the holder's angles.
    const double alongHolder = 180 - insert.tipAngle / 2;
    // At alongHolder the side that is on the right with the tip upwards runs along the x axis;
    // taking off an angle tilts the insert clockwise. With a tip angle of 80 and F = 5 the tip
    // points to 135, the right side falls at 5 degrees below the axis and the left one at 85,
    // which is the slope F + tipAngle that GetHolderCorners passes on.
    switch (holder.GetHolderType())
    {
    case 0:
    case 2:
        return alongHolder - holder.GetDimensions().F;
    case 1:
    case 3:
    case 9:
        return alongHolder - holder.GetDimensions().G;
    case 4:
    case 5:
    case 6:
        return 90;
    case 8:
        return alongHolder - holder.GetDimensions().D;
    case 10:
        return 180;
    default:
        ThrowAt(u"TypeExtrudedToolCuttingPartDefinitionGetter::GetRotatedAngle",
                u"Unexpected square insert holder type tool.");
    }
}

/// @param corners with the tip first, at the origin, and upwards
vx2dContour<double> Place(Corners corners, double tipAngle, double tipDirection, double cornerRadius)
{
    const auto turning = RotationMatrixAroundPoint({}, tipDirection - 90);
    // The arc's centre lies this far below the sharp tip, so moving the corners up by it brings
    // the centre to the origin: 2 for a radius of 1 and a tip angle of 60. This has to come before
    // the turning, which is about the origin.
    const Point toArcCentre = {0, cornerRadius / SinDeg(tipAngle / 2)};
    for (Point& corner : corners)
        corner = TransformPoint(corner + toArcCentre, turning);
    return MakeRoundedPolygon(corners, cornerRadius);
}

/// How far it is from the centre of the tip's arc to that of the next one.
double GetStraightPart(const QuadrilateralInsert& insert, double side)
{
    // The arcs at both ends shorten the side by radius / tan(half the angle) each, and the two
    // angles add up to 180, which gives 2 * radius / sin(tipAngle) in all. A side of 10 with
    // radius 1 leaves 8 at 90 degrees and 6 at 30.
    return side - 2 * insert.cornerRadius / SinDeg(insert.tipAngle);
}

/// Up to where the edge of a holder goes with the left side of the insert, before it goes straight down.
/// @param slope clockwise from the x axis
/// @param depth at which an edge ends that leads to the right
Point GetEndOfInsertEdge(double slope, double depth, double side)
{
    // Measured from straight down, positive when the edge leads to the right. Slope 60 and depth
    // 10 give {5.77, -10}.
    const double steepness = 90 - slope;
    if (steepness > Rounding * misc::DegreesPerRadian)
        return {depth * TanDeg(steepness), -depth};
    // An edge that goes straight down or to the left ends with the insert's side instead: slope
    // 100 and side 10 give {-1.74, -9.85}.
    return {side * SinDeg(steepness), -side * CosDeg(steepness)};
}

Corners GetHolderCorners(const TriangleInsert& insert, const vxTurningSolidDefinition& holder)
{
    // What a letter measures depends on the holder type: F is a length in type 0, but an angle in
    // type 3.
    const auto& [A, B, C, D, E, F, G, H, I] = holder.GetDimensions();
    switch (holder.GetHolderType())
    {
    case 0:
        return {{0, 0}, {0, -B}, {D - C, -B}, {D - C, -A}, {D, -A}, {D, -E}, {D - F, 0}};
    case 1:
    {
        // The centres of the three arcs form a smaller triangle, whose inscribed circle has lost
        // one corner radius all round: a diameter of 10 and a radius of 1 give sqrt(3) * 8 =
        // 13.86. The holder follows its left side to the next centre, and D counts from there.
        const double side = std::numbers::sqrt3 * (insert.inscribedCircleDiameter - 2 * insert.cornerRadius);
        const Point next = {-side / 2, -side * std::numbers::sqrt3 / 2};
        const double right = D + next.x;
        return {{0, 0}, next, {next.x, -B}, {right - C, -B}, {right - C, -A}, {right, -A}, {right, -right / TanDeg(E)}};
    }
    case 2:
        return {{0, 0}, {-C / 2, -B}, {-C / 2, -A}, {C / 2, -A}, {C / 2, -B}};
    case 3:
        return {{0, 0}, {0, -B}, {D - C, -B}, {D - C, -A}, {D, -A}, {D, -D / TanDeg(E)}};
    case 8:
        return {{0, 0}, {0, -G}, {D - C, B - A}, {D - C, -A}, {D, -A}, {D, -E}, {D - F, 0}};
    default:
        ThrowAt(u"TypedExtrudedToolHolderSolidDefinitionConverter::Convert",
                u"Unexpected triangle insert solid definition type.");
    }
}

Corners GetHolderCorners(const QuadrilateralInsert& insert, const vxTurningSolidDefinition& holder)
{
    const auto& [A, B, C, D, E, F, G, H, I] = holder.GetDimensions();
    // Lengths between arc centres, not whole sides, since the holder's outline starts at the
    // centre of the tip's arc.
    const double left = GetStraightPart(insert, insert.leftSide);
    const double right = GetStraightPart(insert, insert.rightSide);
    const double sine = SinDeg(insert.tipAngle / 2);
    const double cosine = CosDeg(insert.tipAngle / 2);

    Corners corners = {{0, 0}};
    const auto append = [&](std::initializer_list<Point> more) { corners.insert(corners.end(), more); };
    switch (holder.GetHolderType())
    {
    case 0:
        append({{0, -B}, {D - C, -B}, {D - C, -A}, {D, -A}, {D, -D / TanDeg(E)}});
        break;
    case 1:
        append({{0, -B}, {D - C, -B}, {D - C, -A}, {D, -A}, {D, -E}, {D - F, 0}});
        break;
    case 2:
    {
        // An edge that leads to the right already ends at depth B, so the corner after it is in
        // the same place; MakeRoundedPolygon counts the two as one.
        const Point edge = GetEndOfInsertEdge(F + insert.tipAngle, B, left);
        append({edge, {edge.x, -B}, {D - C, -B}, {D - C, -A}, {D, -A}, {D, -D / TanDeg(E)}});
        break;
    }
    case 3:
    {
        // The top falls to the right at G, just as the insert is tilted: G = 5, D = 25 and F = 5
        // put its end at -1.75.
        const double end = -TanDeg(G) * (D - F);
        const Point edge = GetEndOfInsertEdge(G + insert.tipAngle, B, left);
        append({edge, {edge.x, -B}, {D - C, -B}, {D - C, -A}, {D, -A}, {D, end - E}, {D - F, end}});
        break;
    }
    case 4:
    {
        // Puts the shoulders on lines from the origin that run parallel to the insert's sides: for
        // C = 10 and a tip angle of 90 they are at -5.
        const double shoulder = -C / 2 * cosine / sine;
        append({{-C / 2, shoulder}, {-C / 2, -A}, {C / 2, -A}, {C / 2, shoulder}});
        break;
    }
    case 5:
    {
        // As for type 4, but here the holder's own angle D takes the place of half the tip angle.
        const double shoulder = -C / 2 / TanDeg(D);
        append({{-C / 2, shoulder}, {-C / 2, -A}, {C / 2, -A}, {C / 2, shoulder}});
        break;
    }
    case 6:
    {
        // The tip points up, so the left side ends to the left of the origin, and D counts from
        // there: a tip angle of 60, left = 10 and D = 25 make the holder reach from -5 to 20.
        const double start = -sine * left;
        const double end = start + D;
        append(
            {{start, -cosine * left}, {start, -B}, {end - C, -B}, {end - C, -A}, {end, -A}, {end, -end / TanDeg(E)}});
        break;
    }
    case 8:
    {
        // Here the slope comes from D and the width from C, which counts from the end of the
        // insert's edge.
        const Point edge = GetEndOfInsertEdge(D + insert.tipAngle, B, left);
        const double farSide = edge.x + C;
        const double end = -TanDeg(D) * (farSide - F);
        append({edge, {edge.x, -A}, {farSide, -A}, {farSide, end - E}, {farSide - F, end}});
        break;
    }
    case 9:
        append({{0, D - C - B}, {D - C, -B}, {D - C, -A}, {D, -A}, {D, -E}, {D - F, 0}});
        break;
    case 10:
    {
        // The tip points to the left, so the left side leads down and the right side up, each at
        // half the tip angle from the x axis. A tip angle of 60 and left = 10 give {8.66, -5}.
        const Point next = {cosine * left, -sine * left};
        const double top = sine * left;
        append({next,
                {D + next.x - C, top - B},
                {D + next.x - C, top - A},
                {D + next.x, top - A},
                {D + next.x, top - E},
                {D + cosine * right - F, sine * right},
                {cosine * right, sine * right}});
        break;
    }
    default:
        ThrowAt(u"TypedExtrudedToolHolderSolidDefinitionConverter::ParallelogramHolderProfile",
                u"Unexpected parallelogram insert solid definition type.");
    }
    return corners;
}

} // namespace

vx2dContour<double> GetInsertOutline(const TriangleInsert& insert, const vxTurningSolidDefinition& holder)
{
    // An equilateral triangle is three radii of its inscribed circle high: a diameter of 10 gives
    // a height of 15 and half a side of 8.66.
    const double height = 1.5 * insert.inscribedCircleDiameter;
    const double half = height / std::numbers::sqrt3;
    return Place({{0, 0}, {-half, -height}, {half, -height}}, 60, GetTipDirection(insert, holder), insert.cornerRadius);
}

vx2dContour<double> GetInsertOutline(const QuadrilateralInsert& insert, const vxTurningSolidDefinition& holder)
{
    const double sine = SinDeg(insert.tipAngle / 2);
    const double cosine = CosDeg(insert.tipAngle / 2);
    const Point left = {-sine * insert.leftSide, -cosine * insert.leftSide};
    const Point right = {sine * insert.rightSide, -cosine * insert.rightSide};
    return Place(
        {{0, 0}, left, left + right, right}, insert.tipAngle, GetTipDirection(insert, holder), insert.cornerRadius);
}

vx2dContour<double> GetHolderOutline(const TriangleInsert& insert, const vxTurningSolidDefinition& holder)
{
    return MakeRoundedPolygon(GetHolderCorners(insert, holder), 0);
}

vx2dContour<double> GetHolderOutline(const QuadrilateralInsert& insert, const vxTurningSolidDefinition& holder)
{
    return MakeRoundedPolygon(GetHolderCorners(insert, holder), 0);
}

} // namespace cadcam
