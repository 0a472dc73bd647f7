/*
 * Brings the edited machine into line with one record. ApplyNode picks the way by the record's
 * type: the machine itself, a magazine and a collision check are changed directly, and everything
 * else goes through ApplyObject. There Prepare reads the present state into a second record,
 * compares the two and packs what differs into a Change, whose function runs after the checks,
 * after a job that is in the way has been unloaded and after a rename. The simulation is told
 * last, so that it sees the finished definition. The result says whether the thing now goes by the
 * record's new name.
 */
#include <rovan/machine/editing/applynode.h>

#include <rovan/machine/editing/applytool.h>
#include <rovan/machine/editing/nodecolors.h>
#include <rovan/machine/editing/nodekinds.h>
#include <rovan/machine/editing/nodeobjects.h>
#include <rovan/machine/editing/nodevalues.h>
#include <rovan/machine/editing/partfiles.h>
#include <rovan/machine/editing/readnode.h>
#include <rovan/machine/model/mkdRevolvingSet.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdWireEDMHead.h>
#include <rovan/machine/v2xml/filecolors.h>

#include <cadcam/values/vectors.h>

namespace rovan
{
namespace
{

using Node = vxRovanMDefNode;
using State = EditedSimulation::VisibilityState;

/// What is to be done once nothing can be refused any more.
struct Change
{
    // Mostly holds the object by reference and the new values by copy. It is called without a
    // test, so it must never be empty; a kind with nothing to apply gets a function that does
    // nothing.
    std::function<void()> apply;
    bool needsMachineWithoutJob = false; ///< a job that is loaded can't go on with it
    bool changesMachine = false;         ///< and not only looks
};

void ApplyMachine(EditedSimulation& simulation, const Node& node)
{
    const EditedSimulation::Definition machine = simulation.GetEditedMachine();
    if (!machine)
        return;
    // Stands before the first setter, so that a matrix that is refused leaves the name and the
    // view as they were.
    RequireRigidMotion(node.MachineName, node.Transform);
    machine->SetName(node.MachineName);
    machine->SetViewTransform(node.Transform);
    simulation.SetMachineMatrix(node.Transform);
    simulation.OnMachineEdited();
}

// An empty name or one that a magazine already has, its own included, changes nothing and keeps
// the job.
bool RenameMagazine(EditedSimulation& simulation, const Node& node)
{
    const EditedSimulation::Definition machine = simulation.GetEditedMachine();
    if (node.NewName.empty() || machine->HasMagazineTree(node.NewName))
        return false;
    // Comes before the job is unloaded, so that an unknown magazine doesn't cost the job.
    static_cast<void>(machine->GetTree(node.Name)); // else there is nothing to rename
    simulation.UnloadJob();
    machine->RenameMagazineTree(node.Name, node.NewName);
    simulation.OnMachineEdited();
    return true;
}

// Collision checks

/// A record without any names empties the groups, but not when it only renames them.
bool ApplyCollisionCheck(EditedSimulation& simulation, const Node& node)
{
    const EditedSimulation::Definition machine = simulation.GetEditedMachine();
    const auto entry = machine->GetCollisionGroups().find(node.Name);
    if (entry == machine->GetCollisionGroups().end())
        return false;
    // A new name that is taken is passed over, but other names for the two sides are still
    // applied.
    const bool isRenamed = !node.NewName.empty() && !machine->GetCollisionGroups().contains(node.NewName);
    const bool hasNames = !node.CollisionGroup1.empty() || !node.CollisionGroup2.empty();
    const bool hasOtherNames = node.CollisionGroup1 != entry->second.firstSide.GetNames() ||
                               node.CollisionGroup2 != entry->second.secondSide.GetNames();
    // With sides {a} and {b}, a record with two empty sides keeps them if it brings a free new
    // name, and empties them if it doesn't.
    if (hasOtherNames && (hasNames || !isRenamed))
        machine->AddCollisionGroup(
            node.Name, MakeCollisionGroup(node.CollisionGroup1), MakeCollisionGroup(node.CollisionGroup2), false);
    if (isRenamed)
    {
        // Looked up again, so that the new entry gets the sides set just above, and copied,
        // because the map changes while the group is in use.
        const CollisionGroup group = machine->GetCollisionGroups().at(node.Name);
        machine->AddCollisionGroup(node.NewName, group.firstSide, group.secondSide, true);
        machine->RemoveCollisionGroup(node.Name);
    }
    if (hasOtherNames || isRenamed)
        simulation.OnCollisionGroupsEdited();
    return isRenamed;
}

// Objects

Change PrepareTransform(EditedSimulation& simulation, mkdCoordinateTransform& transform, const Node& node)
{
    // Compared with the initial matrix, not the present one: a place that a job has given is no
    // edit.
    const bool isNew = node.Transform != transform.GetInitialMatrix();
    const bool isProgrammed = node.UseProgramTransform && node.Type == Node::CoordinateTransform;
    if (isNew)
        RequireRigidMotion(node.Name, node.Transform);
    if (isProgrammed)
        RequireRigidMotion(node.Name, node.ProgramTransform);
    // A job may have moved it. Without one, this also ends what a record has programmed before.
    const bool moves = isNew || isProgrammed || !simulation.IsOperationsLoaded();
    // The initial matrix is stored in any case. With a job loaded, an unchanged matrix and nothing
    // programmed, the object stays where the job has put it. Objects of magazines are not moved,
    // for the simulation moves just the main tree.
    const auto apply = [&simulation,
                        &transform,
                        moves,
                        now = isProgrammed ? node.ProgramTransform : node.Transform,
                        initial = node.Transform]
    {
        transform.SetInitialMatrix(initial);
        if (moves && IsInMainTree(*simulation.GetEditedMachine(), transform))
            simulation.ApplyTransform(transform.GetName(), now);
    };
    return {apply, false, isNew || isProgrammed};
}

Change PrepareRevolvingSet(mkdRevolvingSet& set, const Node& node)
{
    const bool isNew = node.IsWorkpieceSpindle != set.IsWorkpieceSpindle() || node.ReverseSpindle != set.IsReverse();
    const auto apply = [&set, isWorkpieceSpindle = node.IsWorkpieceSpindle, isReverse = node.ReverseSpindle]
    {
        set.SetWorkpieceSpindle(isWorkpieceSpindle);
        set.SetReverse(isReverse);
    };
    // A record that repeats both flags keeps the job and isn't reported as an edit.
    return {apply, isNew, isNew};
}

Change PrepareAxis(EditedSimulation& simulation, mkdAxis& axis, const Node& node, const Node& current)
{
    RequireAxisNumbers(node);
    Node next = node;
    // Reversed limits are dropped together with the initial value, and the rest of the record
    // still counts. With 0 to 100 starting at 0, a record of 50 to -50 starting at 10 leaves 0,
    // 100 and 0.
    if (node.MinValue > node.MaxValue)
    {
        next.MinValue = current.MinValue;
        next.MaxValue = current.MaxValue;
        next.InitialValue = current.InitialValue;
    }
    const bool turns = node.AxisDirection != current.AxisDirection;
    if (turns)
        static_cast<void>(cadcam::GetNormalized(node.AxisDirection)); // raises for a direction without length

    const bool hasOtherLimits = next.MinValue != current.MinValue || next.MaxValue != current.MaxValue;
    // For kind 1 the limits matter as well as the step: going from 0 to 100 to 0 to 90 needs a new
    // validator even with the same step. For kind 2 the list alone decides, and the old validator
    // is kept.
    const bool hasOtherValues =
        node.DiscreteKind != current.DiscreteKind ||
        (node.DiscreteKind == 1 && (hasOtherLimits || node.DiscreteStep != current.DiscreteStep)) ||
        (node.DiscreteKind == 2 && node.DiscreteValues != current.DiscreteValues);
    // Made here and not in the function below, so that whatever it raises comes before the axis is
    // touched.
    const mkdAxis::Validator validator =
        hasOtherValues ? MakeValidator(node, next.MinValue, next.MaxValue) : axis.GetValueValidator();
    const bool isNew = turns || hasOtherLimits || hasOtherValues || next.InitialValue != current.InitialValue ||
                       (node.Type == Node::RotationalAxis && node.RotationCenter != current.RotationCenter);

    const auto apply =
        [&simulation, &axis, next, validator, turns, isNew, starts = next.InitialValue != current.InitialValue]
    {
        // The slider is mere looks: it is set even when nothing else differs, and doesn't cost the
        // job.
        axis.SetShowSlider(next.ShowSlider);
        if (!isNew)
            return;
        if (turns)
            axis.SetDirection(next.AxisDirection);
        axis.SetMinValue(next.MinValue);
        axis.SetMaxValue(next.MaxValue);
        axis.SetInitialValue(next.InitialValue);
        if (auto* const rotational = dynamic_cast<mkdRotationalAxis*>(&axis))
            rotational->SetRotationCenter(next.RotationCenter);
        axis.SetValueValidator(validator);
        // A new initial value moves the axis there; otherwise it keeps its value. At 40, a change
        // of the initial value from 0 to 10 puts it at 10, while a turned direction leaves 40.
        // That value must still be applied again, because what the axis carries now stands
        // elsewhere.
        const double value = starts ? next.InitialValue : axis.GetValue();
        if (IsInMainTree(*simulation.GetEditedMachine(), axis))
            simulation.ApplyAxisValue(axis.GetName(), value);
        else
            axis.SetValue(value);
    };
    return {apply, isNew, true};
}

Change PreparePart(EditedSimulation& simulation, mkdPolygonalGeometry& part, const Node& node, const Node& current)
{
    const EditedSimulation::Defaults defaults = simulation.GetEditingDefaults();
    // Starts from the initial look, so whatever the record doesn't change is kept from there.
    mmedia::vxAppearance look = part.GetInitialAppearance();
    if (node.Color != current.Color)
        look.SetColor(GetColor(node.Color));
    ApplySurfaceChanges(look, node, current);
    std::optional<cadcam::vxSTLColorInfo> colors = part.GetSTLColors();
    const bool hasOtherColors = node.Color != current.Color || node.Transparency != current.Transparency;
    if (hasOtherColors && defaults.usesStlColors && colors && colors->hasColor)
        TakeColors(*colors, look);

    // Stays null while the file name is the same, which tells the function below to leave the
    // shape alone.
    mkdPolygonalGeometry::Mesh mesh;
    if (node.FileName != current.FileName)
    {
        // Read before anything is changed, so that a file that can't be read leaves the part as it
        // was.
        const PartFile file = ReadPartFile(node.FileName, defaults.units);
        mesh = file.mesh;
        colors = file.colors;
        // Comes after the record's own colours, so that those of the file are laid over them.
        if (defaults.usesStlColors && file.colors.hasColor)
            ApplyFileColors(look, file.colors);
    }

    const auto apply =
        [&simulation, &part, look, colors, mesh, fileName = node.FileName, headName = node.AssociatedHeadName]
    {
        part.SetAppearance(look);
        part.SetInitialAppearance(look);
        part.SetSTLColors(colors);
        if (auto* const head = dynamic_cast<mkdWireEDMHead*>(&part))
            head->SetAssociatedHeadName(headName);
        if (!mesh)
            return;
        part.SetMesh(mesh, fileName);
        if (IsInMainTree(*simulation.GetEditedMachine(), part))
            simulation.OnShapeEdited(part);
    };
    // Colours alone are no change of the machine; a new shape or another associated head is.
    // Neither asks for the job to go.
    return {apply, false, static_cast<bool>(mesh) || node.AssociatedHeadName != current.AssociatedHeadName};
}

Change PrepareObject(EditedSimulation& simulation, mkdKinematicObject& object, const Node& node, const Node& current)
{
    // The object's class decides, not the record's type. The first cast that fits wins, so a
    // derived class has to be tried before its base.
    if (auto* const axis = dynamic_cast<mkdAxis*>(&object))
        return PrepareAxis(simulation, *axis, node, current);
    if (auto* const set = dynamic_cast<mkdRevolvingSet*>(&object))
        return PrepareRevolvingSet(*set, node);
    if (auto* const transform = dynamic_cast<mkdCoordinateTransform*>(&object))
        return PrepareTransform(simulation, *transform, node);
    // Both flags stay false: without a rename, a tool's change neither unloads the job nor counts
    // as an edit of the machine.
    if (auto* const tool = dynamic_cast<mkdHeldTool*>(&object))
        return {PrepareToolChange(*tool, node, current)};
    if (auto* const part = dynamic_cast<mkdPolygonalGeometry*>(&object))
        return PreparePart(simulation, *part, node, current);
    return {[] {}};
}

/// Only whole objects are shown and hidden here; parts of tools have flags of their own.
void ApplyVisibility(EditedSimulation& simulation, const vxRovanMachDef::Object& object, const Node& node,
                     const Node& current)
{
    const bool isHidden = current.VisibilityState == Node::Hidden;
    // A toolpath counts as shown unless its state is Hidden, so it changes when it is hidden and
    // wanted, or not hidden and unwanted. Other kinds compare the two flags.
    const bool changes = node.Type == Node::Toolpath ? node.Visible == isHidden : node.Visible != current.Visible;
    if (changes && !GetToolPart(node.Type) && IsInMainTree(*simulation.GetEditedMachine(), *object))
        simulation.SetVisibilityState(object, node.Visible ? Node::Undefined : Node::Hidden);
}

// Describes the machine at one moment. Once handlers have run it may be out of date and has to be
// prepared anew.
struct Edit
{
    NodeObject found;
    Node current;
    Change change;
    bool isRenamed;
};

Edit Prepare(EditedSimulation& simulation, const Node& node)
{
    const EditedSimulation::Definition machine = simulation.GetEditedMachine();
    const NodeObject found = FindObjectOfType(*machine, node);
    Node current;
    // These three say which object is meant; ReadNode fills in the rest.
    current.Name = node.Name;
    current.OwnerName = node.OwnerName;
    current.Type = node.Type;
    ReadNode(simulation, current);
    const Change change = PrepareObject(simulation, *found.object, node, current);
    // A name that is taken in the same tree is passed over without an error; other trees don't
    // matter.
    const bool isRenamed = !node.NewName.empty() && !machine->ContainsObjectInTree(node.NewName, found.treeName);
    return {found, current, change, isRenamed};
}

bool ApplyObject(EditedSimulation& simulation, const Node& node)
{
    Edit edit = Prepare(simulation, node);
    if ((edit.isRenamed || edit.change.needsMachineWithoutJob) && simulation.IsOperationsLoaded())
    {
        simulation.UnloadJob();
        edit = Prepare(simulation, node); // what was mounted has gone, and handlers may do anything
    }
    // Bound after the second Prepare, which may have replaced the object.
    const vxRovanMachDef::Object& object = edit.found.object;
    // Goes before the change, whose function asks the object for its name when it runs and so
    // reaches the simulation under the new one.
    if (edit.isRenamed)
        simulation.RenameObject(object, node.NewName, edit.found.treeName);
    edit.change.apply();
    if (dynamic_cast<const mkdGeometry*>(object.Get()) != nullptr)
    {
        ApplyVisibility(simulation, object, node, edit.current);
        simulation.UpdateOwnColours(object);
        if (object->GetType() == mkdObjectType::HeldTool)
            simulation.RefreshToolColours();
    }
    // Showing, hiding or colouring alone doesn't get here.
    if (edit.isRenamed || edit.change.changesMachine)
        simulation.OnMachineEdited();
    return edit.isRenamed;
}

} // namespace

bool ApplyNode(EditedSimulation& simulation, const Node& node)
{
    switch (node.Type)
    {
    case Node::Machine:
        ApplyMachine(simulation, node);
        return false;
    case Node::SubDefinitions:
        return false;
    case Node::SubDefinition:
        return RenameMagazine(simulation, node);
    case Node::CollisionCheck:
        return ApplyCollisionCheck(simulation, node);
    default:
        return ApplyObject(simulation, node);
    }
}

} // namespace rovan
