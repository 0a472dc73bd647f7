#pragma once

#include <cadcam/curves/vx2dPolyLine.h>

#include <cstdint>
#include <vector>

/// Closed polylines that together bound a region: outlines, the holes in them, islands in the holes, and so on.
///
/// How deep a polygon lies is its inclusion number: 0 for one that lies in no other, 1 for a hole, 2 for an island in a
/// hole.
///
/// Validation costs more than the answer itself. It refuses polygons that cross themselves or each other, with a
/// misc::vxException that says so. Without it they are sorted as well as it goes.
namespace cadcam
{

using Polygons = std::vector<vx2dPolyLine<double>>;

/// For each polygon the index of the smallest one around it, or its own when there is none. Of two that are the same,
/// the second contains the first.
/// @throws vxcadcamException OpenPolyLine when one is open
[[nodiscard]] std::vector<std::uint64_t> CalculateContainingPolygons(const Polygons& polygons, bool validate);

/// @throws as CalculateContainingPolygons
[[nodiscard]] std::vector<std::uint64_t> CalculateInclusionNumbers(const Polygons& polygons, bool validate);

struct PolygonGroup
{
    Polygons polygons;                           ///< in the order of the whole list
    std::vector<std::uint64_t> inclusionNumbers; ///< one for each of them, and 0 for exactly one
};

/// One group for each outermost polygon with all that lies in it.
/// @param modulus begins a new group at each depth that it divides: 2 leaves outlines with their holes only, 0 doesn't
/// split
/// @param validate refuses also polygons that overlap inside the same one
/// @throws as CalculateContainingPolygons
[[nodiscard]] std::vector<PolygonGroup> GroupPolygonsByInclusion(const Polygons& polygons, std::uint64_t modulus,
                                                                 bool validate);

/// Copies of those that lie in another one; of those that don't.
/// @param inclusionNumbers one for each polygon; without any, they are calculated
[[nodiscard]] Polygons GetInnerPolygons(const Polygons& polygons, std::vector<std::uint64_t> inclusionNumbers = {});
[[nodiscard]] Polygons GetOuterPolygons(const Polygons& polygons, std::vector<std::uint64_t> inclusionNumbers = {});

/// Lets outlines and islands run one way, and holes the other.
/// @param inclusionNumbers one for each polygon; without any, they are calculated
/// @throws as Orient; polygons before the open one are oriented then
void OrientByInclusion(Polygons& polygons, bool outerClockwise, std::vector<std::uint64_t> inclusionNumbers = {});

/// Refuses a polygon that lies partly inside the other and partly outside. One without points is always fine.
/// @throws misc::vxException "Outer contour must be closed.", "Inner contour must be closed.", "Contours must not have
/// intersection."
void ValidateNestedPolygons(const vx2dPolyLine<double>& outer, const vx2dPolyLine<double>& inner);

/// Refuses polygons that overlap inside the same one.
/// @param containing as CalculateContainingPolygons gives them
/// @throws misc::vxException "Contours must not have common area."
void ValidateSiblingPolygons(const Polygons& polygons, const std::vector<std::uint64_t>& containing);

} // namespace cadcam
