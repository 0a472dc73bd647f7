#include <cadcam/tools/turning/grooveinsert.h>

#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/making/transforming.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/errors/raising.h>
#include <cadcam/tools/turning/roundedpolygon.h>
#include <cadcam/values/matrices.h>

#include <misc/numbers/fasttrigonometry.h>

#include <cmath>

namespace cadcam
{

namespace
{

using misc::CosDeg;
using misc::SinDeg;
using misc::TanDeg;
using Point = vxTPoint2d<double>;

// All is drawn with the left bottom corner of the insert's body at the origin, and placed at the end.

double GetBodyHeight(const GrooveInsert& insert)
{
    return insert.grooveType == 0 || insert.grooveType == 2 ? insert.A - insert.C : insert.C;
}

/// An outline, drawn piece by piece, counter-clockwise.
class Path
{
public:
    explicit Path(const Point& start) : m_end(start) {}

    void GoTo(const Point& end)
    {
        if (IsSamePlace(m_end, end))
            return;
        m_outline.PushBack(vx2dLine<double>(m_end, end));
        m_end = end;
    }

    /// Goes straight to where the corner begins, and round it to the left.
    /// @param start, end as seen from the centre
    void GoRound(const Point& centre, const Point& start, const Point& end)
    {
        GoTo(centre + start);
        m_outline.PushBack(vx2dArc<double>(centre, m_end, centre + end, false));
        m_end = centre + end;
    }

