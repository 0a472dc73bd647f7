#include <cadcam/cutters/vx2dCutter.h>

#include <cadcam/curves/visitgeometry.h>
#include <cadcam/curves/vxGeometryEvaluator.h>

#include <algorithm>

namespace intersect
{

ParameterIntervals vx2dCutter::GetKeptIntervals(const cadcam::vx2dGeometry<double>& curve) const
{
    const bool isOnBoundary = cadcam::VisitGeometry(
        curve, [this](const Arc& arc) { return IsArcOnBoundary(arc); },
        [this](const Line& line) { return IsLineOnBoundary(line); });
    if (isOnBoundary)
        return {{0, 1}};

    std::vector<double> parameters = GetIntersectionParameters(curve);
    parameters.insert(parameters.end(), {0, 1});
    std::ranges::sort(parameters);

    // Nothing crosses the boundary between two neighbours, so that their middle speaks for all of the piece.
    ParameterIntervals kept;
    for (std::size_t i = 1; i < parameters.size(); ++i)
    {
        const ParameterInterval piece{parameters[i - 1], parameters[i]};
        if (piece.start == piece.end)
            continue;
        const double middle = (piece.start + piece.end) / 2;
        if (IsInside(cadcam::vxGeometryEvaluator::GetPointFromParameter(curve, middle)))
            continue;
        if (!kept.empty() && kept.back().end == piece.start)
            kept.back().end = piece.end;
        else
            kept.push_back(piece);
    }
    return kept;
}

} // namespace intersect
