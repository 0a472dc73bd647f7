#include <cadcam/toolprofiles/finishoutline.h>
#include <cadcam/contours/vx2dContourSplit.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

namespace
{

constexpr double SameHeight = 1e-9; // dimensions that belong together differ by rounding

/// First what lies above the height, then what lies below it. Pieces along it enclose nothing and are left out.
intersect::vx2dContourSplit SplitAtHeight(const vx2dContour<double>& outline, double height)
{
    const vx2dLine<double> cuttingLine({0, height}, {2 * outline.GetBoundingBox().max.x, height});
    return intersect::SplitByLine(outline, cuttingLine, intersect::ImpossibleSplitOption::Skip);
}

/// The flank of a barrel may lead over its top and down again to the flutes' end. All of it belongs to the cutting
/// part.
void MoveWhatComesDownAgain(vx2dContour<double>& above, vx2dContour<double>& below, double height)
{
    auto& pieces = above.GetElements();
    const auto endsAtHeight = [height](const vx2dContour<double>::Element& piece)
    { return std::abs(piece->GetEndPoint().y - height) <= SameHeight; };
    const auto rest = std::find_if(pieces.rbegin(), pieces.rend(), endsAtHeight).base();
    std::for_each(pieces.begin(), rest, [&](const auto& piece) { below.PushBack(piece); });
    pieces.erase(pieces.begin(), rest);
}

/// Flanks and balls may be higher than the whole tool, which then ends within them.
ShaftProfiles SplitIntoParts(const vx2dContour<double>& outline, const vxTool& tool)
{
    const double top = tool.GetShaftLength();
    const double flutesEnd = tool.GetCuttingPartLength();
    const bool isTooHigh = outline.GetEndPoint().y > top + SameHeight;
    auto [above, below] = SplitAtHeight(isTooHigh ? SplitAtHeight(outline, top).second : outline, flutesEnd);
    MoveWhatComesDownAgain(above, below, flutesEnd);
    return {.cuttingPart = std::move(below), .nonCuttingPart = std::move(above)};
}

} // namespace

ShaftProfiles FinishWithShank(OutlinePen pen, const vxTypedRevolvedTool& tool, double inset)
{
    pen.FlankTo(tool.GetCuttingPartLength());
    return FinishWithNeck(std::move(pen), tool, inset);
}

ShaftProfiles FinishWithNeck(OutlinePen pen, const vxTypedRevolvedTool& tool, double inset)
{
    const vxShoulderDefinitionExtender& shoulder = tool.GetShoulderDefinition();
    const double radius = ReduceRadius(shoulder.GetShoulderDiameter() / 2, inset);
    if (pen.GetEnd().y < shoulder.GetShoulderBaseLength() - SameHeight)
        pen.LineTo({radius, shoulder.GetShoulderBaseLength()});
    if (pen.GetEnd().y < tool.GetShaftLength() - SameHeight)
        pen.LineTo({radius, pen.GetEnd().y});
    return FinishStraight(std::move(pen), tool);
}

ShaftProfiles FinishStraight(OutlinePen pen, const vxTypedRevolvedTool& tool)
{
    pen.FlankTo(tool.GetShaftLength());
    return SplitIntoParts(pen.GetOutline(), tool);
}

double GetInsetRadius(const vxTypedRevolvedTool& tool, double inset, const char16_t* message)
{
    const double radius = tool.GetDiameter() * 0.5 - inset;
    if (radius <= Rounding)
        throw misc::vxException(0, message);
    return radius;
}

} // namespace cadcam
