/*
 * Sends graphic objects to OpenGL in immediate mode or, for meshes, point grids and custom
 * objects, through a Draw of their own. AcceptVisitor of an object leads to the Visit for its
 * type; groups pass the compiler on to their children, and geometries come back through a second
 * visitor interface to the Visit for their curve. The pictures of groups must have been loaded
 * before, because the applier taken from the cache only looks them up here.
 */
#include <mmedia/drawing/vxOpenGLCompiler.h>

#include <mmedia/drawing/PointGridStrips.h>
#include <mmedia/drawing/opengl.h>
#include <mmedia/objects/shapebuffers.h>
#include <mmedia/objects/vx3dArcGraphic.h>
#include <mmedia/objects/vx3dCustomGraphic.h>
#include <mmedia/objects/vx3dGeometryGraphic.h>
#include <mmedia/objects/vx3dGroupGraphic.h>
#include <mmedia/objects/vx3dShapeGraphic.h>
#include <mmedia/objects/vxMeshGraphic.h>

#include <cadcam/curves/vx3dArc.h>
#include <cadcam/curves/vx3dLine.h>
#include <cadcam/curves/vx3dPoint.h>
#include <cadcam/curves/vx3dPolyLine.h>

#include <initializer_list>
#include <span>

using namespace mmedia;

namespace
{

using Point = cadcam::vxTPoint3d<float>;

/// How far what is drawn of round things may lie beside them.
constexpr float CurveTolerance = 0.1F;

void DrawPoints(GLenum primitive, std::span<const Point> points)
{
    glBegin(primitive);
    for (const Point& point : points)
        glVertex3f(point.x, point.y, point.z);
    glEnd();
}

/// Draws without light while it lives.
class UnlitScope
{
public:
    UnlitScope() { glDisable(GL_LIGHTING); }
    // Switches light on whatever it was before, so this is only for places where light is on.
    ~UnlitScope() { glEnable(GL_LIGHTING); }
    UnlitScope(const UnlitScope&) = delete;
    UnlitScope& operator=(const UnlitScope&) = delete;
};

} // namespace

void vxOpenGLCompiler::Visit(vx3dGroupGraphic& group)
{
    const vxAppearanceDefaultApplier& applier = m_cache.GetApplier();
    applier.Apply(group.GetAppearance());
    for (const auto& child : group.GetChildren())
    {
        // A child group applies its own appearance. This one is taken back first, so that texture
        // matrices don't pile up on a stack for which OpenGL promises only two entries, and is set
        // again afterwards for the children that follow.
        const bool looksOtherwise = dynamic_cast<const vx3dGroupGraphic*>(child.Get()) != nullptr;
        if (looksOtherwise)
            applier.Restore(group.GetAppearance());
        child->AcceptVisitor(*this);
        if (looksOtherwise)
            applier.Apply(group.GetAppearance());
    }
    applier.Restore(group.GetAppearance());
}

void vxOpenGLCompiler::Visit(vx3dCustomGraphic& custom)
{
    custom.Draw();
}

void vxOpenGLCompiler::Visit(vx3dShapeGraphic<float>& shape)
{
    const MeshBuffers buffers = MakeShapeBuffers(*shape.GetShape(), CurveTolerance);
    glBegin(GL_TRIANGLES);
    for (const auto& triangle : buffers.triangles)
        for (const std::uint32_t corner : triangle)
        {
            const auto& [position, normal] = buffers.vertices[corner];
            // glVertex takes the normal that is current, so the normal must come first.
            glNormal3f(normal.x, normal.y, normal.z);
            glVertex3f(position.x, position.y, position.z);
        }
    glEnd();
}

void vxOpenGLCompiler::Visit(vx3dGeometryGraphic& geometry)
{
    const UnlitScope unlit;
    const misc::vxColor& color = geometry.GetAppearance().GetUnlitColor();
    glColor3f(color.GetRed(), color.GetGreen(), color.GetBlue());
    // Comes back to one of the private Visit methods while the light is still off.
    geometry.GetGeometry()->AcceptVisitor(static_cast<cadcam::vx3dGeometryConstVisitor<float>&>(*this));
}

// For meshes within groups or drawn immediately; CompileGraphicObject stores the drawing of a
// single mesh without coming here.
void vxOpenGLCompiler::Visit(vxMeshGraphic& mesh)
{
    const bool showsEdges = mesh.GetShowEdges();
    m_cache.GetMeshes()
        .Get(*mesh.GetMesh(), m_smoothingAngle, showsEdges)
        ->Draw(showsEdges ? mesh.GetEdgesSize() : 0, mesh.GetLayer());
}

void vxOpenGLCompiler::Visit(vxPointGridGraphic& grid)
{
    PointGridStrips(grid).Draw();
}

void vxOpenGLCompiler::Visit(vx3dArcGraphic<float>&)
{
    throw misc::vxException(0, u"Not implemented yet");
}

void vxOpenGLCompiler::Visit(const cadcam::vx3dPolyLine<float>& polyLine)
{
    DrawPoints(GL_LINE_STRIP, polyLine.GetPoints());
}

void vxOpenGLCompiler::Visit(const cadcam::vx3dArc<float>& arc)
{
    DrawPoints(GL_LINE_STRIP, MakeArcPolyLine(arc, CurveTolerance).GetPoints());
}

void vxOpenGLCompiler::Visit(const cadcam::vx3dLine<float>& line)
{
    // The list lives until the call has returned, which is as long as the span is needed.
    DrawPoints(GL_LINES, std::initializer_list<Point>{line.GetStartPoint(), line.GetEndPoint()});
}

void vxOpenGLCompiler::Visit(const cadcam::vx3dPoint<float>& point)
{
    DrawPoints(GL_POINTS, {&point.GetPoint(), 1});
}
