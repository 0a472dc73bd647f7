#include <engines/verifier/display/GlPieces.h>

#include <mmedia/drawing/FrameNotes.h>
#include <mmedia/drawing/GlOwner.h>
#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <new>

namespace verifier
{
namespace
{

const void* GetOffset(std::size_t bytes)
{
    return static_cast<const char*>(nullptr) + bytes;
}

RangePool::Range Take(RangePool& pool, std::size_t count)
{
    return count > 0 ? pool.Take(count) : RangePool::Range();
}

std::vector<RangePool::Range> GetRanges(std::span<const GlPieces::Place> places,
                                        RangePool::Range GlPieces::Place::* part)
{
    std::vector<RangePool::Range> ranges;
    for (const GlPieces::Place& place : places)
        if ((place.*part).count > 0)
            ranges.push_back(place.*part);
    return ranges;
}

/// Which vertex arrays are switched on besides that of the places.
struct Arrays
{
    bool hasNormals = glIsEnabled(GL_NORMAL_ARRAY) == GL_TRUE;
    bool hasColors = glIsEnabled(GL_COLOR_ARRAY) == GL_TRUE;
};

void Switch(GLenum array, bool isOn)
{
    (isOn ? glEnableClientState : glDisableClientState)(array);
}

} // namespace

/// What OpenGL has. Whoever draws may still need it when the pieces have gone.
class GlPieces::Memory
{
public:
    Memory() = default;
    ~Memory() { m_owner.Delete(mmedia::GlOwner::Kind::Buffers, std::array{m_vertices.name, m_indices.name}); }
    Memory(const Memory&) = delete;
    Memory& operator=(const Memory&) = delete;

    [[nodiscard]] bool IsWhole() const noexcept { return m_isWhole && m_owner.IsCurrent(); }
    /// Says that some pieces will never come.
    void GiveUp() noexcept { m_isWhole = false; }

    void Store(std::vector<NewPiece> pieces);
    void Draw(Ranges ranges, std::uint32_t primitive, const Arrays& arrays) const;

private:
    /// Grows as it is filled.
    struct Buffer
    {
        std::uint32_t name = 0;
        std::size_t size = 0; ///< bytes
    };

    template <class Element>
    static void MakeRoom(Buffer& buffer, std::size_t count);
    template <class Element>
    static void Store(const Buffer& buffer, const RangePool::Range& range, std::span<const Element> elements);

