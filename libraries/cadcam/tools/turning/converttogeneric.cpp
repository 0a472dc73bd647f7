#include <cadcam/tools/turning/converttogeneric.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/making/transforming.h>
#include <cadcam/errors/raising.h>
#include <cadcam/polygons/selfcrossings.h>
#include <cadcam/polygons/vx2dPolygonBooleanOperations.h>
#include <cadcam/solids/castsolid.h>
#include <cadcam/solids/repairoutlines.h>
#include <cadcam/solids/vxExtrudedSolidDefinition.h>
#include <cadcam/tools/turning/turningoutlines.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>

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

/// Outlines that don't cross themselves around the same area. A holder does so when the insert is large for it, which
/// nobody refuses, and could not be filled.
std::vector<vx2dContour<double>> Uncross(const std::vector<vx2dContour<double>>& outlines, double tolerance)
{
    const auto crossesItself = [&](const vx2dContour<double>& outline)
    { return !GetSelfCrossings(PolygonizeGeometry(outline, tolerance).GetPoints()).empty(); };
    if (std::ranges::none_of(outlines, crossesItself))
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
            {.elements = Uncross(closed, tolerance), .planeOffset = plate.front, .planeAxis = {0, 1, 0}},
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
