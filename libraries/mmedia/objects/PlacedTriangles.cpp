#include <mmedia/objects/PlacedTriangles.h>

#include <cadcam/mesh/PointWelder.h>

#include <platform/largepages.h>

#include <numeric>

namespace mmedia
{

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
        ++source;
    }
    GatherMeeting();
}

void PlacedTriangles::Remove(const std::vector<bool>& isRemoved)
{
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

void PlacedTriangles::GatherMeeting()
{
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
