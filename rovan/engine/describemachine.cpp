/*
 * Lists the objects of a machine as nodes for the engine, from the top down, so that a parent's
 * name is known before its children refer to it. GetKind sorts out axes and other transforms and
 * leaves the remaining objects to GetShape. Places come out relative to the carrier.
 */
#include <rovan/engine/describemachine.h>

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdRotationalAxis.h>

namespace rovan
{
namespace
{

using Node = demsa::vxMachineItemNode;
using Matrix = mkdKinematicObject::Matrix;

decltype(Node::kind) GetShape(const mkdKinematicObject& object)
{
    const auto* const holder = dynamic_cast<const mkdHeldTool*>(&object);
    // A holder that is empty or excluded falls through to a geometry with an empty mesh. It still
    // gets a node, so the list has an entry for it.
    if (holder != nullptr && holder->GetTool() && !holder->IsExcluded())
        return demsa::vxToolNode{.tool = holder->GetTool(),
                                 .meshTolerance = holder->GetMeshTolerance(),
                                 .partMeshes =
                                     holder->GetUsePartMeshes() ? holder->GetPartMeshes() : mkdHeldTool::PartMeshes()};
    const auto* const geometry = dynamic_cast<const mkdPolygonalGeometry*>(&object);
    return demsa::vxMachineGeometryNode{geometry != nullptr && holder == nullptr ? geometry->GetMesh() : demsa::Mesh()};
}

decltype(Node::kind) GetKind(const mkdKinematicObject& object)
{
    const auto* const transform = dynamic_cast<const mkdCoordinateTransform*>(&object);
    if (transform == nullptr)
        return GetShape(object);
    const auto* const axis = dynamic_cast<const mkdAxis*>(transform);
    const float value = axis != nullptr ? static_cast<float>(axis->GetValue()) : 0;
    // An axis node says only direction, centre and value. If the present matrix isn't the one that
    // follows from the value, such a node would put the axis elsewhere, so the matrix itself is
    // handed over.
    if (axis == nullptr || axis->GetCurrentMatrix() != axis->ComputeMotionMatrix(value)) // it may have been given one
        return demsa::vxTransformationNode{transform->GetCurrentMatrix()};
    // Asked before the translation, which takes all axes that are left.
    if (const auto* const rotary = dynamic_cast<const mkdRotationalAxis*>(axis))
        return demsa::vxRotationAxisNode{rotary->GetDirection(), rotary->GetRotationCenter(), value};
    return demsa::vxTranslationAxisNode{axis->GetDirection(), value};
}

} // namespace

std::vector<Node> DescribeMachine(const vxMachineKinematicsProcessor& processor)
{
    std::vector<Node> nodes;
    for (const auto& [object, parent] : processor.GetObjectsTopDown())
    {
        const auto* const carrier = dynamic_cast<const mkdCoordinateTransform*>(parent.Get());
        Node node{
            .name = object->GetName(), .parentName = {}, .place = object->GetTransform(), .kind = GetKind(*object)};
        // With the carrier's children at x = 100 and the object at x = 130, the node gets x = 30.
        // An object without a carrier keeps its full transform and an empty parent name.
        if (carrier != nullptr)
        {
            node.parentName = carrier->GetName();
            // Most stand where they are put; wires are turned, and some parts have a place of their own.
            node.place = node.place == carrier->GetChildTransform()
                             ? Matrix()
                             : Matrix::Multiply(carrier->GetChildTransform().GetInverse(), node.place);
        }
        nodes.push_back(std::move(node));
    }
    return nodes;
}

} // namespace rovan
