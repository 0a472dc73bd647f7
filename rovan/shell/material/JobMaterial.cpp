/*
 * Puts the host's meshes onto workpieces, stocks and fixtures, both on the machine and in its
 * magazines. LoadMaterial first undoes clones, then hands each named mesh to a loader for its
 * kind. Most of these go through Give, which passes a copy to the mesh keeper and notes the host's
 * mesh in m_brought. FindBrought and FindPartsOfOtherUnits answer from that list. Cloning is kept
 * apart in m_cloned, with the mesh each part had before, so that it can be taken back.
 */
#include <rovan/shell/material/JobMaterial.h>

#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdWorkPiece.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/shell/material/clonedparts.h>
#include <rovan/verification/StockCutting.h>

#include <algorithm>

namespace shell
{
namespace
{

using rovan::mkdObjectType;
using rovan::vxRovanMachDef;
using Mesh = vxRovanOperationMeshKeeper::Mesh;

/// The host's own mesh stays as it is whatever the simulation does to its parts. The points are shared.
Mesh Copy(const Mesh& mesh)
{
    return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(*mesh);
}

} // namespace

void JobMaterial::LoadMaterial(const Meshes& meshes, vxIProgressDialogHandler* progress)
{
    constexpr std::uint32_t Caption = 185;
    constexpr std::uint32_t LoadingMaterial = 169;
    rovan::WriteToLog(u"vxRovanShell::LoadMaterial");
    if (progress != nullptr)
    {
        progress->Reset();
        progress->Show();
        progress->SetCaption(rovan::Messages::GetMsg(u"vxRovan", Caption));
        progress->SetInfo(rovan::Messages::GetMsg(u"vxRovan", LoadingMaterial));
        progress->SetStepCount(6);
        progress->SetPos(0);
        progress->StepIt(1);
    }
    const auto load = [&](const NamedMeshes& named, NamedMeshes& leftOut, bool isKept, const auto& loadPart)
    {
        // A call that brings nothing of a kind leaves the earlier list of that kind standing.
        if (!named.empty())
            leftOut.clear();
        for (const auto& [name, mesh] : named)
        {
            // Noted as left out, yet the magazines are still searched for the name below.
            if (!m_core.machine.GetMachineDefinition()->ContainsObject(name))
                leftOut.emplace_back(name, mesh);
            // Keeping material only spares the part on the machine. With it on, a stock there
            // stays as it is, while one of the same name in a magazine gets the new mesh.
            if (!isKept && m_core.processor.GetObjectMap().contains(name))
                loadPart(name, mesh);
            LoadIntoMagazines(name, mesh);
        }
        if (progress != nullptr)
            progress->StepIt(1);
    };

    // Else the current operation would bring the old ones back.
    m_meshes.Forget(m_keepsMaterial);
    // Has to come before loading: done later, it would put the meshes from before the cloning over
    // the new ones.
    TakeClonesBack();

    // References to the machine's own lists, which the calls below change in place.
    auto& [workpieces, stocks, fixtures] = m_core.machine.GetLeftOutParts();
    load(meshes.workpieces,
         workpieces,
         m_keepsMaterial,
         [this](const auto& name, const Mesh& mesh) { LoadWorkpiece(name, mesh); });
    load(meshes.stocks, stocks, m_keepsMaterial, [this](const auto& name, const Mesh& mesh) { LoadStock(name, mesh); });
    // Fixtures are replaced even when material is kept.
    load(meshes.fixtures, fixtures, false, [this](const auto& name, const Mesh& mesh) { LoadFixture(name, mesh); });
    if (m_core.HasTfAxis()) // such machines show all that holds a new job's parts
        m_view.SetObjectGroupVisualState(ObjectGroupType::Fixture, ObjectGroupVisualState::Visible);
    if (progress != nullptr)
        progress->StepIt(1);
}

void JobMaterial::Give(const Part& part, const Mesh& mesh)
{
    m_meshes.SetMesh(part, Copy(mesh));
    // One entry for each part, so a second load replaces the mesh and doesn't add another.
    const auto known = std::ranges::find(m_brought, part, &std::pair<Part, Mesh>::first);
    if (known != m_brought.end())
        known->second = mesh;
    else
        m_brought.emplace_back(part, mesh);
}

JobMaterial::Mesh JobMaterial::FindBrought(const rovan::mkdPolygonalGeometry& part) const
{
    const auto found = std::ranges::find(m_brought, &part, [](const auto& brought) { return brought.first.Get(); });
    // A part that shows its own mesh again gives an empty pointer, although its entry is still
    // there.
    return found != m_brought.end() && !part.IsShowingOwnMesh() ? found->second : Mesh();
}

std::set<misc::vxstring> JobMaterial::FindPartsOfOtherUnits() const
{
    std::set<misc::vxstring> names;
    for (const auto& [part, mesh] : m_brought)
        if (!part->IsShowingOwnMesh() && mesh->GetNumberOfTriangles() > 0 &&
            mesh->GetUnits() != m_core.machine.GetUnits())
            names.insert(part->GetName());
    return names;
}

void JobMaterial::LoadWorkpiece(const misc::vxstring& name, const Mesh& mesh)
{
    Give(vxRovanMachDef::GetObject<rovan::mkdWorkPiece>(name, m_core.processor.GetObjectMap()), mesh);
}

/// The initial stock shows it as it was.
void JobMaterial::LoadStock(const misc::vxstring& name, const Mesh& mesh)
{
    Give(vxRovanMachDef::GetObject<rovan::mkdStockGeometry>(name, m_core.processor.GetObjectMap()), mesh);
    // The initial stock gets a second copy, so that it doesn't change along with the stock. It
    // goes straight to the keeper and isn't listed in m_brought.
    if (const auto initial = misc::DynamicPointerCast<rovan::mkdPolygonalGeometry>(
            m_core.machine.GetMachineDefinition()->GetInitialStock(name)))
        m_meshes.SetMesh(initial, Copy(mesh));
}

void JobMaterial::LoadFixture(const misc::vxstring& name, const Mesh& mesh)
{
    // The lookup raises for an unknown name; LoadMaterial has checked that before. The name may
    // still belong to another kind of object, and then the cast gives null.
    const auto part =
        misc::DynamicPointerCast<rovan::mkdFixture>(m_core.processor.GetObjectMap().at(name).position->GetValue());
    if (!part)
    {
        rovan::WriteToLog(u"The mesh of a fixture was left out, since the machine has something else of its name: " +
                          name);
        return;
    }
    Give(part, mesh);
}

/// What can be mounted later has to look right then.
void JobMaterial::LoadIntoMagazines(const misc::vxstring& name, const Mesh& mesh)
{
    const vxRovanMachDef& machine = *m_core.machine.GetMachineDefinition();
    for (const misc::vxstring& magazine : machine.GetMagazineNames())
    {
        // A name can be in several magazines, and each of them gets the mesh.
        if (!machine.ContainsObjectInTree(name, magazine))
            continue;
        const auto part =
            misc::DynamicPointerCast<rovan::mkdPolygonalGeometry>(machine.GetKinematicObject(name, magazine));
        if (!part)
            continue;
        Give(part, mesh);
        // Only the other kinds go on to the initial stock.
        if (part->GetType() == mkdObjectType::WorkPiece || part->GetType() == mkdObjectType::Fixture)
            continue;
        if (const auto initial =
                misc::DynamicPointerCast<rovan::mkdPolygonalGeometry>(machine.GetInitialStock(name, magazine)))
            m_meshes.SetMesh(initial, Copy(mesh));
    }
}

void JobMaterial::ApplyCloneCommand(const vxCLIFCloneCommand& command)
{
    for (const auto& [source, destination] : FindClonedParts(*m_core.machine.GetMachineDefinition(), command))
    {
        // Only the mesh from before the first clone is kept. If a part with mesh A gets B and then
        // C, the entry still says A, and that is what TakeClonesBack restores.
        if (std::ranges::find(m_cloned, destination, &std::pair<Part, Mesh>::first) == m_cloned.end())
            m_cloned.emplace_back(destination, destination->GetMesh());
        m_meshes.SetMesh(destination, source->GetMesh());
    }
}

void JobMaterial::SetKeepMaterialOnLoad(bool keeps)
{
    // Takes effect at the next LoadMaterial; meshes already in place aren't touched.
    m_keepsMaterial = keeps;
    if (m_core.verification != nullptr)
        m_core.verification->SetKeepMaterial(keeps);
}

void JobMaterial::TakeClonesBack()
{
    // The list is emptied before the meshes are set, so a second call finds nothing to do.
    for (const auto& [part, mesh] : std::exchange(m_cloned, {}))
        m_meshes.SetMesh(part, mesh);
}

void JobMaterial::Forget()
{
    // First, because it also lets go of the parts in m_cloned, which would otherwise still count
    // as shared below. Parts still held elsewhere keep their entries, so FindBrought goes on
    // working for them.
    TakeClonesBack();
    std::erase_if(m_brought, [](const auto& brought) { return !brought.first.IsShared(); }); // their machine has gone
}

} // namespace shell
