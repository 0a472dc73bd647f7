/*
 * Turns outlines and polygons into convex bodies, bounded by lines and arcs that face outwards.
 * Curves first become pieces that run counter-clockwise, with the body on their left. Half
 * outlines about an axis are split at hollow corners; Builder makes a body of each part that has
 * some height, and fillers bridge the joints. A single closed outline stays whole when it is
 * convex; otherwise triangles are joined to convex areas that overlap. Sharp corners become arcs
 * of radius 0.
 */
#include <engines/verifier/core/ConvexOutline.h>

#include <cadcam/curves/making/flattening.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/errors/raising.h>
#include <cadcam/polygons/orienting.h>
#include <cadcam/solidmeshes/triangulating.h>

#include <limits>
#include <numbers>
#include <optional>
#include <set>

namespace verifier
{
namespace
{

using Point = cadcam::vxTPoint2d<double>;

// Lengths, coordinates and angles in radians below this count as nothing.
constexpr double Tiny = 1e-9;
constexpr double Smooth = 1e-6; ///< the sine of a bend that doesn't count

struct Arc
{
    Point centre;
    double radius;
};

/// A line or a convex arc, with the directions in which it faces.
struct Piece
{
    // In half outlines, x is the distance from the axis and y the height. Normals have length 1: a
    // line has the same at both ends, while those of an arc point away from its centre.
    Point start;
    Point end;
    Point startNormal;
    Point endNormal;
    std::optional<Arc> arc;
};

double Turn(const Point& a, const Point& b)
{
    // For directions of length 1, this is the sine of the angle from a to b, above 0 when it turns
    // counter-clockwise. It is near 0 for opposite directions too, which is why some callers also
    // look at the scalar product.
    return a.x * b.y - a.y * b.x;
}

ConvexOutline::Direction ToDirection(const Point& point)
{
    return {static_cast<float>(point.x), static_cast<float>(point.y)};
}

void AppendLine(std::vector<Piece>& pieces, const Point& start, const Point& end)
{
    const Point way = end - start;
    const double length = std::hypot(way.x, way.y);
    if (length < Tiny)
        return;
    // It points to the right of the way: from (0, 0) to (2, 0) it is (0, -1), out of the body.
    const Point normal = {way.y / length, -way.x / length};
    pieces.push_back({start, end, normal, normal, {}});
}

/// Bulges outwards when it runs counter-clockwise; else lines take its place.
void AppendArc(std::vector<Piece>& pieces, const cadcam::vx2dArc<double>& arc, double tolerance)
{
    const double sweep = arc.GetSweepAngle() * std::numbers::pi / 180;
    const double start = arc.GetStartAngle() * std::numbers::pi / 180;
    const double radius = arc.GetRadius();
    if (radius < Tiny || std::abs(sweep) < Tiny)
        return;
    // Convex arcs are cut into quarters at most, with a little to spare so that rounding doesn't
    // halve an exact one. For hollow arcs, a chord over the angle s is off by radius * (1 - cos(s
    // / 2)), solved here for s: radius 10 and tolerance 0.1 give 16.2 degrees, so 6 chords for a
    // quarter. The 0.5 limits s to 120 degrees.
    const double largestStep =
        sweep > 0 ? std::numbers::pi / 2 + Tiny : 2 * std::acos(std::max(0.5, 1 - tolerance / radius));
    const int count = static_cast<int>(std::ceil(std::abs(sweep) / largestStep));

    const auto getNormal = [&](int i)
    { return Point{std::cos(start + sweep * i / count), std::sin(start + sweep * i / count)}; };
    Point from = arc.GetStartPoint();
    for (int i = 1; i <= count; ++i)
    {
        const Point normal = getNormal(i);
        // The given end point keeps the pieces joined, whatever rounding the angles bring.
        const Point to = i == count ? arc.GetEndPoint() : arc.GetCenter() + radius * normal;
        if (sweep > 0)
            pieces.push_back({from, to, getNormal(i - 1), normal, Arc{arc.GetCenter(), radius}});
        else
            AppendLine(pieces, from, to);
        from = to;
    }
}

std::vector<Piece> GetPieces(const cadcam::vx2dGeometry<double>& outline, double tolerance)
{
    std::vector<Piece> pieces;
    const cadcam::vx2dContour<double> flat = cadcam::vx2dContourUtils::FlattenContour(outline);
    for (const auto& element : flat.GetElements())
        cadcam::VisitGeometry(
            std::as_const(*element),
            [&](const cadcam::vx2dLine<double>& line) { AppendLine(pieces, line.GetStartPoint(), line.GetEndPoint()); },
            [&](const cadcam::vx2dArc<double>& arc) { AppendArc(pieces, arc, tolerance); });
    return pieces;
}

/// What runs along the axis bounds nothing.
std::vector<Piece> GetHalfPieces(const cadcam::vx2dGeometry<double>& outline, double tolerance)
{
    std::vector<Piece> pieces = GetPieces(outline, tolerance);
    std::erase_if(pieces, [](const Piece& piece) { return !piece.arc && piece.start.x < Tiny && piece.end.x < Tiny; });
    return pieces;
}

// Walks up a half outline once; it needs at least one piece. A cylinder from (0, 0) by (5, 0) and
// (5, 9) to (0, 9) gives three lines and two corners. Its upright line alone would give the same,
// as AddEnd supplies both flat ends.
class Builder
{
public:
    /// @param pieces joined without hollow corners
    explicit Builder(std::span<const Piece> pieces)
    {
        const Piece& first = pieces.front();
        const Piece& last = pieces.back();
        m_outline.bottom = first.start.y;
        m_outline.top = last.end.y;

        AddEnd(first, first.start, first.startNormal, {0, -1});
        Point normal = {0, -1};
        for (const Piece& piece : pieces)
        {
            AddCorner(piece.start, normal, piece.startNormal);
            Add(piece);
            normal = piece.endNormal;
        }
        AddCorner(last.end, normal, {0, 1});
        AddEnd(last, last.end, last.endNormal, {0, 1});

        const auto isUpwards = [](const ConvexOutline::Direction& normal)
        { return normal.radius == 0 && normal.height == 1; };
        // Holds for a level top with a sharp rim. It looks at the last line and the last arc, so
        // the top end has to be added after all else.
        m_outline.hasFlatTop = !m_outline.lines.empty() && isUpwards(m_outline.lines.back().normal) &&
                               !m_outline.arcs.empty() && m_outline.arcs.back().radius == 0 &&
                               isUpwards(m_outline.arcs.back().lastNormal);
    }

