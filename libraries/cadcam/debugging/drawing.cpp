/*
 * Writes geometry to files for viewing: meshes as STL, curves as SVG. A Drawing collects the
 * strokes and the dots of its curves in two streams and widens a box around them; GetText then
 * puts a frame of that size about both, and Save writes the result. Curves are flattened first, so
 * that lines and arcs are all that has to be drawn.
 */
#include <cadcam/debugging/drawing.h>

#include <cadcam/curves/making/flattening.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/stl/vxTSTLTranslator.h>

#include <misc/files/vxReplacingOutputStream.h>

#include <algorithm>
#include <iomanip>
#include <limits>
#include <locale>
#include <sstream>

namespace cadcam
{
namespace
{

using Curve = vx2dGeometry<double>;
using Point = vxTPoint2d<double>;

std::ostream& operator<<(std::ostream& out, const Point& point)
{
    return out << point.x << ' ' << point.y;
}

/// The picture has the coordinates of the geometry, turned upright by a transform; only the width of its strokes is in
/// pixels.
class Drawing
{
public:
    Drawing()
    {
        // SVG needs a point as decimal separator, whatever the global locale. The copies of the
        // format below take over the locale and the precision as well, so this has to come before
        // them.
        m_lines.imbue(std::locale::classic());
        m_lines << std::setprecision(std::numeric_limits<double>::max_digits10);
        m_dots.copyfmt(m_lines);
    }

    void Add(const Curve& curve)
    {
        // An empty contour has no start point to mark and must not touch the box, hence the return
        // before both.
        const vx2dContour<double> flat = vx2dContourUtils::FlattenContour(curve);
        if (flat.GetElements().empty())
            return;
        m_box.Extend(curve.GetBoundingBox());
        for (const auto& element : flat.GetElements())
        {
            m_lines << "<path d=\"M" << element->GetStartPoint();
            // An element of another kind, such as a point, adds no stroke but still gets its dots.
            VisitGeometry(
                *element,
                [this](const vx2dLine<double>& line) { m_lines << "L" << line.GetEndPoint(); },
                [this](const vx2dArc<double>& arc) { AddHalves(arc); },
                [](const Curve&) {});
            m_lines << "\"/>\n";
            AddDot(element->GetStartPoint(), "black");
            AddDot(element->GetEndPoint(), "black");
        }
        AddDot(flat.GetStartPoint(), "red");
    }

    [[nodiscard]] std::string GetText() const
    {
        std::ostringstream text;
        text.copyfmt(m_lines);
        // Without any curve the frame is a unit square.
        const vx2dBoundingBox<double> box = m_box.IsInitialized() ? m_box : vx2dBoundingBox<double>{{0, 0}, {1, 1}};
        // A single point has no size; the smallest normal number keeps the margin above zero.
        const double size = std::max({box.GetSizeX(), box.GetSizeY(), std::numeric_limits<double>::min()});
        const double margin = size / 20;
        // The group is flipped, so y runs from -max to -min in the view box. A box from (0, 0) to
        // (100, 40) has a margin of 5 and gives "-5 -45 110 50". The dots follow the lines and so
        // lie on top.
        text
            << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"1000\" height=\"1000\" viewBox=\""
            << box.min.x - margin << ' ' << -box.max.y - margin << ' ' << box.GetSizeX() + 2 * margin << ' '
            << box.GetSizeY() + 2 * margin << "\">\n"
            << "<style>path { vector-effect: non-scaling-stroke; fill: none; stroke: steelblue; stroke-linecap: round }"
               "</style>\n"
            << "<g transform=\"scale(1 -1)\">\n"
            << m_lines.str() << m_dots.str() << "</g>\n</svg>\n";
        return text.str();
    }

private:
    /// Two arcs, since the ends alone say nothing about a full circle.
    void AddHalves(const vx2dArc<double>& arc)
    {
        // SVG draws nothing for an arc that ends where it starts. Half of at most a full turn is
        // no more than 180 degrees, so the large-arc flag can stay 0: 270 degrees from 0 are split
        // at 135. The sweep flag is 1 for counterclockwise because the group turns y upwards.
        const Point middle = arc.GetPointAtAngle(arc.GetStartAngle() + arc.GetSweepAngle() / 2);
        for (const Point& end : {middle, arc.GetEndPoint()})
            m_lines << "A" << Point{arc.GetRadius(), arc.GetRadius()} << " 0 0 " << (arc.IsClockwise() ? 0 : 1) << ' '
                    << end;
    }

    void AddDot(const Point& point, const char* colour)
    {
        // A path without length still shows its round cap, which makes a dot as wide as the stroke
        // at any scale.
        m_dots << "<path d=\"M" << point << "h0\" style=\"stroke: " << colour << "; stroke-width: 4\"/>\n";
    }

    std::ostringstream m_lines;
    std::ostringstream m_dots;
    vx2dBoundingBox<double> m_box;
};

void Save(const Drawing& drawing, const char* path)
{
    // The text is finished before the file is opened, so a failure while it is built leaves the
    // file alone.
    const std::string text = drawing.GetText();
    misc::vxReplacingOutputStream file{misc::vxstring(path)};
    file.Write(text.data(), text.size());
    file.Commit();
}

// All curves share one drawing, and thus one scale and one frame, which keeps their positions
// comparable.
template <class Kind>
void DrawAll(const std::vector<Kind>& curves, const char* path)
{
    Drawing drawing;
    for (const Kind& curve : curves)
        drawing.Add(curve);
    Save(drawing, path);
}

} // namespace

void Draw(const vxTMesh<float>& mesh, const char* path)
{
    vxTSTLTranslator<>::WriteSTLFile(misc::vxFileName(path, false), mesh, true, false);
}

void Draw(const vxTMesh<double>& mesh, const char* path)
{
    // The coordinates are narrowed to float in a copy with the same units, which then goes to the
    // overload above.
    vxTMesh<float> copy(mesh.GetUnits());
    mesh.CopyInto(copy);
    Draw(copy, path);
}

void Draw(const Curve& curve, const char* path)
{
    Drawing drawing;
    drawing.Add(curve);
    Save(drawing, path);
}

void Draw(const std::vector<vx2dContour<double>>& contours, const char* path)
{
    DrawAll(contours, path);
}

void Draw(const std::vector<vx2dPolyLine<double>>& polyLines, const char* path)
{
    DrawAll(polyLines, path);
}

} // namespace cadcam
