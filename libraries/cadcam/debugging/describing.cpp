/*
 * Turns curves and meshes into one line of text. The Describe functions choose the wording by the
 * kind of curve, and the ToText overloads write the parts, from numbers up to lists. Elements of a
 * contour go back through Describe, so that nested curves are written by the same rules.
 */
#include <cadcam/debugging/describing.h>

#include <cadcam/curves/visitgeometry.h>

#include <array>
#include <charconv>

namespace cadcam
{
namespace
{

template <class T>
    requires std::is_arithmetic_v<T>
std::string ToText(T number)
{
    // Without a format, to_chars writes the shortest text that reads back as the same number,
    // whatever the locale: 0.1f becomes 0.1 and 1.0 becomes 1. No float or double needs more than
    // 24 characters that way.
    std::array<char, 32> text{};
    return {text.data(), std::to_chars(text.data(), text.data() + text.size(), number).ptr};
}
template <class T>
std::string ToText(const vxTPoint2d<T>& point)
{
    return "(" + ToText(point.x) + ", " + ToText(point.y) + ")";
}
template <class T>
std::string ToText(const vxTPoint3d<T>& point)
{
    return "(" + ToText(point.x) + ", " + ToText(point.y) + ", " + ToText(point.z) + ")";
}
template <class T>
std::string ToText(const MeshTriangle<T>& triangle)
{
    const auto& [a, b, c] = triangle.points;
    return ToText(a) + "-" + ToText(b) + "-" + ToText(c) + " facing " + ToText(triangle.normal);
}
template <class T>
std::string ToText(const misc::vxAutoPointer<vx2dGeometry<T>>& element)
{
    // A null element is written out rather than followed, so that a damaged contour can still be
    // described.
    return element ? Describe(*element) : "null";
}

// The overloads for the items have to stand above this one. Numbers have no associated namespace,
// and the lookup by argument doesn't reach into the unnamed namespace for the other types.
template <class Item>
std::string ToText(const std::vector<Item>& items)
{
    constexpr std::size_t MostItems = 50;
    std::string text = "{";
    for (std::size_t index = 0; index < items.size(); ++index)
    {
        // Of 60 items the first 50 are written, followed by ", and 10 more}". A list within a list
        // has a limit of its own.
        if (index == MostItems)
            return text + ", and " + ToText(items.size() - index) + " more}";
        text += (index == 0 ? "" : ", ") + ToText(items[index]);
    }
    return text + "}";
}

template <class Curve>
std::string GetWay(const Curve& curve)
{
    return ToText(curve.GetStartPoint()) + " to " + ToText(curve.GetEndPoint());
}

} // namespace

template <class T>
std::string Describe(const vx2dGeometry<T>& curve)
{
    return VisitGeometry(
        curve,
        [](const vx2dPoint<T>& point) { return "point " + ToText(point.GetPoint()); },
        [](const vx2dLine<T>& line) { return "line " + GetWay(line); },
        [](const vx2dArc<T>& arc)
        {
            // The sweep and the start angle are needed, as the ends and the centre alone leave
            // open which way round the arc goes.
            return "arc " + GetWay(arc) + " about " + ToText(arc.GetCenter()) + " with radius " +
                   ToText(arc.GetRadius()) + ", " + ToText(arc.GetSweepAngle()) + " degrees from " +
                   ToText(arc.GetStartAngle());
        },
        [](const vx2dPolyLine<T>& polyLine) { return "polyline " + ToText(polyLine.GetPoints()); },
        [](const vx2dContour<T>& contour) { return "contour " + ToText(contour.GetElements()); });
}

template <class T>
std::string Describe(const vx3dGeometry<T>& curve)
{
    return VisitGeometry(
        curve,
        [](const vx3dPoint<T>& point) { return "point " + ToText(point.GetStartPoint()); },
        [](const vx3dLine<T>& line) { return "line " + GetWay(line); },
        [](const vx3dArc<T>& arc)
        {
            return "arc " + GetWay(arc) + ", " + ToText(arc.GetSweepAngle()) + " degrees, length " +
                   ToText(arc.GetLength());
        },
        [](const vx3dPolyLine<T>& polyLine) { return "polyline " + ToText(polyLine.GetPoints()); });
}

template <class T>
std::string Describe(const vxContainerMeshDefines<T>& mesh)
{
    // The counts come first because the lists may be cut short. Normals are only counted here;
    // each triangle shows its own.
    return "mesh of " + ToText(mesh.GetPoints().size()) + " points " + ToText(mesh.GetPoints()) + " and " +
           ToText(mesh.GetTriangles().size()) + " triangles " + ToText(mesh.GetTriangles()) + ", " +
           ToText(mesh.GetNormals().size()) + " normals, precision " + ToText(mesh.GetPrecision());
}

// The templates are defined in this source file, so other files can link only against the types
// instantiated here. A new number type needs its three lines.
template std::string Describe(const vx2dGeometry<float>&);
template std::string Describe(const vx2dGeometry<double>&);
template std::string Describe(const vx3dGeometry<float>&);
template std::string Describe(const vx3dGeometry<double>&);
template std::string Describe(const vxContainerMeshDefines<float>&);
template std::string Describe(const vxContainerMeshDefines<double>&);

} // namespace cadcam
