#include <engines/jobsetup/describetool.h>

#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/tools/queries/vxToolTypes.h>
#include <cadcam/tools/revolved/vxRevolvedTool.h>

#include <misc/core/numbertext.h>
#include <misc/messages/BuiltInTexts.h>

namespace vxJobSetup
{
namespace
{

misc::vxstring FormatLength(double length)
{
    constexpr unsigned short Decimals = 3;
    return misc::ToStringTrimmed(length, Decimals);
}

} // namespace

void DescribeTool(ManifestEntry& entry, const cadcam::vxTool& tool)
{
    using cadcam::vxToolTypes;
    const vxToolTypes types(tool);
    if (const misc::vxstring* const kind = misc::FindBuiltInText(u"ToolTypes", types.GetType()))
        entry.Add("kind", *kind);
    if (types.GetFamily() == vxToolTypes::Family::Revolved)
        entry.Add("diameter", FormatLength(dynamic_cast<const cadcam::vxRevolvedTool&>(tool).GetDiameter()));
    if (types.GetFamily() != vxToolTypes::Family::Wire)
        entry.Add("length over all", FormatLength(tool.GetPartsLength(cadcam::ToolParts::All)));
}

cadcam::vxTMesh<float> MakeShape(const cadcam::vxTool& tool)
try
{
    constexpr double ChordTolerance = 0.05; // in millimetres
    const double scale = measures::GetScaleFactor(measures::vxUnitsFactory::Metric, tool.GetUnits());
    return cadcam::vxToolMeshCreator(tool, {.chordTolerance = ChordTolerance * scale}).GetMesh(cadcam::ToolParts::All);
}
catch (const misc::vxException&)
{
    return cadcam::vxTMesh<float>(tool.GetUnits());
}

} // namespace vxJobSetup
