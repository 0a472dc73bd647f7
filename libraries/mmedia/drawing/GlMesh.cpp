#include <mmedia/drawing/GlMesh.h>

#include <mmedia/drawing/opengl.h>

#include <cmath>
#include <limits>
#include <new>

using namespace mmedia;

/// Arranges a mesh in batches of vertices that short indices can name.
class GlMesh::Packer
{
public:
    explicit Packer(const MeshBuffers& source) : m_source(source), m_places(source.vertices.size(), Nowhere)
    {
        m_vertices.reserve(source.vertices.size());
        m_indices.reserve(3 * source.triangles.size() + 2 * source.lines.size());
        PackTriangles();
        PackEdges();
    }

    [[nodiscard]] const std::vector<Vertex>& GetVertices() const noexcept { return m_vertices; }
    [[nodiscard]] const std::vector<std::uint16_t>& GetIndices() const noexcept { return m_indices; }
    [[nodiscard]] const std::vector<Batch>& GetBatches() const noexcept { return m_batches; }

private:
    static constexpr std::uint32_t Nowhere = std::numeric_limits<std::uint32_t>::max();

    void PackTriangles()
    {
        for (const auto& triangle : m_source.triangles)
        {
            MakeRoom(triangle.size());
            for (const std::uint32_t vertex : triangle)
                m_indices.push_back(Place(vertex));
            m_batches.back().triangles.count += triangle.size();
        }
    }

    /// Most edges have both ends in one batch; the others get a batch of their own.
    void PackEdges()
    {
        std::vector<std::vector<std::array<std::uint32_t, 2>>> edges(m_batches.size());
        std::vector<std::array<std::uint32_t, 2>> others;
        for (const auto& line : m_source.lines)
        {
            const std::size_t batch = FindBatch(line[0]);
            const bool isWithin = batch < m_batches.size() && batch == FindBatch(line[1]);
            (isWithin ? edges[batch] : others).push_back(line);
        }
        for (std::size_t batch = 0; batch < edges.size(); ++batch)
        {
            m_batches[batch].edges = {m_indices.size(), 2 * edges[batch].size()};
            for (const auto& line : edges[batch])
                for (const std::uint32_t vertex : line)
                    m_indices.push_back(GetIndex(vertex, m_batches[batch]));
        }
        if (!others.empty())
            StartBatch();
        for (const auto& line : others)
        {
            MakeRoom(line.size());
            if (m_batches.back().edges.count == 0)
                m_batches.back().edges.first = m_indices.size();
            for (const std::uint32_t vertex : line)
                m_indices.push_back(Place(vertex));
            m_batches.back().edges.count += line.size();
        }
    }

    void MakeRoom(std::size_t vertices)
    {
        if (m_batches.empty() || m_vertices.size() + vertices > m_batches.back().firstVertex + BatchVertices)
            StartBatch();
    }

    void StartBatch() { m_batches.push_back({m_vertices.size(), {m_indices.size(), 0}, {}}); }

    /// Of the vertex within the last batch, which gets it if need be.
    [[nodiscard]] std::uint16_t Place(std::uint32_t vertex)
    {
        std::uint32_t& place = m_places[vertex];
        if (place == Nowhere || place < m_batches.back().firstVertex)
        {
            place = static_cast<std::uint32_t>(m_vertices.size());
            m_vertices.push_back(Pack(m_source.vertices[vertex]));
        }
        return GetIndex(vertex, m_batches.back());
    }

    [[nodiscard]] std::uint16_t GetIndex(std::uint32_t vertex, const Batch& batch) const
    {
        return static_cast<std::uint16_t>(m_places[vertex] - batch.firstVertex);
    }

    [[nodiscard]] std::size_t FindBatch(std::uint32_t vertex) const
    {
        const std::uint32_t place = m_places[vertex];
        if (place == Nowhere)
            return m_batches.size();
        const auto after = std::ranges::upper_bound(m_batches, std::size_t(place), {}, &Batch::firstVertex);
        return static_cast<std::size_t>(after - m_batches.begin()) - 1;
    }

    [[nodiscard]] static Vertex Pack(const MeshBuffers::Vertex& vertex)
    {
        const auto pack = [](float component)
        { return static_cast<std::int16_t>(std::lround(component * std::numeric_limits<std::int16_t>::max())); };
        return {vertex.position, {pack(vertex.normal.x), pack(vertex.normal.y), pack(vertex.normal.z), 0}};
    }

    const MeshBuffers& m_source;
    std::vector<std::uint32_t> m_places; ///< of each vertex of the source among the packed ones, where it was put last
    std::vector<Vertex> m_vertices;
    std::vector<std::uint16_t> m_indices;
    std::vector<Batch> m_batches;
};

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
    glGetBufferParameteri64v(target, GL_BUFFER_SIZE, &made);
    glBindBuffer(target, 0);
    if (made == size)
        return buffer;
    glDeleteBuffers(1, &buffer);
    throw std::bad_alloc();
}

const void* GetOffset(std::size_t bytes)
{
    return static_cast<const char*>(nullptr) + bytes;
}

} // namespace

