#pragma once

#include <engines/verifier/core/Stock.h>
#include <engines/verifier/core/reachedtiles.h>

#include <deque>
#include <functional>
#include <unordered_map>

namespace verifier
{

/// The sweeps that may reach a tile, in their order.
struct TileWork
{
    std::size_t tile;
    std::span<const Sweep* const> sweeps;
    bool isAsked = false;                       ///< one of them asks what it touches
    std::span<const Sweep* const> earlier = {}; ///< that have waited, and pass the tile before them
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

    /// Keeps the work of these tiles for later, when Take has made other sweeps. None of them asks anything.
    void Postpone(std::span<const TileWork> tiles);
    [[nodiscard]] std::vector<TileWork> GetPostponed() const;
    /// How much has been postponed since ForgetAll: one for each sweep in a tile, and more for those of solids.
    [[nodiscard]] std::size_t GetPostponedEffort() const noexcept { return m_postponedEffort; }
    /// Adds what was postponed for these tiles.
    void Join(std::span<TileWork> tiles) const;
    /// Nothing waits for these tiles any more.
    void Forget(std::span<const TileWork> tiles);
    void ForgetAll() noexcept;

private:
    struct Stretch;
    class Part;

    [[nodiscard]] std::size_t CountPlaces(const TileRange& range) const;
    void SortIntoTiles(const Field& field, const TileRange& range, std::size_t partCount, unsigned threadCount);

    std::vector<Stretch> m_stretches;
    std::vector<Part> m_parts;
    std::vector<TileWork> m_tiles;
    std::unordered_map<std::size_t, std::vector<const Sweep*>> m_postponed; ///< by the numbers of the tiles
    std::deque<Sweep> m_kept;                                               ///< that these name
    std::size_t m_postponedEffort = 0;
    std::uint32_t m_firstCause = 0;
    Purpose m_purpose = Purpose::Cutting;
    std::uint32_t m_questionCount = 0;
};

}
