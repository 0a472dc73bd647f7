#include <rovan/kinematics/wires.h>

#include <rovan/errors/vxRovanMachDefSemanticException.h>
#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/model/mkdWireEDMHead.h>
#include <rovan/machine/query/kinds.h>

#include <cadcam/tools/queries/casttool.h>
#include <cadcam/tools/queries/vxToolTypes.h>
#include <cadcam/values/matrices.h>

#include <misc/messages/codes.h>

#include <cmath>

namespace rovan
{
namespace
{

using Node = mkdKinematicTree::Node;
using Matrix = mkdKinematicObject::Matrix;
using Vector = cadcam::vxTPoint3d<float>;

/// Null for one that isn't to be stretched.
misc::vxAutoPointer<cadcam::vxWireTool> GetWire(const mkdHeldTool& place)
{
    if (place.IsExcluded() || !HoldsWire(place))
        return nullptr;
    const auto wire = cadcam::CastToWireTool(place.GetTool());
    return wire->GetFlag() ? wire : nullptr;
}

void SetLength(mkdHeldTool& place, cadcam::vxWireTool wire, float length, bool storeOnly)
{
    wire.SetUnits(place.GetUnits());
    place.SetTool(misc::MakeAutoPointer<cadcam::vxWireTool>(wire.GetDiameter(), length, wire.GetUnits(), true),
                  place.GetMeshTolerance(),
                  {},
                  storeOnly);
}

/// Where the parent of a node puts it.
Matrix GetStraightPlace(const Node& node)
{
    const auto parent = misc::DynamicPointerCast<mkdCoordinateTransform>(node.GetParent()->GetValue());
    return parent ? parent->GetChildTransform() : Matrix();
}

/// Turns an object until the z axis of what it carries points that way. It starts from where its own parent puts it,
/// not from the last turn, so that no errors add up.
void Aim(const Node& node, const Vector& direction)
{
    const auto carrier = misc::DynamicPointerCast<mkdCoordinateTransform>(node.GetValue());
    const Matrix& own = carrier->GetCurrentMatrix();
    const Matrix unturned = Matrix::Multiply(GetStraightPlace(node), own);

    Vector localDirection = direction;
    localDirection.Transform(unturned.GetRotation().GetInverse());
    const Matrix turn = cadcam::RotationMatrixBetweenVectors<float>({0, 0, 1}, localDirection);
    carrier->SetTransform(Matrix::Multiply(Matrix::Multiply(unturned, turn), own.GetInverse()));
}

/// Calls the function with the node of each head that has a tool beside it, and with that of the tool.
template <class Function>
void ForEachHead(const NamedTree& objects, Function function)
{
    for (const auto& [name, entry] : objects.GetNames())
        if (entry.type == mkdObjectType::WireEDMHead)
            if (const Node* const tool = FindToolOfHead(*entry.position))
                function(*entry.position, *tool);
}

/// Takes the last turn back: it was about where the head stood then. What keeps its wire keeps its turn, too, unless it
/// is an axis, which would go on in a wrong direction.
void Straighten(const Node& toolNode)
{
    const Node& carrier = *toolNode.GetParent();
    const bool hasWire = !GetWire(static_cast<const mkdHeldTool&>(*toolNode.GetValue())).IsNull();
    if (hasWire || (carrier.GetValue() && vxRovanMachDefHelper::IsAxis(*carrier.GetValue())))
        carrier.GetValue()->SetTransform(GetStraightPlace(carrier));
}

void Stretch(const Node& headNode, const Node& toolNode, const NamedTree& objects, bool storeOnly)
{
    const auto& head = static_cast<const mkdWireEDMHead&>(*headNode.GetValue());
    if (head.GetAssociatedHeadName().empty())
        return;
    const auto& otherHead = *objects.GetPosition(head.GetAssociatedHeadName())->GetValue();
    auto& place = static_cast<mkdHeldTool&>(*toolNode.GetValue());
    const auto wire = GetWire(place);
    const Vector way = otherHead.GetTransform().GetTranslation() - head.GetTransform().GetTranslation();
    if (!wire || way == Vector())
        return;
    Aim(*toolNode.GetParent(), way);
    SetLength(place, *wire, std::hypot(way.x, way.y, way.z), storeOnly);
}

} // namespace

bool HoldsWire(const mkdHeldTool& place)
{
    return place.GetTool() && cadcam::vxToolTypes::IsWireTool(*place.GetTool());
}

bool IsStretched(const mkdHeldTool& place)
{
    return !GetWire(place).IsNull();
}

const Node* FindToolOfHead(const Node& head)
{
    const Node& carrier = *head.GetParent();
    const Node* node = carrier.GetNext(carrier);
    while (node != nullptr && node->GetValue()->GetType() != mkdObjectType::HeldTool)
        node = node->GetNext(carrier);
    return node;
}

void RequireSecondHead(const vxNameMap& objects, const mkdHeldTool& place)
{
    if (!HoldsWire(place))
        return;
    for (const auto& [name, entry] : objects)
        if (const auto* const head = dynamic_cast<const mkdWireEDMHead*>(entry.position->GetValue().Get()))
            if (const Node* const tool = FindToolOfHead(*entry.position);
                tool != nullptr && tool->GetValue().Get() == &place && !objects.contains(head->GetAssociatedHeadName()))
                throw vxRovanMachDefSemanticException(codes::UnknownObject, head->GetAssociatedHeadName());
}

void StretchWires(const NamedTree& objects, bool storeOnly)
{
    ForEachHead(objects, [](const Node&, const Node& tool) { Straighten(tool); });
    ForEachHead(objects, [&](const Node& head, const Node& tool) { Stretch(head, tool, objects, storeOnly); });
}

} // namespace rovan
