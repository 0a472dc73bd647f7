/*
 * Notes which stock and workpiece a programme clamps first and, when it goes, where they stood.
 * Fill takes the names from the machine definition and the programme's mountings, once per record.
 * RememberPlaces later looks these names up among the machine's objects, so it relies on Fill
 * having run before.
 */
#include <rovan/shell/material/MountingRecord.h>

#include <rovan/machine/model/mkdPolygonalGeometry.h>

#include <algorithm>

namespace shell
{
namespace
{

using rovan::vxRovanMachDef;
using Mounting = vxRovanOperationDefines::Mounting;

/// @throws misc::vxException "Accessing VX_NULL pointer" when there is none
misc::vxstring GetStockBeside(const vxRovanMachDef& machine, const misc::vxstring& workpiece,
                              const misc::vxstring& treeName = {})
{
    const vxRovanMachDef::Object stock = machine.GetStock(workpiece, treeName);
    return stock->GetName();
}

bool HasShape(const vxRovanMachDef::Object& object)
{
    // Another kind of object, a part with no mesh and a mesh without triangles all count as having
    // no shape.
    const auto part = misc::DynamicPointerCast<const rovan::mkdPolygonalGeometry>(object);
    return part && part->GetMesh() && part->GetMesh()->GetNumberOfTriangles() > 0;
}

misc::vxstring FindWorkpieceWithoutInitialStock(const vxRovanMachDef& machine, const Core::Operation& operation)
{
    for (const Mounting& mounting : operation.mountings)
    {
        const misc::vxstring workpiece = machine.GetWorkpieceName(mounting.object);
        if (!HasShape(machine.GetInitialStock(GetStockBeside(machine, workpiece))))
            return workpiece;
    }
    return {};
}

/// What the first operation that takes a stock over mounts elsewhere than where that comes from.
misc::vxstring FindFirstTarget(const Programme& programme)
{
    const auto takesOver = [](const Mounting& mounting) { return !mounting.stockSource.empty(); };
    for (const auto& operation : programme.operations->GetOperations())
        if (const auto source = std::ranges::find_if(operation->mountings, takesOver);
            source != operation->mountings.end())
        {
            // With A on P1 and B on P2, whose stock source is P1, this finds B, the first mounting
            // that isn't on P1.
            const auto target = std::ranges::find_if(operation->mountings,
                                                     [&](const Mounting& mounting)
                                                     { return mounting.mountPoint != source->stockSource; });
            // Later operations aren't searched, even when this one has no target.
            return target != operation->mountings.end() ? target->object : misc::vxstring();
        }
    return {};
}

} // namespace

void MountingRecord::Fill(const Core& core)
{
    if (operationNumber != NotFilled)
        return;
    const vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
    const Core::Operation& operation = core.GetCurrentOperation();
    mountedWorkpiece = FindWorkpieceWithoutInitialStock(machine, operation);
    // Set after the search above, which may throw: the record then stays unfilled and the next
    // call tries again.
    operationNumber = static_cast<std::int32_t>(operation.number);
    const misc::vxstring target = FindFirstTarget(*core.programme);
    if (target.empty())
        return;
    workpiece.name = machine.GetWorkpieceName(target);
    stock.name = GetStockBeside(machine, workpiece.name, target);
}

void MountingRecord::RememberPlaces(const rovan::vxNameMap& objects)
{
    // A place whose name isn't among the objects keeps the matrix it had.
    for (Place* const place : {&stock, &workpiece})
        if (const auto found = objects.find(place->name); found != objects.end())
        {
            const auto& transform = found->second.position->GetValue()->GetTransform();
            // Rotation is dropped: a part turned by 90 degrees at (10, 0, 5) is kept as a plain
            // move by (10, 0, 5).
            place->matrix = cadcam::vxMatrix<double, 4, 4>::CreateTranslation(
                static_cast<cadcam::vxTPoint3d<double>>(transform.GetTranslation()));
        }
}

} // namespace shell
