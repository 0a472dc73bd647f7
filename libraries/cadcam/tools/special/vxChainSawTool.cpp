/*
 * Describes a saw bar by its lengths and two modes. The base is constructed from the body first;
 * then the lengths of the blade are checked in turn, so the first bad one decides the error. The
 * bounding box takes the bar for a plain block and adds the holder after it.
 */
#include <cadcam/tools/special/vxChainSawTool.h>
#include <cadcam/errors/codes.h>
#include <cadcam/tools/base/PartBoxStack.h>
#include <cadcam/tools/base/checkpositive.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

vxChainSawTool::vxChainSawTool()
    : vxChainSawTool(
          {.holder = defaultparts::MakeHolder(), .bladeThickness = 5, .units = measures::vxUnitsFactory::Metric},
          {.cornerRadius = 20,
           .noseMode = 0,
           .straightMode = 1,
           .width = 100,
           .length = 500,
           .straightLength = 300,
           .upperWidth = 80})
{
}

vxChainSawTool::vxChainSawTool(const SawBody& body, const Blade& blade)
    : ToolOf(body),
      m_cornerRadius(blade.cornerRadius),
      m_noseMode(blade.noseMode),
      m_straightMode(blade.straightMode),
      m_width(blade.width),
      m_length(blade.length),
      m_straightLength(blade.straightLength),
      m_upperWidth(blade.upperWidth)
{
    CheckPositive(m_cornerRadius, codes::NegativeCornerRadius);
    CheckPositive(m_width, codes::BladeWidthNotPositive);
    CheckPositive(m_length, codes::BladeLengthNotPositive);
    CheckPositive(m_straightLength, codes::StraightBladeLengthNotPositive);
    // The straight part is limited in mode 0 alone: 600 on a blade of 500 is refused there but
    // passes in any other mode. Rounding lets equal lengths through despite small errors.
    if (m_straightMode == 0 && m_straightLength - Rounding > m_length)
        throw vxcadcamException(codes::BladeShorterThanStraightPart);
    CheckPositive(m_upperWidth, codes::BladeUpperWidthNotPositive);
}

vx3dBoundingBox<double> vxChainSawTool::GetBoundingBox(ToolParts::Mask parts) const
{
    const double y = GetBladeThickness() / 2;
    PartBoxStack stack(parts);
    // The default blade gives a block from -50 to 50 in x, -2.5 to 2.5 in y and 0 to 500 in z.
    stack.AddPlaced({{-m_width / 2, -y, 0}, {m_width / 2, y, m_length}}, ToolParts::CuttingPart);
    stack.Add(GetHolder().GetBoundingBox(GetUnits()), ToolParts::Holder);
    return stack.GetBox();
}

} // namespace cadcam
