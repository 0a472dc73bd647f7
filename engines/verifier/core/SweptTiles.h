#pragma once

#include <engines/verifier/core/Stock.h>
#include <engines/verifier/core/reachedtiles.h>

#include <functional>

namespace verifier
{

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

    /// Makes the sweeps.
    /// @param cuts outlast the use of what is found
    /// @param firstCause the number of the first one's move
    void Take(const Lattice& lattice, std::span<const Cut> cuts, std::uint32_t firstCause, Purpose purpose,
              unsigned threadCount);

    /// The checked parts of all cuts have numbers from 0, by which the sweeps ask for them.
    [[nodiscard]] std::size_t CountQuestions() const noexcept { return m_questionCount; }

    using Function = std::function<void(std::vector<TileWork>&)>;

    /// Calls the function with all tiles of the room that are reached, some of them at a time: long moves in a turning
    /// stock reach so many that the lists of all would take gigabytes.
    void ForEachTiles(const Field& field, const TileRange& room, unsigned threadCount, const Function& function);

private:
    struct Stretch;
    class Part;

    [[nodiscard]] std::size_t CountPlaces(const TileRange& range) const;
    void SortIntoTiles(const Field& field, const TileRange& range, std::size_t partCount, unsigned threadCount);

    std::vector<Stretch> m_stretches;
    std::vector<Part> m_parts;
    std::vector<TileWork> m_tiles;
    Purpose m_purpose = Purpose::Cutting;
    std::uint32_t m_questionCount = 0;
};

}
