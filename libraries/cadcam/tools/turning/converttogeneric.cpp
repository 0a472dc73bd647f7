#include <cadcam/tools/turning/converttogeneric.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/making/transforming.h>
#include <cadcam/errors/raising.h>
#include <cadcam/polygons/SharedCorners.h>
#include <cadcam/polygons/selfcrossings.h>
#include <cadcam/polygons/vx2dPolygonBooleanOperations.h>
#include <cadcam/solids/castsolid.h>
#include <cadcam/solids/repairoutlines.h>
#include <cadcam/solids/vxExtrudedSolidDefinition.h>
#include <cadcam/tools/turning/turningoutlines.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <utility>

namespace cadcam
{

namespace
{

/// From the drawing, where the shank points down, into the tool. Right-hand tools are mirrored, others turned.
vxMatrix<double, 3, 3> GetPlacement(HolderHand hand)
{
    const double x = hand == HolderHand::Left ? -1 : 1;
    return vxMatrix<double, 3, 3>({x, 0, 0, 0, -1, 0, 0, 0, 1});
}

/// Whether the outline crosses or touches itself, or runs back along itself, be it up to rounding.
bool MeetsItself(const vx2dContour<double>& outline, double tolerance)
{
    constexpr double Nearness = 1e-7; // as a part of the size
    const vx2dPolyLine<double> polygon = PolygonizeGeometry(outline, tolerance);
    std::vector<vxTPoint2d<double>> corners = polygon.GetPoints();
    const SharedCorners shared(corners, Nearness * GetBoundingBoxDiagonal(polygon.GetBoundingBox()));
    if (!GetSelfCrossings(corners).empty() || shared.Connect(corners) != corners)
        return true;
    corners.pop_back(); // the first one again
    std::ranges::sort(corners, {}, [](const auto& corner) { return std::pair(corner.x, corner.y); });
    return std::ranges::adjacent_find(corners) != corners.end();
}

/// Outlines that don't meet themselves around the same area: others could not be filled. A holder does so when the
/// insert is large for it, and a drawing whose last line goes on a little too far, which nobody refuses.
std::vector<vx2dContour<double>> Untangle(const std::vector<vx2dContour<double>>& outlines, double tolerance)
{
    if (std::ranges::none_of(outlines, [&](const auto& outline) { return MeetsItself(outline, tolerance); }))
        return outlines;
    return vx2dPolygonBooleanOperations::Apply(outlines, {}, vx2dBooleanOperation::Union, tolerance);
}

} // namespace

vxGenericExtrudedTool ConvertToGenericExtrudedTool(const vxTypedExtrudedTool& tool, double tolerance)
{
    if (!(tolerance > Rounding))
        ThrowAt(u"cadcam::vxTypedExtrudedToGenericExtrudedConverter::Convert",
                u"Profile tolerance must be greater than zero.");
    const TurningOutlines outlines = GetTurningOutlines(tool);
    const vxTypedExtrudedSolidDefinition& holder = GetTypedExtrudedSolid(tool.GetHolder().GetSolid());
    const vxMatrix<double, 3, 3> placement = GetPlacement(holder.GetHand());

    struct Plate
    {
        double front; ///< where it begins, along y
        double thickness;
        measures::vxMeasurable::Units units;
    };
    const auto extrude = [&](const vx2dContour<double>& outline, const Plate& plate)
    {
        const auto closed = RepairOutlines({TransformContour(outline, placement)}, tolerance);
        return vxExtrudedSolidDefinition(
            {.elements = Untangle(closed, tolerance), .planeOffset = plate.front, .planeAxis = {0, 1, 0}},
            {0, 0, -plate.thickness},
            plate.units);
    };
    constexpr double Gap = 0.005;
    const vxCuttingPartDefinition insert(
        extrude(outlines.insert, {.front = 0, .thickness = tool.GetThickness(), .units = tool.GetUnits()}));
    const vxHolderDefinition shank(
        extrude(outlines.holder, {.front = -Gap, .thickness = holder.GetHolderHeight(), .units = holder.GetUnits()}));
    return {insert, shank, tool.GetUnits()};
}

} // namespace cadcam
