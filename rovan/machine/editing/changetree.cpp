/*
 * Adds and removes what a record names: collision checks, whole magazine trees, or objects. Those
 * of the main tree have to be kept in step between the machine's definition and the simulation,
 * while those of a magazine go into the definition alone. Where a change may touch a loaded job,
 * the job is unloaded first, and the machine is then asked for anew. A completed change ends with
 * a notice to the simulation, OnCollisionGroupsEdited for checks and OnMachineEdited for the rest.
 */
#include <rovan/machine/editing/changetree.h>

#include <rovan/machine/editing/makeobject.h>
#include <rovan/machine/editing/nodekinds.h>
#include <rovan/machine/editing/nodeobjects.h>
#include <rovan/machine/editing/nodevalues.h>
#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/references.h>
#include <rovan/machine/query/walks.h>
#include <rovan/messages/applicationlog.h>

#include <misc/messages/codes.h>

#include <algorithm>

namespace rovan
{
namespace
{

using Node = vxRovanMDefNode;

/// The object under which the record's new one is to stand, null for the top of a tree.
NodeObject FindParent(const vxRovanMachDef& machine, const Node& parent, const Node& node)
{
    // An empty tree name stands for the main tree. Under the machine's own record it is the new
    // record's OwnerName that picks the tree.
    if (parent.Type == Node::Machine && parent.Name.empty())
        return {{}, node.OwnerName};
    if (parent.Type == Node::SubDefinition)
    {
        static_cast<void>(machine.GetTree(parent.Name)); // raises for an unknown one
        return {{}, parent.Name};
    }
    NodeObject found = FindObject(machine, parent);
    // A geometry carries nothing. As in a machine's file, what is put into it stands beside it.
    if (dynamic_cast<const mkdCoordinateTransform*>(found.object.Get()) == nullptr)
        found.object = vxRovanMachDefHelper::GetParent(machine, found.object->GetName(), found.treeName);
    return found;
}

/// What stands on a mount adapter has no place in a machine's file.
void LogUnlessSaved(const vxRovanMachDef& machine, const misc::vxstring& name, const misc::vxstring& treeName)
{
    // The walk doesn't stop at the first adapter, so an object below two of them is logged twice.
    for (const auto& carrier : vxRovanMachDefHelper::GetAncestors(machine.GetNameMap(treeName), name))
        if (carrier->GetType() == mkdObjectType::MountAdapter)
            WriteToLog(u"\"" + name + u"\" won't be saved with the machine: it is mounted on \"" + carrier->GetName() +
                       u"\".");
}

void AddObject(EditedSimulation& simulation, const Node& parent, Node& node)
{
    // Made before anything else, so that values no machine can have are raised while the job is
    // still loaded.
    const vxRovanMachDef::Object object = MakeObject(node, simulation.GetEditingDefaults());
    if (!FindParent(*simulation.GetEditedMachine(), parent, node).treeName.empty())
        simulation.UnloadJob(); // which may have mounted the magazine
    const EditedSimulation::Definition machine = simulation.GetEditedMachine();
    // Looked up a second time, because unloading the job may have changed what stands in the
    // trees. The first lookup only told which tree is meant.
    const auto [carrier, treeName] = FindParent(*machine, parent, node);
    if (treeName.empty() && machine->HasReplaced(node.Name)) // it comes back when the job goes
        throw vxRovanMachDefSemanticException(codes::NameIsTaken, node.Name);
    machine->AddObject(object, carrier, treeName);
    if (treeName.empty())
        try
        {
            simulation.AddSimulatedObject(object, carrier);
        }
        catch (...)
        {
            // The definition must not hold an object that the simulation refused, so it is taken
            // out again before the error goes on.
            machine->RemoveObject(object);
            throw;
        }
    // Tells the caller where the object ended up, which needn't be what the record asked for:
    // below a parent in the magazine "M1" it becomes "M1", even if it was empty.
    node.OwnerName = treeName;
    LogUnlessSaved(*machine, node.Name, treeName);
    simulation.OnMachineEdited();
}

/// Whether a job that is loaded may need the object, or something that it carries.
bool IsNeededByJob(const vxRovanMachDef& machine, const NodeObject& found)
{
    // These kinds count in the main tree, be it the object itself or something below it: an axis
    // that carries a held tool is needed too. In a magazine every object counts, whatever its
    // kind.
    static constexpr mkdObjectTypes Needed = vxRovanMachDefHelper::TransformKinds | mkdObjectType::MountAdapter |
                                             mkdObjectType::HeldTool | mkdObjectType::WorkPiece |
                                             mkdObjectType::StockGeometry | mkdObjectType::WireEDMHead;
    const auto isNeeded = [](const vxRovanMachDef::Object& object) { return Needed.Contains(object->GetType()); };
    return !found.treeName.empty() || isNeeded(found.object) ||
           std::ranges::any_of(
               vxRovanMachDefHelper::CollectSubtree(*machine.GetObjectNode(found.object->GetName(), found.treeName)),
               isNeeded);
}

void RemoveObject(EditedSimulation& simulation, const Node& node)
{
    // Found before the job goes and not looked up again, since a mounted object may have left the
    // tree by then. The test with IsInMainTree below deals with that.
    const NodeObject found = FindObject(*simulation.GetEditedMachine(), node);
    if (IsNeededByJob(*simulation.GetEditedMachine(), found))
        simulation.UnloadJob();
    const EditedSimulation::Definition machine = simulation.GetEditedMachine();
    const misc::vxstring& name = found.object->GetName();
    if (found.treeName.empty())
    {
        // Goes by the object, not just by its name: unloading may have brought back another one of
        // the same name, which has to stay.
        if (!IsInMainTree(*machine, *found.object))
            return; // the job had mounted it
        // Comes before the change to the definition, which is thus still whole if this throws.
        simulation.RemoveSimulatedObject(name);
    }
    machine->RemoveObject(found.object, found.treeName);
    // Has to follow the removal, which is what can leave a reference dangling, and to precede the
    // notice to the simulation.
    vxRovanMachDefHelper::ClearDanglingWireTools(*machine);
    simulation.OnMachineEdited();
}

void RemoveMagazine(EditedSimulation& simulation, const misc::vxstring& name)
{
    static_cast<void>(simulation.GetEditedMachine()->GetTree(name)); // raises for an unknown one
    // Only after the name has proved to be known, or a wrong one would cost the user the job.
    simulation.UnloadJob();
    simulation.GetEditedMachine()->RemoveMagazineTree(name);
    simulation.OnMachineEdited();
}

} // namespace

void AddNode(EditedSimulation& simulation, const Node& parent, Node& node)
{
    const bool isCheck = node.Type == Node::CollisionCheck;
    const bool isMagazine = node.Type == Node::SubDefinition;
    // Types such as the parts of a tool are left alone, even with an empty name, as this comes
    // before the test of the name.
    if (!isCheck && !isMagazine && !GetObjectType(node.Type))
        return;
    if (node.Name.empty())
        throw vxRovanMachDefSemanticException(codes::NameIsTaken, {}); // by the top of the tree

    const EditedSimulation::Definition machine = simulation.GetEditedMachine();
    if (isCheck)
    {
        machine->AddCollisionGroup(
            node.Name, MakeCollisionGroup(node.CollisionGroup1), MakeCollisionGroup(node.CollisionGroup2), false);
        simulation.OnCollisionGroupsEdited();
    }
    else if (isMagazine)
    {
        machine->AddMagazineTree(node.Name);
        simulation.OnMachineEdited();
    }
    else
        AddObject(simulation, parent, node);
}

void RemoveNode(EditedSimulation& simulation, const Node& node)
{
    if (node.Type == Node::CollisionCheck)
    {
        const EditedSimulation::Definition machine = simulation.GetEditedMachine();
        // A check that is already gone is no error and causes no notice, unlike an unknown
        // magazine, which raises.
        if (!machine->GetCollisionGroups().contains(node.Name))
            return;
        machine->RemoveCollisionGroup(node.Name);
        simulation.OnCollisionGroupsEdited();
    }
    else if (node.Type == Node::SubDefinition)
        RemoveMagazine(simulation, node.Name);
    else if (GetObjectType(node.Type))
        RemoveObject(simulation, node);
}

} // namespace rovan
