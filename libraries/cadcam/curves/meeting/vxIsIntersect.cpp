/*
 * Finds the points that two curves have in common, with the place of each on both curves.
 * GetIntersections picks the calculation by the types of the pair: lines and arcs are intersected
 * directly, while a contour is wrapped in WholeContour, which searches a box tree for elements
 * near the other curve and intersects these one by one. Parameters on an element become fractions
 * of the contour's whole length. Helpers differ in whose parameter comes first, so results are
 * swapped until param1 belongs to the first curve. The wrappers only refer to their curves, which
 * must outlive them.
 */
#include <cadcam/curves/meeting/vxIsIntersect.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/meeting/intersectpairs.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/values/BoxTree.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>
#include <iterator>

namespace cadcam::vxIsIntersect
{
namespace
{

using Arc = vx2dArc<double>;
using Box = vx2dBoundingBox<double>;
using Contour = vx2dContour<double>;
using Curve = vx2dGeometry<double>;
using Line = vx2dLine<double>;

/// Enlarged by more than any tolerance with which curves of this size are intersected: what lies outside can't meet.
Box GetReach(const Curve& curve, double otherScale)
{
    Box box = curve.GetBoundingBox();
    // The margin grows with the larger of both curves, as rounding does, and has a floor for those
    // smaller than 1. For scales of 50 and 1000 it is 10000 * RelativeRounding.
    const double margin = 10 * RelativeRounding * std::max({1.0, GetScale(curve), otherScale});
    if (box.IsInitialized())
        box.Inflate({margin, margin});
    return box;
}

/// The elements of a contour, found by where they are.
class ElementSearch
{
public:
    explicit ElementSearch(const Contour& contour) : m_elements(contour.GetElements()), m_scale(GetScale(contour))
    {
        std::vector<Box> boxes;
        boxes.reserve(m_elements.size());
        for (const auto& element : m_elements)
            boxes.push_back(element->GetBoundingBox());
        m_tree = BoxTree::FromCurve(boxes);
    }

    /// The places of all elements that the curve may meet, in ascending order.
    [[nodiscard]] std::vector<std::size_t> FindNear(const Curve& curve) const
    {
        // Only the box of the curve is enlarged, not those in the tree, so the scale of the whole
        // contour has to go into its margin.
        return m_tree.Find(GetReach(curve, m_scale));
    }

    [[nodiscard]] const Curve& operator[](std::size_t index) const { return *m_elements[index]; }

private:
    const std::vector<Contour::Element>& m_elements;
    double m_scale;
    BoxTree m_tree;
};

/// A line or an arc that a contour is intersected with.
class SimpleCurve
{
public:
    explicit SimpleCurve(const Curve& curve) : m_curve(curve) {}

    [[nodiscard]] const Curve& GetCurve() const noexcept { return m_curve; }
    // param1 is on the wrapped curve and param2 on the element. WholeContour::Intersect keeps to
    // the same order, so IntersectFrom can take either class.
    [[nodiscard]] Intersections Intersect(const Curve& element) const { return GetIntersections(m_curve, element); }
    [[nodiscard]] bool IsNear(const Point& point) const
    {
        return vxGeometryEvaluator::IsPointOnGeometry(m_curve, point);
    }

private:
    const Curve& m_curve;
};

/// A contour that may be intersected with many curves, one after the other.
class WholeContour
{
public:
    explicit WholeContour(const Contour& contour)
        : m_contour(contour), m_isClosed(contour.IsClosed()), m_search(contour)
    {
        m_lengthsBefore.push_back(0);
        // Elements of the lengths 2, 3 and 5 give 0, 2, 5 and 10: entry i is the length before
        // element i, and the last is the whole length, even for a contour without elements.
        for (const Contour::Element& element : contour.GetElements())
            m_lengthsBefore.push_back(m_lengthsBefore.back() + element->GetLength());
    }

    [[nodiscard]] const Curve& GetCurve() const noexcept { return m_contour; }
    [[nodiscard]] Intersections Intersect(const Curve& element) const
    {
        return SwapParameters(IntersectFrom(SimpleCurve(element)));
    }
    [[nodiscard]] bool IsNear(const Point& point) const
    {
        return std::ranges::any_of(m_search.FindNear(Line(point, point)),
                                   [&](std::size_t index) { return SimpleCurve(m_search[index]).IsNear(point); });
    }

