/*
 * Holds a turning holder as a drawn outline, while the base class keeps height, hand and shank.
 * The outline is checked once, on construction, and later changes just by scaling.
 */
#include <cadcam/solids/vxContourTurningSolidDefinition.h>
#include <cadcam/contours/vx2dSelfIntersectionChecker.h>
#include <cadcam/curves/isequal.h>
#include <cadcam/curves/making/transforming.h>
#include <cadcam/errors/vxcadcamException.h>

namespace cadcam
{

vxContourTurningSolidDefinition::vxContourTurningSolidDefinition(Units units) : vxTypedExtrudedSolidDefinition(units) {}

vxContourTurningSolidDefinition::vxContourTurningSolidDefinition(const vx2dContour<double>& outline, double height,
                                                                 HolderHand hand, ShankType shankType, Units units)
    : vxTypedExtrudedSolidDefinition(hand, shankType, height, units), m_outline(outline)
{
    // An empty outline skips both checks. The base class is built before this, so its exceptions
    // come first.
    if (!outline.GetElements().empty() &&
        (!outline.IsValid(0) || vx2dSelfIntersectionChecker::HasSelfIntersection(outline)))
        throw vxcadcamException(codes::InvalidTurningContour);
}

bool vxContourTurningSolidDefinition::operator==(const vxContourTurningSolidDefinition& other) const
{
    return vxTypedExtrudedSolidDefinition::operator==(other) && IsEqual(m_outline, other.m_outline);
}

// The outline's x stays x and its y becomes z, while the height fills y from 0 up. An outline from
// (0, 0) to (20, 100) with height 25 gives a box from (0, 0, 0) to (20, 25, 100). The hand makes
// no difference here.
vx3dBoundingBox<double> vxContourTurningSolidDefinition::GetBoundingBox() const
{
    const vx2dBoundingBox<double> box = m_outline.GetBoundingBox();
    if (!box.IsInitialized())
        return {};
    return GetSegmentBoundingBox<vxTPoint3d<double>>({box.min.x, 0, box.min.y},
                                                     {box.max.x, GetHolderHeight(), box.max.y});
}

void vxContourTurningSolidDefinition::Scale(Units newUnits, const double& factor)
{
    // If scaling the outline throws, the base class still has its old units and lengths.
    m_outline = ScaleContour(m_outline, factor);
    vxTypedExtrudedSolidDefinition::Scale(newUnits, factor);
}

} // namespace cadcam
