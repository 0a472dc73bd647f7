/*
 * Carries each edit of the machine on to the parts of the simulation that depend on it: the
 * processor that places objects, the view, the collision check, toolpaths and the verifier. Adding
 * and removing objects either succeeds or is undone as far as possible before the exception goes
 * on. Edits that move something run inside a HostRequest, which spans the whole method. Toolpaths
 * and verifier may be absent, so they are tested for null before use.
 */
#include <rovan/shell/loading/EditedMachine.h>

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/v2xml/missingmesh.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/toolpath/ShownToolpaths.h>
#include <rovan/verification/StockCutting.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxFileName.h>

namespace shell
{
namespace
{

using Node = vxRovanMDefNode;
using State = ObjectGroupVisualState;

State ToVisualState(EditedSimulation::VisibilityState state)
{
    switch (state)
    {
    case Node::Opaque:
        return State::Opaque;
    case Node::Transparent:
        return State::Transparent;
    case Node::Hidden:
        return State::Hidden;
    // Undefined ends up here and becomes Visible; GetVisibilityState turns Visible back into
    // Undefined, so a state that is read and set again stays the same.
    default:
        return State::Visible;
    }
}

/// Nothing collides with a part whose file is missing. What names no file is still to get one.
void WarnOfMissingMesh(Core& core, const rovan::mkdKinematicObject& object)
{
    const auto* const part = dynamic_cast<const rovan::mkdPolygonalGeometry*>(&object);
    // Only a part that names a file, has a mesh and whose mesh holds no triangles is worth a
    // warning. An object of another kind, or a part whose mesh is not there at all, leaves
    // silently.
    if (part == nullptr || part->GetGeometryFileName().empty() || !part->GetMesh() ||
        part->GetMesh()->GetNumberOfTriangles() != 0)
        return;
    const misc::vxFileName file(part->GetGeometryFileName(), false);
    const bool hasFile = misc::FileExists(file.GetFullPath());
    // The extension is compared in lower case, so an existing "stock.WP" is passed over too. If
    // that file does not exist, the warning is still given.
    if (hasFile && misc::ToLowerCopy(file.GetExtension()) == u"wp")
        return; // only material removal can read it
    const misc::vxstring text = rovan::DescribeMissingMesh(*part, hasFile);
    // The list keeps equal texts once, but the listeners are told on each call, also when the text
    // is already in it.
    core.machine.AddWarning(text);
    core.dispatcher.NotifyWarningMessage({rovan::LoadWarning, text});
}

} // namespace

EditedSimulation::Defaults EditedMachine::GetEditingDefaults() const
{
    return {m_core.machine.GetDefaultMachineName(), m_core.machine.GetUnits(), m_core.machine.GetUseStlColor()};
}

void EditedMachine::UnloadJob()
{
    if (!IsOperationsLoaded())
        return;
    // Stopping comes before unloading, and only in automatic mode; a host that moves the axes
    // itself gets no stop from here.
    if (m_core.status != vxRovanSimulationStatus::Stopped && m_core.settings.isInAutomaticMode)
        m_core.facade.StopSimulation(false);
    m_programmeLoading.UnloadSimulation();
    m_core.dispatcher.NotifyToolPathInvalidated();
}

void EditedMachine::AddSimulatedObject(const Object& object, const Object& parent)
{
    try
    {
        m_core.processor.AddObject(object, parent);
    }
    catch (...)
    {
        // AddObject may have entered the object before it raised, so the entry is looked up first
        // and taken out only if it is there.
        if (m_core.processor.GetObjectMap().contains(object->GetName()))
            m_core.processor.RemoveObject(object->GetName());
        throw;
    }
    // Setting the parent's transform to the value it already has looks idle, but it places the new
    // child. A root has no parent to do so and starts at the default transform.
    if (parent)
        parent->SetTransform(parent->GetTransform()); // which places what it carries
    else
        object->SetTransform({});
    WarnOfMissingMesh(m_core, *object);
}

/// The lowest go first. When somebody who is told of that raises, those that have gone come back.
void EditedMachine::RemoveSimulatedObject(const misc::vxstring& name)
{
    try
    {
        m_core.processor.RemoveObject(name);
    }
    catch (...)
    {
        // The walk relies on the objects still being in the edited machine, and goes from the top
        // down so that a parent is back before its children are added to it. Objects that never
        // left are skipped.
        for (const auto& [object, parent] : GetEditedMachine()->GetTreeTopDown({}))
            if (!m_core.processor.GetObjectMap().contains(object->GetName()))
                AddSimulatedObject(object, parent);
        throw;
    }
}

void EditedMachine::RenameObject(const Object& object, const misc::vxstring& newName, const misc::vxstring& treeName)
{
    m_machineLoading.RenameObject(object, newName, treeName);
}

void EditedMachine::OnShapeEdited(rovan::mkdPolygonalGeometry& part)
{
    m_rooms.view.UpdateObjectGraphics(part);
    m_rooms.collisions.RefreshObject(part.GetName());
    WarnOfMissingMesh(m_core, part);
}

void EditedMachine::ApplyTransform(const misc::vxstring& name, const Matrix& matrix)
{
    // Declared first, so it is destroyed last, after EndUpdate.
    const HostRequest request(m_core, m_rooms.collisions);
    m_core.processor.BeginUpdate();
    // Keeps one matrix per name, the latest.
    m_core.transformsByHand.insert_or_assign(name, matrix);
    m_core.processor.SetCoordinateTransformMatrices({{name, matrix}});
    m_core.processor.EndUpdate();
}

void EditedMachine::ApplyAxisValue(const misc::vxstring& name, double value)
{
    const HostRequest request(m_core, m_rooms.collisions);
    m_rooms.motion.ApplyAxisValue(name, value, true);
}

void EditedMachine::OnCollisionGroupsEdited()
{
    const HostRequest request(m_core, m_rooms.collisions);
    m_rooms.collisions.RenewPairs(); // also while nobody listens: somebody may do so later
    m_rooms.collisions.RecheckCollisions();
}

void EditedMachine::OnMachineEdited()
{
    const HostRequest request(m_core, m_rooms.collisions);
    m_core.processor.PlaceAll();
    m_rooms.motion.RefreshAxisTable();
    // In edit mode SetEditMode renews the copy when the mode is left, so here it would only be
    // made again for each edit.
    if (!m_core.machine.IsInEditMode()) // else this comes at its end
        m_core.machine.RenewSimulationCopy();
    m_rooms.collisions.RecheckCollisions();
    if (m_core.toolpaths == nullptr)
        return;
    m_core.toolpaths->OnPartsMoved();
    m_core.toolpaths->Renew();
}

// The picture

EditedSimulation::VisibilityState EditedMachine::GetVisibilityState(const Object& object) const
{
    switch (m_rooms.view.GetObjectVisualState(*object))
    {
    case State::Hidden:
        return Node::Hidden;
    case State::Transparent:
        return Node::Transparent;
    case State::Opaque:
        return Node::Opaque;
    default:
        return Node::Undefined;
    }
}

void EditedMachine::SetVisibilityState(const Object& object, VisibilityState state)
{
    m_rooms.view.SetObjectVisualState(*object, ToVisualState(state));
}

void EditedMachine::RecordHousingState(VisibilityState state)
{
    m_rooms.view.RecordObjectGroupVisualState(ObjectGroupType::MachineHousing, ToVisualState(state));
}

void EditedMachine::UpdateObjectColours(const Object& object)
{
    // An object of the definition need not be in the processor; for such a one there is nothing to
    // redraw.
    if (m_core.processor.GetObjectMap().contains(object->GetName()))
        m_rooms.view.UpdateObjectColours(*object);
}

void EditedMachine::UpdateOwnColours(const Object& object)
{
    // The collision check renews its colours for the object before the view redraws it.
    m_rooms.collisions.RenewColours(object->GetName());
    UpdateObjectColours(object);
}

void EditedMachine::SetNodeHighlightFlag(bool highlightsToolpaths)
{
    m_rooms.view.SetNodeHighlightFlag(highlightsToolpaths);
}

// The verifier

bool EditedMachine::IsVerifierEnabled() const
{
    return m_core.verification != nullptr && m_core.verification->IsEnabled();
}

void EditedMachine::RefreshToolColours()
{
    if (m_core.verification != nullptr)
        m_core.verification->RefreshToolColours();
}

void EditedMachine::HighlightVerificationObject(bool isOn, const misc::vxstring& name)
{
    if (m_core.verification != nullptr)
        m_core.verification->HighlightObject(name, isOn);
}

} // namespace shell
