#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/solids/vxTurningSolidDefinition.h>

/// Outlines of round inserts and of regular polygons with five corners or more, with their centre at the origin, and of
/// the holders for them. All lengths are in the same unit.
namespace cadcam
{

/// One corner of the polygon is at the top.
[[nodiscard]] vx2dContour<double> GetPolygonInsertOutline(std::size_t corners, double inscribedCircleDiameter,
                                                          double cornerRadius);
[[nodiscard]] vx2dContour<double> GetRoundInsertOutline(double diameter);

/// @throws misc::vxException "...: Unexpected round insert solid definition type." for a holder made for other inserts
[[nodiscard]] vx2dContour<double> GetCentredInsertHolderOutline(const vx2dContour<double>& insert,
                                                                const vxTurningSolidDefinition& holder);

} // namespace cadcam
