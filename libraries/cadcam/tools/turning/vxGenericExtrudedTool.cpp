/*
 * Measures a turning tool whose cutting part and holder are free solids. The bounding box joins
 * the boxes of the requested parts, in the units of the tool. The length comes from one solid
 * alone, the holder if it has a body and otherwise the cutting part, and is converted from that
 * solid's units at the end.
 */
#include <cadcam/tools/turning/vxGenericExtrudedTool.h>
#include <cadcam/solids/visitsolid.h>

namespace cadcam
{

namespace
{

double GetOutlineHeight(const vxExtrudedSolidDefinition& solid)
{
    // One box takes in all outlines, so gaps between them count: outlines from 0 to 4 and from 6
    // to 10 give 10, not 8.
    vx2dBoundingBox<double> box;
    for (const vx2dContour<double>& outline : solid.GetProfile().elements)
        box.Extend(outline.GetBoundingBox());
    return box.GetSizeY();
}

double GetHeightWithoutThickness(const vxExtrudedSolidDefinition& holder)
{
    // The thickness is read off as the box's size along y. Extruded towards positive z, a box 150
    // high and 20 deep gives 130.
    const vx3dBoundingBox<double> box = holder.GetBoundingBox();
    const double direction = holder.GetExtrusionVector().z;
    const double sign = direction > 0 ? 1 : direction < 0 ? -1 : 0;
    return box.GetSizeZ() - sign * box.GetSizeY();
}

} // namespace

vxGenericExtrudedTool::vxGenericExtrudedTool()
    : vxGenericExtrudedTool(vxCuttingPartDefinition(measures::vxUnitsFactory::Metric),
                            vxHolderDefinition(measures::vxUnitsFactory::Metric), measures::vxUnitsFactory::Metric)
{
}

vxGenericExtrudedTool::vxGenericExtrudedTool(const vxCuttingPartDefinition& cuttingPart,
                                             const vxHolderDefinition& holder, Units units)
    : ToolOf(holder, vxArborDefinition(units), units), m_cuttingPart(cuttingPart)
{
}

vx3dBoundingBox<double> vxGenericExtrudedTool::GetBoundingBox(ToolParts::Mask parts) const
{
    vx3dBoundingBox<double> box;
    if ((parts & ToolParts::CuttingPart) != 0)
        box.Extend(m_cuttingPart.GetBoundingBox(GetUnits()));
    if ((parts & ToolParts::Holder) != 0)
        box.Extend(GetHolder().GetBoundingBox(GetUnits()));
    return box;
}

double vxGenericExtrudedTool::GetShaftAndArborLength() const
{
    const vxSolidDefinition& holder = GetHolder().GetSolid();
    // A holder without a body has an empty box, which is what sends the measurement to the cutting
    // part.
    const bool hasHolder = holder.GetBoundingBox().IsInitialized();
    const vxSolidDefinition& solid = hasHolder ? holder : m_cuttingPart.GetSolid();
    const double length = VisitSolid(
        solid,
        [&](const vxExtrudedSolidDefinition& extruded)
        { return hasHolder ? GetHeightWithoutThickness(extruded) : GetOutlineHeight(extruded); },
        [](const vxSolidDefinition&) { return 0.0; });
    return measures::GetScaleFactor(solid.GetUnits(), GetUnits()) * length;
}

} // namespace cadcam
