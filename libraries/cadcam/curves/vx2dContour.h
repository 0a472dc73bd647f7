#pragma once

#include <cadcam/curves/vx2dPolyLine.h>

#include <misc/core/vxAutoPointer.h>

#include <utility>
#include <vector>

namespace cadcam
{

/// A chain of curves, each of which begins where the one before it ends: lines, arcs, polylines and other contours.
///
/// Beware: a contour constructed from another one gets copies of its elements, but an assigned one shares them, and a
/// change to an element then shows in both. `target = vx2dContour(source)` copies, too. Moving hands the elements on.
/// Assigning a whole vector of contours mixes both, so use CopyContours for it.
template <class T>
class ROVAN_API vx2dContour final : public vx2dGeometry<T>
{
public:
    using typename vx2dGeometry<T>::Point;
    using Element = misc::vxAutoPointer<vx2dGeometry<T>>;

    vx2dContour() = default;
    explicit vx2dContour(std::vector<Element> elements) noexcept : m_elements(std::move(elements)) {}

    /// Lines from each point to the next. A single point becomes an element itself.
    explicit vx2dContour(const std::vector<Point>& points);
    explicit vx2dContour(const vx2dPolyLine<T>& polyLine) : vx2dContour(polyLine.GetPoints()) {}

    vx2dContour(const vx2dContour& other);
    vx2dContour(vx2dContour&&) noexcept = default;
    vx2dContour& operator=(const vx2dContour& other);
    vx2dContour& operator=(vx2dContour&&) noexcept = default;
    ~vx2dContour() override = default;

    /// Free to change. None may be null. A contour about to end hands them over.
    [[nodiscard]] std::vector<Element>& GetElements() & noexcept { return m_elements; }
    [[nodiscard]] const std::vector<Element>& GetElements() const& noexcept { return m_elements; }
    [[nodiscard]] std::vector<Element> GetElements() && noexcept { return std::move(m_elements); }

    /// Shares the element.
    void PushBack(Element element) { m_elements.push_back(std::move(element)); }

    /// Appends a copy of the curve.
    void PushBack(const vx2dGeometry<T>& curve);

    /// Whether the elements join exactly, and the last one leads exactly to the start of the first.
    /// @throws vxcadcamException EmptyContour when there are no elements
    [[nodiscard]] bool IsClosed() const;

    void AcceptVisitor(vx2dGeometryVisitor<T>& visitor) override { visitor.Visit(*this); }
    void AcceptVisitor(vx2dGeometryConstVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] vx2dBoundingBox<T> GetBoundingBox() const override;
    [[nodiscard]] Point GetStartPoint() const override;
    [[nodiscard]] Point GetEndPoint() const override;
    [[nodiscard]] bool IsValid(T tolerance) const override;
    [[nodiscard]] T GetLength() const override;

    /// Puts reversed copies in the place of the elements, so that others who share them keep theirs. When one can't be
    /// reversed, the contour stays as it was.
    void Reverse() override;

private:
    std::vector<Element> m_elements;
};

/// Copies that share no elements with their sources, in the same order.
template <class T>
[[nodiscard]] std::vector<vx2dContour<T>> CopyContours(const std::vector<vx2dContour<T>>& contours)
{
    return contours;
}

/// One contour of lines for each polyline.
template <class T>
[[nodiscard]] std::vector<vx2dContour<T>> PolyLinesToContours(const std::vector<vx2dPolyLine<T>>& polyLines)
{
    return {polyLines.begin(), polyLines.end()};
}

extern template class vx2dContour<float>;
extern template class vx2dContour<double>;

} // namespace cadcam
