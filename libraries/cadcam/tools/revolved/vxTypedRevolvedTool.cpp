/*
 * Holds the dimensions common to mills, drills and taps and derives their bounding box from plain
 * cylinders. Construction checks the numbers of the body, then settles the shoulder, then checks
 * that the shoulder fits the lengths. Scaling and comparison extend those of the base class, which
 * run first.
 */
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/base/PartBoxStack.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

namespace
{

/// The dimensions come before the shoulder that is made from them, so that their errors do, too.
vxShoulderDefinitionExtender MakeShoulder(const MillBody& body,
                                          const std::optional<vxShoulderDefinitionExtender>& shoulder)
{
    RaiseAs(codes::CantMakeTypedRevolvedTool,
            [&]
            {
                // Comparisons with NaN are false and would let it through, hence the finite test.
                // A diameter of 0 passes.
                if (!std::isfinite(body.diameter) || body.diameter < 0)
                    throw vxcadcamException(codes::InvalidToolDiameter);
                // Flutes may exceed the shoulder length by up to DimensionSlack. A shoulder length
                // that is NaN passes this comparison and is caught by the next check.
                if (!std::isfinite(body.fluteLength) || body.fluteLength <= 0 ||
                    body.fluteLength - DimensionSlack > body.shoulderLength)
                    throw vxcadcamException(codes::InvalidFluteLength);
                if (!std::isfinite(body.shoulderLength))
                    throw vxcadcamException(codes::InvalidShoulderLength);
            });
    if (shoulder)
        return *shoulder;
    // A default shoulder begins where the flutes end, which must be more than Rounding above the
    // tip.
    if (body.fluteLength <= Rounding)
        throw vxcadcamException(codes::InvalidShoulderBase);
    return {body.diameter, body.fluteLength, body.units};
}

vx3dBoundingBox<double> MakeCylinderBox(double diameter, double bottom, double top)
{
    const double radius = diameter / 2;
    return {{-radius, -radius, bottom}, {radius, radius, top}};
}

} // namespace

vxTypedRevolvedTool::vxTypedRevolvedTool(const MillBody& body,
                                         const std::optional<vxShoulderDefinitionExtender>& shoulder)
    : vxRevolvedTool(body.holder, body.arbor, body.units),
      m_diameter(body.diameter),
      m_fluteLength(body.fluteLength),
      m_shoulderLength(std::max(body.fluteLength, body.shoulderLength)), // both may be the same but for rounding
      m_shoulder(MakeShoulder(body, shoulder))
{
    // The shoulder must begin between the end of the flutes and the arbor. With flutes of 20 and a
    // shoulder length of 30, a base at 15 or at 35 is refused.
    const double baseLength = m_shoulder.GetShoulderBaseLength();
    if (m_fluteLength - Rounding > baseLength || baseLength > body.shoulderLength + Rounding)
        throw vxcadcamException(codes::ShoulderBaseOutOfRange);
}

bool vxTypedRevolvedTool::HasCustomShoulder() const
{
    // A shoulder as wide as the tool counts as the default one, wherever it begins.
    return HasShoulderOtherThan(m_diameter);
}

bool vxTypedRevolvedTool::HasShoulderOtherThan(double diameter) const noexcept
{
    return std::abs(m_shoulder.GetShoulderDiameter() - diameter) > Rounding;
}

vx3dBoundingBox<double> vxTypedRevolvedTool::GetBoundingBox(ToolParts::Mask parts) const
{
    PartBoxStack stack(parts);
    // Diameter 10, flutes of 20 and a shoulder length of 30 give a cutting box from 0 to 20 in z
    // and a shoulder box from 20 to 30.
    stack.AddPlaced(MakeCylinderBox(m_diameter, 0, m_fluteLength), ToolParts::CuttingPart);
    // Up to the very number of the shoulder length, since tools are compared by it.
    stack.AddPlaced(MakeCylinderBox(m_shoulder.GetShoulderDiameter(), m_fluteLength, m_shoulderLength),
                    ToolParts::NonCuttingPart);
    stack.AddArborAndHolder(*this);
    return stack.GetBox();
}

void vxTypedRevolvedTool::Scale(Units newUnits, const double& factor)
{
    vxRevolvedTool::Scale(newUnits, factor);
    m_diameter *= factor;
    m_fluteLength *= factor;
    m_shoulderLength *= factor;
    // The shoulder gets no factor, just the new units and whether the factor is exactly 1, in
    // which case the lengths above keep their numbers.
    m_shoulder.SetUnits(newUnits, factor == 1.0);
}

bool vxTypedRevolvedTool::HasEqualValues(const vxTool& other) const
{
    // The cast is unchecked: other must already be known to be a vxTypedRevolvedTool.
    const auto& same = static_cast<const vxTypedRevolvedTool&>(other);
    const auto isClose = [](double a, double b) { return std::abs(a - b) <= Rounding; };
    return vxRevolvedTool::HasEqualValues(other) && m_diameter == same.m_diameter &&
           m_fluteLength == same.m_fluteLength && m_shoulderLength == same.m_shoulderLength &&
           isClose(m_shoulder.GetShoulderDiameter(), same.m_shoulder.GetShoulderDiameter()) &&
           isClose(m_shoulder.GetShoulderBaseLength(), same.m_shoulder.GetShoulderBaseLength());
}

} // namespace cadcam
