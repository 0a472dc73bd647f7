/*
 * Checks that packing a mesh into batches with 16-bit indices loses, doubles or changes no
 * triangle or line. A plate is built and packed, and the positions of all corners are collected
 * from both forms, sorted and compared, so the order of storage does not matter. Limits on batches
 * and vertices keep the packing from becoming wasteful.
 */
#include <mmedia/drawing/PackedMesh.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace
{

using namespace mmedia;

/// A plate of squares, with a line along each row.
MeshBuffers MakePlate(std::uint32_t squaresPerSide)
{
    // With n squares per side there are (n + 1) * (n + 1) vertices, 2 * n * n triangles and n * n
    // lines. No two vertices share a position, so a position identifies its vertex in the
    // comparison.
    MeshBuffers plate;
    const std::uint32_t inRow = squaresPerSide + 1;
    for (std::uint32_t vertex = 0; vertex < inRow * inRow; ++vertex)
        plate.vertices.push_back(
            {{static_cast<float>(vertex % inRow), static_cast<float>(vertex / inRow), 0}, {0, 0, 1}});
    for (std::uint32_t row = 0; row < squaresPerSide; ++row)
        for (std::uint32_t corner = row * inRow; corner < row * inRow + squaresPerSide; ++corner)
        {
            plate.triangles.push_back({corner, corner + 1, corner + inRow});
            plate.triangles.push_back({corner + inRow, corner + 1, corner + inRow + 1});
            plate.lines.push_back({corner, corner + 1});
        }
    return plate;
}

template <std::size_t Corners>
using Places = std::vector<std::array<std::pair<float, float>, Corners>>;

/// Where the corners of all triangles or lines lie, in whatever order they are stored.
template <std::size_t Corners>
Places<Corners> GetPlaces(const MeshBuffers& mesh, const std::vector<std::array<std::uint32_t, Corners>>& indices)
{
    // Only the list of places is sorted, not the corners within one, so the packed mesh must also
    // keep the first corner and the winding of each triangle.
    Places<Corners> places;
    for (const auto& corners : indices)
    {
        auto& place = places.emplace_back();
        std::ranges::transform(corners,
                               place.begin(),
                               [&](std::uint32_t corner)
                               {
                                   const auto& position = mesh.vertices[corner].position;
                                   return std::pair(position.x, position.y);
                               });
    }
    std::ranges::sort(places);
    return places;
}

template <std::size_t Corners>
Places<Corners> GetPlaces(const PackedMesh& mesh, PackedMesh::Range PackedMesh::Batch::* range)
{
    // Corners cannot be deduced from these arguments and must be given by the caller, to suit the
    // chosen range: 3 for triangles, 2 for edges.
    Places<Corners> places;
    for (const PackedMesh::Batch& batch : mesh.GetBatches())
        for (std::size_t first = 0; first < (batch.*range).count; first += Corners)
        {
            auto& place = places.emplace_back();
            for (std::size_t corner = 0; corner < Corners; ++corner)
            {
                // The count of a range is in indices, not in triangles or lines. An index is
                // relative to the first vertex of its batch, and at() throws if either lookup
                // leaves its array.
                const std::uint16_t index = mesh.GetIndices().at((batch.*range).first + first + corner);
                const auto& position = mesh.GetVertices().at(batch.firstVertex + index).position;
                place[corner] = {position.x, position.y};
            }
        }
    std::ranges::sort(places);
    return places;
}

TEST(PackedMesh, HoldsLargeMeshesInAnyOrder)
{
    struct Case
    {
        const char* name;
        std::uint32_t squaresPerSide;
        bool isShuffled;
        std::size_t batches; ///< at most
    };
    // A plate of 400 squares per side has 401 * 401 = 160801 vertices. One batch reaches at most
    // 65536 of them, so at least 3 batches are needed.
    const Case cases[] = {
        {"small", 10, true, 1},
        {"large", 400, false, 4},
        {"large and shuffled", 400, true, 5},
    };
    for (const Case& each : cases)
    {
        MeshBuffers plate = MakePlate(each.squaresPerSide);
        if (each.isShuffled)
            std::ranges::shuffle(plate.triangles, std::mt19937(1));
        const PackedMesh packed(plate);
        EXPECT_LE(packed.GetBatches().size(), each.batches) << each.name;
        // Vertices may be repeated between batches, but by less than a tenth: the small plate has
        // 121 and must stay below 133.
        EXPECT_LT(packed.GetVertices().size(), plate.vertices.size() * 11 / 10) << each.name;
        EXPECT_TRUE(GetPlaces<3>(packed, &PackedMesh::Batch::triangles) == GetPlaces(plate, plate.triangles))
            << each.name;
        EXPECT_TRUE(GetPlaces<2>(packed, &PackedMesh::Batch::edges) == GetPlaces(plate, plate.lines)) << each.name;
    }
}

} // namespace
