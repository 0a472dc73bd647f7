#pragma once

#include <engines/verifier/core/Sweep.h>

#include <iterator>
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

/// What tiles still lack, since nobody has needed it yet.
class WaitingTiles
{
public:
    /// @param tiles of which nobody asks anything
    void Add(std::span<const TileWork> tiles)
    {
        constexpr std::size_t solidEffort = 500; // of a sweep, compared with those of round bodies
        std::unordered_map<const Sweep*, const Sweep*> copies;
        const auto keep = [&](const Sweep* sweep)
        {
            m_effort += sweep->solid != nullptr ? solidEffort : 1;
            const Sweep*& copy = copies[sweep];
            if (copy == nullptr)
                copy = &m_kept.emplace_back(*sweep);
            return copy;
        };
        for (const TileWork& work : tiles)
            std::ranges::transform(work.sweeps, std::back_inserter(m_sweeps[work.tile]), keep);
    }

    /// How much has been added since Clear: one for each sweep in a tile, and more for those of solids.
    [[nodiscard]] std::size_t GetEffort() const noexcept { return m_effort; }

    [[nodiscard]] std::vector<TileWork> GetAll() const
    {
        std::vector<TileWork> tiles;
        for (const auto& [tile, sweeps] : m_sweeps)
            tiles.push_back({tile, sweeps});
        return tiles;
    }

    /// Has these tiles cut with what they lack.
    void Join(std::span<TileWork> tiles) const
    {
        for (TileWork& work : tiles)
            if (const auto found = m_sweeps.find(work.tile); found != m_sweeps.end())
                work.earlier = found->second;
    }

    /// They lack nothing any more.
    void Drop(std::span<const TileWork> tiles)
    {
        for (const TileWork& work : tiles)
            m_sweeps.erase(work.tile);
    }

    void Clear() noexcept
    {
        m_sweeps.clear();
        m_kept.clear();
        m_effort = 0;
    }

private:
    std::unordered_map<std::size_t, std::vector<const Sweep*>> m_sweeps; ///< by the numbers of the tiles
    std::deque<Sweep> m_kept;                                            ///< that these name
    std::size_t m_effort = 0;
};

}
