#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/solids/vxTurningSolidDefinition.h>

/// Outlines of inserts that cut with one of their corners, and of the holders for them. The origin is where the arc of
/// that corner has its centre; x leads to the right, y up. All lengths are in the same unit, angles in degrees.
namespace cadcam
{

struct TriangleInsert
{
    double cornerRadius;
    double inscribedCircleDiameter;
};

/// A parallelogram, which may also be a rhombus or a square.
struct QuadrilateralInsert
{
    double cornerRadius;
    double tipAngle;
    double leftSide; ///< as seen with the tip upwards, up to where the sides would meet without the arcs
    double rightSide;
};

/// Turned as it lies in the holder.
/// @throws misc::vxException "...: Unexpected ... insert holder type tool." for a holder made for other inserts
[[nodiscard]] vx2dContour<double> GetInsertOutline(const TriangleInsert& insert,
                                                   const vxTurningSolidDefinition& holder);
[[nodiscard]] vx2dContour<double> GetInsertOutline(const QuadrilateralInsert& insert,
                                                   const vxTurningSolidDefinition& holder);

/// @throws misc::vxException "...: Unexpected ... insert solid definition type." for a holder made for other inserts
[[nodiscard]] vx2dContour<double> GetHolderOutline(const TriangleInsert& insert,
                                                   const vxTurningSolidDefinition& holder);
[[nodiscard]] vx2dContour<double> GetHolderOutline(const QuadrilateralInsert& insert,
                                                   const vxTurningSolidDefinition& holder);

} // namespace cadcam
