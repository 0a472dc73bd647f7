/*
 * Turns a record into a new object, in a way chosen by the record's type. What set-up parts and
 * tools have in common is written into the record first, so that the object and the caller's
 * record agree. Axes and transforms are checked before they are built, parts get their mesh from a
 * file, and a tool gets a colour for each of its four parts. Axes, transforms and parts begin with
 * their current state equal to the initial one.
 */
#include <rovan/machine/editing/makeobject.h>

#include <rovan/machine/editing/nodecolors.h>
#include <rovan/machine/editing/nodekinds.h>
#include <rovan/machine/editing/nodevalues.h>
#include <rovan/machine/editing/partfiles.h>
#include <rovan/machine/model/makepart.h>
#include <rovan/machine/model/mkdMountAdapter.h>
#include <rovan/machine/model/mkdRevolvingSet.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdToolpathGeometry.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>
#include <rovan/machine/v2xml/filecolors.h>
#include <rovan/machine/v2xml/toolelement.h>

namespace rovan
{
namespace
{

using Node = vxRovanMDefNode;
using Defaults = EditedSimulation::Defaults;
using Units = measures::vxMeasurable::Units;
using Object = vxRovanMachDef::Object;

/// Parts of the set-up look alike, whatever the host says.
void ApplyUsualLook(Node& node)
{
    constexpr std::uint32_t LightGrey = 0xC0C0C0;
    // This and the next two are percentages, as records have them: FromPercent later makes a
    // reflectivity of 0.4 out of 40.
    constexpr float Gloss = 40;
    constexpr float ToolGloss = 10;
    constexpr float Glass = 80;
    // The tests overlap. A workpiece gets the grey and the gloss, an initial stock the grey and a
    // transparency of 80 percent, and a tool keeps its colours and gets only its gloss. Other
    // types stay as they are.
    if (node.Type == Node::Workpiece || node.Type == Node::Stock || node.Type == Node::InitialStock)
        node.Color = LightGrey;
    if (node.Type == Node::Workpiece || node.Type == Node::Stock)
        node.Reflectivity = Gloss;
    if (node.Type == Node::InitialStock)
        node.Transparency = Glass;
    if (node.Type == Node::Tool)
        node.Reflectivity = ToolGloss;
}

/// All values between the limits are allowed until the host says otherwise.
Object MakeAxis(const Node& node, Units units)
{
    // Has to come first, since the record's numbers are handed on below without another look.
    RequireAxisNumbers(node);
    misc::vxAutoPointer<mkdAxis> axis;
    if (node.Type == Node::RotationalAxis)
        axis = misc::MakeAutoPointer<mkdRotationalAxis>(node.Name, node.AxisDirection, node.RotationCenter, units);
    else
        axis = misc::MakeAutoPointer<mkdTranslationalAxis>(node.Name, node.AxisDirection, units);
    axis->SetMinValue(node.MinValue);
    axis->SetMaxValue(node.MaxValue);
    axis->SetShowSlider(node.ShowSlider);
    axis->SetInitialValue(node.InitialValue);
    axis->SetValue(node.InitialValue);
    return axis;
}

template <class Transform>
Object MakeTransform(const Node& node, Units units)
{
    RequireRigidMotion(node.Name, node.Transform);
    const auto transform = misc::MakeAutoPointer<Transform>(node.Name, units);
    // Both matrices are set, so that the transform begins at its initial place.
    transform->SetInitialMatrix(node.Transform);
    transform->SetCurrentMatrix(node.Transform);
    return transform;
}

Object MakeRevolvingSet(const Node& node, Units units)
{
    const auto set = misc::MakeAutoPointer<mkdRevolvingSet>(node.Name, node.IsWorkpieceSpindle, units);
    set->SetReverse(node.ReverseSpindle);
    return set;
}

// Sets the second colour as well, which would otherwise stay as it was.
void Paint(mmedia::vxAppearance& appearance, std::uint32_t color)
{
    appearance.SetColor(GetColor(color));
    appearance.SetSecondColor(GetColor(color));
}

// The four parts share the reflectivity and the reflection file and differ in colour alone. The
// record's Color and Transparency have no effect on a new tool.
Object MakeNewTool(const Node& node, Units units)
{
    mmedia::vxAppearance surface;
    surface.SetReflectivity(FromPercent(node.Reflectivity));
    surface.SetReflectivityBitmapFileName(GetReflectionFile(node));
    const auto paint = [&](std::uint32_t color)
    {
        // A fresh copy for each part, as the surface is shared by all four.
        mmedia::vxAppearance appearance = surface;
        Paint(appearance, color);
        return appearance;
    };
    return MakeTool(node.Name,
                    u"tool.stl",
                    {.cutting = paint(node.CuttingColor),
                     .nonCutting = paint(node.NonCuttingColor),
                     .arbor = paint(node.ArborColor),
                     .holder = paint(node.HolderColor)},
                    units,
                    true);
}

// The colours of the mesh file win only if the defaults ask for them and the file has some. The
// record's Color and Transparency are then left out, but its reflectivity and reflection file
// count either way.
Object MakeNewPart(const Node& node, const Defaults& defaults)
{
    const PartFile file = ReadPartFile(node.FileName, defaults.units);
    // Needs a type that GetObjectType knows, which has to be made sure of before MakeObject is
    // called, as AddNode does.
    const auto part = MakePart(
        *GetObjectType(node.Type), node.Name, file.mesh, node.FileName, node.AssociatedHeadName, defaults.units);
    // Begins with the look that MakePart gave, so that whatever isn't set below stays as it is for
    // such a part.
    mmedia::vxAppearance appearance = part->GetInitialAppearance();
    if (defaults.usesStlColors && file.colors.hasColor)
        ApplyFileColors(appearance, file.colors);
    else
    {
        Paint(appearance, node.Color);
        appearance.SetTransparency(FromPercent(node.Transparency));
    }
    appearance.SetReflectivity(FromPercent(node.Reflectivity));
    appearance.SetReflectivityBitmapFileName(GetReflectionFile(node));
    // Stored even if the look was taken from the record instead.
    part->SetSTLColors(file.colors);
    part->SetAppearance(appearance);
    part->SetInitialAppearance(appearance);
    return part;
}

} // namespace

Object MakeObject(Node& node, const Defaults& defaults)
{
    ApplyUsualLook(node);
    switch (node.Type)
    {
    case Node::TranslationalAxis:
    case Node::RotationalAxis:
        return MakeAxis(node, defaults.units);
    case Node::CoordinateTransform:
        return MakeTransform<mkdCoordinateTransform>(node, defaults.units);
    case Node::MountAdapter:
        return MakeTransform<mkdMountAdapter>(node, defaults.units);
    case Node::RevolvingSet:
        return MakeRevolvingSet(node, defaults.units);
    case Node::Toolpath:
        return misc::MakeAutoPointer<mkdToolpathGeometry>(node.Name, node.FileName, defaults.units);
    case Node::Tool:
        return MakeNewTool(node, defaults.units);
    // Gets all that have a mesh file and no case above: geometries, workpieces, stocks, fixtures,
    // wire EDM heads and tail stocks.
    default:
        return MakeNewPart(node, defaults);
    }
}

} // namespace rovan
