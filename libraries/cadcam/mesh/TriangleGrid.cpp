/*
 * Sorts triangles into the cells of a square grid by their bounding boxes and finds them again by
 * a box. The constructor first needs the box of all places, then settles the number of cells, and
 * only then fills the lists, since GetCell depends on both. All lists lie one behind the other in
 * m_triangles, and m_starts tells where each begins. Find goes through the same Cells and GetCell
 * as the constructor, so a triangle whose box meets the one asked for shares a cell with it.
 */
#include <cadcam/mesh/TriangleGrid.h>

#include <algorithm>
#include <cmath>
#include <numeric>

namespace cadcam
{

/// The cells that a box reaches.
class TriangleGrid::Cells
{
public:
    Cells(const TriangleGrid& grid, const vx2dBoundingBox<float>& box)
        : m_rowLength(grid.m_cellsEachWay),
          m_left(grid.GetCell(box.min.x, &Place::x)),
          m_right(grid.GetCell(box.max.x, &Place::x)),
          m_bottom(grid.GetCell(box.min.y, &Place::y)),
          m_top(grid.GetCell(box.max.y, &Place::y))
    {
    }

    /// None for an empty box.
    [[nodiscard]] std::size_t GetCount() const
    {
        // Both are held at 0 or above before they are multiplied, or -1 columns and -1 rows would
        // count as one cell.
        const std::ptrdiff_t columns = std::max<std::ptrdiff_t>(m_right - m_left + 1, 0);
        const std::ptrdiff_t rows = std::max<std::ptrdiff_t>(m_top - m_bottom + 1, 0);
        return static_cast<std::size_t>(columns * rows);
    }

    template <class Function>
    void Visit(Function function) const
    {
        for (std::ptrdiff_t row = m_bottom; row <= m_top; ++row)
            for (std::ptrdiff_t column = m_left; column <= m_right; ++column)
                function(static_cast<std::size_t>(row * m_rowLength + column));
    }

private:
    std::ptrdiff_t m_rowLength;
    std::ptrdiff_t m_left;
    std::ptrdiff_t m_right;
    std::ptrdiff_t m_bottom;
    std::ptrdiff_t m_top;
};

TriangleGrid::TriangleGrid(const std::vector<Place>& places, const Triangles& triangles)
{
    constexpr std::size_t TrianglesInCell = 8;
    constexpr std::size_t MostCellsOfTriangle = 8; // on average

    for (const Place& place : places)
        m_box.Extend(place);
    const auto getCells = [&](const MeshTriangle<float>& triangle)
    {
        vx2dBoundingBox<float> box;
        for (const std::uint32_t point : triangle.points)
            box.Extend(places[point]);
        return Cells(*this, box);
    };

    // Where large triangles lie over each other, small cells would name them all again and again.
    const auto countNames = [&]
    {
        return std::accumulate(triangles.begin(),
                               triangles.end(),
                               std::size_t(0),
                               [&](std::size_t sum, const auto& triangle)
                               { return sum + getCells(triangle).GetCount(); });
    };
    // 800 triangles give 11 cells each way, fewer than 8 a single cell. The loop then halves this,
    // 11 to 5 to 2 to 1, until a triangle is named 8 times on average or less; getCells sees each
    // new value.
    m_cellsEachWay = 1 + static_cast<std::ptrdiff_t>(std::sqrt(triangles.size() / TrianglesInCell));
    while (m_cellsEachWay > 1 && countNames() > MostCellsOfTriangle * triangles.size())
        m_cellsEachWay /= 2;

    m_starts.resize(static_cast<std::size_t>(m_cellsEachWay * m_cellsEachWay) + 1);
    // Counted one place further on, so that the sums become starts: cells with 2, 0 and 3
    // triangles give 0, 2, 2, 5.
    for (const MeshTriangle<float>& triangle : triangles)
        getCells(triangle).Visit([&](std::size_t cell) { ++m_starts[cell + 1]; });
    std::partial_sum(m_starts.begin(), m_starts.end(), m_starts.begin());

    m_triangles.resize(m_starts.back());
    // A copy that moves on with each entry, while m_starts keeps the beginnings. As triangles come
    // in ascending order, the list of each cell is ascending, too.
    std::vector<std::size_t> free = m_starts;
    for (std::size_t index = 0; index < triangles.size(); ++index)
        getCells(triangles[index])
            .Visit([&](std::size_t cell) { m_triangles[free[cell]++] = static_cast<std::uint32_t>(index); });
}

std::vector<std::uint32_t> TriangleGrid::Find(const vx2dBoundingBox<float>& box) const
{
    const Cells cells(*this, box);
    std::vector<std::uint32_t> found;
    cells.Visit(
        [&](std::size_t cell)
        {
            const auto getPlace = [&](std::size_t index)
            { return m_triangles.begin() + static_cast<std::ptrdiff_t>(index); };
            found.insert(found.end(), getPlace(m_starts[cell]), getPlace(m_starts[cell + 1]));
        });
    // A triangle that reaches several cells was collected from each of them. The list of a single
    // cell is already in order and free of repeats.
    if (cells.GetCount() > 1)
    {
        std::ranges::sort(found);
        found.erase(std::unique(found.begin(), found.end()), found.end());
    }
    return found;
}

/// Places beyond the border belong to the cells along it, and those that are none to the first.
std::ptrdiff_t TriangleGrid::GetCell(float coordinate, float Place::* axis) const
{
    const double start = m_box.min.*axis;
    const double cell = (coordinate - start) / (m_box.max.*axis - start) * static_cast<double>(m_cellsEachWay);
    // With 5 cells from 0 to 10, 4 falls into cell 2, and 10 itself is held back to the last one,
    // cell 4. The limit comes before the cast, which is undefined for values too large. In a box
    // without width 0 / 0 is no number, fails the comparison and gives cell 0.
    return cell > 0 ? static_cast<std::ptrdiff_t>(std::min(cell, static_cast<double>(m_cellsEachWay - 1))) : 0;
}

} // namespace cadcam
