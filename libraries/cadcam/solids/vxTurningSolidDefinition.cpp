/*
 * Describes a turning holder by its insert type, its holder type and the dimensions that get their
 * meaning from these two; the base class keeps hand, shank and height. One constructor looks up
 * the usual dimensions, the other takes the caller's and validates them. Scaling has to change
 * both the dimensions and the base's height.
 */
#include <cadcam/solids/vxTurningSolidDefinition.h>

#include <cadcam/solids/scaleholder.h>

namespace cadcam
{

vxTurningSolidDefinition::vxTurningSolidDefinition(Units units, HolderInsertType insertType)
    : vxTypedExtrudedSolidDefinition(units), m_insertType(insertType), m_holderType(0)
{
    // The holder type is left at its default of 0 here, which must match the 0 given to
    // m_holderType, or the dimensions would belong to another style.
    vxTurningSolidDefinitionParameters usual{.insertType = insertType, .units = units};
    usual.SetDefaults();
    m_dimensions = usual.dimensions;
}

vxTurningSolidDefinition::vxTurningSolidDefinition(const vxTurningSolidDefinitionParameters& parameters)
    : vxTypedExtrudedSolidDefinition(parameters.hand, parameters.shankType, parameters.height, parameters.units),
      m_insertType(parameters.insertType),
      m_holderType(parameters.holderType),
      m_dimensions(parameters.dimensions)
{
    // The base class has checked hand, shank and height by now, so their errors come before those
    // of the dimensions.
    parameters.Validate();
}

vx3dBoundingBox<double> vxTurningSolidDefinition::GetBoundingBox() const
{
    return GetSegmentBoundingBox<vxTPoint3d<double>>({}, {0, GetHolderHeight(), 0});
}

void vxTurningSolidDefinition::Scale(Units newUnits, const double& factor)
{
    m_dimensions = ScaleHolder(m_dimensions, m_insertType, m_holderType, factor);
    vxTypedExtrudedSolidDefinition::Scale(newUnits, factor);
}

} // namespace cadcam
