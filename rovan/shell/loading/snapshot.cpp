#include <rovan/shell/loading/snapshot.h>

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/shell/loading/inputoperation.h>
#include <rovan/toolpath/ShownToolpaths.h>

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
    made.SetGlobalTools(CollectCommonTools(*programme.operations));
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
/// these parts otherwise for a while, and cut the stocks.
void TakeMaterial(const Core& core, const JobMaterial& job, vxRovanSimulation& snapshot)
{
    const rovan::vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
    auto [workpieces, stocks, fixtures] = core.machine.GetLeftOutParts();
    for (NamedMeshes* const parts : {&workpieces, &stocks, &fixtures}) // the machine may have got some since then
        std::erase_if(*parts, [&](const auto& part) { return machine.ContainsObject(part.first); });
    machine.ForEachObjectOfAllTrees(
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

} // namespace

misc::vxAutoPointer<vxRovanSimulation> MakeSnapshot(const Core& core, const JobMaterial& material)
{
    auto snapshot = misc::MakeAutoPointer<vxRovanSimulation>(MakeProgramme(core));
    TakeMaterial(core, material, *snapshot);
    if (core.toolpaths != nullptr)
        if (const auto graphic = core.toolpaths->GetHostGraphic())
            snapshot->SetToolpathGraphic(graphic);
    return snapshot;
}

} // namespace shell
