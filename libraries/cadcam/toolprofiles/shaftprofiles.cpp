#include <cadcam/contours/vx2dContourSplit.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/toolprofiles/shaftprofiles.h>

namespace cadcam
{

ShaftProfiles AddShank(OutlinePen pen, const vxTypedRevolvedTool& tool, double inset)
{
    const vxShoulderDefinitionExtender& shoulder = tool.GetShoulderDefinition();
    const double shankRadius = shoulder.GetShoulderDiameter() / 2 - inset;
    const double top = tool.GetShaftLength();

    if (pen.GetEnd().y < tool.GetCuttingPartLength())
        pen.LineTo({pen.GetEnd().x, tool.GetCuttingPartLength()});
    if (pen.GetEnd().y < shoulder.GetShoulderBaseLength())
        pen.LineTo({shankRadius, shoulder.GetShoulderBaseLength()});
    if (pen.GetEnd().y < top)
    {
        pen.LineTo({shankRadius, pen.GetEnd().y});
        pen.LineTo({shankRadius, top});
    }
    return SplitAtCuttingLength(pen.GetOutline(), tool);
}

ShaftProfiles SplitAtCuttingLength(const vx2dContour<double>& outline, const vxTool& tool)
{
    const double height = tool.GetCuttingPartLength();
    const double width = outline.GetBoundingBox().GetSizeX();
    if (width == 0)
        return {};
    const vx2dLine<double> cuttingLine({0, height}, {2 * width, height});
    intersect::vx2dContourSplit split =
        intersect::SplitByLine(outline, cuttingLine, intersect::ImpossibleSplitOption::Skip);
    return {.cuttingPart = std::move(split.second), .nonCuttingPart = std::move(split.first)};
}

} // namespace cadcam
