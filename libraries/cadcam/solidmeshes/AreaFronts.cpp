/*
 * Triangulates areas while corners arrive from left to right. The fronts are doubly linked chains
 * that live in one vector and are addressed by index, so links stay valid while it grows. Add
 * hooks a corner in and cuts off triangles on both sides, Split makes two chains of one, and Close
 * fills what is left at the end.
 */
#include <cadcam/solidmeshes/AreaFronts.h>

#include <cadcam/solidmeshes/exactturn.h>

#include <utility>

namespace cadcam
{

AreaFronts::AreaFronts(const std::vector<vxTPoint2d<double>>& points) : m_points(points)
{
    m_links.reserve(points.size());
    m_triangles.reserve(points.size());
}

AreaFronts::Link AreaFronts::Add(std::uint32_t corner, Link below, Link above)
{
    const auto link = static_cast<Link>(m_links.size());
    m_links.push_back({corner, {below, above}});
    if (below != NoLink)
        m_links[below].next[Above] = link;
    if (above != NoLink)
        m_links[above].next[Below] = link;
    CutOff(link, Below);
    CutOff(link, Above);
    return link;
}

void AreaFronts::Close(std::uint32_t corner, Link lowest)
{
    // Makes a fan from the corner, one triangle per pair of neighbours: three links give two
    // triangles, a single link none.
    Link link = lowest;
    for (Link next = m_links[link].next[Above]; next != NoLink; next = m_links[link].next[Above])
    {
        m_triangles.push_back({corner, m_links[next].corner, m_links[link].corner});
        link = next;
    }
}

AreaFronts::Halves AreaFronts::Split(std::uint32_t corner, Link latest)
{
    // The copy must be made first: it takes over the upper neighbour of the old link, which the
    // next Add overwrites with the new corner.
    const Link copy = Add(m_links[latest].corner, NoLink, m_links[latest].next[Above]);
    const Link lowerEnd = Add(corner, latest, NoLink);
    const Link upperStart = Add(corner, NoLink, copy);
    return {lowerEnd, upperStart, copy};
}

/// Fills the triangles between a corner and what it sees of the front on one side of it.
void AreaFronts::CutOff(Link link, Side side)
{
    for (;;)
    {
        const Link near = m_links[link].next[side];
        const Link far = near == NoLink ? NoLink : m_links[near].next[side];
        if (far == NoLink)
            return;
        Triangle triangle = {m_links[link].corner, m_links[near].corner, m_links[far].corner};
        // Going up, near lies below far, so the order is turned round to keep the triangle
        // counter-clockwise.
        if (side == Above)
            std::swap(triangle[1], triangle[2]);
        // A flat or inward corner hides the rest of the front, so the search ends here.
        if (GetTurn(m_points[triangle[0]], m_points[triangle[1]], m_points[triangle[2]]) <= 0)
            return;
        m_triangles.push_back(triangle);
        // Drops near from the chain in both directions, so the next round tests the corner behind
        // it.
        m_links[link].next[side] = far;
        m_links[far].next[1 - side] = link;
    }
}

} // namespace cadcam
