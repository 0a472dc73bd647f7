/*
 * Keeps track of which mesh each part shows in each operation, and puts it back when the
 * simulation goes elsewhere. Activate undoes the operation before and shows the replacements of
 * the new one; BuildSpindleGraphics then swaps turning parts for the volume that they sweep. Each
 * change is an Override with the mesh before, the mesh shown and, for turning parts, the standing
 * mesh from which the sweep is made. Show only notes changes until NotifyChangedObjects tells the
 * view and the collision check, while SetMesh tells them at once. Meshes of cut stocks are
 * remembered apart from the operations.
 */
#include <rovan/shell/material/vxRovanOperationMeshKeeper.h>

#include <rovan/machine/query/carriers.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/shell/material/turningspindles.h>
#include <rovan/verification/StockCutting.h>

#include <misc/threads/vxMTCommandPool.h>

#include <algorithm>
#include <ranges>

using rovan::mkdObjectType;
using rovan::mkdPolygonalGeometry;
using rovan::vxRovanMachDef;

void vxRovanOperationMeshKeeper::Activate(const Operation& operation)
{
    if (!IsHeard())
        return;
    // This must come first: a new entry records the mesh that the part has now as the one to go
    // back to, and that must not belong to the operation being left.
    Undo(false);
    m_active = operation.index;
    if (const auto known = m_overrides.find(operation.index); known != m_overrides.end())
    {
        for (Override& change : known->second)
        {
            // Undo has dropped the swept mesh of turning parts and kept only the standing one.
            if (change.standing)
                change.mesh = SweepAgain(change);
            Show(change.part, change.mesh);
        }
        return;
    }
    // Earlier replacements go first, so that one of this operation for the same part overwrites
    // them in the single entry that Replace keeps.
    CarryReplacementsForward(operation.index);
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    for (const auto& [name, mesh] : operation.meshReplacements)
        if (objects.contains(name))
            Replace(operation.index, vxRovanMachDef::GetObject<mkdPolygonalGeometry>(name, objects), mesh);
}

vxRovanOperationMeshKeeper::Mesh vxRovanOperationMeshKeeper::SweepAgain(const Override& change)
{
    // If no sweep can be made any more, for example because nothing turns the part now, it is
    // shown as it stands instead of with an empty mesh pointer.
    const Mesh swept = m_sweptParts.Get(*m_core.machine.GetMachineDefinition(), *change.part, change.standing);
    return swept ? swept : change.standing;
}

/// Not for parts that are no longer mounted.
void vxRovanOperationMeshKeeper::CarryReplacementsForward(std::size_t operation)
{
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    for (const auto& [index, replacements] : m_replacements)
        if (index <= operation)
            for (const Override& replacement : replacements)
                if (const auto found = objects.find(replacement.part->GetName());
                    found != objects.end() && found->second.position->GetValue() == replacement.part)
                    Replace(operation, replacement.part, replacement.mesh);
}

void vxRovanOperationMeshKeeper::BuildSpindleGraphics(const Operation& operation)
{
    // Activate must have been called for this operation, because the overrides made here are shown
    // at once and undone along with the active one.
    if (!IsHeard() || m_active != operation.index)
        return;
    // The insertion succeeds only the first time. On a later visit Activate has already swept the
    // parts again from their overrides.
    if (m_turning.insert(operation.index).second)
        for (const misc::vxstring& name : FindTurningNames(operation))
            ShowTurning(operation, name);
    PrepareNextOperations(operation);
}

// Names may occur more than once, if spindles share parts. That does no harm in ShowTurning, which
// starts from the standing mesh each time and ends in the same entry.
std::vector<misc::vxstring> vxRovanOperationMeshKeeper::FindTurningNames(const Operation& operation) const
{
    using Mode = vxRovanOperationDefines::TurningSpindleMode;
    std::vector<misc::vxstring> names;
    for (const auto* const spindles : {&operation.stockSpindles, &operation.chuckSpindles})
        for (const auto& spindle : *spindles)
            if (const Mode mode = spindle.GetMode(); mode != Mode::NotTurning && mode != Mode::Undefined)
            {
                std::ranges::move(rovan::vxRovanMachDefHelper::GetCarrierMeshNames(
                                      *m_core.machine.GetMachineDefinition(), spindle.GetId(), mode != Mode::Turning),
                                  std::back_inserter(names));
                if (m_core.verification == nullptr || !m_core.verification->IsEnabled()) // else that looks after it
                    names.push_back(spindle.GetId());
            }
    return names;
}

