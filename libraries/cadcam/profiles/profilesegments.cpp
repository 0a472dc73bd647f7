/*
 * Edits and tests contours one element after the other: points among the elements become corners
 * joined by lines, elements drawn the wrong way round are reversed, and closeness is judged within
 * a tolerance. Both editing helpers carry the end of the last element along and go into nested
 * contours, which take part like single elements whose inside is treated as well.
 */
#include <cadcam/profiles/profilesegments.h>

#include <cadcam/curves/visitgeometry.h>
#include <cadcam/errors/vxcadcamException.h>

#include <algorithm>
#include <optional>
#include <utility>

namespace cadcam::vxRevolvedProfileNormalization
{
namespace
{

// Builds its result on construction. Lines lead to and from points only, so gaps between curves
// stay: the points (0,0) and (5,0) and a curve from (5,3) give the lines (0,0)-(5,0) and
// (5,0)-(5,3) before the curve.
class PointsConnector
{
public:
    explicit PointsConnector(const Contour& contour)
    {
        for (const Contour::Element& element : contour.GetElements())
            VisitGeometry(*element, [this](const auto& known) { Add(known); });
    }

    [[nodiscard]] Contour GetResult() && { return std::move(m_result); }

private:
    void Add(const vx2dPoint<double>& point)
    {
        if (m_last)
            LeadTo(point.GetPoint());
        m_last = point.GetPoint();
        m_isAtPoint = true;
    }

    void Add(const Contour& contour)
    {
        const PointsConnector inner(contour);
        // Points that all coincide leave no line, so the nested contour counts as one point.
        if (inner.m_result.GetElements().empty() && inner.m_last)
            return Add(vx2dPoint<double>(*inner.m_last));
        // Names the template because a plain call would pick this overload again and recurse
        // without end. It clears m_isAtPoint, which therefore has to be set afterwards.
        Add<Contour>(inner.m_result);
        m_isAtPoint = inner.m_isAtPoint;
    }

    template <class Curve>
    void Add(const Curve& curve)
    {
        if (m_isAtPoint)
            LeadTo(curve.GetStartPoint());
        m_last = curve.GetEndPoint();
        m_isAtPoint = false;
        m_result.PushBack(curve);
    }

    void LeadTo(const Point& point)
    {
        if (*m_last != point)
            m_result.PushBack(vx2dLine<double>(*m_last, point));
    }

    Contour m_result;
    std::optional<Point> m_last;
    bool m_isAtPoint = false; ///< a point came last, from which a line has to lead on
};

void Align(vx2dGeometry<double>& curve, std::optional<Point>& last, double tolerance)
{
    const auto isNear = [&](const Point& point) { return GetSquaredLength(point - *last) <= tolerance * tolerance; };
    if (last && !isNear(curve.GetStartPoint()) && isNear(curve.GetEndPoint()))
        curve.Reverse();

    VisitGeometry(
        curve,
        [&](Contour& contour)
        {
            for (const Contour::Element& element : contour.GetElements())
                Align(*element, last, tolerance);
        },
        [](vx2dGeometry<double>&) {});
    // Read after the elements inside were turned, as that can move the contour's end.
    last = curve.GetEndPoint();
}

} // namespace

Contour RemovePoints(const Contour& contour)
{
    return PointsConnector(contour).GetResult();
}

Contour AlignSegments(const Contour& contour, double tolerance)
{
    Contour aligned = contour;
    std::optional<Point> last;
    Align(aligned, last, tolerance);
    return aligned;
}

bool IsInExtent(const Point& point, const Point& a, const Point& b, double tolerance) noexcept
{
    const auto isBetween = [tolerance](double value, double first, double second)
    { return value >= std::min(first, second) - tolerance && value <= std::max(first, second) + tolerance; };
    return isBetween(point.x, a.x, b.x) || isBetween(point.y, a.y, b.y);
}

bool IsClosedWithinTolerance(const Contour& contour, double tolerance)
{
    if (contour.GetElements().empty())
        throw vxcadcamException(codes::EmptyContour);
    return contour.IsValid(tolerance) &&
           GetSquaredLength(contour.GetEndPoint() - contour.GetStartPoint()) <= tolerance * tolerance;
}

} // namespace cadcam::vxRevolvedProfileNormalization
