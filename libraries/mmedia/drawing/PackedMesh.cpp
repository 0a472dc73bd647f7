/*
 * Splits a mesh into batches whose indices count from the batch's first vertex and so fit into 16
 * bits. Triangles come first and settle where the vertices lie; edges then reuse these places if
 * both ends are in one batch, and otherwise go into batches of their own. A vertex that several
 * batches need is copied into each. Throughout the construction, m_places leads from a source
 * vertex to its latest copy.
 */
#include <mmedia/drawing/PackedMesh.h>

#include <algorithm>
#include <cmath>
#include <limits>

using namespace mmedia;

namespace
{

using Triangles = std::vector<std::array<std::uint32_t, 3>>;

constexpr std::uint32_t Nowhere = std::numeric_limits<std::uint32_t>::max();

// Components must lie within -1 and 1, or they don't fit into 16 bits. For example, 0.5 gives
// 16383.5, which is rounded to 16384.
PackedMesh::Vertex Pack(const MeshBuffers::Vertex& vertex)
{
    const auto pack = [](float component)
    { return static_cast<std::int16_t>(std::lround(component * std::numeric_limits<std::int16_t>::max())); };
    return {vertex.position, {pack(vertex.normal.x), pack(vertex.normal.y), pack(vertex.normal.z), 0}};
}

/// A number that is near to that of a point close by: the bits of the three coordinates in turn.
std::uint32_t GetPlaceNumber(const MeshBuffers::Point& point, const cadcam::vx3dBoundingBox<float>& box)
{
    // Three axes of ten bits fill 30 of the 32. Cells 3, 1, 0 give 11: the first axis sets bits 0
    // and 3, the second sets bit 1.
    constexpr unsigned bits = 10;
    constexpr float cells = (1 << bits) - 1;
    std::uint32_t number = 0;
    unsigned shift = 0;
    for (const auto axis : cadcam::Axes<MeshBuffers::Point>)
    {
        const float size = box.max.*axis - box.min.*axis;
        // A mesh that is flat along an axis has size 0 there; it gets cell 0 instead of a division
        // by zero.
        const auto cell = size > 0 ? static_cast<std::uint32_t>((point.*axis - box.min.*axis) / size * cells) : 0;
        for (unsigned bit = 0; bit < bits; ++bit)
            number |= (cell >> bit & 1) << (3 * bit + shift);
        ++shift;
    }
    return number;
}

/// Neighbours follow each other then, so that they share vertices while these are at hand.
Triangles SortByPlace(const MeshBuffers& source)
{
    cadcam::vx3dBoundingBox<float> box;
    for (const MeshBuffers::Vertex& vertex : source.vertices)
        box.Extend(vertex.position);
    std::vector<std::pair<std::uint32_t, std::uint32_t>> order;
    order.reserve(source.triangles.size());
    for (const auto& triangle : source.triangles)
        order.emplace_back(GetPlaceNumber(source.vertices[triangle[0]].position, box),
                           static_cast<std::uint32_t>(order.size()));
    // Triangles with the same place number keep their order in the source, since the index is the
    // second part of the pair.
    std::ranges::sort(order);
    Triangles sorted;
    sorted.reserve(order.size());
    for (const auto& [place, triangle] : order)
        sorted.push_back(source.triangles[triangle]);
    return sorted;
}

} // namespace

PackedMesh::PackedMesh(const MeshBuffers& source) : m_source(&source)
{
    constexpr double mostCopies = 1.5; // of each vertex; well-ordered meshes have hardly any
    m_vertices.reserve(source.vertices.size());
    m_indices.reserve(3 * source.triangles.size() + 2 * source.lines.size());
    PackTriangles(source.triangles);
    // Sorting costs time, so it is done only if the given order makes too many copies: with 100000
    // source vertices, from 150001 packed ones on. The second run replaces the first entirely.
    if (static_cast<double>(m_vertices.size()) > mostCopies * static_cast<double>(source.vertices.size()))
        PackTriangles(SortByPlace(source));
    PackEdges(source.lines);
    m_places = {};
    m_source = nullptr;
}

