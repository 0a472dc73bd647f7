/*
 * Numbers the corners of a mesh by position and keeps, place after place, a list of the triangles
 * that meet there. The constructor welds the points, drops collapsed triangles and calls
 * GatherMeeting. Remove has to call it again because the triangles get new numbers, whereas
 * turning a triangle over leaves the lists valid. EncloseSolids walks the edges found through
 * these lists, joins triangles into connected parts with Parts and checks the volume of each part.
 */
#include <mmedia/objects/PlacedTriangles.h>

#include <cadcam/mesh/PointWelder.h>

#include <platform/largepages.h>

#include <numeric>

namespace mmedia
{
namespace
{

/// Puts things together that belong together, in whatever order that becomes known.
class Parts
{
public:
    // Each element starts as a part of its own. One that points to itself is the root that stands
    // for its part.
    explicit Parts(std::size_t count) : m_next(count) { std::iota(m_next.begin(), m_next.end(), 0U); }

    /// The same for all that belong together.
    [[nodiscard]] std::uint32_t Find(std::uint32_t element) noexcept
    {
        while (m_next[element] != element)
        {
            m_next[element] = m_next[m_next[element]]; // the next search has half the way
            element = m_next[element];
        }
        return element;
    }

    // Hangs the root of one part below that of the other. After Unite(0, 1) and Unite(1, 2), both
    // 1 and 2 lead to 0. Nothing changes if the two are together already.
    void Unite(std::uint32_t left, std::uint32_t right) noexcept { m_next[Find(right)] = Find(left); }

private:
    std::vector<std::uint32_t> m_next;
};

} // namespace

PlacedTriangles::PlacedTriangles(const MeshBuffers::Mesh& mesh, float precision)
{
    cadcam::PointWelder welder(precision, mesh.GetPoints().size());
    const std::vector<std::uint32_t> places = welder.GetIndices(mesh.GetPoints());
    m_places = welder.TakePoints();

    platform::ReserveInLargePages(m_triangles, mesh.GetNumberOfTriangles());
    platform::ReserveInLargePages(m_sources, mesh.GetNumberOfTriangles());
    std::uint32_t source = 0;
    for (const auto& triangle : mesh.GetTriangles())
    {
        const auto [a, b, c] = triangle.points;
        const Corners corners = {places[a], places[b], places[c]};
        if (corners[0] != corners[1] && corners[1] != corners[2] && corners[2] != corners[0])
        {
            m_triangles.push_back(corners);
            m_sources.push_back(source);
        }
        // Triangles left out are counted too: if the second of three collapses, m_sources becomes
        // {0, 2}.
        ++source;
    }
    GatherMeeting();
}

void PlacedTriangles::Remove(const std::vector<bool>& isRemoved)
{
    // What is kept moves to the front in its old order. kept is never ahead of triangle, so
    // nothing is overwritten before it is read.
    std::size_t kept = 0;
    for (std::size_t triangle = 0; triangle < m_triangles.size(); ++triangle)
        if (!isRemoved[triangle])
        {
            m_triangles[kept] = m_triangles[triangle];
            m_sources[kept] = m_sources[triangle];
            ++kept;
        }
    m_triangles.resize(kept);
    m_sources.resize(kept);
    GatherMeeting();
}

bool PlacedTriangles::EncloseSolids() const
{
    Parts parts(m_triangles.size());
    bool areAllPaired = !m_triangles.empty();
    ForEachEdge(
        [&](std::uint32_t, std::span<const Side> sides)
        {
            // An edge passes only with exactly two sides that run opposite ways. After the first
            // failure the walk goes on, but nothing more is joined.
            if (areAllPaired && sides.size() == 2 && sides[0].RunsUpwards() != sides[1].RunsUpwards())
                parts.Unite(sides[0].triangle, sides[1].triangle);
            else
                areAllPaired = false;
        });
    if (!areAllPaired)
        return false;

    // Seen from any point, the pyramids over all triangles add up to the solid.
    const cadcam::vxTPoint3d<double> origin(m_places.front());
    std::vector<double> volumes(m_triangles.size());
    for (std::uint32_t triangle = 0; triangle < m_triangles.size(); ++triangle)
    {
        const auto getCorner = [&](std::size_t corner)
        { return cadcam::vxTPoint3d<double>(m_places[m_triangles[triangle][corner]]) - origin; };
        // This is six times the signed volume, positive if the corners are counter-clockwise from
        // outside. Only the sign of the sum matters, so the factor stays.
        volumes[parts.Find(triangle)] += Dot(getCorner(0), Cross(getCorner(1), getCorner(2)));
    }
    // Only roots hold a sum. The wall of a cavity, seen from within the cavity, gives a negative
    // one and makes the answer false, as does zero or a value that isn't a number.
    for (std::uint32_t triangle = 0; triangle < m_triangles.size(); ++triangle)
        if (parts.Find(triangle) == triangle && !(volumes[triangle] > 0))
            return false;
    return true;
}

void PlacedTriangles::GatherMeeting()
{
    // Triangles (0, 1, 2) and (0, 2, 3) give the counts 0 0 2 1 2 1 and the sums 0 0 2 3 5 6.
    // Entry place + 1 is then where the place begins, and filling moves it to where the place
    // ends. That leaves 0 2 3 5 6 6, so the triangles of place 2 are at 3 and 4.
    m_firstMeeting.assign(m_places.size() + 2, 0); // one ahead of the place, to fill the list without a copy
    for (const Corners& corners : m_triangles)
        for (const std::uint32_t place : corners)
            ++m_firstMeeting[place + 2];
    std::partial_sum(m_firstMeeting.begin(), m_firstMeeting.end(), m_firstMeeting.begin());

    platform::ReserveInLargePages(m_meeting, 3 * m_triangles.size());
    m_meeting.resize(3 * m_triangles.size());
    for (std::uint32_t triangle = 0; triangle < m_triangles.size(); ++triangle)
        for (const std::uint32_t place : m_triangles[triangle])
            m_meeting[m_firstMeeting[place + 1]++] = triangle;
}

} // namespace mmedia
