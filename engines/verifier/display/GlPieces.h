#pragma once

#include <engines/verifier/display/PieceMaker.h>
#include <engines/verifier/display/RangePool.h>

#include <memory>

namespace verifier
{

/// Pieces in the memory of OpenGL: all in the same two buffers, so that thousands of them are drawn in a few calls.
///
/// It is made in a context that is current, and drawn in the same or one that shares its objects. It can end anywhere.
/// OpenGL gets new pieces when they are next drawn, which may be on another thread (see mmedia::DrawWithFrame). So no
/// other call needs a context, or has to wait for one.
class GlPieces
{
public:
    GlPieces();
    ~GlPieces();
    GlPieces(const GlPieces&) = delete;
    GlPieces& operator=(const GlPieces&) = delete;

    /// Whether the pieces are there in the current context. Not after OpenGL had no memory for some of them,
    /// or the frame was given up that was to bring them.
    [[nodiscard]] bool IsCurrent() const noexcept;

    struct Place
    {
        RangePool::Range vertices;
        RangePool::Range indices;
        RangePool::Range edges;
    };

    [[nodiscard]] Place Add(Piece piece);
    void Remove(const Place& place);

    /// With vertex arrays as in a new context (see mmedia::DrawingScope), but for those that are switched on.
    /// @throws std::bad_alloc when OpenGL has no memory for what is new
    void Draw(std::span<const Place> places);
    void DrawEdges(std::span<const Place> places);

private:
    class Memory;
    class Delivery;
    struct NewPiece
    {
        Place place;
        Piece piece;
    };
    using Ranges = std::vector<RangePool::Range>;

    void Draw(const Ranges& ranges, std::uint32_t primitive);

    std::shared_ptr<Memory> m_memory;
    RangePool m_vertices;
    RangePool m_indices;
    std::vector<NewPiece> m_new; ///< that OpenGL hasn't got yet
};

}
