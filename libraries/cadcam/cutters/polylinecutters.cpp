/*
 * Decides whether a curve lies wholly within a band around a polyline. The band is built from
 * rectangles and discs, and each one near the curve reports the parts that it keeps. The gaps
 * between these are gathered as removed parts, which together must cover the parameters from 0 to
 * 1.
 */
#include <cadcam/cutters/polylinecutters.h>

#include <cadcam/cutters/vx2dCircleCutter.h>
#include <cadcam/cutters/vx2dRectangleCutter.h>

#include <algorithm>

namespace intersect
{
namespace
{

/// Appends what lies between the kept parts of a curve.
void AddRemovedParts(const ParameterIntervals& kept, ParameterIntervals& removed)
{
    // Needs the kept parts in ascending order. {0.2, 0.4} yields {0, 0.2} and {0.4, 1}; a part
    // that begins at 0 yields {0, 0}, which adds nothing to the cover.
    double start = 0;
    for (const ParameterInterval& part : kept)
    {
        removed.push_back({start, part.start});
        start = part.end;
    }
    removed.push_back({start, 1});
}

bool CoverWholeCurve(ParameterIntervals& parts)
{
    std::ranges::sort(parts, {}, &ParameterInterval::start);
    double covered = 0;
    for (const ParameterInterval& part : parts)
    {
        // Sorted by start, so no later part can close this gap: {0, 0.4} and {0.5, 1} fail at 0.5.
        if (part.start > covered)
            return false;
        // A part can end within an earlier one, so the covered stretch mustn't shrink.
        covered = std::max(covered, part.end);
    }
    return covered >= 1;
}

} // namespace

Cutters BuildPolyLineCutters(const cadcam::vx2dPolyLine<double>& polyLine, double halfWidth)
{
    Cutters cutters;
    // A segment without length has no direction for a rectangle; the disc at its point covers it.
    for (const auto& line : polyLine.GetLines())
        if (line.GetStartPoint() != line.GetEndPoint())
            cutters.push_back(misc::MakeAutoPointer<vx2dRectangleCutter>(line, halfWidth));
    for (const auto& point : polyLine.GetPoints())
        cutters.push_back(misc::MakeAutoPointer<vx2dCircleCutter>(point, halfWidth));
    return cutters;
}

bool IsGeometryCoveredByCutters(const cadcam::vx2dGeometry<double>& curve, const Cutters& cutters)
{
    const auto box = curve.GetBoundingBox();
    ParameterIntervals removed; // sorted only once, for a finely segmented polyline leaves a gap at each of its corners
    for (const auto& cutter : cutters)
    {
        // A cutter whose box is clear of the curve's box removes nothing. Without this test,
        // curves of other kinds would throw even when far away.
        if (!cutter->GetBoundingBox().Intersects(box))
            continue;
        const ParameterIntervals kept = cutter->GetKeptIntervals(curve);
        if (kept.empty())
            return true;
        AddRemovedParts(kept, removed);
    }
    return CoverWholeCurve(removed);
}

bool IsGeometryNearPolyLine(const cadcam::vx2dGeometry<double>& curve, const cadcam::vx2dPolyLine<double>& polyLine,
                            double tolerance)
{
    return IsGeometryCoveredByCutters(curve, BuildPolyLineCutters(polyLine, tolerance));
}

} // namespace intersect
