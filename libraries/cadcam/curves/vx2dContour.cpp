/*
 * Treats a chain of curves as one curve by asking its elements in turn. The ends come from the
 * first and last element, box and length are gathered over all of them, and IsValid checks the
 * elements as well as the joints between them. Elements are held by pointers that contours can
 * share, so copying, PushBack of a curve and Reverse go through CopyGeometry, while assignment
 * takes over the pointers.
 */
#include <cadcam/curves/vx2dContour.h>

#include <cadcam/curves/copygeometry.h>
#include <cadcam/errors/vxcadcamException.h>

#include <algorithm>
#include <ranges>

namespace cadcam
{

template <class T>
vx2dContour<T>::vx2dContour(const std::vector<Point>& points)
{
    // One point makes no line, so it is kept as a point element. No points leave the contour
    // empty.
    if (points.size() == 1)
        PushBack(vx2dPoint<T>(points.front()));
    else
        for (std::size_t next = 1; next < points.size(); ++next)
            PushBack(vx2dLine<T>(points[next - 1], points[next]));
}

template <class T>
vx2dContour<T>::vx2dContour(const vx2dContour& other) : vx2dGeometry<T>(other)
{
    m_elements.reserve(other.m_elements.size());
    for (const Element& element : other.m_elements)
        m_elements.push_back(CopyGeometry(*element));
}

template <class T>
vx2dContour<T>& vx2dContour<T>::operator=(const vx2dContour& other)
{
    std::vector<Element> elements = other.m_elements; // first, since the other one may be an element of this
    // The former elements move to the local vector and are let go at the return, when the new ones
    // are in place.
    m_elements.swap(elements);
    return *this;
}

template <class T>
void vx2dContour<T>::PushBack(const vx2dGeometry<T>& curve)
{
    PushBack(CopyGeometry(curve));
}

template <class T>
bool vx2dContour<T>::IsClosed() const
{
    if (m_elements.empty())
        throw vxcadcamException(codes::EmptyContour);
    // Joints are checked with tolerance 0, so even a gap from rounding makes the contour open.
    return IsValid(0) && GetStartPoint() == GetEndPoint();
}

template <class T>
vx2dBoundingBox<T> vx2dContour<T>::GetBoundingBox() const
{
    vx2dBoundingBox<T> box;
    for (const Element& element : m_elements)
        box.Extend(element->GetBoundingBox());
    return box;
}

template <class T>
auto vx2dContour<T>::GetStartPoint() const -> Point
{
    // Checked first because front() on an empty vector is undefined behaviour.
    if (m_elements.empty())
        throw vxcadcamException(codes::NoContourEnds);
    return m_elements.front()->GetStartPoint();
}

template <class T>
auto vx2dContour<T>::GetEndPoint() const -> Point
{
    if (m_elements.empty())
        throw vxcadcamException(codes::NoContourEnds);
    return m_elements.back()->GetEndPoint();
}

template <class T>
bool vx2dContour<T>::IsValid(T tolerance) const
{
    const auto isValid = [&](const Element& element) { return element->IsValid(tolerance); };
    const auto isGap = [&](const Element& before, const Element& after)
    {
        const Point end = before->GetEndPoint();
        const Point start = after->GetStartPoint();
        // Comparing squares saves the root: with tolerance 0.1, a gap of 0.05 passes as 0.0025 <=
        // 0.01. Zero needs its own case, since the square of a tiny gap such as 1e-200 underflows
        // to 0 and would pass. The negation makes NaN count as a gap.
        return tolerance == 0 ? start != end : !(GetSquaredLength(start - end) <= tolerance * tolerance);
    };
    // The elements are checked before the joints: an empty contour among them fails here, whereas
    // asking it for its ends would throw.
    return !m_elements.empty() && std::ranges::all_of(m_elements, isValid) &&
           std::ranges::adjacent_find(m_elements, isGap) == m_elements.end();
}

template <class T>
T vx2dContour<T>::GetLength() const
{
    T length = 0;
    for (const Element& element : m_elements)
        length += element->GetLength();
    return length;
}

template <class T>
void vx2dContour<T>::Reverse()
{
    std::vector<Element> reversed;
    reversed.reserve(m_elements.size());
    // Both the order and the direction of each element have to turn: A to B, B to C becomes C to
    // B, B to A.
    for (const Element& element : std::views::reverse(m_elements))
    {
        reversed.push_back(CopyGeometry(*element));
        reversed.back()->Reverse();
    }
    // Assigned last, so an exception from a copy or its Reverse leaves the elements as they were.
    m_elements = std::move(reversed);
}

template class vx2dContour<float>;
template class vx2dContour<double>;

} // namespace cadcam
