/*
 * Checks that the surfaces drawn at several distances are closed and hold about the same volume as
 * the exact one. JoinPieces makes the pieces of all tiles and reduces them to a Skin, in which
 * gaps between neighbouring tiles show up as open edges. The test builds its CubeLines before the
 * last slot is cut and updates them afterwards, so that they can be compared with new ones which
 * have seen nothing but the final stock.
 */
#include <engines/verifier/display/PieceMaker.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <tests/engines/verifier/cuts.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <deque>
#include <map>
#include <numeric>
#include <ostream>

namespace
{

using namespace verifier;

// Two skins are equal only if their volumes agree to the last bit, which works here because equal
// pieces are summed in the same order.
struct Skin
{
    // Edges that triangles don't pass equally often in both directions; 0 for a closed surface.
    std::size_t openEdgeCount = 0;
    double volume = 0;

    bool operator==(const Skin&) const = default;
};

std::ostream& operator<<(std::ostream& out, const Skin& skin)
{
    return out << skin.volume << " with " << skin.openEdgeCount << " open edges";
}

/// All pieces together.
template <class Surfaces>
Skin JoinPieces(const Stock& stock, const auto& surfaces)
{
    using Edge = std::pair<std::array<float, 3>, std::array<float, 3>>;
    std::map<Edge, int> edges; // how much more often they are passed one way than the other
    Skin skin;
    // Colours don't matter for the shape, so each point gets the same one.
    const TileColoring coloring = [](std::size_t) { return [](const ColoredPoint&) { return PackedColor(); }; };
    const QuadFilter all;
    PieceMaker<Surfaces> maker(coloring, all, false, surfaces);
    for (std::size_t tile = 0; tile < stock.GetField().GetLattice().GetTileCount(); ++tile)
    {
        const Piece piece = maker.Make(tile);
        for (std::size_t first = 0; first < piece.indices.size(); first += 3)
        {
            std::array<Vector, 3> corners;
            for (std::size_t i = 0; i < 3; ++i)
                corners[i] = Vector(piece.vertices[piece.indices[first + i]].place);
            // Adds the signed volume of the tetrahedron between the triangle and the origin. What
            // lies outside the body cancels out, provided that the surface is closed and its
            // triangles all face the same way.
            skin.volume += Dot(corners[0], Cross(corners[1], corners[2])) / 6;
            for (std::size_t i = 0; i < 3; ++i)
            {
                const auto get = [&](std::size_t corner)
                {
                    // The remainder leads from the last corner back to the first.
                    const auto& place = piece.vertices[piece.indices[first + corner % 3]].place;
                    return std::array{place.x, place.y, place.z};
                };
                const auto from = get(i);
                const auto to = get(i + 1);
                // Both directions share one key, with the smaller end first. Neighbouring
                // triangles pass their common edge in opposite directions, so +1 and -1 give 0.
                // Edges without length add nothing. Places are compared exactly, so a corner that
                // is off by one rounding step already opens the surface.
                edges[std::minmax(from, to)] += from < to ? 1 : from > to ? -1 : 0;
            }
        }
    }
    skin.openEdgeCount =
        static_cast<std::size_t>(std::ranges::count_if(edges, [](const auto& edge) { return edge.second != 0; }));
    return skin;
}

/// Slots leave walls and a floor that are thinner than the distance between two points. The last one is cut when the
/// surface is already known.
TEST(PieceMaker, MakesAClosedSurfaceForEveryDistance)
{
    constexpr double cell = 0.1;
    constexpr auto metric = measures::vxMeasurable::Units::Metric;
    const cadcam::vxEndMill mill(cadcam::MillBody{.diameter = 3,
                                                  .fluteLength = 25,
                                                  .shoulderLength = 30,
                                                  .holder = cadcam::vxHolderDefinition(8, 10, metric),
                                                  .arbor = cadcam::vxArborDefinition(metric),
                                                  .units = metric});
    const cuts::Bodies bodies = cuts::MakeBodies(mill, 0.001);
    Stock stock = cuts::MakeStock(cell, 1);
    const auto cutSlot = [&](int slot)
    {
        // The slots are 3 wide and 3.3 apart, which leaves walls of about 0.3 between them.
        const float x = 3 + 3.3F * float(slot);
        // This is the height of the tip, so slot 2 leaves a floor of 0.3 and the others one of 5.
        const float depth = slot == 2 ? 0.3F : 5.0F;
        static_cast<void>(stock.Execute(cuts::MakeCuts({{x, 4, depth, 1, 0, 0, 0}, {x + 0.5F, 25, depth}}, bodies)));
    };
    for (int slot = 0; slot < 4; ++slot)
        cutSlot(slot);
    const std::vector<std::uint32_t> labels(stock.GetMoveCount() + 1, 1);
    const SurfaceStyle rough = {.tolerance = 0.5 * cell,
                                .labels = &labels,
                                .smoothCosine = 0.97,
                                .isFromDepths = true,
                                .getLargestPiece = [](const Index&) { return Lattice::TileSize; }};
    const Lattice& lattice = stock.GetField().GetLattice();
    std::vector<std::size_t> tiles(lattice.GetTileCount());
    std::iota(tiles.begin(), tiles.end(), 0);
    std::deque<CubeLines> known;
    // These know the first four slots only. The last one, cut below, reaches them through their
    // second update.
    for (const int cubeSize : {4, 8, 16})
        known.emplace_back(lattice, rough, cubeSize).Update(stock, tiles);
    cutSlot(4);
    TileSurfaces surfaces(lattice, rough);
    surfaces.Update(stock, tiles);
    // Serves as the measure for the volumes of the coarser surfaces.
    const Skin exact = JoinPieces<const TileSurfaces&>(stock, surfaces);
    EXPECT_EQ(exact.openEdgeCount, 0U);
    for (CubeLines& lines : known)
    {
        const int cubeSize = lines.GetCubeSize();
        lines.Update(stock, tiles);
        CubeLines fresh(lattice, rough, cubeSize);
        fresh.Update(stock, tiles);
        const Skin skin = JoinPieces<DistantSurface>(stock, lines);
        // An update must leave nothing behind of the state before the last slot, so it has to give
        // just what a new start gives.
        EXPECT_EQ(skin, JoinPieces<DistantSurface>(stock, fresh)) << cubeSize;
        EXPECT_EQ(skin.openEdgeCount, 0U) << cubeSize;
        EXPECT_NEAR(skin.volume, exact.volume, 0.15 * exact.volume) << cubeSize << ": thin walls may have none";
    }
}

} // namespace
