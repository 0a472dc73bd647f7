#pragma once

#include <cadcam/polygons/vx2dMultipleClosedPolyLine.h>

#include <cadcam/curves/vx2dContour.h>

#include <cstdint>
#include <vector>

namespace cadcam
{

enum class vx2dBooleanOperation : std::int32_t
{
    Intersection = 0,
    Difference = 1,          ///< the first without the second
    SymmetricDifference = 2, ///< the first without the second, followed by the second without the first
    Union = 3
};

/// Combines two sets of areas of the plane, each given by its boundaries. Which boundaries are holes follows from how
/// they lie inside each other, not from the way they run; those of one set must not cross. A boundary that crosses or
/// touches itself encloses the places that it runs around more often in one direction than in the other. In the result,
/// outer boundaries run clockwise and holes counter-clockwise.
///
/// @throws misc::vxException "Operation is not defined."; "Exception from boost::geometry: ..." when the areas can't be
/// combined, or a coordinate is not a number or above 1e75; vxcadcamException OpenPolyLine for an open boundary
namespace vx2dPolygonBooleanOperations
{

/// Works with lines in the place of arcs, and puts the arcs back into the result.
/// @param tolerance how far these lines may run from the arcs, within the limit of LimitChordTolerance
[[nodiscard]] std::vector<vx2dContour<double>> Apply(const std::vector<vx2dContour<double>>& first,
                                                     const std::vector<vx2dContour<double>>& second,
                                                     vx2dBooleanOperation operation, double tolerance);

[[nodiscard]] std::vector<vx2dPolyLine<double>> ApplyToPolyLines(const std::vector<vx2dPolyLine<double>>& first,
                                                                 const std::vector<vx2dPolyLine<double>>& second,
                                                                 vx2dBooleanOperation operation);

/// Each region of the result has one outer boundary and its holes.
[[nodiscard]] std::vector<vx2dMultipleClosedPolyLine<double>>
ApplyToRegions(std::vector<vx2dMultipleClosedPolyLine<double>> first,
               std::vector<vx2dMultipleClosedPolyLine<double>> second, vx2dBooleanOperation operation);

} // namespace vx2dPolygonBooleanOperations
} // namespace cadcam
