#include <rovan/shell/loading/snapshot.h>

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/shell/loading/inputoperation.h>
#include <rovan/toolpath/ShownToolpaths.h>
#include <rovan/verification/StockCutting.h>

namespace shell
{
namespace
{

using NamedMeshes = vxRovanSimulation::NamedMeshes;
using rovan::mkdPolygonalGeometry;

/// With what the machine's scripts have made of its moves.
vxRovanOperationsProgramme MakeProgramme(const Core& core)
{
    const Programme& programme = *core.programme;
    if (programme.input && !core.scripts)
        return *programme.input;
    vxRovanOperationsProgramme::Operations operations;
    for (const auto& operation : programme.operations->GetOperations())
        operations.push_back(MakeInputOperation(*operation, programme.rtcpSettings));
    vxRovanOperationsProgramme made(operations);
    made.SetUnits(misc::MakeAutoPointer<measures::vxUnitsFactory::Units>(core.machine.GetUnits()));
    made.SetInitialPosition(programme.initialPosition);
    made.SetInitializationBlock(programme.initializationBlock);
    made.SetWarningMessages(programme.loadWarnings);
    return made;
}

/// Of each name the last one, in the order of the names.
NamedMeshes Sort(const NamedMeshes& meshes)
{
    std::map<misc::vxstring, NamedMeshes::value_type::second_type> sorted;
    for (const auto& [name, mesh] : meshes)
        sorted.insert_or_assign(name, mesh);
    return {sorted.begin(), sorted.end()};
}

/// What hosts have brought for the machine, which shows it also when they load other operations. Operations may show
/// these parts otherwise for a while.
void TakeMaterialAsItCame(const Core& core, const JobMaterial& job, vxRovanSimulation& snapshot)
{
    NamedMeshes workpieces;
    NamedMeshes stocks;
    NamedMeshes fixtures;
    core.machine.GetMachineDefinition()->ForEachObjectOfAllTrees(
        [&](const rovan::vxRovanMachDef::Object& object)
        {
            const auto* const part = dynamic_cast<const mkdPolygonalGeometry*>(object.Get());
            const auto mesh = part != nullptr ? job.FindBrought(*part) : nullptr;
            if (!mesh)
                return;
            const bool isStock = part->GetType() == rovan::mkdObjectType::StockGeometry;
            const bool isWorkpiece = part->GetType() == rovan::mkdObjectType::WorkPiece;
            (isStock ? stocks : isWorkpiece ? workpieces : fixtures).emplace_back(part->GetName(), mesh);
        });
    snapshot.SetWorkpieces(Sort(workpieces));
    snapshot.SetStocks(Sort(stocks));
    snapshot.SetFixtures(Sort(fixtures));
}

/// @throws vxRovanMachDefSemanticException for an object that the machine doesn't have
NamedMeshes::value_type::second_type GetMesh(const rovan::vxRovanMachDef& machine, const misc::vxstring& name)
{
    const misc::vxstring tree = machine.FindOwnerName(name);
    return rovan::vxRovanMachDef::GetObject<mkdPolygonalGeometry>(name, machine.GetNameMap(tree))->GetMesh();
}

/// While they are cut, what is left of them; not those that have taken over another one, for they come with that.
NamedMeshes GetStocks(const Core& core, const Material& material)
{
    const bool areCut = core.verification != nullptr && core.verification->IsEnabled();
    if (areCut)
        core.verification->ExecutePendingCuts();
    NamedMeshes stocks;
    for (const misc::vxstring& name : material.job.GetStocks())
    {
        const rovan::VerifiedStock* const stock = areCut ? core.verification->FindStock(name) : nullptr;
        if (stock == nullptr)
            stocks.emplace_back(name, GetMesh(*core.machine.GetMachineDefinition(), name));
        else if (const auto mesh = stock->GetMesh(); mesh && !material.transfer.HasReceived(name))
            stocks.emplace_back(name, mesh);
    }
    return stocks;
}

} // namespace

misc::vxAutoPointer<vxRovanSimulation> MakeSnapshot(const Core& core, const Material& material, SnapshotStocks stocks)
{
    auto snapshot = misc::MakeAutoPointer<vxRovanSimulation>(MakeProgramme(core));
    if (stocks == SnapshotStocks::AsTheyCame)
        TakeMaterialAsItCame(core, material.job, *snapshot);
    else
    {
        snapshot->SetWorkpieces(Sort(material.job.GetWorkpieces()));
        snapshot->SetFixtures(Sort(material.job.GetFixtures()));
        snapshot->SetStocks(GetStocks(core, material));
    }
    if (core.toolpaths != nullptr)
        if (const auto graphic = core.toolpaths->GetHostGraphic())
            snapshot->SetToolpathGraphic(graphic);
    return snapshot;
}

} // namespace shell
