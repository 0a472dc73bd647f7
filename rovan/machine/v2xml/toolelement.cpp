/*
 * Makes the place for a tool and fills it with a fixed small mill until a real one comes. ReadTool
 * takes the colours of the four parts and the geometry name from the element and passes them to
 * MakeTool; WritePartColors puts the colours back. The version decides which colour attributes are
 * looked for.
 */
#include <rovan/machine/v2xml/toolelement.h>

#include <rovan/machine/v2xml/attributes.h>

#include <cadcam/tools/revolved/vxEndMill.h>

namespace rovan
{
namespace
{

using Color = misc::vxColor;

// These colours stand in where the element gives none, and for parts that older files can't
// colour.
constexpr Color Orange(1, 0.50196081F, 0);
constexpr Color Grey(0.5F, 0.5F, 0.5F);
constexpr Color LightGrey(0.75294119F, 0.75294119F, 0.75294119F);
constexpr Color Cyan(0, 1, 1);

mkdHeldTool::Tool MakeSmallMill()
{
    // The mill is always metric, also in a machine with other units, so its sizes carry their own
    // units.
    constexpr auto Metric = mkdKinematicObject::Units::Metric;
    constexpr double HolderDiameter = 2.5;
    constexpr double HolderHeight = 2;
    return misc::MakeAutoPointer<cadcam::vxEndMill>(
        cadcam::MillBody{.diameter = 3.5,
                         .fluteLength = 2.5,
                         .shoulderLength = 3,
                         .holder = cadcam::vxHolderDefinition(HolderDiameter, HolderHeight, Metric),
                         .arbor = cadcam::vxArborDefinition(HolderDiameter, HolderHeight, Metric),
                         .units = Metric});
}

} // namespace

misc::vxAutoPointer<mkdHeldTool> MakeTool(const misc::vxstring& name, const misc::vxstring& fileName,
                                          const mkdHeldTool::Appearances& appearances, mkdKinematicObject::Units units,
                                          bool buildMesh)
{
    constexpr double MeshTolerance = 0.005;
    return misc::MakeAutoPointer<mkdHeldTool>(
        name, MakeSmallMill(), MeshTolerance, fileName, appearances, units, buildMesh);
}

misc::vxAutoPointer<mkdHeldTool> ReadTool(const TiXmlElement& element, const misc::vxstring& name,
                                          const mmedia::vxAppearance& surface, mkdKinematicObject::Units units,
                                          float version, bool buildMesh)
{
    // Before this version there was one colour, "clr", for the cutting part, besides that of the
    // holder. A file of version 1.1 gets the fixed grey tones for the other two parts, even if it
    // has attributes for them.
    constexpr float FirstVersionWithAllParts = 1.2F;
    const bool hasAllParts = version >= FirstVersionWithAllParts;
    const auto paint = [&](const Color& color)
    {
        // Works on a copy, so the parts share all of the surface but the colour.
        mmedia::vxAppearance appearance = surface;
        appearance.SetColor(color);
        return appearance;
    };
    const mkdHeldTool::Appearances appearances{
        .cutting = paint(GetColor(element, hasAllParts ? "cutt" : "clr", Orange)),
        .nonCutting = paint(hasAllParts ? GetColor(element, "noncutt", Grey) : Grey),
        .arbor = paint(hasAllParts ? GetColor(element, "arbor", LightGrey) : LightGrey),
        .holder = paint(GetColor(element, "holder", Cyan))};

    const auto tool = MakeTool(name, GetText(element, "geo"), appearances, units, buildMesh);
    // Only the transparency is replaced; the rest of the tool's own appearance is read first and
    // put back unchanged.
    mmedia::vxAppearance whole = tool->GetAppearance();
    whole.SetTransparency(surface.GetTransparency());
    tool->SetAppearance(whole);
    return tool;
}

// Uses the names that ReadTool looks for from version 1.2 on; in a file marked as older, three of
// the four would be passed over. The initial colours are written, so a later change of the shown
// ones doesn't reach the file.
void WritePartColors(TiXmlElement& element, const mkdHeldTool& tool)
{
    SetColor(element, "cutt", tool.GetCuttingPartInitialAppearance().GetColor());
    SetColor(element, "noncutt", tool.GetNonCuttingPartInitialAppearance().GetColor());
    SetColor(element, "arbor", tool.GetArborPartInitialAppearance().GetColor());
    SetColor(element, "holder", tool.GetHolderPartInitialAppearance().GetColor());
}

} // namespace rovan