GlMesh::GlMesh(const MeshBuffers& buffers, Sides sides) : m_sides(sides), m_isClosed(buffers.isClosed)
{
    for (const MeshBuffers::Vertex& vertex : buffers.vertices)
        m_box.Extend(vertex.position);
    const Packer packer(buffers);
    m_batches = packer.GetBatches();
    m_vertices = MakeBuffer(GL_ARRAY_BUFFER, packer.GetVertices());
    try
    {
        m_indices = MakeBuffer(GL_ELEMENT_ARRAY_BUFFER, packer.GetIndices());
    }
    catch (...)
    {
        glDeleteBuffers(1, &m_vertices);
        throw;
    }
}

GlMesh::~GlMesh()
{
    m_owner.Release(
        [&]
        {
            glDeleteBuffers(1, &m_vertices);
            glDeleteBuffers(1, &m_indices);
        });
}

void GlMesh::Draw(float edgesWidth) const
{
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices);
    glEnableClientState(GL_VERTEX_ARRAY);
    glEnableClientState(GL_NORMAL_ARRAY);
    if (m_sides == Sides::Alike)
        DrawSides(edgesWidth);
    else
        DrawTriangles();
    glDisableClientState(GL_NORMAL_ARRAY);
    glDisableClientState(GL_VERTEX_ARRAY);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
}

GlMesh::View GlMesh::GetView() const
{
    GLint recordedList = 0;
    glGetIntegerv(GL_LIST_INDEX, &recordedList);
    if (recordedList != 0)
        return {.isMirrored = false, .isCut = true}; // nobody knows yet how it will be seen

    using Matrix = cadcam::vxMatrix<double, 4, 4>;
    constexpr GLenum clipPlaneCount = 6;
    std::array<double, 16> modelView{};
    std::array<double, 16> projection{};
    glGetDoublev(GL_TRANSPOSE_MODELVIEW_MATRIX, modelView.data());
    glGetDoublev(GL_TRANSPOSE_PROJECTION_MATRIX, projection.data());
    const Matrix toScreen = Matrix::Multiply(Matrix(projection), Matrix(modelView));

    View view{toScreen.GetDeterminant() > 0, false}; // OpenGL's own projections mirror the depth
    for (GLenum plane = 0; plane < clipPlaneCount; ++plane)
        view.isCut |= glIsEnabled(GL_CLIP_PLANE0 + plane) == GL_TRUE;
    for (const double x : {m_box.min.x, m_box.max.x})
        for (const double y : {m_box.min.y, m_box.max.y})
            for (const double z : {m_box.min.z, m_box.max.z})
            {
                const std::array<double, 4> place = Matrix::Multiply(toScreen, std::array<double, 4>{x, y, z, 1});
                view.isCut |= !(place[2] > -place[3]); // nearer than what is drawn
            }
    return view;
}

void GlMesh::DrawSides(float edgesWidth) const
{
    GLint formerLighting = 0;
    glGetIntegerv(GL_LIGHT_MODEL_TWO_SIDE, &formerLighting);
    const View view = GetView();
    glFrontFace(view.isMirrored ? GL_CW : GL_CCW);
    glEnable(GL_POLYGON_OFFSET_FILL); // so that edges win against their own surface
    glPolygonOffset(1, 1);

    // What shines through is mixed in the order of drawing: first what faces the viewer, then the rest.
    const bool isTransparent = glIsEnabled(GL_BLEND) == GL_TRUE;
    const bool showsBacks = isTransparent || !m_isClosed || view.isCut;
    glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, showsBacks ? 1 : 0);
    glCullFace(GL_BACK);
    if (isTransparent || !showsBacks)
        glEnable(GL_CULL_FACE);
    DrawTriangles();
    if (edgesWidth > 0)
        DrawEdges(edgesWidth);
    if (isTransparent)
    {
        glCullFace(GL_FRONT);
        DrawTriangles();
        glCullFace(GL_BACK);
    }

    glDisable(GL_CULL_FACE);
    glDisable(GL_POLYGON_OFFSET_FILL);
    glFrontFace(GL_CCW);
    glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, formerLighting);
}

void GlMesh::DrawEdges(float width) const
{
    GLfloat formerColor[4] = {};
    GLfloat formerWidth = 1;
    glGetFloatv(GL_CURRENT_COLOR, formerColor);
    glGetFloatv(GL_LINE_WIDTH, &formerWidth);
    glDisable(GL_LIGHTING);
    glColor3f(0, 0, 0);
    glLineWidth(width);
    DrawBatches(&Batch::edges, GL_LINES);
    glLineWidth(formerWidth);
    glColor4fv(formerColor);
    glEnable(GL_LIGHTING);
}

void GlMesh::DrawBatches(Range Batch::* range, std::uint32_t primitive) const
{
    constexpr GLsizei stride = sizeof(Vertex);
    for (const Batch& batch : m_batches)
    {
        const auto [first, count] = batch.*range;
        if (count == 0)
            continue;
        const std::size_t start = batch.firstVertex * sizeof(Vertex);
        glVertexPointer(3, GL_FLOAT, stride, GetOffset(start + offsetof(Vertex, position)));
        glNormalPointer(GL_SHORT, stride, GetOffset(start + offsetof(Vertex, normal)));
        glDrawElements(
            primitive, static_cast<GLsizei>(count), GL_UNSIGNED_SHORT, GetOffset(first * sizeof(std::uint16_t)));
    }
}
