#pragma once

#include <engines/verifier/core/NearSweeps.h>
#include <engines/verifier/core/fitvertex.h>

#include <unordered_map>

namespace verifier
{

/// Finds where exactly the surface crosses the edges of the lattice, from the moves and triangles that made it.
class CrossingFinder
{
public:
    struct End
    {
        Vector place;
        float depth;
        std::uint32_t cause;
    };

    /// Knows the edges in and around a tile.
    CrossingFinder(const Stock& stock, const Index& tile);

    /// The first surface on the way from the material into the air.
    /// @param others causes found nearby, which may come before those of the ends
    [[nodiscard]] Crossing Find(const End& material, const End& air, std::span<const std::uint32_t> others);

private:
    struct Found
    {
        double time; ///< 0 at the end in the material
        Vector normal;
        std::uint32_t cause;
    };

    /// What is known of a cause for as long as the tile is looked at.
    struct Cause
    {
        std::uint32_t number;
        std::vector<LocalSweep> sweeps = {}; ///< none for a triangle
        bool isAdding = false;
        bool hasSolid = false;
    };

    /// Seen from the middle of the tile.
    struct Line
    {
        Vector start;
        Vector way;
    };

    [[nodiscard]] std::optional<Found> MeetLast(const End& material, const End& air);
    /// @param latest what begins later may be left out
    [[nodiscard]] std::optional<Found> Meet(const Cause& cause, const End& material, const End& air, double latest);
    [[nodiscard]] std::optional<Found> MeetOutlines(const std::vector<LocalSweep>& sweeps, const Line& line,
                                                    double latest) const;
    [[nodiscard]] static std::optional<Found> MeetSmooth(const Bounds& distances, std::size_t inside, double first,
                                                         double last);
    [[nodiscard]] std::optional<Found> MeetSolids(const std::vector<LocalSweep>& sweeps, const Line& line) const;
    [[nodiscard]] std::optional<Found> Leave(const std::vector<LocalSweep>& sweeps, const Line& line) const;
    [[nodiscard]] Crossing MeetBetween(const End& material, const End& air) const;
    [[nodiscard]] std::optional<Found> MeetTriangle(std::uint32_t cause, const End& material, const End& air) const;
    [[nodiscard]] const Cause& GetCause(std::uint32_t number);
    /// Those of its sweeps that an edge which begins at the place may meet.
    [[nodiscard]] const std::vector<LocalSweep>& GetSweepsNear(const Cause& cause, const Vector& place);
    /// The least distances to any of the sweeps, and in which direction they grow.
    void Measure(const std::vector<LocalSweep>& sweeps, const Places& places, Bounds& nearest) const;

    const Stock& m_stock;
    const Carving& m_carving;
    NearSweeps m_near;
    float m_tolerance;
    std::unordered_map<std::uint32_t, Cause> m_known;
    std::unordered_map<std::uint64_t, std::vector<LocalSweep>> m_nearSweeps; ///< for a cause and a cube
    std::vector<const Cause*> m_causes;                                      ///< of the edge that is looked at
};

}
