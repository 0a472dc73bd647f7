#pragma once

#include <mmedia/objects/vx3dGraphicObject.h>

#include <misc/core/vxRangeException.h>

#include <cadcam/values/vxTPoint3d.h>

#include <cstdint>
#include <span>
#include <vector>

namespace mmedia
{

/// Points on a surface, in rows of equal length.
struct vxPointGrid
{
    using Point = cadcam::vxTPoint3d<float>;

    std::vector<Point> points; ///< row by row
    std::size_t pointsPerRow = 0;

    /// In which heights are compared when the surface is simplified: one for each row, and one for each column.
    std::vector<Point> rowDirections;
    std::vector<Point> columnDirections;

    [[nodiscard]] std::size_t GetRowCount() const noexcept
    {
        return pointsPerRow == 0 ? 0 : points.size() / pointsPerRow;
    }

    /// @throws misc::vxIdxRangeException<std::uint64_t> for a row that isn't there
    [[nodiscard]] std::span<const Point> GetRow(std::size_t row) const
    {
        if (row >= GetRowCount())
            throw misc::vxIdxRangeException<std::uint64_t>(GetRowCount() - 1, row);
        return std::span(points).subspan(row * pointsPerRow, pointsPerRow);
    }
};

/// A surface that is given by a grid of points, such as a field of heights.
class vxPointGridGraphic final : public vx3dGraphicObject
{
public:
    struct Settings
    {
        std::uint32_t step = 1;       ///< only each so many-th row and column is drawn; 0 counts as 1
        float tolerance = 0;          ///< how even the surface must be for points to be left out
        bool simplifyColumns = false; ///< leaves out points along the rows
        bool simplifyRows = false;    ///< or along the columns, but not both
    };

    vxPointGridGraphic(const misc::vxAutoPointer<vxPointGrid>& grid, const Settings& settings)
        : m_grid(grid), m_settings(settings)
    {
    }

    void AcceptVisitor(vx3dGraphicObjectVisitor& visitor) override { visitor.Visit(*this); }

    [[nodiscard]] const misc::vxAutoPointer<vxPointGrid>& GetPointGrid() const noexcept { return m_grid; }
    [[nodiscard]] const Settings& GetSettings() const noexcept { return m_settings; }

    [[nodiscard]] Box GetBoundingBox() const override
    {
        Box box;
        for (const vxPointGrid::Point& point : m_grid->points)
            box.Extend(point);
        return box;
    }

private:
    misc::vxAutoPointer<vxPointGrid> m_grid;
    Settings m_settings;
};

} // namespace mmedia
