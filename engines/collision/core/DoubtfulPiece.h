#pragma once

#include <engines/collision/core/hashes.h>
#include <engines/collision/core/rims.h>

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace collision
{

/// Triangles of a mesh that hang together, but may not be closed.
///
/// Most of its edges match all the same. So those that go up from each point are added up by their hashes, and only
/// where something is left are they looked at one by one.
class DoubtfulPiece
{
public:
    /// Of triangles in the same place only one is kept.
    /// @param corners of all triangles of the mesh
    /// @param ranks of all points of the mesh: the numbers from 0 on that they have within their piece
    DoubtfulPiece(std::span<const Corners> corners, std::span<const std::uint32_t> ranks,
                  std::span<const std::uint32_t> triangles);

    /// The triangles that were kept.
    [[nodiscard]] const std::vector<std::uint32_t>& GetMembers() const noexcept { return m_members; }

    /// Members in places where more face one way than the other.
    [[nodiscard]] const std::vector<std::uint32_t>& GetSingles() const noexcept { return m_singles; }

    /// Edges of members that are passed more often one way than the other.
    /// @param areTurned for each member; none are when it is empty
    [[nodiscard]] std::vector<Rim> FindRims(std::span<const std::uint32_t> members,
                                            std::span<const cadcam::vxTPoint3d<float>> points,
                                            const std::vector<bool>& areTurned = {}) const;

    /// Those of the members of which no edge has a match: they stand out from the others, or within them.
    [[nodiscard]] std::vector<std::uint32_t> FindStrays(std::span<const std::uint32_t> members) const;

    /// Whether each edge belongs to an even number of them.
    [[nodiscard]] bool AreEven(std::span<const std::uint32_t> members) const;

    /// Which of the members have to be turned so that neighbours face the same way; nothing for a surface that has one
    /// side only.
    [[nodiscard]] std::optional<std::vector<bool>> FindTurned(std::span<const std::uint32_t> members) const;

private:
    struct Pass
    {
        std::uint32_t low;
        std::uint32_t high;
        std::uint32_t triangle;
        int way; ///< 1 from the low point to the high one, else -1
    };
    struct Neighbour
    {
        std::uint32_t member;
        bool facesSameWay;
    };
    struct Neighbours
    {
        std::array<Neighbour, 3> all{};
        std::uint8_t count = 0; ///< one for each edge that only two members have
    };

    /// Calls back with all passes of an edge, and how much more often it is passed one way, where that isn't 0.
    template <class Look>
    void ForEachUnevenEdge(std::span<const std::uint32_t> members, const std::vector<bool>& areTurned,
                           const Look& look) const;

    [[nodiscard]] std::vector<Neighbours> FindNeighbours(std::span<const std::uint32_t> members) const;

    std::span<const Corners> m_corners;
    std::span<const std::uint32_t> m_ranks;
    std::size_t m_pointCount = 0;
    std::vector<std::uint32_t> m_members;
    std::vector<std::uint32_t> m_singles;
};

}
