/*
 * Keeps points and, if wanted, their colours in one block of bytes, which is either a buffer of
 * OpenGL or plain memory. Whether m_buffer is null decides between the two, in writing as in
 * drawing. The count is fixed from the start and tells where the colours begin, so points and
 * colours can be written in any order and in parts.
 */
#include <rovan/toolpath/drawing/GlPoints.h>

#include <mmedia/drawing/opengl.h>

#include <algorithm>

namespace tpgraphic
{
namespace
{

const void* GetOffset(std::size_t bytes)
{
    // While a buffer is bound, OpenGL takes the pointer of a vertex array as a distance in bytes
    // from the start of that buffer.
    return static_cast<const char*>(nullptr) + bytes;
}

} // namespace

GlPoints::GlPoints(std::size_t count, bool areColored, Store store) : m_count(count)
{
    const std::size_t byteCount = count * (sizeof(Point) + (areColored ? sizeof(Color) : 0));
    if (store == Store::Memory)
        m_memory.resize(byteCount);
    else
        m_buffer = std::make_unique<const GlBuffer>(byteCount);
}

void GlPoints::SetPoints(std::size_t first, std::span<const Point> points)
{
    Write(first * sizeof(Point), std::as_bytes(points));
}

void GlPoints::SetColors(std::size_t first, std::span<const Color> colors)
{
    // Among 100 points of 12 bytes, colour 5 lies at 100 * 12 + 5 * 4 = 1220.
    Write(m_count * sizeof(Point) + first * sizeof(Color), std::as_bytes(colors));
}

void GlPoints::Write(std::size_t offset, std::span<const std::byte> bytes)
{
    if (m_buffer == nullptr)
    {
        // The memory doesn't grow here, so the caller has to stay within the count.
        std::ranges::copy(bytes, m_memory.begin() + static_cast<std::ptrdiff_t>(offset));
        return;
    }
    glBindBuffer(GL_ARRAY_BUFFER, m_buffer->GetName());
    glBufferSubData(
        GL_ARRAY_BUFFER, static_cast<GLintptr>(offset), static_cast<GLsizeiptr>(bytes.size()), bytes.data());
    glBindBuffer(GL_ARRAY_BUFFER, 0);
}

void GlPoints::Draw(std::uint32_t primitive, std::span<const std::int32_t> firsts, std::span<const std::int32_t> counts,
                    bool isPlain) const
{
    if (m_buffer == nullptr)
    {
        for (std::size_t run = 0; run < firsts.size(); ++run)
            DrawFromMemory(
                primitive, static_cast<std::size_t>(firsts[run]), static_cast<std::size_t>(counts[run]), isPlain);
        return;
    }
    glBindBuffer(GL_ARRAY_BUFFER, m_buffer->GetName());
    glEnableClientState(GL_VERTEX_ARRAY);
    glVertexPointer(3, GL_FLOAT, 0, GetOffset(0));
    if (!isPlain)
    {
        glEnableClientState(GL_COLOR_ARRAY);
        glColorPointer(4, GL_UNSIGNED_BYTE, 0, GetOffset(m_count * sizeof(Point)));
    }
    // Each run is a primitive of its own: no line leads from the end of one to the start of the
    // next.
    glMultiDrawArrays(primitive, firsts.data(), counts.data(), static_cast<GLsizei>(firsts.size()));
    glDisableClientState(GL_COLOR_ARRAY);
    glDisableClientState(GL_VERTEX_ARRAY);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
}

void GlPoints::DrawFromMemory(std::uint32_t primitive, std::size_t first, std::size_t count, bool isPlain) const
{
    const auto* const points = reinterpret_cast<const GLfloat*>(m_memory.data());
    const auto* const colors = reinterpret_cast<const GLubyte*>(m_memory.data() + m_count * sizeof(Point));
    glBegin(primitive);
    for (std::size_t vertex = first; vertex < first + count; ++vertex)
    {
        // A vertex takes the colour that is current, so this has to come before it.
        if (!isPlain)
            glColor4ubv(colors + 4 * vertex);
        glVertex3fv(points + 3 * vertex);
    }
    glEnd();
}

} // namespace tpgraphic
