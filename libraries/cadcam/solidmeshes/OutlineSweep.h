#pragma once

#include <cadcam/solidmeshes/AreaFronts.h>

#include <map>

namespace cadcam
{

/// Goes over the corners of closed outlines from left to right and fills what lies between them. (Among corners with
/// the same x the lower one comes first, as if the line that sweeps over them were tilted by a trace.)
///
/// It knows the edges under the sweep line from below to above: they are in turn the floor and the ceiling of an area.
/// Edges that cross are neighbours there before they do, and a corner that lies on an edge is found when the line comes
/// to it. So the order of the edges is right up to there, and nothing that touches or crosses gets past. This holds
/// since GetTurn is exact.
class OutlineSweep
{
public:
    using Corner = std::uint32_t;
    using Corners = std::array<Corner, 2>;

    /// @param points the corners from left to right, all in different places
    /// @param neighbours of each corner: those to which edges lead
    /// Both must outlive this object.
    OutlineSweep(const std::vector<vxTPoint2d<double>>& points, const std::vector<Corners>& neighbours);

    /// @throws vxWMException CantTriangulate when outlines cross or touch themselves or each other
    void Run();

    /// Counter-clockwise.
    [[nodiscard]] const std::vector<std::array<Corner, 3>>& GetTriangles() const noexcept
    {
        return m_fronts.GetTriangles();
    }

    /// The edges have the area to their left.
    [[nodiscard]] const std::vector<Corners>& GetEdges() const noexcept { return m_edges; }

private:
    struct Edge
    {
        Corner left;
        Corner right;
    };
    struct Border
    {
        bool isFloor = false;
        AreaFronts::Link frontEnd = AreaFronts::NoLink; ///< of the corner where the edge begins
        AreaFronts::Link latest = AreaFronts::NoLink;   ///< of the rightmost corner in the front; only floors know it
    };

    /// Orders the edges under the sweep line, and corners on that line among them.
    struct IsBelow
    {
        using is_transparent = void;

        [[nodiscard]] int GetSide(const Edge& edge, Corner corner) const noexcept;
        bool operator()(const Edge& edge, Corner corner) const noexcept { return GetSide(edge, corner) > 0; }
        bool operator()(const Edge& a, const Edge& b) const noexcept;

        const std::vector<vxTPoint2d<double>>* points;
    };
    using Borders = std::map<Edge, Border, IsBelow>;
    using Place = Borders::iterator;

    [[nodiscard]] Corners SortNeighbours(Corner corner) const;
    void BeginEdges(Corner corner, const Edge& lower, const Edge& upper, Place above);
    void ContinueEdge(Corner corner, const Edge& next, Place above);
    void EndEdges(Corner corner, Place above);

    Place AddBorder(Place above, const Edge& edge, const Border& border);
    [[nodiscard]] Border TakeEnded(Corner corner, Place& edge);
    void CheckBeside(Corner corner, Place above) const;
    void CheckBelow(Place border) const;

    const std::vector<Corners>& m_neighbours;
    Borders m_borders;
    AreaFronts m_fronts;
    std::vector<Corners> m_edges;
};

} // namespace cadcam
