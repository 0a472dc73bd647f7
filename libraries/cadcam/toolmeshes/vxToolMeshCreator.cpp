/*
 * Chooses at construction how the meshes of a tool are made, and passes later requests on to that
 * choice. Wires and revolved tools become a RevolvedToolMesh, all others a PartwiseToolMesh, the
 * only one that gets the extension.
 */
#include <cadcam/toolmeshes/PartwiseToolMesh.h>
#include <cadcam/toolmeshes/RevolvedToolMesh.h>
#include <cadcam/toolprofiles/getwirebody.h>

namespace cadcam
{

namespace
{

using Method = std::unique_ptr<const vxToolMeshCreator::Method>;

/// A wire looks like a mill of its diameter, with a flat or a round end.
Method MakeWireMethod(const vxWireTool& wire, const ToolMeshPrecision& precision)
{
    const MillBody body = GetWireBody(wire);
    if (wire.GetFlag())
        return std::make_unique<RevolvedToolMesh>(vxEndMill(body), precision);
    return std::make_unique<RevolvedToolMesh>(vxSpherMill(body), precision);
}

Method MakeMethod(const vxTool& tool, const ToolMeshPrecision& precision, double extension)
{
    // The return types are spelled out because make_unique would otherwise give each lambda a
    // pointer type of its own.
    return VisitTool(
        tool,
        [&](const vxWireTool& wire) { return MakeWireMethod(wire, precision); },
        [&](const vxRevolvedTool& revolved) -> Method
        { return std::make_unique<RevolvedToolMesh>(revolved, precision); },
        [&](const vxTool& other) -> Method { return std::make_unique<PartwiseToolMesh>(other, precision, extension); });
}

} // namespace

vxToolMeshCreator::vxToolMeshCreator(const vxTool& tool, const ToolMeshPrecision& precision, double extension)
    : m_method(MakeMethod(tool, precision, extension))
{
}

// A creator that has been moved from holds no method: GetMesh would follow a null pointer until
// another creator is assigned to it.
vxToolMeshCreator::vxToolMeshCreator(vxToolMeshCreator&&) noexcept = default;
vxToolMeshCreator& vxToolMeshCreator::operator=(vxToolMeshCreator&&) noexcept = default;
vxToolMeshCreator::~vxToolMeshCreator() = default;

vxTMesh<float> vxToolMeshCreator::GetMesh(ToolParts::Mask parts, Facing facing) const
{
    return m_method->GetMesh(parts, facing);
}

} // namespace cadcam