    [[nodiscard]] ConvexOutline Take() { return std::move(m_outline); }

private:
    void AddLine(const Point& point, const Point& normal)
    {
        // How far the line is from the origin along its normal. Places whose own product with the
        // normal is larger lie outside.
        const double offset = normal.x * point.x + normal.y * point.y;
        m_outline.lines.push_back({ToDirection(normal), static_cast<float>(offset)});
    }

    /// The flat end that closes the body, unless the outline has a level line there or lies on the axis.
    void AddEnd(const Piece& piece, const Point& point, const Point& normal, const Point& endNormal)
    {
        // An arc that ends level still needs the line, as it bounds nothing beyond its end; a
        // level line already closes the body.
        if (point.x > Tiny && (piece.arc || std::abs(Turn(normal, endNormal)) > Smooth))
            AddLine(point, endNormal);
    }

    void AddCorner(const Point& point, const Point& before, const Point& after)
    {
        // An arc of radius 0 covers the directions between both normals, in which the corner is
        // the nearest point. Smooth and hollow joints get none.
        if (Turn(before, after) > Smooth)
            m_outline.arcs.push_back({ToDirection(point), 0, ToDirection(before), ToDirection(after)});
    }

    void Add(const Piece& piece)
    {
        m_outline.radius = std::max({m_outline.radius, piece.start.x, piece.end.x});
        if (!piece.arc)
        {
            AddLine(piece.start, piece.startNormal);
            return;
        }
        // An arc that faces down at its start and up at its end is widest in between: about x = 2
        // with radius 1, from -45 to 45 degrees, the ends are at 2.71 but the widest place is at
        // 3.
        if (piece.startNormal.y < 0 && piece.endNormal.y > 0)
            m_outline.radius = std::max(m_outline.radius, piece.arc->centre.x + piece.arc->radius);
        m_outline.arcs.push_back({ToDirection(piece.arc->centre),
                                  static_cast<float>(piece.arc->radius),
                                  ToDirection(piece.startNormal),
                                  ToDirection(piece.endNormal)});
    }

