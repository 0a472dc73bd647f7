#pragma once

#include <cadcam/curves/vxLineContainerConstIteratorConvertor.h>

#include <ranges>
#include <utility>
#include <vector>

namespace cadcam
{

/// What polylines in the plane and in space have in common: a list of points, joined by lines in their order. It is
/// closed when the last point equals the first.
template <class Geometry, class Line>
class ROVAN_API PolyLineBase : public Geometry
{
public:
    using typename Geometry::Number;
    using typename Geometry::Point;
    using LineIterator = vxLineContainerConstIteratorConvertor<Point, Line>;

    PolyLineBase() = default;
    explicit PolyLineBase(std::vector<Point> points) noexcept : m_points(std::move(points)) {}

    /// Free to change. A polyline about to end hands them over.
    [[nodiscard]] std::vector<Point>& GetPoints() & noexcept { return m_points; }
    [[nodiscard]] const std::vector<Point>& GetPoints() const& noexcept { return m_points; }
    [[nodiscard]] std::vector<Point> GetPoints() && noexcept { return std::move(m_points); }

    /// The lines between the points, for `for (const auto& line : polyLine.GetLines())`. The polyline needs a name: a
    /// temporary one would be gone before the first turn of the loop.
    [[nodiscard]] auto GetLines() const& noexcept { return std::ranges::subrange(GetLinesBegin(), GetLinesEnd()); }
    void GetLines() const&& = delete;
    [[nodiscard]] LineIterator GetLinesBegin() const noexcept { return {m_points, 0}; }
    [[nodiscard]] LineIterator GetLinesEnd() const noexcept
    {
        return {m_points, m_points.empty() ? 0 : m_points.size() - 1};
    }

    /// @throws vxcadcamException NoPolyLineEnds when there are no points
    [[nodiscard]] Point GetStartPoint() const override;
    [[nodiscard]] Point GetEndPoint() const override;
    [[nodiscard]] Number GetLength() const override;
    void Reverse() override;

    /// A single point is closed.
    /// @throws vxcadcamException EmptyContour when there are no points
    [[nodiscard]] bool IsClosed() const;

    /// Makes the last point equal to the first. Points before it that are in the same place as the first one make room.
    /// @throws vxcadcamException CantClosePolyLine when fewer than two places are there; the polyline stays as it was
    void Close();

    /// Gives the place of the point that follows.
    /// @throws misc::vxException for the end of the list
    typename std::vector<Point>::iterator RemovePoint(typename std::vector<Point>::const_iterator point);

protected:
    [[nodiscard]] BoundingBox<Point> GetBoxOfPoints() const noexcept;

private:
    std::vector<Point> m_points;
};

extern template class PolyLineBase<vx2dGeometry<float>, vx2dLine<float>>;
extern template class PolyLineBase<vx2dGeometry<double>, vx2dLine<double>>;
extern template class PolyLineBase<vx3dGeometry<float>, vx3dLine<float>>;
extern template class PolyLineBase<vx3dGeometry<double>, vx3dLine<double>>;

} // namespace cadcam
