/*
 * Keeps a mesh in one buffer of vertices and one of indices, and draws it with the matrices, the
 * material and the blending that are current. The constructor fills the buffers and a bounding
 * box; Draw binds them and either draws the triangles plainly or goes through DrawSides. There
 * GetView tells from matrices, clip planes and box whether the inside can be seen, which decides
 * about culling and lighting of the backs. The edges come last, from the rear part of the same
 * index buffer.
 */
#include <mmedia/drawing/GlMesh.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/text/recording.h>

#include <array>
#include <new>

using namespace mmedia;

namespace
{

template <class Element>
std::uint32_t MakeBuffer(GLenum target, const std::vector<Element>& elements)
{
    const auto size = static_cast<GLsizeiptr>(elements.size() * sizeof(Element));
    GLuint buffer = 0;
    glGenBuffers(1, &buffer);
    glBindBuffer(target, buffer);
    glBufferData(target, size, elements.data(), GL_STATIC_DRAW);
    GLint64 made = 0;
    // When memory runs out glBufferData only sets an error flag, so the size is asked for instead.
    // An empty vector passes, with 0 on both sides.
    glGetBufferParameteri64v(target, GL_BUFFER_SIZE, &made);
    glBindBuffer(target, 0);
    if (made == size)
        return buffer;
    glDeleteBuffers(1, &buffer);
    throw std::bad_alloc();
}

// While a buffer is bound, OpenGL takes its pointer arguments for byte offsets into that buffer.
const void* GetOffset(std::size_t bytes)
{
    return static_cast<const char*>(nullptr) + bytes;
}

} // namespace

GlMesh::GlMesh(const MeshBuffers& buffers, Sides sides) : m_sides(sides), m_isClosed(buffers.isClosed)
{
    for (const MeshBuffers::Vertex& vertex : buffers.vertices)
        m_box.Extend(vertex.position);
    std::vector<std::uint32_t> indices;
    indices.reserve(3 * buffers.triangles.size() + 2 * buffers.lines.size());
    for (const auto& triangle : buffers.triangles)
        indices.insert(indices.end(), triangle.begin(), triangle.end());
    m_triangleIndices = indices.size();
    for (const auto& line : buffers.lines)
        indices.insert(indices.end(), line.begin(), line.end());
    // Two triangles and four lines give 6 indices and then 8, so the edges start at index 6, which
    // is byte 24.
    m_edgeIndices = indices.size() - m_triangleIndices;
    m_vertices = MakeBuffer(GL_ARRAY_BUFFER, buffers.vertices);
    try
    {
        m_indices = MakeBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    }
    catch (...)
    {
        // The destructor doesn't run when a constructor throws, so the first buffer has to go
        // here.
        glDeleteBuffers(1, &m_vertices);
        throw;
    }
}

GlMesh::~GlMesh()
{
    m_owner.Delete(GlOwner::Kind::Buffers, std::array{m_vertices, m_indices});
}

void GlMesh::Draw(float edgesWidth, int layer) const
{
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices);
    glEnableClientState(GL_VERTEX_ARRAY);
    glEnableClientState(GL_NORMAL_ARRAY);
    if (m_sides == Sides::Alike)
        DrawSides(edgesWidth, layer);
    else
        DrawTriangles();
    glDisableClientState(GL_NORMAL_ARRAY);
    glDisableClientState(GL_VERTEX_ARRAY);
    // Left bound, the buffers would turn the pointers of later vertex arrays into offsets.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
}

GlMesh::View GlMesh::GetView() const
{
    if (IsRecording())
        return {.isMirrored = false, .isCut = true}; // nobody knows yet how it will be seen

    using Matrix = cadcam::vxMatrix<double, 4, 4>;
    constexpr GLenum clipPlaneCount = 6;
    std::array<double, 16> modelView{};
    std::array<double, 16> projection{};
    glGetDoublev(GL_TRANSPOSE_MODELVIEW_MATRIX, modelView.data());
    glGetDoublev(GL_TRANSPOSE_PROJECTION_MATRIX, projection.data());
    const Matrix toScreen = Matrix::Multiply(Matrix(projection), Matrix(modelView));

    // glOrtho and glFrustum flip z, so an ordinary view has a negative determinant. A scaling of x
    // by -1 makes it positive and turns the winding of all triangles, which DrawSides makes up for
    // with glFrontFace.
    View view{toScreen.GetDeterminant() > 0, false}; // OpenGL's own projections mirror the depth
    for (GLenum plane = 0; plane < clipPlaneCount; ++plane)
        view.isCut |= glIsEnabled(GL_CLIP_PLANE0 + plane) == GL_TRUE;
    for (const double x : {m_box.min.x, m_box.max.x})
        for (const double y : {m_box.min.y, m_box.max.y})
            for (const double z : {m_box.min.z, m_box.max.z})
            {
                const std::array<double, 4> place = Matrix::Multiply(toScreen, std::array<double, 4>{x, y, z, 1});
                // The near plane lies at z = -w: with w = 1 a corner at -1.2 is cut off and opens
                // the mesh. A corner just on the plane, or NaN, counts as cut too.
                view.isCut |= !(place[2] > -place[3]); // nearer than what is drawn
            }
    return view;
}