    mmedia::GlOwner m_owner;
    Buffer m_vertices;
    Buffer m_indices;
    std::atomic<bool> m_isWhole = true;
};

void GlPieces::Memory::Store(std::vector<NewPiece> pieces)
{
    const auto getEnd = [](const RangePool::Range& range) { return range.first + range.count; };
    std::size_t vertexCount = 0;
    std::size_t indexCount = 0;
    for (const auto& [place, piece] : pieces)
    {
        vertexCount = std::max(vertexCount, getEnd(place.vertices));
        indexCount = std::max({indexCount, getEnd(place.indices), getEnd(place.edges)});
    }
    const bool wasWhole = m_isWhole.exchange(false);
    MakeRoom<PieceVertex>(m_vertices, vertexCount);
    MakeRoom<std::uint32_t>(m_indices, indexCount);
    m_isWhole = wasWhole;

    for (auto& [place, piece] : pieces)
    {
        Store<PieceVertex>(m_vertices, place.vertices, piece.vertices);
        for (const auto& [range, indices] :
             {std::pair(&place.indices, &piece.indices), std::pair(&place.edges, &piece.edges)})
        {
            for (std::uint32_t& index : *indices)
                index += static_cast<std::uint32_t>(place.vertices.first);
            Store<std::uint32_t>(m_indices, *range, *indices);
        }
    }
}

template <class Element>
void GlPieces::Memory::Store(const Buffer& buffer, const RangePool::Range& range, std::span<const Element> elements)
{
    if (elements.empty())
        return; // there may be no buffer yet
    glBindBuffer(GL_COPY_WRITE_BUFFER, buffer.name);
    glBufferSubData(GL_COPY_WRITE_BUFFER,
                    static_cast<GLintptr>(range.first * sizeof(Element)),
                    static_cast<GLsizeiptr>(elements.size_bytes()),
                    elements.data());
    glBindBuffer(GL_COPY_WRITE_BUFFER, 0);
}

/// @param count how many elements there are to be
template <class Element>
void GlPieces::Memory::MakeRoom(Buffer& buffer, std::size_t count)
{
    if (count * sizeof(Element) <= buffer.size)
        return;
    const std::size_t size = std::max(count * sizeof(Element), buffer.size + buffer.size / 2);
    GLuint name = 0;
    glGenBuffers(1, &name);
    glBindBuffer(GL_COPY_WRITE_BUFFER, name);
    glBufferData(GL_COPY_WRITE_BUFFER, static_cast<GLsizeiptr>(size), nullptr, GL_DYNAMIC_DRAW);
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
    glDeleteBuffers(1, &buffer.name);
    buffer.name = name;
    buffer.size = size;
}

/// Those that lie side by side are drawn in one go.
void GlPieces::Memory::Draw(Ranges ranges, std::uint32_t primitive, const Arrays& arrays) const
{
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

    constexpr GLsizei stride = sizeof(PieceVertex);
    glPushClientAttrib(GL_CLIENT_VERTEX_ARRAY_BIT);
    glEnableClientState(GL_VERTEX_ARRAY);
    Switch(GL_NORMAL_ARRAY, arrays.hasNormals);
    Switch(GL_COLOR_ARRAY, arrays.hasColors);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices.name);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices.name);
    glVertexPointer(3, GL_FLOAT, stride, GetOffset(offsetof(PieceVertex, place)));
    glNormalPointer(GL_SHORT, stride, GetOffset(offsetof(PieceVertex, normal)));
    glColorPointer(4, GL_UNSIGNED_BYTE, stride, GetOffset(offsetof(PieceVertex, color)));
    glMultiDrawElements(primitive, counts.data(), GL_UNSIGNED_INT, offsets.data(), static_cast<GLsizei>(counts.size()));
    glPopClientAttrib();
}

/// New pieces on their way. A frame that was noted may never be drawn, as when something else in it fails.
class GlPieces::Delivery
{
public:
    Delivery(std::shared_ptr<Memory> memory, std::vector<NewPiece> pieces)
        : m_memory(std::move(memory)), m_pieces(std::move(pieces))
    {
    }
    ~Delivery()
    {
        if (!m_pieces.empty())
            m_memory->GiveUp();
    }
    Delivery(const Delivery&) = delete;
    Delivery& operator=(const Delivery&) = delete;

    void Store() { m_memory->Store(std::exchange(m_pieces, {})); }

private:
    const std::shared_ptr<Memory> m_memory;
    std::vector<NewPiece> m_pieces;
};

GlPieces::GlPieces() : m_memory(std::make_shared<Memory>()) {}

GlPieces::~GlPieces() = default;

bool GlPieces::IsCurrent() const noexcept
{
    return m_memory->IsWhole();
}

GlPieces::Place GlPieces::Add(Piece piece)
{
    const Place place = {Take(m_vertices, piece.vertices.size()),
                         Take(m_indices, piece.indices.size()),
                         Take(m_indices, piece.edges.size())};
    m_new.push_back({place, std::move(piece)});
    return place;
}

void GlPieces::Remove(const Place& place)
{
    m_vertices.Give(place.vertices);
    m_indices.Give(place.indices);
    m_indices.Give(place.edges);
}

void GlPieces::Draw(std::span<const Place> places)
{
    Draw(GetRanges(places, &Place::indices), GL_TRIANGLES);
}

void GlPieces::DrawEdges(std::span<const Place> places)
{
    const Ranges ranges = GetRanges(places, &Place::edges);
    Draw(ranges, GL_LINES);
    Draw(ranges, GL_POINTS); // of lines that are shorter than a pixel OpenGL leaves out most
}

void GlPieces::Draw(const Ranges& ranges, std::uint32_t primitive)
{
    if (ranges.empty())
        return;
    const auto delivery = std::make_shared<Delivery>(m_memory, std::exchange(m_new, {}));
    mmedia::DrawWithFrame(
        [memory = m_memory, delivery, ranges, primitive, arrays = Arrays()]
        {
            delivery->Store();
            memory->Draw(ranges, primitive, arrays);
        });
}

}