// Starts from nothing each time, so it can run again with another order. Edges have to be packed
// afterwards, as their batches and indices would be lost here.
void PackedMesh::PackTriangles(const Triangles& triangles)
{
    m_places.assign(m_source->vertices.size(), Nowhere);
    m_vertices.clear();
    m_indices.clear();
    m_batches.clear();
    for (const auto& triangle : triangles)
    {
        // Room is made for the whole triangle before its first vertex is placed, so that all three
        // indices count from the same batch. Vertices that are already there are counted too: at
        // 65534 vertices, a triangle starts a new batch in any case.
        MakeRoom(triangle.size());
        for (const std::uint32_t vertex : triangle)
            m_indices.push_back(Place(vertex));
        m_batches.back().triangles.count += triangle.size();
    }
}

void PackedMesh::PackEdges(const Lines& lines)
{
    // Collected by batch first, because a batch has just one range of edges and its indices must
    // be contiguous. Only the latest copy of a vertex is known, so an edge can end up among the
    // others although an earlier batch holds both ends.
    std::vector<Lines> linesOfBatches(m_batches.size());
    Lines others;
    for (const auto& line : lines)
    {
        const std::size_t batch = FindBatch(line[0]);
        const bool isWithin = batch < m_batches.size() && batch == FindBatch(line[1]);
        (isWithin ? linesOfBatches[batch] : others).push_back(line);
    }
    for (std::size_t batch = 0; batch < linesOfBatches.size(); ++batch)
    {
        m_batches[batch].edges = {m_indices.size(), 2 * linesOfBatches[batch].size()};
        for (const auto& line : linesOfBatches[batch])
            for (const std::uint32_t vertex : line)
                m_indices.push_back(GetIndex(vertex, m_batches[batch]));
    }
    PackEdgesApart(others);
}

/// For the few whose ends lie in different batches.
void PackedMesh::PackEdgesApart(const Lines& lines)
{
    if (!lines.empty())
        StartBatch();
    for (const auto& line : lines)
    {
        MakeRoom(line.size());
        // A new batch has no range of edges yet. It gets its start with its first edge, also when
        // MakeRoom has just begun another batch.
        if (m_batches.back().edges.count == 0)
            m_batches.back().edges.first = m_indices.size();
        for (const std::uint32_t vertex : line)
            m_indices.push_back(Place(vertex));
        m_batches.back().edges.count += line.size();
    }
}

void PackedMesh::MakeRoom(std::size_t vertices)
{
    if (m_batches.empty() || m_vertices.size() + vertices > m_batches.back().firstVertex + BatchVertices)
        StartBatch();
}

/// @returns the vertex's index within the last batch, which gets it if need be
std::uint16_t PackedMesh::Place(std::uint32_t vertex)
{
    std::uint32_t& place = m_places[vertex];
    // A copy before the last batch's first vertex can't be reached with an index that counts from
    // there, so the vertex is added once more.
    if (place == Nowhere || place < m_batches.back().firstVertex)
    {
        place = static_cast<std::uint32_t>(m_vertices.size());
        m_vertices.push_back(Pack(m_source->vertices[vertex]));
    }
    return GetIndex(vertex, m_batches.back());
}

// Right only if the vertex's latest copy lies in this batch; the cast would hide a wrong
// difference.
std::uint16_t PackedMesh::GetIndex(std::uint32_t vertex, const Batch& batch) const
{
    return static_cast<std::uint16_t>(m_places[vertex] - batch.firstVertex);
}

/// @returns the number of batches for a vertex that is in none
std::size_t PackedMesh::FindBatch(std::uint32_t vertex) const
{
    const std::size_t place = m_places[vertex];
    if (place == Nowhere)
        return m_batches.size();
    // Batches are ordered by their first vertex, so the one before the first that starts later
    // holds the place. With starts 0 and 65535, place 70000 finds the end, and thus batch 1.
    const auto after = std::ranges::upper_bound(m_batches, place, {}, &Batch::firstVertex);
    return static_cast<std::size_t>(after - m_batches.begin()) - 1;
}
