/*
 * Makes engine nodes of machine objects: GetNodeType picks the kind of node or none, Convert keeps
 * the former node or has another created, and Fill writes the object's present state into it. Fill
 * goes by the class of the object and, for geometry, by the type of the node, so its branches must
 * fit what GetNodeType picks. The public flags are read during a conversion, so a changed flag
 * reaches a node only when its object is converted again.
 */
#include <rovan/engine/vxDemsaMkdObjectConverter.h>

#include <rovan/kinematics/wires.h>
#include <rovan/machine/model/mkdRotationalAxis.h>

#include <cadcam/tools/queries/casttool.h>
#include <cadcam/tools/queries/vxToolTypes.h>

#include <algorithm>

namespace rovan
{
namespace
{

using demsa::NodeType;

// No mesh and a mesh without triangles count as the same.
bool HasTriangles(const mkdPolygonalGeometry& geometry)
{
    return geometry.GetMesh() && geometry.GetMesh()->GetNumberOfTriangles() > 0;
}

/// What is made in the same way: all that isn't revolved or a wire has a mesh in the end.
cadcam::SolidKind GetClass(const cadcam::PlacedToolPart& part)
{
    using enum cadcam::SolidKind;
    const cadcam::SolidKind kind = part.part.GetSolid().GetKind();
    return kind == Revolved || kind == Wire ? kind : Mesh;
}

void FillAxis(const demsa::vxAxisNode& node, const mkdAxis& axis)
{
    node.SetAxis(axis.GetDirection());
    node.SetMinValue(static_cast<float>(axis.GetMinValue()));
    node.SetValue(static_cast<float>(axis.GetValue()));
    node.SetMaxValue(static_cast<float>(axis.GetMaxValue()));
    node.SetInitialValue(static_cast<float>(axis.GetInitialValue()));
    // The cast of the node fits because GetNodeType gives rotational axes a RotationAxis node.
    if (const auto* const rotary = dynamic_cast<const mkdRotationalAxis*>(&axis))
        demsa::vxRotationAxisNode(node).SetRotationPoint(rotary->GetRotationCenter());
}

/// In the units of the machine. The engine knows no others.
misc::vxAutoPointer<cadcam::vxTool> GetConvertedTool(const mkdHeldTool& holder)
{
    // With equal units the machine's own tool is shared. Otherwise a copy is converted, so that a
    // tool in inches on a metric machine keeps its inches there. The holder must have a tool,
    // which FillTool checks first.
    if (holder.GetTool()->GetUnits() == holder.GetUnits())
        return holder.GetTool();
    const auto converted = holder.GetTool()->Copy();
    converted->SetUnits(holder.GetUnits());
    return converted;
}

void FillTool(const demsa::vxToolNode& node, const mkdHeldTool& holder, bool tellsOfParts)
{
    // Comes before the early return, so that a node without a tool has the setting, too.
    if (tellsOfParts)
        node.EnableToolComponentCollisionDetection();
    else
        node.DisableToolComponentCollisionDetection();
    // An empty or excluded holder keeps its node and loses only what the node has shown and cut
    // with.
    if (!holder.GetTool() || holder.IsExcluded())
        return node.ClearTools();
    // The usage may be taken from the unconverted tool: a cutting length of 0 is 0 in any unit,
    // and the kinds of solids don't change with it.
    node.SetTool({.tool = GetConvertedTool(holder),
                  .meshTolerance = static_cast<float>(holder.GetMeshTolerance()),
                  .usage = GetToolUsage(*holder.GetTool()),
                  .partMeshes = holder.GetUsePartMeshes() ? holder.GetPartMeshes() : mkdHeldTool::PartMeshes(),
                  .shown = holder.GetMesh()});
}

} // namespace

demsa::vxSimulationTool::Usage GetToolUsage(const cadcam::vxTool& tool)
{
    const auto hasMixedSolids = [&]
    {
        const auto parts = cadcam::CastToGenericTool(tool).GetParts();
        // Finds the first two neighbours of different classes, which exist just when not all are
        // alike. Revolved, Revolved, Mesh gives a pair and so a standing tool; Revolved, Revolved
        // gives none.
        return std::ranges::adjacent_find(parts, std::ranges::not_equal_to(), GetClass) != parts.end();
    };
    // The family is tested before the lambda is called, since only a generic tool may be cast to
    // one.
    const bool isStanding =
        tool.GetCuttingPartLength() == 0 ||
        (cadcam::vxToolTypes(tool).GetFamily() == cadcam::vxToolTypes::Family::Generic && hasMixedSolids());
    return isStanding ? demsa::vxSimulationTool::Standing : demsa::vxSimulationTool::Rotating;
}

std::optional<NodeType> vxDemsaMkdObjectConverter::GetNodeType(const mkdKinematicObject& object, bool guidesWire) const
{
    switch (object.GetType())
    {
    case mkdObjectType::TranslationalAxis:
        return NodeType::TranslationAxis;
    case mkdObjectType::RotationalAxis:
        return NodeType::RotationAxis;
    case mkdObjectType::CoordinateTransform:
    case mkdObjectType::MountAdapter:
        return NodeType::Transformation;
    case mkdObjectType::WireEDMHead:
        return NodeType::WireGuide;
    case mkdObjectType::PolygonalGeometry:
        // The same geometry changes its kind of node when a head begins or ceases to name it, and
        // Convert then creates another.
        return guidesWire ? NodeType::WireGuide : NodeType::MachineGeometry;
    case mkdObjectType::HeldTool:
        return IsStretched(static_cast<const mkdHeldTool&>(object)) ? NodeType::WireTool : NodeType::Tool;
    // Work pieces and stocks are never both there: one flag gives nodes to the former when set and
    // to the latter when not. A stock without triangles gets none either way.
    case mkdObjectType::WorkPiece:
        return isCuttingDisabled ? std::optional(NodeType::MachineGeometry) : std::nullopt;
    case mkdObjectType::StockGeometry:
        return !isCuttingDisabled && HasTriangles(static_cast<const mkdPolygonalGeometry&>(object))
                   ? std::optional(NodeType::Stock)
                   : std::nullopt;
    default:
        return {};
    }
}

vxDemsaMkdObjectConverter::Node vxDemsaMkdObjectConverter::Convert(const mkdKinematicObject& object, const Node& former,
                                                                   bool guidesWire) const
{
    const std::optional<NodeType> type = GetNodeType(object, guidesWire);
    if (!type)
        return {};
    // Keeping a node of the right kind keeps what the engine has done to it, such as the cuts in a
    // stock. Attaching a new node to the tree is left to the caller.
    const Node node = former.IsValidHandle() && former.GetNodeType() == *type ? former : m_factory.Create(*type);
    // Set for kept nodes as well, so that the search by name follows an object that was renamed.
    node.SetName(object.GetName());
    Fill(node, object);
    return node;
}

void vxDemsaMkdObjectConverter::SetLook(const Node& node, const mmedia::vxAppearance& look) const
{
    // Transparency is turned round: 0.25 becomes an opacity of 0.75.
    demsa::vxGeometryNode(node).SetDisplayInfo(
        {.showsEdges = showsEdges,
         .edgeSize = edgeSize,
         .color = {look.GetColor().GetRed(), look.GetColor().GetGreen(), look.GetColor().GetBlue()},
         .opacity = 1 - look.GetTransparency(),
         .reflectionIntensity = look.GetReflection().GetIntensity(),
         .reflectionTexture = look.GetReflection().GetBitmapFileName().GetFullPath()});
}

void vxDemsaMkdObjectConverter::Fill(const Node& node, const mkdKinematicObject& object) const
{
    if (const auto* const axis = dynamic_cast<const mkdAxis*>(&object))
        return FillAxis(node, *axis);
    if (const auto* const transform = dynamic_cast<const mkdCoordinateTransform*>(&object))
        return node.SetLocalMatrix(transform->GetCurrentMatrix());
    if (const auto* const holder = dynamic_cast<const mkdHeldTool*>(&object))
        return FillTool(node, *holder, tellsOfToolParts);

    // The cast of a reference throws std::bad_cast for anything else, so a kind of object added to
    // GetNodeType needs a branch here unless it is geometry.
    const auto& geometry = dynamic_cast<const mkdPolygonalGeometry&>(object);
    SetLook(node, geometry.GetAppearance());
    // A stock node implies triangles, as GetNodeType has checked. Other geometry may have lost its
    // own, and the empty list then clears what the node showed before.
    if (node.GetNodeType() == NodeType::Stock)
        demsa::vxStockNode(node).SetStockMesh(geometry.GetMesh());
    else
        demsa::vxMachineGeometryNode(node).SetMeshes(HasTriangles(geometry) ? std::vector{geometry.GetMesh()}
                                                                            : std::vector<demsa::Mesh>());
}

} // namespace rovan
