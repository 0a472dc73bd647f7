/*
 * Draws a row of rings as a skin of triangles. RingIndices holds the corners of these triangles
 * for as many rings as 16 bits can number, counted from ring 0. GlRings holds the vertices and
 * colours in a buffer or in memory, and draws longer rows in pieces: it moves the start of its
 * arrays along and uses the same indices for each piece.
 */
#include <rovan/toolpath/drawing/GlRings.h>

#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <limits>

namespace tpgraphic
{

RingIndices::RingIndices(std::size_t pointsPerRing, GlPoints::Store store) : m_pointsPerRing(pointsPerRing)
{
    std::vector<std::uint16_t> indices;
    for (std::size_t ring = 0; ring + 1 < GetMostRings(); ++ring)
        for (std::size_t point = 0; point < pointsPerRing; ++point)
        {
            const std::size_t first = ring * pointsPerRing;
            // The last point is joined to the first, which closes the ring. With 4 points per
            // ring, point 3 of ring 0 has 0 as its next, and gives the triangles 3, 0, 7 and 0, 4,
            // 7.
            const std::size_t next = first + (point + 1) % pointsPerRing;
            for (const std::size_t corner : {first + point, next, first + point + pointsPerRing})
                indices.push_back(static_cast<std::uint16_t>(corner));
            for (const std::size_t corner : {next, next + pointsPerRing, first + point + pointsPerRing})
                indices.push_back(static_cast<std::uint16_t>(corner));
        }
    if (store == GlPoints::Store::Memory)
        m_memory = std::move(indices);
    else
        m_buffer = std::make_unique<const GlBuffer>(indices.size() * sizeof(std::uint16_t), indices.data());
}

std::size_t RingIndices::GetMostRings() const noexcept
{
    // Indices go from 0 to 65535, so 30 points per ring allow 65536 / 30 = 2184 rings, the highest
    // index being 65519. The number of points must not be 0.
    return (std::size_t{std::numeric_limits<std::uint16_t>::max()} + 1) / m_pointsPerRing;
}

void RingIndices::Draw(std::size_t ringCount) const
{
    // A single ring has nothing to be joined to, and with none the subtraction below would wrap
    // around.
    if (ringCount < 2)
        return;
    constexpr std::size_t cornersPerPoint = 6;
    // With 0 bound, the last argument of glDrawElements is an address in memory; with a buffer, it
    // is an offset in that.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_buffer != nullptr ? m_buffer->GetName() : 0);
    glDrawElements(GL_TRIANGLES,
                   static_cast<GLsizei>((ringCount - 1) * m_pointsPerRing * cornersPerPoint),
                   GL_UNSIGNED_SHORT,
                   m_buffer != nullptr ? nullptr : m_memory.data());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

GlRings::GlRings(std::size_t count, std::shared_ptr<const RingIndices> indices, GlPoints::Store store)
    : m_count(count), m_indices(std::move(indices))
{
    const std::size_t byteCount = count * m_indices->GetPointsPerRing() * BytesPerPoint;
    if (store == GlPoints::Store::Memory)
        m_memory.resize(byteCount);
    else
        m_buffer = std::make_unique<const GlBuffer>(byteCount);
}

void GlRings::SetRings(std::size_t first, std::span<const Vertex> vertices)
{
    Write(first * m_indices->GetPointsPerRing() * sizeof(Vertex), std::as_bytes(vertices));
}

void GlRings::SetColors(std::size_t first, std::span<const GlPoints::Color> colors)
{
    const std::size_t pointCount = m_indices->GetPointsPerRing();
    // Vertex arrays have no colour per ring, so that of a ring is repeated for each of its points.
    std::vector<GlPoints::Color> ofPoints;
    ofPoints.reserve(colors.size() * pointCount);
    for (const GlPoints::Color& color : colors)
        ofPoints.insert(ofPoints.end(), pointCount, color);
    Write(m_count * pointCount * sizeof(Vertex) + first * pointCount * sizeof(GlPoints::Color),
          std::as_bytes(std::span(ofPoints)));
}

void GlRings::Write(std::size_t offset, std::span<const std::byte> bytes)
{
    if (m_buffer == nullptr)
    {
        std::ranges::copy(bytes, m_memory.begin() + static_cast<std::ptrdiff_t>(offset));
        return;
    }
    glBindBuffer(GL_ARRAY_BUFFER, m_buffer->GetName());
    glBufferSubData(
        GL_ARRAY_BUFFER, static_cast<GLintptr>(offset), static_cast<GLsizeiptr>(bytes.size()), bytes.data());
    glBindBuffer(GL_ARRAY_BUFFER, 0);
}

void GlRings::Draw(bool isPlain) const
{
    const std::size_t pointCount = m_indices->GetPointsPerRing();
    // Null makes the pointers below offsets in the bound buffer.
    const std::byte* const start = m_buffer != nullptr ? nullptr : m_memory.data();
    glBindBuffer(GL_ARRAY_BUFFER, m_buffer != nullptr ? m_buffer->GetName() : 0);
    glEnableClientState(GL_VERTEX_ARRAY);
    glEnableClientState(GL_NORMAL_ARRAY);
    if (!isPlain)
        glEnableClientState(GL_COLOR_ARRAY);

    const std::size_t mostRings = m_indices->GetMostRings();
    // 5000 rings of 30 points are drawn from rings 0, 2183 and 4366, with 2184, 2184 and 634
    // rings. Without the shared ring, there would be a gap in the skin between two pieces. The
    // condition is written as a sum because a count of 0 less 1 would wrap around.
    for (std::size_t ring = 0; ring + 1 < m_count; ring += mostRings - 1) // the last one begins the next piece, too
    {
        const std::byte* const vertices = start + ring * pointCount * sizeof(Vertex);
        glVertexPointer(3, GL_FLOAT, sizeof(Vertex), vertices + offsetof(Vertex, position));
        glNormalPointer(GL_BYTE, sizeof(Vertex), vertices + offsetof(Vertex, normal));
        if (!isPlain)
            glColorPointer(4,
                           GL_UNSIGNED_BYTE,
                           0,
                           start + m_count * pointCount * sizeof(Vertex) + ring * pointCount * sizeof(GlPoints::Color));
        m_indices->Draw(std::min(mostRings, m_count - ring));
    }
    glDisableClientState(GL_COLOR_ARRAY);
    glDisableClientState(GL_NORMAL_ARRAY);
    glDisableClientState(GL_VERTEX_ARRAY);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
}

} // namespace tpgraphic
