#pragma once

#include <engines/verifier/core/Stock.h>
#include <engines/verifier/core/reachedtiles.h>

#include <deque>

namespace verifier
{

/// The sweeps that may reach a tile, in their order.
struct TileWork
{
    std::size_t tile;
    std::span<const Sweep* const> sweeps;
};

/// What the bodies of many cuts sweep, tile by tile. Keeps its memory from one run to the next.
///
/// The threads share out the cuts among themselves to make the sweeps, and then the lattice: each looks through all
/// sweeps for those that reach its part, so that nothing has to be put together afterwards.
class SweptTiles
{
public:
    enum class Purpose : std::uint8_t
    {
        Cutting, ///< removing material, and asking what parts touch
        Adding
    };

    SweptTiles();
    ~SweptTiles();

    /// @param room where tiles are looked for
    /// @param cuts outlast the use of what is found
    /// @param firstCause the number of the first one's move
    void Find(const Field& field, const TileRange& room, std::span<const Cut> cuts, std::uint32_t firstCause,
              Purpose purpose, unsigned threadCount);

    [[nodiscard]] const std::vector<TileWork>& GetTiles() const noexcept { return m_tiles; }

    /// The checked parts of all cuts have numbers from 0, by which the sweeps ask for them.
    [[nodiscard]] std::size_t CountQuestions() const noexcept { return m_questionCount; }

private:
    struct Stretch;
    class Part;

    void MakeSweeps(const Lattice& lattice, std::span<const Cut> cuts, std::uint32_t firstCause, Purpose purpose,
                    unsigned threadCount);
    void SortIntoTiles(const Field& field, const TileRange& room, Purpose purpose, unsigned threadCount);

    std::vector<Stretch> m_stretches;
    std::vector<Part> m_parts;
    std::vector<TileWork> m_tiles;
    std::uint32_t m_questionCount = 0;
};

}
