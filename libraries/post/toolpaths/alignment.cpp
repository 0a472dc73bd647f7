#include <post/toolpaths/alignment.h>

#include <post/vxPostException.h>

#include <cadcam/values/matrices.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>

// A machine with one rotary axis gives the tool the directions of a cone about that axis. So all directions of the
// toolpath have to lie on such a cone, and its axis is turned onto that of the machine.

namespace post
{
namespace
{

using Matrix = vxMachDef::Matrix;
using Point = vxMachDef::Point;

constexpr double SameDirection = 1e-6; // the places of a simulated machine are floats

std::vector<Point> GetOrientations(const SourceMoves& sources)
{
    std::vector<Point> orientations;
    for (const SourceMove& source : sources.moves)
        orientations.push_back(cadcam::GetNormalized(source.move->GetOrientation()));
    return orientations;
}

/// The one for which the distance is the largest.
template <class GetDistance>
const Point& FindFurthest(const std::vector<Point>& orientations, const GetDistance& getDistance)
{
    return *std::ranges::max_element(orientations, {}, getDistance);
}

/// The axis of the cone on which they lie, on the side where its angle to them is that of the machine. Where both sides
/// do, it is the one that is nearer to the rotary axis.
/// @param cosine of the spindle's angle to the rotary axis
/// @throws vxPostException NoAlignment when there is no such cone, or no telling which
Point FindConeAxis(const std::vector<Point>& orientations, const Point& rotaryAxis, double cosine)
{
    const Point& first = orientations.front();
    const Point& second = FindFurthest(orientations, [&](const Point& other) { return GetLength(other - first); });
    const auto getNormal = [&](const Point& third) { return Cross(second - first, third - first); };
    const Point normal =
        getNormal(FindFurthest(orientations, [&](const Point& third) { return GetLength(getNormal(third)); }));
    if (GetLength(normal) <= SameDirection)
        throw vxPostException(codes::NoAlignment);
    Point axis = cadcam::GetNormalized(normal);
    if (std::abs(cosine) <= SameDirection ? Dot(axis, rotaryAxis) < 0 : Dot(axis, first) * cosine < 0)
        axis = -axis;
    const auto fits = [&](const Point& orientation)
    { return std::abs(Dot(axis, orientation) - cosine) <= SameDirection; };
    if (!std::ranges::all_of(orientations, fits))
        throw vxPostException(codes::NoAlignment);
    return axis;
}

} // namespace

std::optional<Matrix> FindAlignment(const SourceMoves& sources, const PoseSolver& solver)
{
    const vxMachDef& machine = solver.GetMachine();
    const Point& spindle = machine.GetSpindleDirection();
    if (sources.moves.empty() || machine.GetRotaryAxes().size() > 1)
        return {};
    const std::vector<Point> orientations = GetOrientations(sources);
    const Point& first = orientations.front();
    const auto isFirst = [&](const Point& other) { return GetLength(other - first) <= SameDirection; };
    const bool isUpright = GetLength(first - spindle) <= SameDirection;
    if (machine.GetRotaryAxes().empty())
        return isUpright ? std::nullopt : std::optional(cadcam::RotationMatrixBetweenVectors(first, spindle));

    const Point& axis = machine.GetRotaryAxes().front().direction;
    const double cosine = Dot(axis, spindle);
    const auto isReachable = [&](const Point& orientation)
    { return std::abs(Dot(axis, orientation) - cosine) <= SameDirection; };
    if (std::ranges::all_of(orientations, isReachable))
        return {};
    if (std::ranges::all_of(orientations, isFirst))
        return cadcam::RotationMatrixBetweenVectors(first, spindle);
    return cadcam::RotationMatrixBetweenVectors(FindConeAxis(orientations, axis, cosine), axis);
}

} // namespace post
