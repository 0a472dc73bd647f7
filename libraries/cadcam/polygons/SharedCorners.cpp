/*
 * Snaps outlines to a common set of corners. The constructor thins the given corners so that those
 * kept lie further apart than the tolerance, and puts them into a box tree. Connect then moves
 * each point of an outline to a kept corner and threads its edges through the kept corners that
 * lie close to them. The tree only narrows the search; exact distances decide.
 */
#include <cadcam/polygons/SharedCorners.h>

#include <cadcam/curves/measuring/vxMinSquaredDistance.h>

#include <algorithm>
#include <utility>

namespace cadcam
{
namespace
{

using Point = SharedCorners::Point;

BoxTree MakeTree(std::span<const Point> points)
{
    std::vector<BoxTree::Box> boxes;
    boxes.reserve(points.size());
    for (const Point& point : points)
        boxes.push_back({point, point});
    return BoxTree(boxes);
}

// The box reaches further at its corners than the distance does, so whoever searches with it still
// has to measure.
BoxTree::Box GetBoxAround(const Point& start, const Point& end, double distance)
{
    BoxTree::Box box{start, start};
    box.Extend(end);
    box.Inflate({distance, distance});
    return box;
}

/// Goes back instead of there and back.
void Append(std::vector<Point>& outline, const Point& point)
{
    if (outline.size() > 1 && outline[outline.size() - 2] == point)
        outline.pop_back();
    else if (outline.empty() || outline.back() != point)
        outline.push_back(point);
}

} // namespace

SharedCorners::SharedCorners(std::span<const Point> corners, double tolerance) : m_tolerance(tolerance)
{
    const BoxTree tree = MakeTree(corners);
    // Starts out all false, so a corner finds neither itself nor later ones, only those already
    // kept.
    std::vector<bool> isKept(corners.size());
    for (std::size_t index = 0; index < corners.size(); ++index)
    {
        const Point& corner = corners[index];
        const auto takesItsPlace = [&](std::size_t other)
        { return isKept[other] && GetSquaredLength(corners[other] - corner) <= tolerance * tolerance; };
        // Only kept corners push others out. With a tolerance of 1 and corners at 0, 0.8 and 1.6
        // on a line, 0.8 gives way to 0, but 1.6 stays, as 0.8 is no longer there to take its
        // place.
        isKept[index] = std::ranges::none_of(tree.Find(GetBoxAround(corner, corner, tolerance)), takesItsPlace);
        if (isKept[index])
            m_corners.push_back(corner);
    }
    // Built anew, because the indexes found must fit m_corners and not the longer list of all
    // corners.
    m_tree = MakeTree(m_corners);
}

std::vector<Point> SharedCorners::Connect(const std::vector<Point>& outline) const
{
    std::vector<Point> connected;
    Point last;
    for (const Point& point : outline)
    {
        const Point next = GetShared(point);
        // Searches along the edge between the moved ends, as that is the edge the result will
        // have.
        if (!connected.empty())
            for (const Point& corner : GetCornersBetween(last, next))
                Append(connected, corner);
        Append(connected, next);
        last = next;
    }
    // A closed outline repeats its first point, so even a triangle has four.
    return connected.size() > 3 ? connected : std::vector<Point>();
}

// A kept corner gives itself back, since no other kept one lies within the tolerance. A point far
// from all of them stays as it is.
Point SharedCorners::GetShared(const Point& corner) const
{
    for (const std::size_t index : m_tree.Find(GetBoxAround(corner, corner, m_tolerance)))
        if (GetSquaredLength(m_corners[index] - corner) <= m_tolerance * m_tolerance)
            return m_corners[index];
    return corner;
}

std::vector<Point> SharedCorners::GetCornersBetween(const Point& start, const Point& end) const
{
    std::vector<std::pair<double, Point>> between;
    for (const std::size_t index : m_tree.Find(GetBoxAround(start, end, m_tolerance)))
    {
        const Point& corner = m_corners[index];
        const auto nearest = vxMinSquaredDistance::Calculate(corner, start, end);
        // The strict bounds leave out the ends of the edge, which Connect appends itself.
        if (nearest.parameter > 0 && nearest.parameter < 1 && nearest.squaredDistance <= m_tolerance * m_tolerance)
            between.emplace_back(nearest.parameter, corner);
    }
    // The tree doesn't find corners in the order of the edge; without sorting, the outline would
    // run to and fro along it.
    std::ranges::sort(between, {}, &std::pair<double, Point>::first);

    std::vector<Point> corners;
    for (const auto& [parameter, corner] : between)
        corners.push_back(corner);
    return corners;
}

} // namespace cadcam