    /// With the other curve's parameters first.
    template <class Other>
    [[nodiscard]] Intersections IntersectFrom(const Other& other) const
    {
        Intersections found;
        for (const std::size_t index : m_search.FindNear(other.GetCurve()))
        {
            const bool isStartFound = AppendIntersections(found, other, index);
            // Neither element may have met the curve where they join, because of rounding.
            const Point start = m_search[index].GetStartPoint();
            // The start of the first element joins another only when the contour is closed; in an
            // open one it is a free end, where nothing can be lost between two elements.
            if (!isStartFound && (m_isClosed || index > 0) && other.IsNear(start))
                found.push_back({GetParameter(other.GetCurve(), start), GetParameterAlong(index, 0), start});
        }
        return found;
    }

private:
    /// Returns whether the start of the element is among them.
    template <class Other>
    bool AppendIntersections(Intersections& found, const Other& other, std::size_t index) const
    {
        bool isStartFound = false;
        for (const IntersectionPoint& intersection : other.Intersect(m_search[index]))
        {
            const double parameter = GetParameterAlong(index, intersection.param2);
            const bool isAtStart = std::abs(intersection.param2) <= Rounding;
            if (isAtStart && !found.empty() && std::abs(parameter - found.back().param2) <= Rounding)
                continue; // the element before this one has ended there
            found.push_back({intersection.param1, parameter, intersection.point});
            isStartFound |= isAtStart;
        }
        return isStartFound;
    }

    [[nodiscard]] double GetParameterAlong(std::size_t index, double parameterOnElement) const noexcept
    {
        // With the lengths 2, 3 and 5, the middle of the second element is at (3 * 0.5 + 2) / 10 =
        // 0.35. A contour without length would divide zero by zero, so its points are put at 0.
        const double before = m_lengthsBefore[index];
        const double length = m_search[index].GetLength();
        const double whole = m_lengthsBefore.back();
        return whole == 0 ? 0 : (length * parameterOnElement + before) / whole;
    }

    const Contour& m_contour;
    bool m_isClosed;
    ElementSearch m_search;
    std::vector<double> m_lengthsBefore; ///< of each element, and of the end
};

} // namespace

Intersections GetIntersections(const Curve& first, const Curve& second)
{
    const auto withContour = [](const Curve& curve, const Contour& contour)
    { return WholeContour(contour).IntersectFrom(SimpleCurve(curve)); };
    // For two contours, each element of the first that is near the second is intersected with the
    // whole second. This yields the second's parameters first, hence the last swap.
    return VisitPair(
        first,
        second,
        [](const Line& a, const Line& b) { return SwapParameters(IntersectLineLine(b, a)); },
        [](const Line& a, const Arc& b) { return IntersectLineArc(a, b); },
        [](const Arc& a, const Line& b) { return SwapParameters(IntersectLineArc(b, a)); },
        [](const Arc& a, const Arc& b) { return IntersectArcArc(a, b); },
        [&](const Line& a, const Contour& b) { return withContour(a, b); },
        [&](const Arc& a, const Contour& b) { return withContour(a, b); },
        [&](const Contour& a, const Line& b) { return SwapParameters(withContour(b, a)); },
        [&](const Contour& a, const Arc& b) { return SwapParameters(withContour(b, a)); },
        [](const Contour& a, const Contour& b)
        { return SwapParameters(WholeContour(a).IntersectFrom(WholeContour(b))); });
}

bool IsIntersect(const Curve& first, const Curve& second)
{
    return !GetIntersections(first, second).empty();
}

bool IsIntersect(const Contour& first, const Contour& second)
{
    // Comparing the boxes first spares building both trees when the contours are far apart. The
    // enlarged box keeps contacts within the tolerance from being ruled out.
    return GetReach(first, GetScale(second)).Intersects(second.GetBoundingBox()) &&
           !GetIntersections(first, second).empty();
}

std::vector<double> GetIntersectionParameters(const Curve& curve, const Curve& other)
{
    // They aren't sorted: for a line and a contour they follow the order of the contour's
    // elements, not that along the line.
    const Intersections found = GetIntersections(curve, other);
    std::vector<double> parameters;
    parameters.reserve(found.size());
    std::ranges::transform(found, std::back_inserter(parameters), &IntersectionPoint::param1);
    return parameters;
}

} // namespace cadcam::vxIsIntersect
