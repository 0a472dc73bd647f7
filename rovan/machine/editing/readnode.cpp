/*
 * Fills a record from the machine that is being edited; data flows only from the simulation to the
 * record. ReadNode chooses by type and name between the machine itself, a collision check and an
 * object. ReadObject then finds the object, tests its class step by step and hands it to the
 * function for that class. Fields that don't apply to the object keep what the record held before,
 * so a record that is used again can carry old values in them.
 */
#include <rovan/machine/editing/readnode.h>

#include <rovan/machine/editing/nodecolors.h>
#include <rovan/machine/editing/nodekinds.h>
#include <rovan/machine/editing/nodeobjects.h>
#include <rovan/machine/model/DescribeDiscreteValues.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdRevolvingSet.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdToolpathGeometry.h>
#include <rovan/machine/model/mkdWireEDMHead.h>

#include <cadcam/tools/queries/vxToolTypes.h>
#include <cadcam/tools/revolved/vxRevolvedTool.h>

#include <algorithm>

namespace rovan
{
namespace
{

using Node = vxRovanMDefNode;

void ReadMachine(const EditedSimulation& simulation, Node& node)
{
    // Without a machine the record gets the default name and a default matrix, so this record can
    // be read before anything is loaded.
    const EditedSimulation::Definition machine = simulation.GetEditedMachine();
    node.MachineName = machine ? machine->GetName() : simulation.GetEditingDefaults().machineName;
    node.Transform = machine ? machine->GetViewTransform() : Node::Matrix();
}

void ReadCollisionCheck(const vxRovanMachDef& machine, Node& node)
{
    const auto group = machine.GetCollisionGroups().find(node.Name);
    // A check that the machine doesn't know leaves both groups of the record as they were and
    // throws nothing.
    if (group == machine.GetCollisionGroups().end())
        return;
    node.CollisionGroup1 = group->second.firstSide.GetNames();
    node.CollisionGroup2 = group->second.secondSide.GetNames();
}

void ReadAxis(const mkdAxis& axis, Node& node)
{
    node.MinValue = axis.GetMinValue();
    node.MaxValue = axis.GetMaxValue();
    node.InitialValue = axis.GetInitialValue();
    node.AxisDirection = axis.GetDirection();
    node.ShowSlider = axis.GetShowSlider();
    // Other axes have no centre, and the record's RotationCenter stays untouched for them.
    if (const auto* const rotational = dynamic_cast<const mkdRotationalAxis*>(&axis))
        node.RotationCenter = rotational->GetRotationCenter();

    // The kind is cleared first because the record may still hold one from an earlier read. 0
    // stands for an axis that takes all values between its limits.
    node.DiscreteKind = 0;
    if (!axis.GetValueValidator())
        return;
    const DiscreteValues values = DescribeDiscreteValues(*axis.GetValueValidator());
    // The number goes into the record as it is, and MakeValidator takes 1 for steps and 2 for a
    // list. The enumerators have to keep these values, or an axis would come back with another
    // kind of validator.
    node.DiscreteKind = static_cast<std::int32_t>(values.kind);
    if (values.kind == DiscreteValues::Kind::Stepped)
        node.DiscreteStep = values.step;
    else
        node.DiscreteValues = values.values;
}

void ReadLook(const mmedia::vxAppearance& current, const mmedia::vxAppearance& initial, Node& node)
{
    // Colour and reflectivity come from the initial look, that is, from the definition. Only
    // Transparency tells how the object is seen at the moment.
    node.Color = GetColorBytes(initial.GetColor());
    // VisibilityState must already be set in the record, since the shown transparency depends on
    // it; ReadObject does that before it calls this.
    node.Transparency = ToPercent(GetShownTransparency(current, initial, node.VisibilityState));
    node.InitialTransparency = ToPercent(initial.GetTransparency());
    node.Reflectivity = ToPercent(initial.GetReflection().GetIntensity());
}

void ReadTool(const mkdHeldTool& holder, Node& node)
{
    node.CuttingColor = GetColorBytes(holder.GetCuttingPartInitialAppearance().GetColor());
    node.NonCuttingColor = GetColorBytes(holder.GetNonCuttingPartInitialAppearance().GetColor());
    node.ArborColor = GetColorBytes(holder.GetArborPartInitialAppearance().GetColor());
    node.HolderColor = GetColorBytes(holder.GetHolderPartInitialAppearance().GetColor());

    // An empty holder still has its colours, but tool type and diameter stay as the record had
    // them.
    if (!holder.GetTool())
        return;
    const cadcam::vxTool& tool = *holder.GetTool();
    node.ToolType = cadcam::vxToolTypes(tool).GetType();
    const auto* const revolved = dynamic_cast<const cadcam::vxRevolvedTool*>(&tool);
    // The diameter is given in the units of the holder: a tool of 0.5 inch in a holder in
    // millimetres gives 12.7. A tool that isn't revolved gives -1.
    node.ToolDiameter = revolved != nullptr
                            ? revolved->GetDiameter() * measures::GetScaleFactor(tool.GetUnits(), holder.GetUnits())
                            : -1;
}

void ReadPart(const mkdPolygonalGeometry& part, Node& node)
{
    node.FileName = part.GetGeometryFileName();
    // A missing mesh and one without triangles look the same to the reader of the record.
    node.HasTriangles = part.GetMesh() && part.GetMesh()->GetNumberOfTriangles() > 0;
    node.HasStlColor = part.GetSTLColors() && part.GetSTLColors()->hasColor;
    // A wire head gives the name of its associated head where other parts give their geometry
    // transform.
    if (const auto* const head = dynamic_cast<const mkdWireEDMHead*>(&part))
        node.AssociatedHeadName = head->GetAssociatedHeadName();
    else
        node.AdjustingTransform = part.GetGeometryTransform();
    if (part.GetType() == mkdObjectType::WorkPiece)
        node.Transform = part.GetTransform();
}

void ReadGeometry(const mkdGeometry& geometry, Node& node)
{
    // A toolpath returns before the look is read, so the colour and transparency fields of its
    // record aren't filled.
    if (const auto* const toolpath = dynamic_cast<const mkdToolpathGeometry*>(&geometry))
    {
        node.FileName = toolpath->GetGeometryFileName();
        return;
    }
    ReadLook(geometry.GetAppearance(), geometry.GetInitialAppearance(), node);
    // This is read here and not in ReadLook, because ReadLook also serves single tool parts, whose
    // records get no bitmap.
    node.ReflectivityBitmapFileName = geometry.GetInitialAppearance().GetReflection().GetBitmapFileName().GetFullPath();
    // Whatever is neither a toolpath nor a tool is cast without a check. A new class of geometry
    // that isn't polygonal needs its own branch ahead of this one.
    if (const auto* const tool = dynamic_cast<const mkdHeldTool*>(&geometry))
        ReadTool(*tool, node);
    else
        ReadPart(static_cast<const mkdPolygonalGeometry&>(geometry), node);
}

void ReadObject(const EditedSimulation& simulation, const vxRovanMachDef& machine, Node& node)
{
    using State = EditedSimulation::VisibilityState;
    // Several record types stand for parts of one and the same tool, so such a type is kept and
    // the object has to match it. In all other cases the type is replaced by that of the object
    // found, which lets GetChildren ask with plain Geometry.
    const auto part = GetToolPart(node.Type);
    const vxRovanMachDef::Object object = (part ? FindObjectOfType(machine, node) : FindObject(machine, node)).object;
    if (!part)
        node.Type = GetNodeType(object->GetType());

    // Axes, revolving sets and transforms return before visibility is asked for, since their
    // records get no look.
    if (const auto* const axis = dynamic_cast<const mkdAxis*>(object.Get()))
        return ReadAxis(*axis, node);
    if (const auto* const set = dynamic_cast<const mkdRevolvingSet*>(object.Get()))
    {
        node.IsWorkpieceSpindle = set->IsWorkpieceSpindle();
        node.ReverseSpindle = set->IsReverse();
        return;
    }
    if (const auto* const transform = dynamic_cast<const mkdCoordinateTransform*>(object.Get()))
    {
        node.Transform = transform->GetInitialMatrix();
        return;
    }

    // What only lies in a magazine isn't in the picture. Its state is Undefined, and Visible
    // becomes false for it further down.
    const bool isInPicture = IsInMainTree(machine, *object);
    node.VisibilityState = isInPicture ? simulation.GetVisibilityState(object) : State(Node::Undefined);
    if (part)
    {
        const ToolPartDisplays::Display& display = dynamic_cast<const mkdHeldTool&>(*object).GetPart(*part);
        node.Visible = display.isVisible;
        return ReadLook(display.Get(), display.GetInitial(), node);
    }
    // For a toolpath, Visible stays as the record had it.
    if (node.Type != Node::Toolpath)
        node.Visible = isInPicture && node.VisibilityState != Node::Hidden;
    ReadGeometry(dynamic_cast<const mkdGeometry&>(*object), node);
}

} // namespace

float GetShownTransparency(const mmedia::vxAppearance& current, const mmedia::vxAppearance& initial,
                           EditedSimulation::VisibilityState state)
{
    constexpr float LeastTransparency = 0.5F; ///< of what is to be seen through
    switch (state)
    {
    case Node::Opaque:
        // An opaque state overrides whatever transparency the object has of its own.
        return 0;
    case Node::Transparent:
        // The largest of the three wins: 0.2 now and 0.3 as defined give 0.5, while 0.8 as defined
        // stays 0.8.
        return std::max({current.GetTransparency(), initial.GetTransparency(), LeastTransparency});
    default:
        return current.GetTransparency();
    }
}

void ReadNode(const EditedSimulation& simulation, Node& node)
{
    // A record that has just been read asks for no new name.
    node.NewName = {};
    // These two only group magazines in the tree; there is no object to look up for them.
    if (node.Type == Node::SubDefinitions || node.Type == Node::SubDefinition)
        return;
    if (node.Type == Node::Machine && node.Name.empty())
        return ReadMachine(simulation, node);
    // From here on there has to be a machine.
    const EditedSimulation::Definition machine = simulation.GetEditedMachine();
    if (node.Type == Node::CollisionCheck)
        ReadCollisionCheck(*machine, node);
    else
        ReadObject(simulation, *machine, node);
}

} // namespace rovan