    ConvexOutline m_outline;
};

/// A closed outline that is convex.
/// @param smooth the sine of a bend that needs no corner
ConvexOutline MakeShape(std::span<const Piece> pieces, double smooth = Smooth)
{
    ConvexOutline shape;
    shape.bottom = std::numeric_limits<double>::max();
    shape.top = -shape.bottom;
    const auto extend = [&](const Point& point, double margin)
    {
        shape.bottom = std::min(shape.bottom, point.y - margin);
        shape.top = std::max(shape.top, point.y + margin);
        shape.radius = std::max(shape.radius, std::abs(point.x) + margin);
    };
    // As the outline is closed, the first corner lies between the last piece and the first.
    Point normal = pieces.back().endNormal;
    for (const Piece& piece : pieces)
    {
        // After half a turn the sine is about 0 and would pass for smooth, hence the scalar
        // product.
        const bool isSharp = normal.x * piece.startNormal.x + normal.y * piece.startNormal.y < 0;
        if (isSharp || Turn(normal, piece.startNormal) > smooth)
            shape.arcs.push_back({ToDirection(piece.start), 0, ToDirection(normal), ToDirection(piece.startNormal)});
        if (piece.arc)
            shape.arcs.push_back({ToDirection(piece.arc->centre),
                                  static_cast<float>(piece.arc->radius),
                                  ToDirection(piece.startNormal),
                                  ToDirection(piece.endNormal)});
        else
            shape.lines.push_back(
                {ToDirection(piece.startNormal),
                 static_cast<float>(piece.startNormal.x * piece.start.x + piece.startNormal.y * piece.start.y)});
        extend(piece.start, 0);
        // This takes the whole circle, even where the arc doesn't reach that far, so the bounds
        // may be wider than the shape but not narrower.
        if (piece.arc)
            extend(piece.arc->centre, piece.arc->radius);
        normal = piece.endNormal;
    }
    return shape;
}

/// Of an area with straight sides.
std::vector<Piece> GetSides(std::span<const Point> corners)
{
    std::vector<Piece> pieces;
    for (std::size_t i = 0; i < corners.size(); ++i)
        AppendLine(pieces, corners[i], corners[(i + 1) % corners.size()]);
    return pieces;
}

/// How wide the pieces are at a height between their ends.
double GetRadius(std::span<const Piece> pieces, double height)
{
    double radius = 0;
    for (const Piece& piece : pieces)
    {
        if (height < piece.start.y - Tiny || height > piece.end.y + Tiny)
            continue;
        if (piece.arc)
        {
            const double rise = height - piece.arc->centre.y;
            // Radius 5 at a rise of 3 leaves 16, so 4 beside the centre. At the very ends of an
            // arc, rounding can make this negative, hence the limit below.
            const double squared = piece.arc->radius * piece.arc->radius - rise * rise;
            radius = std::max(radius, piece.arc->centre.x + std::sqrt(std::max(0.0, squared)));
        }
        else if (piece.end.y - piece.start.y > Tiny)
        {
            const double part = (height - piece.start.y) / (piece.end.y - piece.start.y);
            radius = std::max(radius, piece.start.x + part * (piece.end.x - piece.start.x));
        }
    }
    return radius;
}

double GetMiddle(std::span<const Piece> pieces)
{
    return (pieces.front().start.y + pieces.back().end.y) / 2;
}

/// A cylinder inside both neighbours. Without it, places at the joint would seem to lie just below a surface.
std::optional<ConvexOutline> MakeFiller(std::span<const Piece> below, std::span<const Piece> above)
{
    const double bottom = GetMiddle(below);
    const double top = GetMiddle(above);
    // With radius 3 from 0 to 10 below and radius 5 from 10 to 20 above, the filler goes from 5 to
    // 15 with radius 3. Between two heights, a convex body is at least as wide as at the narrower
    // of them, so the middles and the joint are enough to look at.
    const double radius = std::min({GetRadius(below, bottom), below.back().end.x, GetRadius(above, top)});
    if (radius < Tiny || top - bottom < Tiny)
        return {};
    std::vector<Piece> cylinder;
    AppendLine(cylinder, {0, bottom}, {radius, bottom});
    AppendLine(cylinder, {radius, bottom}, {radius, top});
    AppendLine(cylinder, {radius, top}, {0, top});
    return Builder(cylinder).Take();
}

/// Neither hollow itself nor together with the way from the axis to it and back.
bool CanStandTogether(const Piece& piece, const Piece& next)
{
    const Point& before = piece.endNormal;
    const Point& after = next.startNormal;
    const bool turnsBack = before.x * after.x + before.y * after.y < 0; // where one ends level and the other begins so
    // If one piece ends facing up and the next begins facing down, the sine is 0, which would pass
    // for straight. So when the direction turns back, the bend must be clearly convex.
    return Turn(before, after) > (turnsBack ? Smooth : -Smooth);
}

using ShapeCorners = std::vector<std::uint32_t>; ///< of a convex area, counter-clockwise

/// Adds a triangle that has a side in common with the area, if it stays convex.
bool AddTriangle(ShapeCorners& corners, const std::array<std::uint32_t, 3>& triangle, const std::vector<Point>& points)
{
    const auto isConvex = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c)
    {
        const Point way = points[b] - points[a];
        const Point next = points[c] - points[b];
        // Scaling by both lengths makes this a bound on the sine; corners in a straight line pass.
        return Turn(way, next) > -Smooth * std::hypot(way.x, way.y) * std::hypot(next.x, next.y);
    };
    const std::size_t count = corners.size();
    for (std::size_t i = 0; i < count; ++i)
        for (std::size_t side = 0; side < 3; ++side)
        {
            const std::uint32_t start = corners[i];
            const std::uint32_t end = corners[(i + 1) % count];
            // Both run counter-clockwise, so a common side has opposite directions in them. Area
            // 0, 1, 2 and triangle 2, 1, 3 share the side from 1 to 2 and become 0, 1, 3, 2.
            if (triangle[side] != end || triangle[(side + 1) % 3] != start)
                continue;
            const std::uint32_t corner = triangle[(side + 2) % 3];
            if (!isConvex(corners[(i + count - 1) % count], start, corner) ||
                !isConvex(corner, end, corners[(i + 2) % count]))
                return false;
            corners.insert(corners.begin() + static_cast<std::ptrdiff_t>(i) + 1, corner);
            return true;
        }
    return false;
}

/// Every shape takes its time in each cut. Round corners come as fans of triangles, one after the other.
std::vector<ShapeCorners> JoinTriangles(const cadcam::PlaneArea& area)
{
    std::vector<ShapeCorners> joined;
    for (const auto& triangle : area.triangles)
        if (joined.empty() || !AddTriangle(joined.back(), triangle, area.points))
            joined.emplace_back(triangle.begin(), triangle.end());
    return joined;
}

} // namespace