/// Workpieces often look otherwise in each operation. They are swept while the simulation is still busy with this one.
void vxRovanOperationMeshKeeper::PrepareNextOperations(const Operation& operation)
{
    // One core is left for the simulation, and at most four operations are prepared: 8 cores give
    // 4, 3 give 2, and a single one gives 0, so that nothing is prepared.
    const std::size_t count = std::clamp(GetProcessorCoreCount() - 1, 0, 4);
    const auto& operations = m_core.programme->operations->GetOperations();
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    for (const auto& next : operations | std::views::drop(operation.index + 1) | std::views::take(count))
    {
        const auto isThere = [&](const auto& spindle) { return objects.contains(spindle.GetId()); };
        // Without replacements there is no new shape to sweep. If a stock spindle isn't in the
        // machine yet, its parts can't be found there either.
        if (next->meshReplacements.empty() || !std::ranges::all_of(next->stockSpindles, isThere))
            continue;
        const std::vector<misc::vxstring> turning = FindTurningNames(*next);
        for (const auto& [name, mesh] : next->meshReplacements)
            if (objects.contains(name) && std::ranges::find(turning, name) != turning.end())
                m_sweptParts.Prepare(*m_core.machine.GetMachineDefinition(),
                                     *vxRovanMachDef::GetObject<mkdPolygonalGeometry>(name, objects),
                                     mesh);
    }
}

void vxRovanOperationMeshKeeper::ShowTurning(const Operation& operation, const misc::vxstring& name)
{
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    const auto found = objects.find(name);
    if (found == objects.end())
        return;
    const auto part = misc::DynamicPointerCast<mkdPolygonalGeometry>(found->second.position->GetValue());
    if (!part)
        return;
    // If the part is swept already, its own mesh is the swept one, and sweeping that again would
    // lose the real shape.
    const Mesh standing = GetStandingMesh(*part);
    if (!standing || standing->GetNumberOfTriangles() == 0)
        return;
    // Passing the standing mesh marks the entry as turning, which is what UpdateTurningParts, Undo
    // and DescribeTurningSpindles look for.
    if (const Mesh swept = m_sweptParts.Get(*m_core.machine.GetMachineDefinition(), *part, standing))
        Replace(operation.index, part, swept, standing);
    else
        rovan::WriteToLog(u"This turns, but is checked as it stands, since nothing turns it or it has no volume: " +
                          name);
}

// Brings the swept meshes of the active operation up to date with the present position. While the
// collision check follows a way, the positions in each override's way are kept, so the mesh can
// cover the movement; otherwise they are dropped first.
void vxRovanOperationMeshKeeper::UpdateTurningParts()
{
    const auto found = m_active ? m_overrides.find(*m_active) : m_overrides.end();
    if (found == m_overrides.end())
        return;
    const bool isOnTheWay = m_collisions.IsFollowingWay();
    for (Override& change : found->second)
    {
        if (!change.standing)
            continue;
        if (!isOnTheWay)
            change.way.clear();
        const Mesh swept =
            m_sweptParts.Get(*m_core.machine.GetMachineDefinition(), *change.part, change.standing, change.way);
        if (!swept)
            continue;
        // Compared before the entry is overwritten, so the spindles are drawn anew only if a mesh
        // has really changed.
        if (change.mesh != swept)
            m_view.UpdateTurningSpindles();
        change.mesh = swept;
        SetMesh(change.part, swept);
        // With more than one position, the mesh already contains the movement of the axes between
        // the part and its spindle, so these are settled in the collision check.
        if (change.way.size() > 1)
            SettleAxesBelowSpindle(*change.part);
    }
}

void vxRovanOperationMeshKeeper::SettleAxesBelowSpindle(const Object& part)
{
    for (const auto& carrier : m_core.processor.GetKinematicChain(part.GetName()))
    {
        // Only linear axes met before the first rotary one are settled; those behind it also move
        // the spindle itself.
        if (carrier->GetType() == mkdObjectType::RotationalAxis)
            return;
        if (carrier->GetType() == mkdObjectType::TranslationalAxis)
            m_collisions.SettleAxis(carrier->GetName());
    }
}

