#pragma once

#include <cadcam/curves/measuring/extrema.h>
#include <cadcam/curves/meeting/pointlocation.h>
#include <cadcam/errors/raising.h>
#include <cadcam/values/vxBoundingBoxesTree.h>

#include <cstdint>
#include <vector>

/// Whether a point lies inside a boundary of lines and arcs, which may come in any order.
///
/// No arc may reach beyond the box of its end points: cut those that do at their highest, lowest and outermost points.
namespace cadcam
{

/// Counts the curves that a ray from the point to the right meets.
class RightRayIntersectionChecker
{
public:
    RightRayIntersectionChecker(const vxTPoint2d<double>& point, double tolerance) noexcept
        : m_point(point), m_tolerance(tolerance)
    {
    }

    /// Curves outside this box needn't be visited.
    [[nodiscard]] vx2dBoundingBox<double> GetQueryBox() const noexcept;

    /// @throws misc::vxException "Not implemented" for what is neither a line nor an arc
    void Visit(const vx2dGeometry<double>& curve);

    /// Not counting those on which the point lies.
    [[nodiscard]] std::uint64_t GetCrossings() const noexcept { return m_crossings; }

    /// The curves on which the point lies, within the tolerance.
    [[nodiscard]] std::uint64_t GetBoundaryHits() const noexcept { return m_boundaryHits; }

    [[nodiscard]] PointLocation GetLocation() const noexcept;

private:
    vxTPoint2d<double> m_point;
    double m_tolerance;
    std::uint64_t m_crossings = 0;
    std::uint64_t m_boundaryHits = 0;
};

/// The checker after it has visited all curves of the tree that matter.
template <template <class> class Pointer>
[[nodiscard]] RightRayIntersectionChecker
CountRightRayIntersections(const vxTPoint2d<double>& point,
                           const vxBoundingBoxesTree<vx2dGeometry<double>, Pointer>& tree, double tolerance)
{
    RightRayIntersectionChecker checker(point, tolerance);
    tree.Traverse(checker.GetQueryBox(),
                  [&checker](const vx2dGeometry<double>& curve)
                  {
                      checker.Visit(curve);
                      return true;
                  });
    return checker;
}

/// For a tree of curves that are known to stay within the boxes of their end points.
template <template <class> class Pointer>
[[nodiscard]] PointLocation GetPointLocation(const vxTPoint2d<double>& point,
                                             const vxBoundingBoxesTree<vx2dGeometry<double>, Pointer>& tree,
                                             double tolerance)
{
    return CountRightRayIntersections(point, tree, tolerance).GetLocation();
}

/// @throws misc::vxException "...: Bad input geomteries. Extremum points of every geometry must be in the endpoints."
/// and "Accessing VX_NULL pointer"
template <class Pointer>
[[nodiscard]] PointLocation GetPointLocation(const vxTPoint2d<double>& point, const std::vector<Pointer>& curves,
                                             double tolerance)
{
    RightRayIntersectionChecker checker(point, tolerance);
    for (const Pointer& curve : curves)
    {
        if (!curve)
            misc::ThrowNullAccess();
        if (!vxGeometryUtils::AreExtremaAtEndPoints(*curve))
            ThrowAt(u"`anonymous-namespace'::CountRightRayIntersectionCalculate",
                    u"Bad input geomteries. Extremum points of every geometry must be in the endpoints.");
        checker.Visit(*curve);
    }
    return checker.GetLocation();
}

} // namespace cadcam
