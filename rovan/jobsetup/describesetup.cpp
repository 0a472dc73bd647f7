/*
 * Describes a machine and its programme as a job setup: stations where stocks and tools are
 * mounted, adapters, meshes, and connections between plugs and sockets. DescribeSetup first
 * describes the machine as it stands at the start, then goes through the operations and describes
 * the machine again whenever one mounts a part not seen before. A set of owners and objects,
 * shared by these rounds, keeps a stock or holder from being described twice. Placements come from
 * MachineAtHome, a separate copy with its axes at their initial values, so the position the
 * simulation has reached doesn't show in them.
 */
#include <rovan/jobsetup/describesetup.h>

#include <rovan/jobsetup/mountplaces.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/query/mounting.h>
#include <rovan/multistream/streams/operationnumbers.h>
#include <rovan/shell/vxRovanShell.h>

#include <cadcam/tools/queries/casttool.h>
#include <cadcam/tools/queries/vxToolTypes.h>

#include <misc/files/vxFileName.h>

#include <algorithm>
#include <set>

namespace rovan
{
namespace
{

using Geometry = misc::vxAutoPointer<mkdPolygonalGeometry>;
using Matrix = cadcam::vxMatrix<double, 4, 4>;
using vxJobSetup::JobSetup;

/// A machine of its own, where the axes have their initial values and all else stands as in the other one.
class MachineAtHome
{
public:
    explicit MachineAtHome(const vxRovanMachDef& machine) : m_processor(true)
    {
        vxRovanMachDef copy(machine.GetUnits(), false); // without magazines, of which there may be many
        copy.ImportTree(*machine.GetTree().Clone(true), nullptr);
        m_processor.SetMachineDefinition(copy);
        // The current matrices are read from the given machine and set by name in the copy, so
        // transforms changed since loading count. Mount adapters are included, and the cast relies
        // on both kinds being coordinate transforms.
        std::map<misc::vxstring, mkdKinematicObject::Matrix> transforms;
        for (const auto& [name, entry] : machine.GetNameMap())
            if (entry.type == mkdObjectType::CoordinateTransform || entry.type == mkdObjectType::MountAdapter)
                transforms.emplace(
                    name, dynamic_cast<const mkdCoordinateTransform&>(*entry.position->GetValue()).GetCurrentMatrix());
        m_processor.SetCoordinateTransformMatrices(transforms);
        m_processor.ResetAxes();
    }

