#pragma once

#include <engines/collision/core/Triangle.h>
#include <engines/collision/core/hashes.h>

#include <cstdint>
#include <map>
#include <span>
#include <utility>

namespace collision
{

using Edge = std::pair<std::uint32_t, std::uint32_t>; ///< two points by their numbers, the lower one first

[[nodiscard]] inline std::array<Edge, 3> GetEdges(const Corners& corners) noexcept
{
    const auto& [a, b, c] = corners;
    return {std::minmax(a, b), std::minmax(b, c), std::minmax(c, a)};
}

/// Edges that are divided by points, but not for all triangles that they belong to.
class DividedEdges
{
public:
    DividedEdges() = default;

    /// @param edges that may be divided
    /// @param lone those without a match. Their ends are what divides others.
    DividedEdges(std::span<const Edge> edges, std::span<const Edge> lone,
                 std::span<const cadcam::vxTPoint3d<float>> points);

    [[nodiscard]] bool IsEmpty() const noexcept { return m_hashes.empty(); }

    /// That of an edge is the same as that of all its parts, joined by ^.
    [[nodiscard]] std::uint64_t Hash(const Edge& edge) const
    {
        const auto found = m_hashes.empty() ? m_hashes.end() : m_hashes.find(edge);
        return found == m_hashes.end() ? HashEdge(edge.first, edge.second) : found->second;
    }

private:
    std::map<Edge, std::uint64_t> m_hashes;
};

}