    [[nodiscard]] const vx2dContour<double>& GetOutline() const { return m_outline; }

private:
    vx2dContour<double> m_outline;
    Point m_end;
};

/// From the right end of the bottom up to where the tooth begins.
Path DrawUpTo(const Point& rightFoot, const GrooveInsert& insert)
{
    Path path({insert.D, 0});
    path.GoTo({insert.D, rightFoot.y});
    path.GoTo(rightFoot);
    return path;
}

/// Two round corners with a level top between them.
/// @param centres of the left and the right corner
/// @param flank from the right centre to where the flank ends
Path DrawLevelTooth(const Point& leftFoot, const Point& rightFoot, double leftCentre, double rightCentre,
                    const Point& flank, const GrooveInsert& insert)
{
    const double centreHeight = insert.A - insert.cornerRadius;
    const Point up = {0, insert.cornerRadius};
    Path tooth = DrawUpTo(rightFoot, insert);
    tooth.GoRound({rightCentre, centreHeight}, flank, up);
    tooth.GoRound({leftCentre, centreHeight}, up, {-flank.x, flank.y});
    tooth.GoTo(leftFoot);
    return tooth;
}

/// A round corner on the left, from which the top falls to a sharp one on the right.
/// @param flank from the centre to where the flank ends
Path DrawSlopingTooth(const Point& leftFoot, const Point& rightFoot, double leftCentre, double rightEnd,
                      const Point& flank, const GrooveInsert& insert)
{
    const Point centre = {leftCentre, insert.A - insert.cornerRadius};
    const Point top = {insert.cornerRadius * SinDeg(insert.E), insert.cornerRadius * CosDeg(insert.E)};
    const Point topStart = centre + top;
    Path tooth = DrawUpTo(rightFoot, insert);
    tooth.GoTo({rightEnd, topStart.y - TanDeg(insert.E) * (rightEnd - topStart.x)});
    tooth.GoRound(centre, top, flank);
    tooth.GoTo(leftFoot);
    return tooth;
}

/// From the right end of the bottom to the left foot of the tooth.
Path DrawTooth(const GrooveInsert& insert)
{
    const auto& [grooveType, r, A, B, C, D, E] = insert;
    const double body = GetBodyHeight(insert);
    const double overhang = (B - D) / 2;
    switch (grooveType)
    {
    case 0:
        return DrawLevelTooth({0, body}, {B, body}, r, B - r, {r, 0}, insert);
    case 1:
    {
        const Point flank = {r * CosDeg(E), r * SinDeg(E)};
        const double rightFoot = D + overhang + flank.x + TanDeg(E) * (A - r + flank.y - body);
        return DrawLevelTooth({D - rightFoot, body}, {rightFoot, body}, -overhang, D + overhang, flank, insert);
    }
    case 2: // stands right on the side of the body, into which a steep top may cut
        return DrawSlopingTooth({D - B, body}, {D, 0}, D - B + r, D, {-r, 0}, insert);
    case 3:
    {
        const double slope = std::atan((A - C) / overhang);
        const Point flank = {r * misc::FastSin(slope), -r * misc::FastCos(slope)};
        return DrawLevelTooth({0, body}, {D, body}, r - overhang, D + overhang - r, flank, insert);
    }
    case 4:
    {
        const double lean = std::atan(overhang / (A - C - r));
        const Point flank = {-r * misc::FastCos(lean), -r * misc::FastSin(lean)};
        return DrawSlopingTooth({0, body}, {D, body}, r - overhang, D + overhang, flank, insert);
    }
    default:
        ThrowAt(u"TypeExtrudedToolCuttingPartDefinitionGetter::BuildGrooveInsertContour",
                u"Unexpected groove tool insert type.");
    }
}

/// From where the insert is drawn to where its cutting corner is at the origin.
Point GetOffset(const GrooveInsert& insert)
{
    const double toothStarts[] = {0, (insert.D - insert.B) / 2, insert.D - insert.B};
    const double toothStart = toothStarts[insert.grooveType > 2 ? 1 : insert.grooveType];
    return {-toothStart - insert.cornerRadius, insert.cornerRadius - insert.A};
}

vxMatrix<double, 3, 3> GetTurning(const vxTurningSolidDefinition& holder)
{
    constexpr std::uint32_t LyingDown = 2;
    return RotationMatrixAroundPoint({}, holder.GetHolderType() == LyingDown ? 90 : 0);
}

std::vector<Point> GetHolderCorners(const vxTurningSolidDefinition& holder)
{
    const auto& [A, B, C, D, E, F, G, H, I] = holder.GetDimensions();
    switch (holder.GetHolderType())
    {
    case 0:
    {
        const double side = (C - D) / 2;
        const double shoulder = -B - side / TanDeg(E);
        return {{0, 0}, {0, -B}, {-side, shoulder}, {-side, -A}, {C - side, -A}, {C - side, shoulder}, {D, -B}, {D, 0}};
    }
    case 1:
        return {{0, 0}, {0, -A}, {C, -A}, {C, -B - (C - D) / TanDeg(E)}, {D, -B}, {D, 0}};
    case 2:
        return {{0, 0}, {B, 0}, {B, D - A}, {B + C, D - A}, {B + C, D}, {0, D}};
    default:
        ThrowAt(u"TypedExtrudedToolHolderSolidDefinitionConverter::Convert",
                u"Unexpected groove insert solid definition type.");
    }
}

} // namespace

vx2dContour<double> GetInsertOutline(const GrooveInsert& insert, const vxTurningSolidDefinition& holder)
{
    Path path = DrawTooth(insert);
    for (const Point& corner : {Point{0, GetBodyHeight(insert)}, {0, 0}, {insert.D, 0}})
        path.GoTo(corner);

    vxMatrix<double, 3, 3> placement = GetTurning(holder);
    const Point offset = TransformPoint(GetOffset(insert), placement);
    placement(0, 2) = offset.x;
    placement(1, 2) = offset.y;
    return TransformContour(path.GetOutline(), placement);
}

vx2dContour<double> GetHolderOutline(const GrooveInsert& insert, const vxTurningSolidDefinition& holder)
{
    const bool isCentred = insert.grooveType != 0 && insert.grooveType != 2;
    const Point topOfBody = {isCentred ? (insert.D - holder.GetDimensions().D) / 2 : 0, GetBodyHeight(insert)};
    const Point offset = TransformPoint(GetOffset(insert) + topOfBody, GetTurning(holder));

    std::vector<Point> corners = GetHolderCorners(holder);
    for (Point& corner : corners)
        corner = corner + offset;
    return MakeRoundedPolygon(corners, 0);
}

} // namespace cadcam
