/*
 * Turns bodies, solids as well as outlines, into points in the tool's coordinates and faces that
 * name them by number. The constructor adds all faces, pairs their edges and measures the points;
 * nothing changes after that. Sweep places the points at several times and gathers faces and
 * traces of edges along the way. Passes does the reverse and moves a single place through the
 * resting faces. Cut slices the faces at one height and makes convex shapes of closed outlines, or
 * thin walls where an outline is open or can't be divided.
 */
#include <engines/verifier/core/Skin.h>

#include <engines/collision/core/Tree.h>

#include <cadcam/solidmeshes/vxWMException.h>

#include <misc/numbers/JoinedSets.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <set>
#include <utility>

namespace verifier
{
namespace
{

/// Points of a round edge, from its first normal to its last one.
std::vector<ConvexOutline::Direction> Divide(const ConvexOutline::Arc& arc, double tolerance)
{
    const double first = std::atan2(arc.firstNormal.height, arc.firstNormal.radius);
    double angle = std::atan2(arc.lastNormal.height, arc.lastNormal.radius) - first;
    // The arc runs in the direction of growing angles, so a last normal with a smaller angle lies
    // beyond the jump from pi to -pi.
    if (angle < 0)
        angle += 2 * std::numbers::pi;
    // A chord over this angle strays from the arc by just the tolerance. The 0.5 limits it to a
    // third of a circle, however small the radius is. For a sharp corner, the step is larger than
    // the angle, so that it isn't divided.
    const double step = arc.radius > 0 ? 2 * std::acos(std::max(0.5, 1 - tolerance / arc.radius)) : angle + 1;
    // With radius 1 and tolerance 0.01, the step is about 0.283; a quarter circle of 1.571 then
    // takes 6 chords and 7 points.
    const int count = static_cast<int>(std::ceil(angle / step));
    std::vector<ConvexOutline::Direction> points;
    for (int i = 0; i <= count; ++i)
        points.push_back({static_cast<float>(arc.centre.radius + arc.radius * std::cos(first + i * angle / count)),
                          static_cast<float>(arc.centre.height + arc.radius * std::sin(first + i * angle / count))});
    return points;
}

/// Rounding must let nothing through between two triangles: very near to their common edge, both are crossed.
bool Crosses(const Vector& from, const Vector& to, const Skin::Triangle& triangle)
{
    constexpr double slack = 1e-9; // as a part of the triangle's height
    const Vector normal = Cross(triangle[1] - triangle[0], triangle[2] - triangle[0]);
    const double before = Dot(normal, from - triangle[0]);
    const double after = Dot(normal, to - triangle[0]);
    // A point in the plane counts as lying on the positive side. So a way that goes through the
    // plane in two pieces and is divided just there crosses it in exactly one of them. It also
    // keeps the divisor below from being 0, and leaves out triangles without area.
    if ((before < 0) == (after < 0))
        return false;
    const Vector place = from + before / (before - after) * (to - from);
    // The product below is the normal's length times the side's length times the distance from
    // that side. The squared normal is the same with the triangle's height as distance, so slack
    // is a part of this height.
    const double least = -slack * GetSquaredLength(normal);
    for (std::size_t i = 0; i < 3; ++i)
        if (Dot(normal, Cross(triangle[(i + 1) % 3] - triangle[i], place - triangle[i])) < least)
            return false;
    return true;
}

constexpr double WallWidth = 30; ///< in tolerances: thin enough to be harmless, and thick enough to be noticed

std::optional<ConvexOutline> MakeWall(const cadcam::vxTPoint2d<double>& from, const cadcam::vxTPoint2d<double>& to,
                                      double width)
{
    const cadcam::vxTPoint2d<double> way = to - from;
    const double length = std::hypot(way.x, way.y);
    if (length == 0)
        return {};
    // Across the way and half as long as the wall is wide: from (0, 0) to (10, 0) with width 3 it
    // is (0, -1.5), and the wall reaches from -1.5 to 1.5.
    const cadcam::vxTPoint2d<double> aside = width / (2 * length) * cadcam::vxTPoint2d<double>{way.y, -way.x};
    return MakeFlatShape(std::array{from + aside, to + aside, to - aside, from - aside});
}

} // namespace

Skin::Skin(const Bodies& bodies, double tolerance) : m_bodies(bodies)
{
    for (const auto& solid : bodies.solids)
        Add(*solid);
    for (const ConvexOutline& shape : bodies.outlines)
        Add(shape, tolerance);
    // Needs the faces of all bodies, as it looks for those that share two corners.
    FindEdges();
    for (const Vector& point : m_points)
    {
        m_reach = std::max(m_reach, GetLength(point));
        m_box.Extend(point);
    }
}

void Skin::Add(const Solid& solid)
{
    // Faces must name a common corner by the same number, or FindEdges wouldn't find them to be
    // neighbours. The map is made anew for each solid, so solids that touch still count as
    // separate pieces.
    std::map<std::array<float, 3>, std::uint32_t> places; // corners are the same when their coordinates are
    const std::vector<collision::Triangle>& triangles = solid.GetTree().GetTriangles();
    for (std::size_t number = 0; number < triangles.size(); ++number)
    {
        const collision::Triangle& triangle = triangles[number];
        std::array<std::uint32_t, 3> corners{};
        for (std::size_t i = 0; i < 3; ++i)
        {
            const auto& point = triangle[i];
            const auto [place, isNew] =
                places.try_emplace({point.x, point.y, point.z}, static_cast<std::uint32_t>(m_points.size()));
            if (isNew)
                m_points.emplace_back(point);
            corners[i] = place->second;
        }
        m_faces.push_back({corners, solid.GetTree().GetInnerSide(number)});
    }
}

/// Its two sides, and what lies between them when it is thick.
void Skin::Add(const ConvexOutline& shape, double tolerance)
{
    // Points come in pairs, the even ones on one side of the shape and the odd ones on the other.
    // An outline of 4 points gives 8, and for i = 6 next is 0 again.
    const auto first = static_cast<std::uint32_t>(m_points.size());
    for (const ConvexOutline::Arc& arc : shape.arcs)
        for (const auto& [x, z] : Divide(arc, tolerance))
            for (const double depth : {shape.thickness.from, shape.thickness.to})
                m_points.push_back({x, depth, z});
    const auto count = static_cast<std::uint32_t>(m_points.size()) - first;
    for (std::uint32_t i = 0; i < count; i += 2)
    {
        const std::uint32_t next = (i + 2) % count;
        // Each side is a fan around its first point. The first and the last triangle of a fan name
        // this point twice and have no area. As outwards is 0, FindLooks finds all these faces to
        // look aside, so Sweep keeps them at each step.
        m_faces.push_back({{first, first + i, first + next}, 0});
        m_faces.push_back({{first + 1, first + next + 1, first + i + 1}, 0});
        m_faces.push_back({{first + i, first + i + 1, first + next}, 0});
        m_faces.push_back({{first + next, first + i + 1, first + next + 1}, 0});
    }
}

void Skin::FindEdges()
{
    std::vector<Edge> sides;
    for (std::uint32_t face = 0; face < m_faces.size(); ++face)
        for (std::size_t i = 0; i < 3; ++i)
        {
            // Neighbours may run along their common edge in opposite directions; in order of their
            // numbers, the ends are the same for both.
            const auto [least, greatest] = std::minmax(m_faces[face].corners[i], m_faces[face].corners[(i + 1) % 3]);
            if (least != greatest)
                sides.push_back({{least, greatest}, {face, face}});
        }
    // Brings equal edges together, so that one pass is enough to count the faces at each.
    std::ranges::sort(
        sides, {}, [](const Edge& edge) { return std::tuple(edge.ends[0], edge.ends[1], edge.faces[0]); });
    for (auto first = sides.begin(); first != sides.end();)
    {
        const auto last = std::find_if(first, sides.end(), [&](const Edge& edge) { return edge.ends != first->ends; });
        // With one face, or more than two, an edge keeps the same face twice, and Sweep then
        // follows it at each step.
        if (last - first == 2)
            first->faces[1] = (first + 1)->faces[0];
        m_edges.push_back(*first);
        first = last;
    }
}

std::vector<Vector> Skin::Place(const Motion& motion, double time) const
{
    const Vector tip = motion.GetPose(time).tip;
    const std::array<Vector, 3> axes = motion.GetAxes(time);
    std::vector<Vector> placed;
    placed.reserve(m_points.size());
    for (const Vector& point : m_points)
        placed.push_back(tip + point.x * axes[0] + point.y * axes[1] + point.z * axes[2]);
    return placed;
}

/// @param turn the angle by which the faces turn on the way
std::vector<Skin::Look> Skin::FindLooks(const std::vector<Vector>& from, const std::vector<Vector>& to,
                                        double turn) const
{
    std::vector<Look> looks;
    looks.reserve(m_faces.size());
    for (const auto& [corners, outwards] : m_faces)
    {
        const Vector normal =
            outwards * Cross(from[corners[1]] - from[corners[0]], from[corners[2]] - from[corners[0]]);
        bool isAhead = true;
        bool isBack = true;
        for (const std::uint32_t corner : corners)
        {
            const Vector way = to[corner] - from[corner];
            const double ahead = Dot(normal, way);
            // The way must leave the face at an angle whose sine is greater than the turn, as the
            // face itself may turn by that much meanwhile. With a turn of 0.1, a sine of 0.05 is
            // still aside. So is a corner that doesn't move, since both sides of the comparison
            // are 0.
            const double least = (turn + 1e-9) * std::sqrt(GetSquaredLength(normal) * GetSquaredLength(way));
            isAhead &= ahead > least;
            // One corner that goes another way is enough to make the whole face look aside.
            isBack &= ahead < -least;
        }
        looks.push_back(isAhead ? Look::Ahead : isBack ? Look::Back : Look::Aside);
    }
    return looks;
}

/// A face that looks ahead disappears in what comes next, and one that looks back in what was before. Edges between two
/// faces that look the same way leave no trace either.
std::vector<Skin::Triangle> Skin::Sweep(const Motion& motion, double tolerance) const
{
    const double angle = GetLength(motion.GetTurn());
    // The height of an arc over its chord, for the point that is farthest from the tip.
    const double bulge = angle * angle * m_reach / 8; // of a point's way beyond the chord
    // This height shrinks with the square of the number of steps. With an angle of 1, a reach of
    // 80 and a tolerance of 0.1, the bulge is 10 and takes 10 steps. A move without a turn takes
    // one.
    const int count = static_cast<int>(std::ceil(std::max(1.0, std::sqrt(bulge / tolerance))));

    std::vector<Triangle> triangles;
    std::vector<Vector> points = Place(motion, 0);
    std::vector<Look> before(m_faces.size(), Look::Aside);
    // The additional round adds the faces at the end of the way. There, next is the same as
    // points.
    for (int i = 1; i <= count + 1; ++i)
    {
        const std::vector<Vector> next = Place(motion, std::min(1.0, static_cast<double>(i) / count));
        std::vector<Look> looks = FindLooks(points, next, angle / count); // behind the end all look aside
        // In a straight move, faces that look back are thus kept at the start, those that look
        // ahead at the end, and those that look aside at both.
        for (std::size_t face = 0; face < m_faces.size(); ++face)
            if (const auto& [a, b, c] = m_faces[face].corners; looks[face] != Look::Ahead && before[face] != Look::Back)
                triangles.push_back({points[a], points[b], points[c]});
        for (const auto& [ends, faces] : m_edges)
        {
            if (i > count ||
                (faces[0] != faces[1] && looks[faces[0]] == looks[faces[1]] && looks[faces[0]] != Look::Aside))
                continue;
            const auto [a, b] = ends;
            // The edge and its next position span a patch with four corners, which is split along
            // a diagonal.
            triangles.push_back({points[a], points[b], next[b]});
            triangles.push_back({points[a], next[b], next[a]});
        }
        points = next;
        before = std::move(looks);
    }
    return triangles;
}

/// Seen from the bodies, it is the place that moves.
bool Skin::Passes(const Motion& motion, const Vector& place) const
{
    constexpr double LargestTurn = 0.02;
    const auto see = [&](double time)
    {
        const Vector fromTip = place - motion.GetPose(time).tip;
        const std::array<Vector, 3> axes = motion.GetAxes(time);
        return Vector{Dot(fromTip, axes[0]), Dot(fromTip, axes[1]), Dot(fromTip, axes[2])};
    };
    Vector from = see(0);
    // Needed for the start alone: a place that begins outside a solid can get into it only through
    // a face, which the steps below notice.
    if (std::ranges::any_of(m_bodies.solids, [&](const auto& solid) { return solid->IsInside(from); }))
        return true;
    // In the bodies' view, a turn bends the way of the place. Short straight pieces stand for it:
    // a turn of 0.05 gives 1 + 2 = 3 of them.
    const int count = 1 + static_cast<int>(GetLength(motion.GetTurn()) / LargestTurn);
    for (int i = 1; i <= count; ++i)
        if (const Vector to = see(static_cast<double>(i) / count); IsCrossed(std::exchange(from, to), to))
            return true;
    return false;
}

bool Skin::IsCrossed(const Vector& from, const Vector& to) const
{
    // Most of the work is saved when the piece of way stays clear of the box around all points;
    // otherwise each face may have to be tried.
    cadcam::BoundingBox<Vector> way;
    way.Extend(from);
    way.Extend(to);
    return way.Intersects(m_box) &&
           std::ranges::any_of(m_faces,
                               [&](const Face& face)
                               {
                                   const auto& [a, b, c] = face.corners;
                                   return Crosses(from, to, {m_points[a], m_points[b], m_points[c]});
                               });
}

std::vector<ConvexOutline> Skin::Cut(double height, double tolerance) const
{
    // At the very lowest point no corner would be below the height, and nothing would be cut. A
    // quarter of the extent keeps the limits in order for thin bodies: from 0 to 0.04 with
    // tolerance 0.1, the height stays between 0.01 and 0.03.
    const double margin = std::min(tolerance, (m_box.max.y - m_box.min.y) / 4);
    height = std::clamp(height, m_box.min.y + margin, m_box.max.y - margin);
    std::vector<ConvexOutline> shapes;
    for (const Section& section : FindSections(height, tolerance))
    {
        if (!section.isOpen)
            try
            {
                std::vector<cadcam::vx2dContour<double>> outlines;
                for (const Polygon& polygon : section.outlines)
                    outlines.emplace_back(polygon.GetPoints());
                std::ranges::move(MakeConvexShapes(outlines, section.outlines, tolerance), std::back_inserter(shapes));
                // Reached only when the shapes were made; after an exception none of this section
                // have been added, and the walls below take their place.
                continue;
            }
            catch (const vxWMException&)
            {
                // It crosses itself.
            }
        for (const auto& [from, to] : section.lines)
            if (std::optional<ConvexOutline> wall = MakeWall(from, to, WallWidth * tolerance))
                shapes.push_back(std::move(*wall));
    }
    for (ConvexOutline& shape : shapes)
        shape.thickness = {height, height, tolerance};
    return shapes;
}

std::vector<double> Skin::FindLevels(double least) const
{
    std::vector<double> levels;
    for (const Vector& point : m_points)
        levels.push_back(point.y);
    std::ranges::sort(levels);
    // Works on neighbours, hence the sorting. The lowest of a group stays: 1, 1.05 and 3 with
    // least 0.1 become 1 and 3.
    const auto repeated = std::ranges::unique(levels, [&](double a, double b) { return b - a < least; });
    levels.erase(repeated.begin(), repeated.end());
    return levels;
}

std::vector<Skin::Section> Skin::FindSections(double height, double tolerance) const
{
    // On its way around, an outline crosses one edge after the other.
    using Ends = std::array<std::uint32_t, 2>;
    std::map<Ends, std::vector<Ends>> neighbours;
    // Corners of each face are joined, whether it is crossed or not. So two outlines belong to one
    // section even if their piece hangs together only at another height.
    misc::JoinedSets pieces(m_points.size());
    const auto getPlace = [&](const Ends& ends) -> cadcam::vxTPoint2d<double>
    {
        const Vector& a = m_points[ends[0]];
        const Vector& b = m_points[ends[1]];
        // Only edges with one end below the height and the other not below get here, so the
        // divisor isn't 0.
        const Vector place = a + (height - a.y) / (b.y - a.y) * (b - a);
        return {place.x, place.z};
    };
    std::vector<std::array<Ends, 2>> lines;
    for (const auto& [corners, outwards] : m_faces)
    {
        std::vector<Ends> crossed;
        for (std::size_t i = 0; i < 3; ++i)
        {
            const auto [a, b] = std::minmax(corners[i], corners[(i + 1) % 3]);
            pieces.Join(a, b);
            if ((m_points[a].y < height) != (m_points[b].y < height))
                crossed.push_back({a, b});
        }
        // A triangle is crossed at two edges or none, as corners at the height itself count as
        // above it. One that names a corner twice yields the same edge twice and is left out.
        if (crossed.size() == 2 && crossed[0] != crossed[1])
        {
            neighbours[crossed[0]].push_back(crossed[1]);
            neighbours[crossed[1]].push_back(crossed[0]);
            lines.push_back({crossed[0], crossed[1]});
        }
    }

    // Must wait until all faces are joined, since joining may change the number that stands for a
    // piece.
    std::map<std::uint32_t, Section> found;
    for (const auto& [from, to] : lines)
        found[pieces.Find(from[0])].lines.push_back({getPlace(from), getPlace(to)});
    std::set<Ends> passed;
    for (const auto& [start, around] : neighbours)
    {
        std::vector<cadcam::vxTPoint2d<double>> points;
        for (const Ends* edge = &start; edge != nullptr;)
        {
            // Happens at the start of a walk, when an earlier one has been there already. No
            // points are gathered then, and the check for three corners skips the rest.
            if (!passed.insert(*edge).second)
                break;
            const cadcam::vxTPoint2d<double> place = getPlace(*edge);
            const auto isNear = [&](const cadcam::vxTPoint2d<double>& point)
            { return std::hypot(point.x - place.x, point.y - place.y) < tolerance / 10; };
            // Leaves out points that nearly coincide with the one before or, at the end of the
            // round, with the first.
            if (points.empty() || (!isNear(points.back()) && !isNear(points.front())))
                points.push_back(place);
            const std::vector<Ends>& next = neighbours.at(*edge);
            // In a closed outline each edge has one neighbour on either side. One alone means a
            // border of the surface, more than two a branch; Cut then builds walls from the lines.
            if (next.size() != 2)
                found[pieces.Find(start[0])].isOpen = true;
            const auto free = std::ranges::find_if(next, [&](const Ends& ends) { return !passed.contains(ends); });
            edge = free == next.end() ? nullptr : &*free;
        }
        std::vector<cadcam::vxTPoint2d<double>> corners; // without points on straight lines
        for (std::size_t i = 0; i < points.size(); ++i)
        {
            const auto& before = corners.empty() ? points.back() : corners.back();
            const auto way = points[(i + 1) % points.size()] - before;
            const auto toPoint = points[i] - before;
            // Divided by the length of way, the product is the point's distance from the line
            // between its neighbours. With tolerance 0.1, the point (5, 0.005) between (0, 0) and
            // (10, 0) gives 0.05, which isn't above 0.01 * 10, so it is dropped.
            if (std::abs(way.x * toPoint.y - way.y * toPoint.x) > tolerance / 10 * std::hypot(way.x, way.y))
                corners.push_back(points[i]);
        }
        // Too narrow to enclose anything. The section still has its lines.
        if (corners.size() < 3)
            continue;
        // The polygon is closed by repeating its first corner.
        corners.push_back(corners.front());
        found[pieces.Find(start[0])].outlines.emplace_back(corners);
    }
    std::vector<Section> sections;
    for (auto& [piece, section] : found)
        sections.push_back(std::move(section));
    return sections;
}

}
