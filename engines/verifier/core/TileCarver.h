#pragma once

#include <engines/verifier/core/NearOutline.h>
#include <engines/verifier/core/SolidView.h>
#include <engines/verifier/core/Tile.h>
#include <engines/verifier/core/carving.h>

#include <atomic>
#include <deque>

namespace verifier
{

/// Removes from one tile after the other what bodies sweep.
///
/// The tile is halved along each axis again and again, down to its blocks. On the way, the list of sweeps gets shorter:
/// those that are too far away fall out, and those that can't come as near to any vertex as another one. What lies
/// deep inside a sweep is air at once. Only where sweeps ask questions or are blunt, their order matters.
class TileCarver
{
public:
    struct Change
    {
        bool hasRemoved = false; ///< any material
        bool hasChanged = false; ///< also when only what is known about its surface is another
    };
    using Answers = std::vector<std::atomic<bool>>;

    /// @param answers become true for questions to which that is the answer
    TileCarver(const Lattice& lattice, const Carving& carving, Answers& answers);

    /// @param sweeps in their order
    /// @returns what has happened to the tile
    Change Carve(Tile& tile, const Index& place, std::span<const Sweep* const> sweeps);

private:
    /// A cube of vertices.
    struct Node
    {
        Index corner; ///< its first vertex, within the tile
        int size;     ///< in vertices
    };

    /// Their sweeps are numbers in m_sweeps.
    using Candidates = std::vector<Candidate>;

    /// What one level of halving needs, kept from one node to the next.
    struct Level
    {
        std::array<Candidates, 8> children; ///< in the order of the sweeps
    };

    void CarveNode(const Node& node, const Candidates& candidates, std::size_t depth);
    void Measure(const LocalSweep& sweep, const Places& places, float reach, unsigned air, Bounds& bounds) const;
    [[nodiscard]] unsigned SortIntoChildren(const Node& node, const Candidates& candidates, unsigned air, Level& level);
    void DropCovered(const Node& node, Candidates& candidates) const;
    void DropSameFloor(const Node& node, Candidates& candidates) const;
    [[nodiscard]] bool HasQuestion(const Candidates& candidates) const noexcept;
    [[nodiscard]] bool DependOnOrder(const Candidates& candidates) const noexcept;
    void CarveBlock(const Node& node, Candidates& candidates);
    [[nodiscard]] bool Cut(const Candidate& candidate, const Node& node, const BlockPlace& place, Block& block);
    [[nodiscard]] bool Push(const Candidate& candidate, const Node& node, const BlockPlace& place, Block& block);
    [[nodiscard]] bool Touches(const Candidate& candidate, const Node& node, const Block& block, float depth);
    [[nodiscard]] Plane GetPlaneFromCorner(const Candidate& candidate) const noexcept;
    void Clear(const Node& node);

    [[nodiscard]] static std::array<Index, 2> GetBlocks(const Node& node) noexcept;
    [[nodiscard]] Node GetChild(const Node& node, std::size_t child) const noexcept;
    [[nodiscard]] std::array<float, 3> GetMiddle(const Node& node) const noexcept;
    [[nodiscard]] BlockPlace GetPlace(const Node& block) const noexcept;
    [[nodiscard]] float GetSlack(const LocalSweep& sweep, const Node& node) const noexcept;

    const Lattice& m_lattice;
    const Carving& m_carving;
    Answers& m_answers;
    float m_cell;
    float m_band;
    float m_margin; ///< more than rounding and the tolerance of depths can falsify

    Vector m_centre; ///< of the tile
    std::vector<LocalSweep> m_sweeps;
    std::deque<SolidView> m_solids; ///< that they name
    NearOutline m_near;
    std::array<Level, 3> m_levels;
    Tile* m_tile = nullptr;
    Change m_change;
};

}