// Changes the winding, the culling and the polygon offset and leaves them at OpenGL's defaults,
// not at their former values; only the two-sided lighting is put back as it was.
void GlMesh::DrawSides(float edgesWidth, int layer) const
{
    GLint formerLighting = 0;
    glGetIntegerv(GL_LIGHT_MODEL_TWO_SIDE, &formerLighting);
    const View view = GetView();
    glFrontFace(view.isMirrored ? GL_CW : GL_CCW);
    glEnable(GL_POLYGON_OFFSET_FILL); // so that edges win against their own surface
    // Greater offsets push a surface farther away: layer 0 gets 1 and layer 2 gets 3, so the lower
    // layer wins where both lie in the same plane.
    const auto offset = static_cast<GLfloat>(1 + layer);
    glPolygonOffset(offset, offset);

    // What shines through is mixed in the order of drawing: first what lies behind.
    const bool isTransparent = glIsEnabled(GL_BLEND) == GL_TRUE;
    // The backs of a closed, opaque mesh that nothing cuts are hidden by its fronts, so they can
    // be culled and need no light.
    const bool showsBacks = isTransparent || !m_isClosed || view.isCut;
    glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, showsBacks ? 1 : 0);
    // An opaque mesh with visible backs is drawn in a single pass without culling, since the depth
    // test sorts it. A transparent one needs culling to part its two passes.
    if (isTransparent || !showsBacks)
        glEnable(GL_CULL_FACE);
    if (isTransparent)
    {
        glCullFace(GL_FRONT);
        DrawTriangles();
    }
    glCullFace(GL_BACK);
    DrawTriangles();
    if (edgesWidth > 0)
        DrawEdges(edgesWidth);

    glDisable(GL_CULL_FACE);
    glDisable(GL_POLYGON_OFFSET_FILL);
    glFrontFace(GL_CCW);
    glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, formerLighting);
}

void GlMesh::DrawTriangles() const
{
    DrawElements(GL_TRIANGLES, 0, m_triangleIndices);
}

void GlMesh::DrawEdges(float width) const
{
    GLfloat formerColor[4] = {};
    GLfloat formerWidth = 1;
    // The edges need a black of their own, and the colour may be what the material follows, so it
    // is put back for whatever is drawn next.
    glGetFloatv(GL_CURRENT_COLOR, formerColor);
    glGetFloatv(GL_LINE_WIDTH, &formerWidth);
    glDisable(GL_LIGHTING);
    glColor3f(0, 0, 0);
    glLineWidth(width);
    DrawElements(GL_LINES, m_triangleIndices, m_edgeIndices);
    glLineWidth(formerWidth);
    glColor4fv(formerColor);
    glEnable(GL_LIGHTING);
}

// Both first and count are in indices, not bytes. The buffers must be bound already, because
// glVertexPointer and glNormalPointer refer to the one bound when they are called.
void GlMesh::DrawElements(std::uint32_t primitive, std::size_t first, std::size_t count)
{
    if (count == 0)
        return;
    constexpr GLsizei stride = sizeof(MeshBuffers::Vertex);
    glVertexPointer(3, GL_FLOAT, stride, GetOffset(offsetof(MeshBuffers::Vertex, position)));
    glNormalPointer(GL_FLOAT, stride, GetOffset(offsetof(MeshBuffers::Vertex, normal)));
    glDrawElements(primitive, static_cast<GLsizei>(count), GL_UNSIGNED_INT, GetOffset(first * sizeof(std::uint32_t)));
}
