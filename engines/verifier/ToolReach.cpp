/*
 * Decides by boxes alone whether a cut may be left out. Add gathers all bodies into one box in the
 * tool's coordinates, each widened by the distance at which it matters; MayMeet carries that box
 * along the move and compares it with the room of the stock. All estimates err on the large side:
 * a needless true costs time, whereas a wrong false would lose a cut. Add must have been called
 * for all bodies before the first question.
 */
#include <engines/verifier/ToolReach.h>

#include <algorithm>
#include <cmath>

namespace verifier
{
namespace
{

using Box = cadcam::BoundingBox<Vector>;

/// The room that the stock takes up, or passes while it turns.
Box FindRoom(const Lattice& lattice, const TurningLine& line)
{
    Box room = lattice.GetBox();
    if (!line.Exists())
        return room;
    const Vector foot = line.GetFoot();
    // The two axes across the line, for i of 1 and 2: for axis 2 these are 0 and 1.
    const auto getAxis = [&](std::size_t i)
    { return cadcam::Axes<Vector>[(static_cast<std::size_t>(line.axis) + i) % 3]; };
    const auto getFurthest = [&](auto axis)
    { return std::max(foot.*axis - room.min.*axis, room.max.*axis - foot.*axis); };
    // No corner of the box is further from the line than this. With the foot at 0 and sides from
    // -3 to 1 and from -2 to 4, the furthest are 3 and 4, so the radius is 5 and the room goes
    // from -5 to 5 both ways.
    const double radius = std::hypot(getFurthest(getAxis(1)), getFurthest(getAxis(2)));
    for (const auto axis : {getAxis(1), getAxis(2)})
    {
        room.min.*axis = foot.*axis - radius;
        room.max.*axis = foot.*axis + radius;
    }
    return room;
}

} // namespace

void ToolReach::Add(const Bodies& bodies, double distance)
{
    const auto add = [&](Box box, double margin)
    {
        box.Inflate(margin * Vector{1, 1, 1});
        m_box.Extend(box);
    };
    for (const ConvexOutline& outline : bodies.outlines)
    {
        // Holds just the axis between the two ends; the radius or the thickness is then added in
        // all directions.
        Box axis;
        for (const double height : {outline.bottom, outline.top})
            axis.Extend(outline.axis.foot + height * outline.axis.direction);
        const auto& [from, to, tolerance] = outline.thickness;
        add(axis, std::max({outline.radius, std::abs(from), std::abs(to)}) + distance);
    }
    for (const auto& solid : bodies.solids)
        add(solid->GetBox(), distance);
}

bool ToolReach::MayMeet(const Lattice& lattice, const vxRigidFrame& from, const vxRigidFrame& to,
                        const TurningLine& line) const
{
    if (!m_box.IsInitialized())
        return false;
    const Box room = FindRoom(lattice, line);
    const Vector start = {from.x, from.y, from.z};
    const Vector end = {to.x, to.y, to.z};
    if (room.Intersects({end, end})) // as mostly
        return true;

    // The corners of the tool's box, turned as at the start, relative to the tip.
    const Motion motion(from, to);
    const std::array<Vector, 3> axes = motion.GetAxes(0);
    Box around; // the tip
    double radius = 0;
    for (const double x : {m_box.min.x, m_box.max.x})
        for (const double y : {m_box.min.y, m_box.max.y})
            for (const double z : {m_box.min.z, m_box.max.z})
            {
                around.Extend(x * axes[0] + y * axes[1] + z * axes[2]);
                radius = std::max(radius, GetLength(Vector{x, y, z}));
            }
    // The orientation changes on the way, so the box must hold the tool however it is turned: a
    // cube about the sphere through its furthest corner.
    if (GetLength(motion.GetTurn()) > 0)
        around = {radius * Vector{-1, -1, -1}, radius * Vector{1, 1, 1}};
    // The tip runs straight, so a box around both ends holds all places in between.
    Box passed = {start + around.min, start + around.max};
    passed.Extend(Box{end + around.min, end + around.max});
    return passed.Intersects(room, 2 * Band * lattice.GetCell());
}

}