// Shrinks meshes that cover a movement to the position reached, but only after the collision check
// has looked here, or it would miss the movement.
void vxRovanOperationMeshKeeper::SettleTurningParts()
{
    const auto found = m_active ? m_overrides.find(*m_active) : m_overrides.end();
    if (found == m_overrides.end() || !m_collisions.HasLookedHere())
        return;
    for (Override& change : found->second)
        if (change.way.size() > 1)
        {
            // Only the last position is kept: of 4 entries, the first 3 go. With one left, a
            // second call does nothing.
            change.way.erase(change.way.begin(), change.way.end() - 1);
            const Mesh swept =
                m_sweptParts.Get(*m_core.machine.GetMachineDefinition(), *change.part, change.standing, change.way);
            if (!swept) // it has been taken off its spindle
                continue;
            change.mesh = swept;
            SetMesh(change.part, swept);
        }
}

// The shape of a part as if it didn't turn. Only overrides of the active operation count; for a
// part without a standing mesh there, it is the mesh that the part has now.
vxRovanOperationMeshKeeper::Mesh
vxRovanOperationMeshKeeper::GetStandingMesh(const rovan::mkdPolygonalGeometry& part) const
{
    if (const auto found = m_active ? m_overrides.find(*m_active) : m_overrides.end(); found != m_overrides.end())
        for (const Override& change : found->second)
            if (change.part.Get() == &part && change.standing)
                return change.standing;
    return part.GetMesh();
}

std::vector<rovan::TurningSpindle> vxRovanOperationMeshKeeper::FindTurningSpindles() const
{
    const auto found = m_active ? m_overrides.find(*m_active) : m_overrides.end();
    const Operation* const operation = m_active ? m_core.programme->operations->GetOperationAt(*m_active) : nullptr;
    if (found == m_overrides.end() || operation == nullptr)
        return {};
    return shell::DescribeTurningSpindles(m_core, *operation, found->second);
}

void vxRovanOperationMeshKeeper::NotifyChangedObjects()
{
    m_view.UpdateTurningSpindles();
    // The list is emptied before anyone is told, so changes noted meanwhile go into a new one. A
    // part that has its first mesh back, say after Undo and Activate with the same replacement, is
    // not reported.
    for (const Override& change : std::exchange(m_untold, {}))
        if (change.part->GetMesh() != change.before)
            ObjectMeshChanged(*change.part);
}

// Gives the target the mesh of the source, or an empty one if no source is named. The change holds
// for the active operation and is recorded in m_replacements, from where CarryReplacementsForward
// brings it into later ones.
void vxRovanOperationMeshKeeper::ReplaceObjectMeshByName(const misc::vxstring& source, const misc::vxstring& target)
{
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    const Part part = vxRovanMachDef::GetObject<mkdPolygonalGeometry>(target, objects);
    const Mesh before = part->GetMesh();
    Mesh mesh;
    // An already empty mesh is kept, so that its pointer stays the same and no change is reported.
    if (!source.empty())
        mesh = vxRovanMachDef::GetObject<mkdPolygonalGeometry>(source, objects)->GetMesh();
    else if (before && before->GetNumberOfTriangles() == 0)
        mesh = before;
    else
        mesh = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(part->GetUnits());

    if (!m_active)
        m_active = m_core.GetCurrentOperation().index;
    m_replacements[*m_active].push_back({part, before, mesh, {}});
    Replace(*m_active, part, mesh);
    // Whoever has been in later operations before has not seen this.
    m_overrides.erase(m_overrides.upper_bound(*m_active), m_overrides.end());
    // These must go together with the overrides. Otherwise BuildSpindleGraphics would take the
    // later operations as done and leave their parts unswept. At operation 5, entries from 6 on
    // vanish, and those up to 5 stay.
    m_turning.erase(m_turning.upper_bound(*m_active), m_turning.end());
}

void vxRovanOperationMeshKeeper::SetMesh(const Part& part, const Mesh& mesh)
{
    if (part->GetMesh() == mesh)
        return;
    part->SetMesh(mesh);
    ObjectMeshChanged(*part);
}

void vxRovanOperationMeshKeeper::ShowCutStock(const Part& part, const Mesh& mesh)
{
    // Only the first call remembers the mesh, as later the part already shows a cut one. The
    // standing mesh is taken, so a turning stock doesn't come back as its sweep.
    if (std::ranges::find(m_cutStocks, part, &std::pair<Part, Mesh>::first) == m_cutStocks.end())
        m_cutStocks.emplace_back(part, GetStandingMesh(*part));
    SetMesh(part, mesh);
}

