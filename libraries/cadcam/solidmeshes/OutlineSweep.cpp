#include <cadcam/solidmeshes/OutlineSweep.h>

#include <cadcam/solidmeshes/exactturn.h>
#include <cadcam/solidmeshes/vxWMException.h>

#include <algorithm>
#include <iterator>

namespace cadcam
{
namespace
{

[[noreturn]] void Refuse()
{
    throw vxWMException(codes::CantTriangulate);
}

} // namespace

OutlineSweep::OutlineSweep(const std::vector<vxTPoint2d<double>>& points, const std::vector<Corners>& neighbours)
    : m_neighbours(neighbours), m_borders(IsBelow{&points}), m_fronts(points)
{
    m_edges.reserve(points.size());
}

void OutlineSweep::Run()
{
    for (Corner corner = 0; corner < m_neighbours.size(); ++corner)
    {
        const auto [first, second] = SortNeighbours(corner);
        const Place above = m_borders.lower_bound(corner);
        if (first > corner)
            BeginEdges(corner, {corner, first}, {corner, second}, above);
        else if (second > corner)
            ContinueEdge(corner, {corner, second}, above);
        else
            EndEdges(corner, above);
    }
}

/// Those to the left first; when both lie to the right, the one to which the lower edge leads.
OutlineSweep::Corners OutlineSweep::SortNeighbours(Corner corner) const
{
    const auto [a, b] = m_neighbours[corner];
    if (a < corner || b < corner)
        return {std::min(a, b), std::max(a, b)};
    const int side = m_borders.key_comp().GetSide({corner, a}, b);
    if (side == 0)
        Refuse(); // the edges lie on each other
    return side > 0 ? Corners{a, b} : Corners{b, a};
}

/// An area begins here, or a gap in one.
void OutlineSweep::BeginEdges(Corner corner, const Edge& lower, const Edge& upper, Place above)
{
    CheckBeside(corner, above);
    Border lowerBorder;
    Border upperBorder;
    if (above != m_borders.begin() && std::prev(above)->second.isFloor)
    {
        Border& floor = std::prev(above)->second;
        Border& ceiling = above->second;
        const auto [lowerEnd, upperStart, copy] = m_fronts.Split(corner, floor.latest);
        if (ceiling.frontEnd == floor.latest)
            ceiling.frontEnd = copy;
        floor.latest = lowerEnd;
        lowerBorder = {false, lowerEnd};
        upperBorder = {true, upperStart, upperStart};
    }
    else
    {
        const AreaFronts::Link link = m_fronts.Add(corner, AreaFronts::NoLink, AreaFronts::NoLink);
        lowerBorder = {true, link, link};
        upperBorder = {false, link};
    }
    const Place second = AddBorder(above, upper, upperBorder);
    CheckBelow(AddBorder(second, lower, lowerBorder));
    CheckBelow(above);
}

void OutlineSweep::ContinueEdge(Corner corner, const Edge& next, Place above)
{
    const Border old = TakeEnded(corner, above);
    CheckBeside(corner, above);
    const AreaFronts::Link link = old.isFloor ? m_fronts.Add(corner, AreaFronts::NoLink, old.frontEnd)
                                              : m_fronts.Add(corner, old.frontEnd, AreaFronts::NoLink);
    const Place border = AddBorder(above, next, {old.isFloor, link});
    (old.isFloor ? border : std::prev(border))->second.latest = link;
    CheckBelow(border);
    CheckBelow(above);
}

/// An area ends here, or a gap between two.
void OutlineSweep::EndEdges(Corner corner, Place above)
{
    const Border lower = TakeEnded(corner, above);
    const Border upper = TakeEnded(corner, above);
    CheckBeside(corner, above);
    if (lower.isFloor)
        m_fronts.Close(corner, lower.frontEnd);
    else
        std::prev(above)->second.latest = m_fronts.Add(corner, lower.frontEnd, upper.frontEnd);
    CheckBelow(above);
}

OutlineSweep::Place OutlineSweep::AddBorder(Place above, const Edge& edge, const Border& border)
{
    m_edges.push_back(border.isFloor ? Corners{edge.left, edge.right} : Corners{edge.right, edge.left});
    return m_borders.emplace_hint(above, edge, border);
}

/// Removes the lowest edge that is not below the corner, and goes on to the next. It must end at the corner.
OutlineSweep::Border OutlineSweep::TakeEnded(Corner corner, Place& edge)
{
    if (edge == m_borders.end() || edge->first.right != corner)
        Refuse();
    const Border border = edge->second;
    edge = m_borders.erase(edge);
    return border;
}

/// Refuses a corner that lies on the edge above it. Of those below it is known that they are.
void OutlineSweep::CheckBeside(Corner corner, Place above) const
{
    if (above != m_borders.end() && m_borders.key_comp().GetSide(above->first, corner) == 0)
        Refuse();
}

/// Refuses an edge that crosses the one below it further on.
void OutlineSweep::CheckBelow(Place border) const
{
    if (border == m_borders.end() || border == m_borders.begin())
        return;
    const Edge& upper = border->first;
    const Edge& lower = std::prev(border)->first;
    const IsBelow order = m_borders.key_comp();
    if ((lower.right < upper.right && order.GetSide(upper, lower.right) > 0) ||
        (lower.right > upper.right && order.GetSide(lower, upper.right) < 0))
        Refuse();
}

int OutlineSweep::IsBelow::GetSide(const Edge& edge, Corner corner) const noexcept
{
    return GetTurn((*points)[edge.left], (*points)[edge.right], (*points)[corner]);
}

bool OutlineSweep::IsBelow::operator()(const Edge& a, const Edge& b) const noexcept
{
    if (a.left == b.left)
        return GetSide(a, b.right) > 0;
    return a.left < b.left ? GetSide(a, b.left) > 0 : GetSide(b, a.left) < 0;
}

} // namespace cadcam
