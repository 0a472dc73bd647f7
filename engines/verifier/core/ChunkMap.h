#pragma once

#include <engines/verifier/core/Field.h>

#include <limits>
#include <optional>
#include <set>

namespace verifier
{

/// Which parts of the stock hang together. Material does where neighbours along an axis of the lattice both have some.
class ChunkMap
{
public:
    static constexpr std::uint32_t None = std::numeric_limits<std::uint32_t>::max();

    ChunkMap(const Field& field, unsigned threadCount);

    /// Chunks are numbered from 0, by the first of their tiles and lines.
    [[nodiscard]] std::uint32_t GetCount() const noexcept { return m_count; }

    /// The chunk of a vertex within the tile; None in the air.
    [[nodiscard]] std::uint32_t Find(const Index& tile, const Index& vertex) const noexcept;

    /// All with a vertex that is as near to the place as the distance, or in the same cell.
    [[nodiscard]] std::set<std::uint32_t> FindNear(const Vector& place, double distance) const;

    /// How many cells the chunk can go along the axis until it meets another one; nothing when it never does.
    [[nodiscard]] std::optional<int> CountFreeSteps(std::uint32_t chunk, std::size_t axis, bool isUpwards) const;

private:
    static constexpr std::size_t LineCount = std::size_t{Lattice::TileSize} * Lattice::TileSize;

    /// Vertices side by side along x.
    struct Run
    {
        std::uint32_t vertices; ///< a bit for each
        std::uint32_t chunk;
    };

    /// One that is all material has a single run, which stands for every line.
    struct TileRuns
    {
        std::vector<Run> runs;
        std::vector<std::uint32_t> lines; ///< the first run of each, and the end

        [[nodiscard]] std::span<const Run> GetLine(std::size_t line) const noexcept
        {
            if (lines.empty())
                return runs;
            return std::span(runs).subspan(lines[line], lines[line + 1] - lines[line]);
        }
    };

    [[nodiscard]] static TileRuns ReadRuns(const Field& field, std::size_t number);

    const Lattice& m_lattice;
    std::vector<TileRuns> m_tiles;
    std::uint32_t m_count = 0;
};

}
