/*
 * Holds the shape of a tool part and keeps its units in step with those of the part. The part
 * starts with the units of its solid, and Scale passes later changes on to it. Copying duplicates
 * the solid, so that a change to one part doesn't reach another.
 */
#include <cadcam/tools/base/vxToolPartDefinition.h>
#include <cadcam/solids/copysolid.h>

namespace cadcam
{

// The base class is initialized before the members, so the units are read before the solid is
// moved away.
vxToolPartDefinition::vxToolPartDefinition(ToolParts::Part part, misc::vxAutoPointer<vxSolidDefinition> solid)
    : vxMeasurable(solid->GetUnits()), m_part(part), m_solid(std::move(solid))
{
}

vxToolPartDefinition::vxToolPartDefinition(const vxToolPartDefinition& other)
    : vxMeasurable(other), m_part(other.m_part), m_solid(CopySolid(other.GetSolid()))
{
}

vxToolPartDefinition& vxToolPartDefinition::operator=(const vxToolPartDefinition& other)
{
    // The temporary selects the move assignment. If copying the solid throws, this part is still
    // unchanged.
    return *this = vxToolPartDefinition(other);
}

bool vxToolPartDefinition::operator==(const vxToolPartDefinition& other) const
{
    return m_part == other.m_part && GetUnits() == other.GetUnits() && IsSameSolid(GetSolid(), other.GetSolid());
}

vx3dBoundingBox<double> vxToolPartDefinition::GetBoundingBox(Units toolUnits) const
{
    const vx3dBoundingBox<double> box = GetSolid().GetBoundingBox();
    const double factor = measures::GetScaleFactor(GetUnits(), toolUnits);
    // An empty box is returned as it is, since its corners enclose nothing that could be scaled.
    // With a factor of 25.4, a reach from 0 to 2 becomes 0 to 50.8.
    return box.IsInitialized() ? vx3dBoundingBox<double>{factor * box.min, factor * box.max} : box;
}

void vxToolPartDefinition::Scale(Units newUnits, const double& factor)
{
    m_solid->SetUnits(newUnits, factor == 1.0);
}

template <ToolParts::Part Part>
ToolPartOf<Part>::ToolPartOf(Units units)
    : vxToolPartDefinition(Part, misc::MakeAutoPointer<vxRevolvedSolidDefinition>(units))
{
}

template <ToolParts::Part Part>
ToolPartOf<Part>::ToolPartOf(const vxSolidDefinition& solid) : vxToolPartDefinition(Part, CopySolid(solid))
{
}

template <ToolParts::Part Part>
ToolPartOf<Part>::ToolPartOf(double diameter, double length, Units units)
    : vxToolPartDefinition(Part, misc::MakeAutoPointer<vxRevolvedSolidDefinition>(diameter, length, units))
{
}

template <ToolParts::Part Part>
ToolPartOf<Part>::ToolPartOf(std::span<const vxTPoint2d<double>> profile, Units units)
    : vxToolPartDefinition(Part, misc::MakeAutoPointer<vxRevolvedSolidDefinition>(profile, units))
{
}

// The constructors are defined only here, so another kind of part needs its own line here to link.
template class ToolPartOf<ToolParts::CuttingPart>;
template class ToolPartOf<ToolParts::NonCuttingPart>;
template class ToolPartOf<ToolParts::Arbor>;
template class ToolPartOf<ToolParts::Holder>;

} // namespace cadcam
