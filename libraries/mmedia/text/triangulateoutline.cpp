/*
 * Feeds closed contours to the GLU tessellator, whose callbacks gather the corners of the
 * triangles in one flat list. A Triangulation passes through GLU as the data of the polygon, so
 * the callbacks reach it without any global state. Contours must be opened and closed one after
 * another between the begin and the end of the polygon, and triangles may come out as late as that
 * end.
 */
#include <mmedia/text/triangulateoutline.h>

#include <GL/glu.h>

#include <list>
#include <memory>

namespace mmedia
{
namespace
{

using Point = std::array<float, 2>;
using Vertex = std::array<double, 3>;

struct Triangulation
{
    // It has to be a list: a growing vector would move its elements and leave those pointers
    // dangling.
    std::list<Vertex> vertices; ///< the tessellator keeps pointers to them
    std::vector<Point> triangles;
};

void AddCorner(void* vertex, void* result)
{
    const Vertex& corner = *static_cast<const Vertex*>(vertex);
    static_cast<Triangulation*>(result)->triangles.push_back(
        {static_cast<float>(corner[0]), static_cast<float>(corner[1])});
}

// GLU asks for a new vertex where edges cross or points coincide. It joins the same list, because
// it too must live until the polygon ends.
void MakeCrossing(GLdouble position[3], void* /*neighbours*/[4], GLfloat /*weights*/[4], void** vertex, void* result)
{
    *vertex =
        &static_cast<Triangulation*>(result)->vertices.emplace_back(Vertex{position[0], position[1], position[2]});
}

/// With it the tessellator makes single triangles, no fans or strips.
void IgnoreEdgeFlag(GLboolean) {}

struct TessellatorDeleter
{
    void operator()(GLUtesselator* tessellator) const { gluDeleteTess(tessellator); }
};
using Tessellator = std::unique_ptr<GLUtesselator, TessellatorDeleter>;

Tessellator MakeTessellator()
{
    using Callback = void (*)();
    Tessellator tessellator(gluNewTess());
    // Two nested contours leave a hole whichever way they run: a point in the inner one has
    // winding number 2 or 0, both even.
    gluTessProperty(tessellator.get(), GLU_TESS_WINDING_RULE, GLU_TESS_WINDING_ODD);
    // The outlines lie in the plane z = 0, so GLU needn't work out a normal from the points.
    gluTessNormal(tessellator.get(), 0, 0, 1);
    gluTessCallback(tessellator.get(), GLU_TESS_VERTEX_DATA, reinterpret_cast<Callback>(AddCorner));
    gluTessCallback(tessellator.get(), GLU_TESS_COMBINE_DATA, reinterpret_cast<Callback>(MakeCrossing));
    gluTessCallback(tessellator.get(), GLU_TESS_EDGE_FLAG, reinterpret_cast<Callback>(IgnoreEdgeFlag));
    return tessellator;
}

void AddContour(GLUtesselator* tessellator, const std::vector<Point>& contour, Triangulation& result)
{
    gluTessBeginContour(tessellator);
    for (const Point& point : contour)
    {
        Vertex& vertex = result.vertices.emplace_back(Vertex{point[0], point[1], 0});
        // The first pointer gives the position, the second is what AddCorner gets back.
        gluTessVertex(tessellator, vertex.data(), &vertex);
    }
    gluTessEndContour(tessellator);
}

} // namespace

std::vector<Point> TriangulateOutline(const std::vector<std::vector<Point>>& contours)
{
    Triangulation result;
    const Tessellator tessellator = MakeTessellator();
    gluTessBeginPolygon(tessellator.get(), &result);
    for (const std::vector<Point>& contour : contours)
        AddContour(tessellator.get(), contour, result);
    gluTessEndPolygon(tessellator.get());
    // A member of a local variable isn't moved on return by itself; it would be copied.
    return std::move(result.triangles);
}

} // namespace mmedia
