#pragma once

#include <engines/verifier/display/PieceMaker.h>
#include <engines/verifier/display/RangePool.h>

#include <mmedia/drawing/GlOwner.h>

namespace verifier
{

/// Pieces in the memory of OpenGL: all in the same two buffers, so that thousands of them are drawn in a few calls.
///
/// It is made in a context that is current, and used in the same or one that shares its objects. It can end anywhere.
class GlPieces
{
public:
    GlPieces() = default;
    ~GlPieces();
    GlPieces(const GlPieces&) = delete;
    GlPieces& operator=(const GlPieces&) = delete;

    /// Whether the pieces are there in the current context. Not after OpenGL had no memory for some of them.
    [[nodiscard]] bool IsCurrent() const noexcept { return m_isWhole && m_owner.IsCurrent(); }

    struct Place
    {
        RangePool::Range vertices;
        RangePool::Range indices;
        RangePool::Range edges;
    };

    /// @throws std::bad_alloc when OpenGL has no memory for it
    [[nodiscard]] Place Add(Piece piece);
    void Remove(const Place& place);

    /// Vertex arrays have to be as in a new context (see mmedia::DrawingScope).
    void Draw(std::span<const Place> places) const;
    void DrawEdges(std::span<const Place> places) const;

private:
    /// Grows as it is filled.
    struct Buffer
    {
        std::uint32_t name = 0;
        std::size_t size = 0; ///< bytes
        RangePool pool;
    };

    template <class Element>
    [[nodiscard]] static RangePool::Range Store(Buffer& buffer, std::span<const Element> elements);
    void Draw(std::span<const Place> places, RangePool::Range Place::* part, std::uint32_t primitive) const;
    static void Grow(Buffer& buffer, std::size_t size);

    mmedia::GlOwner m_owner;
    Buffer m_vertices;
    Buffer m_indices;
    bool m_isWhole = true;
};

}
