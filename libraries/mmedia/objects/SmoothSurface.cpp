/*
 * Computes which triangles around each place share a vertex, so that the surface is shaded round
 * up to the smoothing angle. The constructor prepares the triangles in a fixed order: repeated
 * ones go first, then neighbours are turned alike, and only then are face normals taken, since
 * they follow the final corner order. MakeBuffers visits place after place, groups the triangles
 * there and gives each group a vertex with the averaged normal. Its triangles are numbered as in
 * m_triangles, which may have fewer than the mesh.
 */
#include <mmedia/objects/SmoothSurface.h>

#include <mmedia/objects/normals.h>

#include <misc/numbers/angles.h>

#include <platform/largepages.h>

#include <limits>

namespace mmedia
{
namespace
{

constexpr std::uint32_t None = std::numeric_limits<std::uint32_t>::max();

/// Points no further apart are in one place.
constexpr float PlacePrecision = 1e-12f;

/// Parts are often divided into just such steps that their faces meet at the smoothing angle. What rounding leaves of
/// it must not decide which edges are seen.
constexpr double CosineRounding = 1e-6;

/// Where faces meet at 19.5 to 160.5 degrees there is an edge to be seen.
constexpr float FoldCosine = 0.9428f;

} // namespace

// For 30 degrees the limit is 0.866025 - 0.000001 = 0.866024, so faces that meet at 30 degrees
// still look round when rounding makes their cosine a little too small.
SmoothSurface::SmoothSurface(const MeshBuffers::Mesh& mesh, double smoothingAngle)
    : m_triangles(mesh, PlacePrecision),
      m_smallestCosine(static_cast<float>(std::cos(misc::RadiansPerDegree * smoothingAngle) - CosineRounding))
{
    RemoveRepeatedTriangles();
    TurnNeighboursAlike();
    TakeNormals(mesh);
}

MeshBuffers SmoothSurface::MakeBuffers(bool withLines)
{
    MeshBuffers buffers;
    platform::ReserveInLargePages(buffers.triangles, m_triangles.GetTriangles().size());
    platform::ReserveInLargePages(buffers.vertices, m_triangles.GetPlaces().size());
    // The triangles need their full size beforehand, because MakeVerticesAt fills in single
    // corners, and those of one triangle are set at three different places.
    buffers.triangles.resize(m_triangles.GetTriangles().size());
    std::vector<std::uint32_t> firstVertices(m_triangles.GetPlaces().size());
    for (std::uint32_t place = 0; place < firstVertices.size(); ++place)
    {
        firstVertices[place] = static_cast<std::uint32_t>(buffers.vertices.size());
        MakeVerticesAt(place, buffers);
    }
    buffers.isClosed = m_triangles.EncloseSolids();
    if (withLines)
        AppendLines(firstVertices, buffers);
    return buffers;
}

// Two triangles on a common edge with the same third place have all three places in common,
// whichever way they face. With triangle 0 at (4, 7, 9) and triangle 3 at (7, 4, 9), the edge from
// 4 to 7 shows 9 opposite both, and 3 is marked. The sides come in the order of their triangles,
// so the first one stays.
void SmoothSurface::RemoveRepeatedTriangles()
{
    const std::vector<PlacedTriangles::Corners>& triangles = m_triangles.GetTriangles();
    std::vector<bool> isRepeated;
    const auto getThirdPlace = [&](const Side& side) { return triangles[side.triangle][side.GetOppositeCorner()]; };
    m_triangles.ForEachEdge(
        [&](std::uint32_t, std::span<const Side> sides)
        {
            for (; sides.size() > 1; sides = sides.subspan(1))
                for (const Side& later : sides.subspan(1))
                    if (getThirdPlace(later) == getThirdPlace(sides.front()))
                    {
                        // The list gets its size with the first repetition; while it is empty, the
                        // rebuilding in Remove is saved. Later calls find the size right and keep
                        // the marks.
                        isRepeated.resize(triangles.size());
                        isRepeated[later.triangle] = true;
                    }
        });
    if (!isRepeated.empty())
        m_triangles.Remove(isRepeated);
}

bool SmoothSurface::AreNeighboursAlike() const
{
    bool areAlike = true;
    m_triangles.ForEachEdge(
        [&](std::uint32_t, std::span<const Side> sides)
        {
            // Each further side is compared with the first only. Two triangles face the same way
            // when they run along their common edge in opposite directions.
            for (const Side& side : sides.subspan(1))
                areAlike = areAlike && side.RunsUpwards() != sides.front().RunsUpwards();
        });
    return areAlike;
}

/// Goes from the first triangle of each connected part over its sides to all others.
void SmoothSurface::TurnNeighboursAlike()
{
    // A mesh that is in order already needs no list of neighbours.
    if (AreNeighboursAlike())
        return;

    const std::vector<PlacedTriangles::Corners>& triangles = m_triangles.GetTriangles();
    std::vector<std::array<std::uint32_t, 3>> neighbours = FindNeighbours();
    std::vector<bool> isReached(triangles.size());
    std::vector<std::uint32_t> waiting;
    // Triangles are marked when they are put on the stack, not when they are taken off. So each is
    // turned at most once, and never after its own neighbours have been judged by it. A surface
    // with only one side, such as a Möbius strip, therefore keeps some pairs that disagree.
    const auto reach = [&](std::uint32_t triangle)
    {
        isReached[triangle] = true;
        waiting.push_back(triangle);
    };
    for (std::uint32_t start = 0; start < triangles.size(); ++start)
    {
        if (!isReached[start])
            reach(start);
        while (!waiting.empty())
        {
            const std::uint32_t triangle = waiting.back();
            waiting.pop_back();
            for (std::uint32_t side = 0; side < 3; ++side)
            {
                const std::uint32_t neighbour = neighbours[triangle][side];
                if (neighbour == None || isReached[neighbour])
                    continue;
                // The common side must run the other way there.
                const std::uint32_t corner = m_triangles.FindCorner(neighbour, triangles[triangle][side]);
                // Side 0 of (1, 2, 3) runs from 1 to 2. In a neighbour (1, 2, 4) the corner after
                // 1 is 2 as well, so it becomes (2, 1, 4).
                if (triangles[neighbour][(corner + 1) % 3] == triangles[triangle][(side + 1) % 3])
                {
                    m_triangles.TurnOver(neighbour);
                    // Turning (a, b, c) into (b, a, c) leaves side 0 between a and b, but
                    // exchanges the sides b-c and c-a. Their neighbours have to follow.
                    std::swap(neighbours[neighbour][1], neighbours[neighbour][2]);
                }
                reach(neighbour);
            }
        }
    }
}

/// For each side of each triangle the first other one that has it.
std::vector<std::array<std::uint32_t, 3>> SmoothSurface::FindNeighbours() const
{
    std::vector<std::array<std::uint32_t, 3>> neighbours(m_triangles.GetTriangles().size(), {None, None, None});
    m_triangles.ForEachEdge(
        [&](std::uint32_t, std::span<const Side> sides)
        {
            if (sides.size() == 1)
                return;
            // Where triangles 4, 6 and 9 share an edge, 4 gets 6 as its neighbour, while 6 and 9
            // both get 4. A side at the border keeps None.
            neighbours[sides[0].triangle][sides[0].GetNumber()] = sides[1].triangle;
            for (const Side& side : sides.subspan(1))
                neighbours[side.triangle][side.GetNumber()] = sides[0].triangle;
        });
    return neighbours;
}

/// They point to where the triangles are seen counter-clockwise.
void SmoothSurface::TakeNormals(const MeshBuffers::Mesh& mesh)
{
    const std::vector<PlacedTriangles::Corners>& triangles = m_triangles.GetTriangles();
    const std::vector<Point>& places = m_triangles.GetPlaces();
    platform::ReserveInLargePages(m_normals, triangles.size());
    for (std::uint32_t triangle = 0; triangle < triangles.size(); ++triangle)
    {
        const auto [a, b, c] = triangles[triangle];
        const Point normal = MakeNormal(mesh.GetTriangles()[m_triangles.GetSource(triangle)].normal);
        // Only the direction of this product counts, so it isn't brought to length 1. The mesh's
        // face normal is used and merely reversed if the triangle now faces the other way; a null
        // normal stays null.
        const Point front = Cross(places[c] - places[b], places[a] - places[b]);
        m_normals.push_back(Dot(front, normal) < 0 ? -normal : normal);
    }
}

void SmoothSurface::MakeVerticesAt(std::uint32_t place, MeshBuffers& buffers)
{
    const std::span<const std::uint32_t> triangles = m_triangles.GetTrianglesAt(place);
    GroupTriangles(triangles);

    const std::size_t first = buffers.vertices.size();
    buffers.vertices.resize(first + m_groupCount, {m_triangles.GetPlaces()[place], {}});
    // The span is valid only until the vertices grow. The last loop below appends some and
    // therefore goes by index.
    const std::span<MeshBuffers::Vertex> vertices = std::span(buffers.vertices).subspan(first);
    for (std::size_t index = 0; index < triangles.size(); ++index)
    {
        Point& normal = vertices[m_groups[index]].normal;
        // Every triangle adds a normal of length 1, so its area and its angle at the place have no
        // influence on the average.
        normal = normal + m_normals[triangles[index]];
    }
    for (MeshBuffers::Vertex& vertex : vertices)
        vertex.normal = MakeNormal(vertex.normal);

    for (std::size_t index = 0; index < triangles.size(); ++index)
    {
        const std::uint32_t triangle = triangles[index];
        std::uint32_t& corner = buffers.triangles[triangle][m_triangles.FindCorner(triangle, place)];
        corner = static_cast<std::uint32_t>(first + m_groups[index]);
        // Around a thin tip the normals may point to all sides. A triangle that would be lit from behind has its own.
        if (Dot(buffers.vertices[corner].normal, m_normals[triangle]) <= 0)
        {
            corner = static_cast<std::uint32_t>(buffers.vertices.size());
            buffers.vertices.push_back({m_triangles.GetPlaces()[place], m_normals[triangle]});
        }
    }
}

/// A triangle belongs to the vertex of an earlier one with which it looks round, or else to that of a later one which
/// an earlier one has already brought in.
void SmoothSurface::GroupTriangles(std::span<const std::uint32_t> triangles)
{
    // With a limit of 30 degrees and normals at 0, 50 and 25 degrees, the first triangle opens
    // group 0 and brings in the third. The second is too far from the first but finds the third,
    // and joins group 0 too. Membership thus passes along a chain, and normals within a group may
    // differ by more than the limit.
    m_groups.assign(triangles.size(), None);
    m_groupCount = 0;
    std::size_t left = triangles.size();
    for (std::size_t index = 0; left > 0; ++index)
    {
        std::uint32_t& group = m_groups[index];
        if (group == None)
        {
            // Earlier triangles needn't be asked: one that looks round with this triangle would
            // have brought it in already.
            for (std::size_t later = index + 1; later < triangles.size() && group == None; ++later)
                if (m_groups[later] != None && LooksRound(triangles[index], triangles[later]))
                    group = m_groups[later];
            if (group == None)
                group = m_groupCount++;
            --left;
        }
        for (std::size_t later = index + 1; later < triangles.size() && left > 0; ++later)
            if (m_groups[later] == None && LooksRound(triangles[index], triangles[later]))
            {
                m_groups[later] = group;
                --left;
            }
    }
}

void SmoothSurface::AppendLines(const std::vector<std::uint32_t>& firstVertices, MeshBuffers& buffers) const
{
    // Face normals decide here, not those of the vertices, so a smooth edge can have a line too.
    // With a smoothing angle of 30 degrees, faces at 25 degrees share a vertex, yet their cosine
    // of 0.906 is below FoldCosine.
    const auto isEdge = [this](const Side& left, const Side& right)
    { return IsEdgeBetween(m_normals[left.triangle], m_normals[right.triangle], FoldCosine); };
    m_triangles.ForEachEdge(
        [&](std::uint32_t place, std::span<const Side> sides)
        {
            const auto meetsFirst = [&](const Side& side) { return isEdge(sides.front(), side); };
            // The first vertex of each end will do, since all vertices of a place have the same
            // position. Its normal may belong to another group.
            if (sides.size() == 1 || std::ranges::any_of(sides.subspan(1), meetsFirst))
                buffers.lines.push_back({firstVertices[place], firstVertices[sides.front().end]});
        });
}

} // namespace mmedia