bool IsHollow(const cadcam::vx2dGeometry<double>& outline, double tolerance)
{
    const std::vector<Piece> pieces = GetHalfPieces(outline, tolerance);
    // Half outlines run upwards, so a piece that goes down has the body on its far side and air
    // towards the axis.
    return std::ranges::any_of(pieces, [](const Piece& piece) { return piece.end.y < piece.start.y - Tiny; });
}

std::vector<ConvexOutline> MakeConvexOutlines(const cadcam::vx2dGeometry<double>& outline, double tolerance)
{
    const std::vector<Piece> pieces = GetHalfPieces(outline, tolerance);

    std::vector<ConvexOutline> bodies;
    std::span<const Piece> below;
    for (auto first = pieces.begin(); first != pieces.end();)
    {
        auto last = first;
        while (last + 1 != pieces.end() && CanStandTogether(*last, *(last + 1)))
            ++last;
        const std::span<const Piece> body(first, ++last);
        // Level pieces alone enclose nothing. They leave below as it was, so the next filler
        // starts from the last body that has some height.
        if (body.back().end.y - body.front().start.y > Tiny)
        {
            if (!below.empty())
                if (auto filler = MakeFiller(below, body))
                    bodies.push_back(std::move(*filler));
            bodies.push_back(Builder(body).Take());
            below = body;
        }
        first = last;
    }
    return bodies;
}

