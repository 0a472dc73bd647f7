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

Method MakeMethod(const vxTool& tool, const ToolMeshPrecision& precision)
{
    return VisitTool(
        tool,
        [&](const vxWireTool& wire) { return MakeWireMethod(wire, precision); },
        [&](const vxRevolvedTool& revolved) -> Method
        { return std::make_unique<RevolvedToolMesh>(revolved, precision); },
        [&](const vxTool& other) -> Method { return std::make_unique<PartwiseToolMesh>(other, precision); });
}

} // namespace

vxToolMeshCreator::vxToolMeshCreator(const vxTool& tool, const ToolMeshPrecision& precision)
    : m_method(MakeMethod(tool, precision))
{
}

vxToolMeshCreator::vxToolMeshCreator(vxToolMeshCreator&&) noexcept = default;
vxToolMeshCreator& vxToolMeshCreator::operator=(vxToolMeshCreator&&) noexcept = default;
vxToolMeshCreator::~vxToolMeshCreator() = default;

vxTMesh<float> vxToolMeshCreator::GetMesh(ToolParts::Mask parts) const
{
    return m_method->GetMesh(parts);
}

} // namespace cadcam
