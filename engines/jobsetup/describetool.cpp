/*
 * Describes a tool for the manifest, in words and as a mesh, and converts both from the tool's own
 * units into those asked for.
 */
#include <engines/jobsetup/describetool.h>

#include <engines/jobsetup/keys.h>

#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/tools/queries/visittool.h>
#include <cadcam/tools/queries/vxToolTypes.h>

#include <misc/core/numbertext.h>
#include <misc/messages/BuiltInTexts.h>

namespace vxJobSetup
{
namespace
{

/// 0 for tools that have none.
double GetDiameter(const cadcam::vxTool& tool)
{
    // The last function takes whatever is neither revolved nor a wire.
    return cadcam::VisitTool(
        tool,
        [](const cadcam::vxRevolvedTool& mill) { return mill.GetDiameter(); },
        [](const cadcam::vxWireTool& wire) { return wire.GetDiameter(); },
        [](const cadcam::vxTool&) { return 0.0; });
}

} // namespace

misc::vxstring FormatLength(double length)
{
    // Zeros at the end are dropped: 12.7004 becomes "12.7".
    constexpr unsigned short Decimals = 3;
    return misc::ToStringTrimmed(length, Decimals);
}

void DescribeTool(ManifestEntry& entry, const cadcam::vxTool& tool, measures::vxMeasurable::Units units)
{
    const double scale = measures::GetScaleFactor(tool.GetUnits(), units);
    using cadcam::vxToolTypes;
    const vxToolTypes types(tool);
    if (const misc::vxstring* const kind = misc::FindBuiltInText(u"ToolTypes", types.GetType()))
        entry.Add(keys::Kind, *kind);
    if (const double diameter = GetDiameter(tool); diameter > 0)
        entry.Add(keys::Diameter, FormatLength(diameter * scale));
    // A wire gets no lengths, just its kind and diameter.
    if (types.GetFamily() == vxToolTypes::Family::Wire)
        return;
    using cadcam::ToolParts;
    // The reach is what shaft and arbor measure together, so it is given only where there is a
    // holder.
    if (types.GetFamily() != vxToolTypes::Family::Turning && tool.GetPartsLength(ToolParts::Holder) > 0)
        entry.Add(keys::Reach, FormatLength(tool.GetPartsLength(ToolParts::Shaft | ToolParts::Arbor) * scale));
    entry.Add(keys::Length, FormatLength(tool.GetPartsLength(ToolParts::All) * scale));
}

cadcam::vxTMesh<float> MakeShape(const cadcam::vxTool& tool, measures::vxMeasurable::Units units)
try
{
    constexpr double Tolerance = 0.05; // in millimetres
    // The creator works in the tool's units: for a tool in inches, 0.05 becomes about 0.002.
    const double tolerance = Tolerance * measures::GetScaleFactor(measures::vxUnitsFactory::Metric, tool.GetUnits());
    const cadcam::vxToolMeshCreator creator(tool, {.chordTolerance = tolerance});
    cadcam::vxTMesh<float> shape = creator.GetMesh(cadcam::ToolParts::All);
    shape.SetUnits(units);
    return shape;
}
catch (const misc::vxException&)
{
    // A tool that can't be drawn doesn't stop the writing: AddTool sees no triangles and leaves
    // out the shape.
    return cadcam::vxTMesh<float>(units);
}

} // namespace vxJobSetup