std::vector<ConvexOutline> MakeConvexShapes(std::span<const cadcam::vx2dContour<double>> outlines,
                                            std::span<const cadcam::vx2dPolyLine<double>> polygons, double overlap)
{
    if (outlines.size() == 1)
    {
        cadcam::vx2dContour<double> outline(outlines.front());
        cadcam::Orient(outline, false);
        const std::vector<Piece> pieces = GetPieces(outline, overlap);
        bool isConvex = !pieces.empty();
        for (std::size_t i = 0; i < pieces.size(); ++i)
            isConvex &= CanStandTogether(pieces[i], pieces[(i + 1) % pieces.size()]);
        if (isConvex)
            return {MakeShape(pieces)};
    }

    const cadcam::PlaneArea area = cadcam::TriangulatePolygons(polygons);
    const std::set<std::array<std::uint32_t, 2>> rim(area.edges.begin(), area.edges.end());
    std::vector<ConvexOutline> shapes;
    for (const ShapeCorners& corners : JoinTriangles(area))
    {
        std::vector<Piece> pieces;
        std::vector<bool> isRim;
        for (std::size_t i = 0; i < corners.size(); ++i)
        {
            const std::uint32_t start = corners[i];
            const std::uint32_t end = corners[(i + 1) % corners.size()];
            AppendLine(pieces, area.points[start], area.points[end]);
            // A side that is too short adds no piece, and then resize adds no flag either, so both
            // lists stay in step.
            isRim.resize(pieces.size(), rim.contains({start, end}));
        }
        if (pieces.size() < 3)
            continue;
        ConvexOutline& shape = shapes.emplace_back(MakeShape(pieces));
        // All pieces are lines here, so line i of the shape belongs to piece i. Inner sides move
        // outwards to make neighbours overlap, which leaves no seam between them; the rim stays
        // where it is.
        for (std::size_t i = 0; i < pieces.size(); ++i)
            if (!isRim[i])
                shape.lines[i].offset += static_cast<float>(overlap);
    }
    return shapes;
}

// Corners must go counter-clockwise around a convex area. Sides without length are dropped, and
// with fewer than three left there is no shape.
std::optional<ConvexOutline> MakeFlatShape(std::span<const cadcam::vxTPoint2d<double>> corners)
{
    const std::vector<Piece> pieces = GetSides(corners);
    return pieces.size() < 3 ? std::nullopt : std::optional(MakeShape(pieces));
}

std::optional<ConvexOutline> MakeHalfShape(std::span<const cadcam::vxTPoint2d<double>> corners)
{
    const std::vector<Piece> pieces = GetSides(corners);
    if (pieces.size() < 3)
        return {};
    constexpr double smooth = 0.05; // nearer than two cells, leaving the corner out is wrong by less than a thousandth
    ConvexOutline shape = MakeShape(pieces, smooth);
    // A side that faces down at y = 0 has offset 0 and goes, which leaves the shape open towards
    // that line; one at y = 3 has offset -3 and stays.
    std::erase_if(shape.lines,
                  [](const ConvexOutline::Line& line) { return line.normal.height < -0.9999F && line.offset > -Tiny; });
    return shape;
}

}
