/*
 * Keeps the vertices of all pieces in one OpenGL buffer and their indices, for triangles and edges
 * alike, in another. Adding a piece takes ranges from the pools, enlarges a buffer if its range
 * ends beyond it, and uploads the data; the Place that comes back is the only key for drawing or
 * removing the piece. Drawing joins neighbouring ranges and hands the rest to OpenGL in a single
 * call.
 */
#include <engines/verifier/display/GlPieces.h>

#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <array>
#include <new>

namespace verifier
{
namespace
{

// While a buffer is bound, OpenGL reads its pointer arguments as offsets in bytes from the start
// of that buffer.
const void* GetOffset(std::size_t bytes)
{
    return static_cast<const char*>(nullptr) + bytes;
}

} // namespace

GlPieces::~GlPieces()
{
    m_owner.Delete(mmedia::GlOwner::Kind::Buffers, std::array{m_vertices.name, m_indices.name});
}

GlPieces::Place GlPieces::Add(Piece piece)
{
    m_isWhole = false; // until all of it is there
    Place place;
    place.vertices = Store<PieceVertex>(m_vertices, piece.vertices);
    const auto store = [&](std::vector<std::uint32_t>& indices)
    {
        // A piece counts its vertices from 0, but the buffer holds those of others, too. If its
        // vertices start at 100, index 2 becomes 102, and drawing needs no base for each piece.
        for (std::uint32_t& index : indices)
            index += static_cast<std::uint32_t>(place.vertices.first);
        return Store<std::uint32_t>(m_indices, indices);
    };
    place.indices = store(piece.indices);
    place.edges = store(piece.edges);
    m_isWhole = true;
    return place;
}

void GlPieces::Remove(const Place& place)
{
    // Only the ranges are given back. The buffers keep their size, and a later piece may overwrite
    // the data, so the place must not be drawn any more.
    m_vertices.pool.Give(place.vertices);
    m_indices.pool.Give(place.indices);
    m_indices.pool.Give(place.edges);
}

// Ranges count elements, not bytes. That works because a buffer holds elements of one type only.
template <class Element>
RangePool::Range GlPieces::Store(Buffer& buffer, std::span<const Element> elements)
{
    if (elements.empty())
        return {}; // there may be no buffer yet
    const RangePool::Range range = buffer.pool.Take(elements.size());
    // Growing by at least half keeps copies rare: a buffer of 1000 bytes that needs 1100 gets
    // 1500, and one that needs 4000 gets just that.
    if (const std::size_t end = buffer.pool.GetEnd() * sizeof(Element); end > buffer.size)
        Grow(buffer, std::max(end, buffer.size + buffer.size / 2));
    glBindBuffer(GL_COPY_WRITE_BUFFER, buffer.name);
    glBufferSubData(GL_COPY_WRITE_BUFFER,
                    static_cast<GLintptr>(range.first * sizeof(Element)),
                    static_cast<GLsizeiptr>(elements.size_bytes()),
                    elements.data());
    glBindBuffer(GL_COPY_WRITE_BUFFER, 0);
    return range;
}

// The old buffer stays untouched until the new one has its memory and a copy of the data. If that
// fails, name and size are still valid for what was stored before.
void GlPieces::Grow(Buffer& buffer, std::size_t size)
{
    GLuint name = 0;
    glGenBuffers(1, &name);
    glBindBuffer(GL_COPY_WRITE_BUFFER, name);
    glBufferData(GL_COPY_WRITE_BUFFER, static_cast<GLsizeiptr>(size), nullptr, GL_DYNAMIC_DRAW);
    // glBufferData returns nothing when memory runs out. The size that the buffer really has tells
    // whether it worked.
    GLint64 made = 0;
    glGetBufferParameteri64v(GL_COPY_WRITE_BUFFER, GL_BUFFER_SIZE, &made);
    if (made == static_cast<GLint64>(size) && buffer.size > 0)
    {
        glBindBuffer(GL_COPY_READ_BUFFER, buffer.name);
        glCopyBufferSubData(GL_COPY_READ_BUFFER, GL_COPY_WRITE_BUFFER, 0, 0, static_cast<GLsizeiptr>(buffer.size));
        glBindBuffer(GL_COPY_READ_BUFFER, 0);
    }
    glBindBuffer(GL_COPY_WRITE_BUFFER, 0);
    if (made != static_cast<GLint64>(size))
    {
        glDeleteBuffers(1, &name);
        throw std::bad_alloc();
    }
    // The first time the name is 0, which OpenGL ignores here.
    glDeleteBuffers(1, &buffer.name);
    buffer.name = name;
    buffer.size = size;
}

void GlPieces::Draw(std::span<const Place> places) const
{
    Draw(places, &Place::indices, GL_TRIANGLES);
}

void GlPieces::DrawEdges(std::span<const Place> places) const
{
    Draw(places, &Place::edges, GL_LINES);
    Draw(places, &Place::edges, GL_POINTS); // of lines that are shorter than a pixel OpenGL leaves out most
}

/// Pieces that lie side by side are drawn in one go.
void GlPieces::Draw(std::span<const Place> places, RangePool::Range Place::* part, std::uint32_t primitive) const
{
    std::vector<RangePool::Range> ranges;
    for (const Place& place : places)
        if ((place.*part).count > 0)
            ranges.push_back(place.*part);
    // Neighbours can only be joined when they follow each other. Ranges (0, 6), (6, 3) and (12,
    // 3), as first and count, become the counts 9 and 3 with offsets of 0 and 48 bytes. This is
    // right for separate triangles, lines and points, but would not be for strips.
    std::ranges::sort(ranges, {}, &RangePool::Range::first);
    std::vector<GLsizei> counts;
    std::vector<const void*> offsets;
    std::size_t end = 0;
    for (const RangePool::Range& range : ranges)
    {
        if (!counts.empty() && range.first == end)
            counts.back() += static_cast<GLsizei>(range.count);
        else
        {
            counts.push_back(static_cast<GLsizei>(range.count));
            offsets.push_back(GetOffset(range.first * sizeof(std::uint32_t)));
        }
        end = range.first + range.count;
    }
    if (counts.empty())
        return;

    constexpr GLsizei stride = sizeof(PieceVertex);
    // The gl...Pointer calls remember the buffer that is bound to GL_ARRAY_BUFFER at that moment,
    // so it has to be bound before them.
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices.name);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices.name);
    glVertexPointer(3, GL_FLOAT, stride, GetOffset(offsetof(PieceVertex, place)));
    glNormalPointer(GL_SHORT, stride, GetOffset(offsetof(PieceVertex, normal)));
    glColorPointer(4, GL_UNSIGNED_BYTE, stride, GetOffset(offsetof(PieceVertex, color)));
    glMultiDrawElements(primitive, counts.data(), GL_UNSIGNED_INT, offsets.data(), static_cast<GLsizei>(counts.size()));
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
}

}