vxRovanOperationMeshKeeper::Mesh
vxRovanOperationMeshKeeper::GetUncutMesh(const rovan::mkdPolygonalGeometry& stock) const
{
    for (const auto& [part, mesh] : m_cutStocks)
        if (part.Get() == &stock)
            return mesh;
    return GetStandingMesh(stock);
}

void vxRovanOperationMeshKeeper::ShowUncutStock(const Part& part)
{
    const auto found = std::ranges::find(m_cutStocks, part, &std::pair<Part, Mesh>::first);
    if (found == m_cutStocks.end())
        return;
    // The mesh must be copied out first, since erasing the entry makes the iterator invalid.
    const Mesh mesh = found->second;
    m_cutStocks.erase(found);
    SetMesh(part, mesh);
}

// Uses Show, so nobody hears of it until NotifyChangedObjects is called.
void vxRovanOperationMeshKeeper::RestoreStocks()
{
    for (const auto& [part, mesh] : std::exchange(m_cutStocks, {}))
        Show(part, mesh);
}

/// Parts that are no longer mounted don't matter, nor do those of the machine before, whose names may be the same.
void vxRovanOperationMeshKeeper::ObjectMeshChanged(const Object& object)
{
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    const auto found = objects.find(object.GetName());
    if (found == objects.end() || found->second.position->GetValue().Get() != &object)
        return;
    m_view.UpdateObjectGraphics(object);
    m_collisions.RefreshObject(object.GetName());
}

void vxRovanOperationMeshKeeper::Show(const Part& part, const Mesh& mesh)
{
    // Only the first change since the last notification notes the mesh before, so that several
    // changes in a row are compared with what was last told.
    if (std::ranges::find(m_untold, part, &Override::part) == m_untold.end())
        m_untold.push_back({part, part->GetMesh(), {}, {}});
    part->SetMesh(mesh);
}

/// A part has one entry in an operation, with the mesh that it had when the simulation came there.
void vxRovanOperationMeshKeeper::Replace(std::size_t operation, const Part& part, const Mesh& mesh,
                                         const Mesh& standing)
{
    std::vector<Override>& overrides = m_overrides[operation];
    const auto found = std::ranges::find(overrides, part, &Override::part);
    if (found == overrides.end())
        overrides.push_back({part, part->GetMesh(), mesh, standing});
    else
    {
        // The mesh before stays untouched, so Undo goes back to the state from before the
        // operation, however often the part is replaced in it.
        found->mesh = mesh;
        found->standing = standing;
    }
    Show(part, mesh);
}

// Takes back what the active operation shows, but keeps its entries for another visit. Afterwards
// none is active, so a second call does nothing.
void vxRovanOperationMeshKeeper::Undo(bool keepsWorkpieces)
{
    if (!m_active)
        return;
    if (const auto found = m_overrides.find(*m_active); found != m_overrides.end())
        for (Override& change : std::views::reverse(found->second))
        {
            // A workpiece that is to be kept stays with the mesh it shows now.
            if (!keepsWorkpieces || change.part->GetType() != mkdObjectType::WorkPiece)
                Show(change.part, change.before);
            // Only the swept mesh is dropped. The standing one remains, from which SweepAgain
            // makes it anew.
            if (change.standing)
                change.mesh = {}; // it may be needed no more, and there may be thousands of operations
        }
    m_active.reset();
}

// Restores nothing by itself. Undo must come first, as the meshes to go back to are lost with the
// overrides.
void vxRovanOperationMeshKeeper::ForgetOperations()
{
    m_overrides.clear();
    m_replacements.clear();
    m_turning.clear();
    m_sweptParts.Forget();
}

void vxRovanOperationMeshKeeper::Forget(bool keepsWorkpieces)
{
    Undo(keepsWorkpieces);
    // Cut stocks then stay as they are, because RestoreStocks finds nothing to put back.
    if (keepsWorkpieces)
        m_cutStocks.clear();
    RestoreStocks();
    ForgetOperations();
    // Must be last, since the steps before only note their changes.
    NotifyChangedObjects();
}

void vxRovanOperationMeshKeeper::Rewind()
{
    Undo(false);
    RestoreStocks();
    ForgetOperations();
    if (const Operation* const operation = m_core.position.operation;
        operation != nullptr && operation->index == 0) // it won't become current again
    {
        // Called in the same order as on a normal visit, since BuildSpindleGraphics does nothing
        // for an operation that isn't active.
        Activate(*operation);
        BuildSpindleGraphics(*operation);
    }
    // Telling only now spares the parts that have the same mesh after the rewind as before.
    NotifyChangedObjects();
}