    /// Where the object's carrier has put it.
    [[nodiscard]] Matrix GetPlacement(const misc::vxstring& name) const
    {
        // Looked up in the processor's own objects, not in the given machine, whose axes may stand
        // elsewhere. The name must be that of a geometry.
        return Matrix(vxRovanMachDef::GetObject<const mkdGeometry>(name, m_processor.GetObjectMap())->GetPlacement());
    }

private:
    vxMachineKinematicsProcessor m_processor;
};

/// @returns null for what can't be seen
misc::vxAutoPointer<vxJobSetup::Mesh> MakeMesh(const std::vector<Geometry>& parts, const MachineAtHome* machine)
{
    // Stays null until a part with triangles turns up, so callers must expect null.
    misc::vxAutoPointer<vxJobSetup::Mesh> mesh;
    for (const Geometry& part : parts)
    {
        // Null parts are allowed: AddStock passes the workpiece without knowing whether there is
        // one.
        if (!part || !part->GetMesh() || part->GetMesh()->GetNumberOfTriangles() == 0)
            continue;
        auto triangles = vxJobSetup::ToDouble(*part->GetMesh());
        Matrix place(part->GetGeometryTransform());
        // With a machine the mesh ends up in machine coordinates. Without one it stays in the
        // part's own, as a stock needs, because its socket carries the placement.
        if (machine != nullptr)
            place = Matrix::Multiply(machine->GetPlacement(part->GetName()), place);
        constexpr double Tolerance = 1e-5;
        // A transform that differs from identity by no more than the tolerance is left out, which
        // spares the vertices needless rounding.
        if (!place.IsIdentity(Tolerance))
            triangles.Transform(place);
        if (mesh)
        {
            // Later parts only add triangles. Name and colour remain those of the first part that
            // can be seen.
            mesh->triangles->Append(triangles);
            continue;
        }
        mesh = misc::MakeAutoPointer<vxJobSetup::Mesh>(
            misc::MakeAutoPointer<cadcam::vxTMesh<double>>(std::move(triangles)),
            u"Part Geo (" + part->GetName() + u")");
        const misc::vxColor colour = part->GetAppearance().GetColor();
        // Clamped first, because a value outside the range of a byte can't be converted reliably.
        // The fraction is cut off: 0.5 gives 127, and 1.2 gives 255.
        const auto toByte = [](float share) { return static_cast<std::uint8_t>(std::clamp(share, 0.0F, 1.0F) * 255); };
        mesh->colour = {toByte(colour.GetRed()), toByte(colour.GetGreen()), toByte(colour.GetBlue())};
    }
    return mesh;
}

misc::vxAutoPointer<vxJobSetup::DockingFramePlug> AddPlug(JobSetup& setup, const misc::vxstring& name)
{
    // A plug has to be registered with the setup as well as added to its owner. This does the
    // first and returns the plug for the second.
    const auto plug = misc::MakeAutoPointer<vxJobSetup::DockingFramePlug>(name);
    setup.AddDockingFrame(plug);
    return plug;
}

misc::vxAutoPointer<vxJobSetup::DockingFrameSocket> AddSocket(JobSetup& setup, const misc::vxstring& name,
                                                              const Matrix& place)
{
    const auto socket = misc::MakeAutoPointer<vxJobSetup::DockingFrameSocket>(name);
    socket->transform = place;
    setup.AddDockingFrame(socket);
    return socket;
}

/// @param operation before which it is mounted; 0 for the start
void AddStock(JobSetup& setup, const StockPlace& place, const MachineAtHome& machine, std::uint32_t operation)
{
    // A place always needs a stock, but the workpiece may be missing. With workpiece "part" and
    // stock "raw" the name below becomes "Stock (part+raw)", without the workpiece "Stock (raw)".
    const misc::vxstring workpiece = place.workpiece ? place.workpiece->GetName() : misc::vxstring();
    const misc::vxstring& raw = place.stock->GetName();

    const auto station = misc::MakeAutoPointer<vxJobSetup::StockMountStation>(
        place.station, u"StockMountStation (" + place.station + u")");
    station->operation = operation;
    setup.AddStockMountStation(station);

    // The connections lead from the station to an adapter and from there to the stock. The adapter
    // made here is a dummy that fills the middle place and holds the fixtures.
    const auto adapter = misc::MakeAutoPointer<vxJobSetup::StockAdapter>(u"dummy StockAdapter");
    const auto adapterPlug = AddPlug(setup, u"StockAdapter Plug (dummy)");
    const auto socket = AddSocket(setup, u"StockAdapter Socket (dummy)", machine.GetPlacement(raw));
    adapter->Add(adapterPlug);
    adapter->Add(socket);
    // One mesh for each fixture, since a single call with all of them would merge them under one
    // name and colour.
    for (const Geometry& fixture : place.fixtures)
        if (const auto mesh = MakeMesh({fixture}, &machine))
        {
            mesh->name = fixture->GetName();
            adapter->fixtures.push_back(mesh);
        }
    setup.AddStockAdapter(adapter);

    const auto stock =
        misc::MakeAutoPointer<vxJobSetup::Stock>(u"Stock (" + workpiece + (place.workpiece ? u"+" : u"") + raw + u")");
    // No machine is passed here: the socket already has the stock's placement, and applying it to
    // the meshes too would move them twice.
    stock->partMesh = MakeMesh({place.workpiece}, nullptr);
    stock->stockMesh = MakeMesh({place.stock}, nullptr);
    const auto plug = AddPlug(setup, u"Stock Plug (" + raw + u" + " + workpiece + u")");
    stock->Add(plug);
    setup.AddStock(stock);

    // The adapter's plug ties it to the station, and the stock's plug goes into the adapter's
    // socket.
    setup.GetConnectorTable()->CreateNewTree(station, adapterPlug)->AddConnection(plug, socket);
}

/// Wires have neither of them.
void SetHolderAndArbor(vxJobSetup::ToolAssembly& assembly, const cadcam::vxTool& tool)
{
    const auto setHolder = [&](const cadcam::vxHolderDefinition& definition)
    {
        assembly.holder = misc::MakeAutoPointer<vxJobSetup::Holder>(u"Holder");
        assembly.holder->SetHolderDefinition(definition);
    };
    const auto setArbor = [&](const cadcam::vxArborDefinition& definition)
    {
        assembly.arbor = misc::MakeAutoPointer<vxJobSetup::Arbor>(u"Arbor");
        assembly.arbor->SetArborDefinition(definition);
    };
    const cadcam::vxToolTypes types(tool);
    if (types.GetType() == cadcam::vxToolTypes::Generic)
    {
        // Generic tools have lists of holders and arbors, of which only the last entry is taken:
        // with three holders, the third. An empty list leaves the assembly without that part.
        const cadcam::vxGenericTool& generic = cadcam::CastToGenericTool(tool);
        if (!generic.GetHolders().empty())
            setHolder(cadcam::vxHolderDefinition(generic.GetHolders().back().part.GetSolid()));
        if (!generic.GetArbors().empty())
            setArbor(cadcam::vxArborDefinition(generic.GetArbors().back().part.GetSolid()));
    }
    else if (types.GetFamily() != cadcam::vxToolTypes::Family::Wire)
    {
        setHolder(tool.GetHolder());
        setArbor(tool.GetArbor());
    }
}

misc::vxAutoPointer<vxJobSetup::ToolAssembly> MakeAssembly(const vxRovanToolData& data, JobSetup::Units units)
{
    const auto assembly = misc::MakeAutoPointer<vxJobSetup::ToolAssembly>(data.name);
    // The units are set on a copy, as the programme goes on using its own tool. This comes before
    // holder and arbor are read, so that they are taken from the tool in the setup's units.
    const misc::vxAutoPointer<cadcam::vxTool> tool = data.tool->Copy();
    tool->SetUnits(units);
    SetHolderAndArbor(*assembly, *tool);
    assembly->CreateToolAssemblyFromVXTool(tool);
    assembly->number = data.number;
    // Joined with single spaces and none in front: "rough" and "long" give "rough long".
    for (const misc::vxstring& comment : data.comments)
        assembly->comment += (assembly->comment.empty() ? u"" : u" ") + comment;
    return assembly;
}

/// An object with the part of a magazine that has it, whose name is empty for what the machine always has. Several such
/// parts may have objects of one name.
using OwnedObject = std::pair<misc::vxstring, misc::vxstring>;
using Mountings = vxRovanCADCAMInputOperation::Mountings;

OwnedObject FindOwner(const vxRovanMachDef& machine, const Mountings& mountings, const misc::vxstring& object)
{
    // Takes the first mounting whose object has the searched one in its tree. The machine passed
    // in must therefore be the one that knows the parts of the magazines, mounted or not.
    const auto owner = std::ranges::find_if(mountings,
                                            [&](const vxRovanOperationDefines::Mounting& mounting)
                                            { return machine.ContainsObjectInTree(object, mounting.object); });
    return {owner != mountings.end() ? owner->object : misc::vxstring(), object};
}

/// Each tool once, and only those for this holder.
std::vector<const vxRovanToolData*> ChooseTools(const opCollection::vxRovanOperationListImpl& programme,
                                                const vxRovanMachDef& machine, const OwnedObject& holder)
{
    // The pointers lead into the programme's operations, so they are good only while these stay
    // unchanged.
    std::vector<const vxRovanToolData*> chosen;
    for (const auto& operation : programme.GetOperations())
        for (const vxRovanToolData& tool : operation->tools)
        {
            // Number and tool must both agree. If number 5 stands for two different tools in the
            // programme, both are chosen.
            const auto isSame = [&](const vxRovanToolData* other)
            { return other->number == tool.number && *other->tool == *tool.tool; };
            // The null test goes first because isSame dereferences the tool. The tool's name is
            // compared as that of a holder, together with the magazine part that its own operation
            // mounts, so holders of one name on different parts stay apart.
            if (tool.tool && FindOwner(machine, operation->mountings, tool.name) == holder &&
                std::ranges::none_of(chosen, isSame))
                chosen.push_back(&tool);
        }
    return chosen;
}

void AddTools(JobSetup& setup, const ToolPlace& place, const std::vector<const vxRovanToolData*>& tools,
              const MachineAtHome& machine, std::uint32_t operation)
{
    const auto station = misc::MakeAutoPointer<vxJobSetup::ToolMountStation>(
        place.station, u"ToolMountStation (" + place.station + u")");
    station->operation = operation;
    setup.AddToolMountStation(station);

    // A holder without adapter geometry still gets an adapter, under a dummy name, so the
    // connections have the same shape in both cases. With several adapters, the first gives the
    // name.
    const misc::vxstring part = place.adapters.empty() ? misc::vxstring(u"dummy") : place.adapters.front()->GetName();
    const auto adapter = misc::MakeAutoPointer<vxJobSetup::ToolAdapter>(
        place.adapters.empty() ? misc::vxstring(u"dummy ToolAdapter") : u"Mount Point<" + part + u">");
    adapter->mesh = MakeMesh(place.adapters, &machine);
    const auto adapterPlug = AddPlug(setup, u"ToolAdapter Plug (" + part + u")");
    const auto socket = AddSocket(setup, u"ToolAdapter Socket (" + part + u")", machine.GetPlacement(place.holder));
    adapter->Add(adapterPlug);
    adapter->Add(socket);
    setup.AddToolAdapter(adapter);

    vxJobSetup::ConnectorTree& tree = *setup.GetConnectorTable()->CreateNewTree(station, adapterPlug);
    // The tools share the adapter's one socket, and each brings a plug of its own.
    for (const vxRovanToolData* const tool : tools)
    {
        const auto assembly = MakeAssembly(*tool, setup.GetUnits());
        const auto plug = AddPlug(setup, u"ToolAssembly Plug (" + place.holder + u")");
        assembly->SetPlug(plug);
        setup.AddToolAssembly(assembly);
        tree.AddConnection(plug, socket);
    }
}

/// The number by which the host knows the operation that mounts the part: the simulation has numbers of its own for
/// what several streams do together.
std::uint32_t FindNumber(const vxRovanShell& shell, const opCollection::vxRovanCoreOperation& operation,
                         const misc::vxstring& part)
{
    const auto& streamMoves = shell.GetStreamMoves();
    // Move numbers start at 1 and the list at 0, so move 1 is found at index 0. The operation must
    // have at least one move.
    const std::size_t first = operation.moves.front().GetNciNr() - 1;
    // If the list doesn't reach this far, or no operation found there mounts the part, the
    // operation's own number is the answer.
    if (first < streamMoves.size())
        for (const auto& location : streamMoves[first].locations)
            if (const auto& mountings = location.operation->GetMountings();
                std::ranges::find(mountings, part, &vxRovanOperationDefines::Mounting::object) != mountings.end())
                return static_cast<std::uint32_t>(GetDisplayNumber(*location.operation));
    return operation.number;
}

/// A copy that shows what turns as it stands.
misc::vxAutoPointer<vxRovanMachDef> CopyStanding(const vxRovanShell& shell)
{
    const vxRovanMachDef& machine = *shell.GetMachineDefinitionHolder().GetMachineDefinition();
    const auto copy = machine.Clone(false);
    // The loop reads the original and changes only the copy, so the simulation's machine keeps its
    // meshes. Parts whose standing mesh is the one they already have are passed over.
    for (const auto& [name, entry] : machine.GetNameMap())
        if (const auto* const part = dynamic_cast<const mkdPolygonalGeometry*>(entry.position->GetValue().Get()))
            if (const auto standing = shell.GetStandingMesh(*part); standing != part->GetMesh())
                vxRovanMachDef::GetObject<mkdPolygonalGeometry>(name, copy->GetNameMap())->SetMesh(standing);
    return copy;
}

} // namespace

misc::vxAutoPointer<JobSetup> DescribeSetup(const vxRovanShell& shell)
{
    const auto machine = CopyStanding(shell);
    const auto setup = misc::MakeAutoPointer<JobSetup>(machine->GetUnits());
    setup->machineDefinitionFile =
        misc::vxFileName(shell.GetMachineDefinitionHolder().GetFileName(), false).GetFileName();
    const opCollection::vxRovanOperationListImpl& programme = *shell.GetProgramme();

    // The owner is part of the key: a "stock" on pallet A and another on pallet B are two entries,
    // while the one on A is described once however often A is mounted.
    std::set<OwnedObject> described; // stocks and holders
    const auto describe = [&](const vxRovanMachDef& equipped, const Mountings& mountings, std::uint32_t operation)
    {
        // Built anew for each call, since the placements depend on what is mounted.
        const MachineAtHome home(equipped);
        for (const StockPlace& place : FindStockPlaces(equipped))
            if (described.insert(FindOwner(*machine, mountings, place.stock->GetName())).second)
                AddStock(*setup, place, home, operation);
        // A holder counts as described even if no tool is chosen for it. Nothing is lost, because
        // ChooseTools searches the whole programme and would find none in a later round either.
        for (const ToolPlace& place : FindToolPlaces(equipped))
            if (const auto [holder, isNew] = described.insert(FindOwner(*machine, mountings, place.holder)); isNew)
                if (const auto chosen = ChooseTools(programme, *machine, *holder); !chosen.empty())
                    AddTools(*setup, place, chosen, home, operation);
    };
    // The start has operation number 0, with the first operation's mountings to tell the owners.
    // An empty programme has no tools to choose, so only stocks are described.
    describe(*machine, programme.Empty() ? Mountings() : programme.GetOperationAt(0)->mountings, 0);
    // This copy gets the mountings of one operation after another, while machine stays as it is
    // for finding owners.
    const auto equipped = machine->Clone(false);
    std::set<misc::vxstring> mounted; // parts of magazines
    for (const auto& operation : programme.GetOperations())
    {
        std::vector<std::pair<misc::vxstring, misc::vxstring>> mountings;
        misc::vxstring newPart;
        // Mountings that transfer a stock or name a source for it are passed over, so they neither
        // mount a part here nor count as a new one.
        for (const vxRovanOperationDefines::Mounting& mounting : operation->mountings)
            if (!mounting.transfersStock && mounting.stockSource.empty())
            {
                mountings.emplace_back(mounting.mountPoint, mounting.object);
                // The set lasts through the whole loop. If three operations mount A, then A and B,
                // then A again, the new parts are A, B and none. When several are new at once, the
                // last gives the operation its number.
                if (mounted.insert(mounting.object).second)
                    newPart = mounting.object;
            }
        // The operation at index 0 was described before the loop. It is skipped only here, after
        // its parts have gone into the set, or a later operation would take them for new.
        if (newPart.empty() || operation->index == 0)
            continue;
        // What the previous round mounted has to go first, as the same copy is used again.
        equipped->ClearListedObjects();
        vxRovanMachDefHelper::MountSubDefinitions(*equipped, mountings);
        describe(*equipped, operation->mountings, FindNumber(shell, *operation, newPart));
    }
    return setup;
}

} // namespace rovan
