#pragma once

#include <engines/verifier/core/Field.h>

#include <functional>
#include <limits>
#include <optional>
#include <set>

namespace verifier
{

/// Which parts of the stock hang together. Material does where neighbours along an axis of the lattice both have some.
///
/// In each tile, the pieces that hang together within it are found first. They are kept until it is cut again.
class ChunkMap
{
public:
    static constexpr std::uint32_t None = std::numeric_limits<std::uint32_t>::max();

    /// @param field must outlive the map
    ChunkMap(const Field& field, unsigned threadCount);

    /// Follows what has changed in the field. Chunks get new numbers.
    void Update();

    /// Chunks are numbered from 0, by the first of their tiles and lines.
    [[nodiscard]] std::uint32_t GetCount() const noexcept { return m_count; }

    /// Goes up when chunks have got other numbers also where the stock is as before.
    [[nodiscard]] std::uint32_t GetNumbering() const noexcept { return m_numbering; }

    /// The chunk of a vertex within the tile; None in the air.
    [[nodiscard]] std::uint32_t Find(const Index& tile, const Index& vertex) const noexcept;

    /// For each line of a tile along x, by y + 32 z, a bit for each vertex.
    using Lines = std::array<std::uint32_t, std::size_t{Lattice::TileSize} * Lattice::TileSize>;

    /// @returns the vertices of a tile that are in one of the chosen chunks; nothing when there are none
    [[nodiscard]] std::optional<Lines> FindVertices(std::size_t tile,
                                                    const std::function<bool(std::uint32_t)>& isChosen) const;

    /// All with a vertex that is as near to the place as the distance, or in the same cell.
    [[nodiscard]] std::set<std::uint32_t> FindNear(const Vector& place, double distance) const;

    /// How many cells the chunk can go along the axis until it meets another one; nothing when it never does.
    [[nodiscard]] std::optional<int> CountFreeSteps(std::uint32_t chunk, std::size_t axis, bool isUpwards) const;

private:
    static constexpr std::size_t LineCount = std::tuple_size_v<Lines>;

    /// Material in lines along x: vertices side by side are a run.
    struct TilePieces
    {
        std::vector<std::uint32_t> lines;    ///< as in Lines; empty when all is the same
        std::vector<std::uint16_t> starts;   ///< the first run of each line, when there are several pieces
        std::vector<std::uint16_t> runs;     ///< the piece of each
        std::vector<std::uint32_t> chunks;   ///< of each piece; none in the air
        std::optional<std::uint32_t> change; ///< of the tile, after which it was read

        [[nodiscard]] std::uint32_t GetLine(std::size_t line) const noexcept
        {
            return !lines.empty() ? lines[line] : chunks.empty() ? 0 : ~std::uint32_t{0};
        }
        /// @param x of a vertex in the material
        [[nodiscard]] std::size_t GetPiece(std::size_t line, int x) const noexcept;
    };

    class PieceFinder;

    [[nodiscard]] std::optional<std::size_t> FindNext(std::size_t tile, std::size_t axis) const;
    static void ForEachContact(const TilePieces& tile, const TilePieces& next, std::size_t axis, const auto& function);
    void NumberChunks();

    const Field& m_field;
    const Lattice& m_lattice;
    unsigned m_threadCount;
    std::vector<TilePieces> m_tiles;
    std::uint32_t m_count = 0;
    std::uint32_t m_numbering = 0;
};

}
