#include <cadcam/cutters/vx2dCutter.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>

namespace intersect
{

ParameterIntervals vx2dCutter::GetKeptIntervals(const cadcam::vx2dGeometry<double>& curve) const
{
    const bool isOnBoundary = cadcam::VisitGeometry(
        curve,
        [this](const Arc& arc) { return IsArcOnBoundary(arc); },
        [this](const Line& line) { return IsLineOnBoundary(line); });
    if (isOnBoundary)
        return {{0, 1}};

    std::vector<double> parameters = GetIntersectionParameters(curve);
    AddCornersOnCurve(curve, parameters);
    for (double& parameter : parameters)
        parameter = std::clamp(parameter, 0.0, 1.0); // an end that lies on the boundary may seem to lie beyond it
    parameters.insert(parameters.end(), {0, 1});
    std::ranges::sort(parameters);

    // Nothing crosses the boundary between two neighbours, so that one point speaks for all of the piece. It takes two
    // to condemn it, since an outer piece may touch the boundary unnoticed, and just there.
    // Curves without length are points, which only the evaluators for their own kind take.
    const auto isInsideAt = [&](double parameter)
    {
        using cadcam::vxGeometryEvaluator::GetPointFromParameter;
        return IsInside(cadcam::VisitGeometry(
            curve,
            [&](const Arc& arc) { return GetPointFromParameter(arc, parameter); },
            [&](const Line& line) { return GetPointFromParameter(line, parameter); }));
    };
    ParameterIntervals kept;
    for (std::size_t i = 1; i < parameters.size(); ++i)
    {
        const ParameterInterval piece{parameters[i - 1], parameters[i]};
        if (piece.start == piece.end)
            continue;
        if (isInsideAt((piece.start + piece.end) / 2) && isInsideAt((2 * piece.start + piece.end) / 3))
            continue;
        AddParameterInterval(kept, piece, 0);
    }
    return kept;
}

// Because of rounding, a curve through a corner may have met neither of the pieces that join there.
void vx2dCutter::AddCornersOnCurve(const cadcam::vx2dGeometry<double>& curve, std::vector<double>& parameters) const
{
    const double tolerance = cadcam::RelativeRounding * std::max(1.0, cadcam::GetScale(curve));
    for (const Point& corner : m_corners)
    {
        const auto nearest = cadcam::vxMinSquaredDistance::Calculate(corner, curve);
        if (nearest.squaredDistance <= tolerance * tolerance)
            parameters.push_back(nearest.parameter);
    }
}

} // namespace intersect
