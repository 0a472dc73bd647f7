/*
 * Provides what several tests need: the cube as a stock, the cutting part of a tool as outlines or
 * as triangles, cuts along a row of poses, and the points of a carved stock as one flat list.
 * GetDepthInCube calculates depths from the cube's faces alone, so that they can be held against
 * those that ReadVertices finds in the field.
 */
#include "cuts.h"

#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>

#include <tests/support/Meshes.h>

namespace cuts
{

using verifier::Index;
using verifier::Lattice;

cadcam::vxTMesh<float> MakeCube()
{
    return *tests::Block({Side, Side, Side});
}

verifier::Stock MakeStock(double cell, unsigned threadCount)
{
    return verifier::Stock(MakeCube(), {{0, 0, 0}, {Side, Side, Side}}, cell, threadCount);
}

Bodies MakeBodies(const cadcam::vxRevolvedTool& tool, double chordTolerance)
{
    Bodies bodies;
    const cadcam::vxRevolvedToolApproximation outlines(tool);
    // One outline of the tool may yield several convex ones; all of them go into the same list.
    for (const auto& outline : outlines.GetBodies(cadcam::ToolParts::CuttingPart))
        for (verifier::ConvexOutline& body : verifier::MakeConvexOutlines(outline, chordTolerance))
            bodies.outlines.push_back(std::move(body));
    return bodies;
}

Bodies MakeSolids(const cadcam::vxRevolvedTool& tool, double chordTolerance)
{
    const cadcam::vxToolMeshCreator creator(tool, {.chordTolerance = chordTolerance});
    return {{}, {std::make_shared<const verifier::Solid>(creator.GetMesh(cadcam::ToolParts::CuttingPart))}};
}

std::vector<verifier::Cut> MakeCuts(const Poses& poses, const Bodies& bodies)
{
    std::vector<verifier::Cut> cuts;
    // Starting at 1 gives one cut fewer than there are poses, and none for a single pose or an
    // empty list.
    for (std::size_t i = 1; i < poses.size(); ++i)
        cuts.push_back({{poses[i - 1], poses[i], &bodies}, {}});
    return cuts;
}

std::vector<Vertex> ReadVertices(const verifier::Stock& stock)
{
    const Lattice& lattice = stock.GetField().GetLattice();
    std::vector<Vertex> vertices;
    for (std::size_t number = 0; number < lattice.GetTileCount(); ++number)
    {
        const Index tile = lattice.GetTile(number);
        const verifier::Field::Reader reader(stock.GetField(), tile);
        const auto readBlock = [&](const Index& place)
        {
            verifier::Block block;
            reader.Read(place, block);
            // Counts along with ForEachIndex, so this relies on a block storing its points in the
            // order in which they are visited.
            std::size_t i = 0;
            const auto readVertex = [&](const Index& at)
            {
                Index index{};
                // Point 3 of block 2 in tile 1 has the index TileSize + 2 * Block::Size + 3 in the
                // whole lattice.
                for (std::size_t axis = 0; axis < 3; ++axis)
                    index[axis] = tile[axis] * Lattice::TileSize + place[axis] * verifier::Block::Size + at[axis];
                vertices.push_back({lattice.GetPlace(index), block.depths[i], block.causes[i]});
                ++i;
            };
            verifier::ForEachIndex({0, 0, 0}, {3, 3, 3}, readVertex);
        };
        constexpr int last = Lattice::TileBlocks - 1;
        verifier::ForEachIndex({0, 0, 0}, {last, last, last}, readBlock);
    }
    return vertices;
}

double GetDepthInCube(const verifier::Vector& place)
{
    // How far a coordinate lies beyond the cube: 3 for 23, 2 for -2, and 0 for anything between
    // the faces.
    const auto getOutside = [](double x) { return std::max({-x, x - Side, 0.0}); };
    // Beside an edge or a corner the distances add up as in a right triangle: (23, 24, 10) is 5
    // away, which gives a depth of -5.
    const double outside = std::hypot(getOutside(place.x), getOutside(place.y), getOutside(place.z));
    if (outside > 0)
        return -outside;
    // Inside, the nearest face counts: (1, 5, 10) is 1 deep.
    return std::min({place.x, place.y, place.z, Side - place.x, Side - place.y, Side - place.z});
}

}
