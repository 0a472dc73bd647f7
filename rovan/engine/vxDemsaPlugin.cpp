#include <rovan/engine/vxDemsaPlugin.h>

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdRotationalAxis.h>

#include <algorithm>

namespace rovan
{
namespace
{

using Kind = demsa::vxMachineItemNode::Kind;
using Matrix = mkdKinematicObject::Matrix;

/// Most stand where they are put; wires are turned, and some parts have a place of their own.
Matrix GetPlace(const mkdKinematicObject& object, const mkdCoordinateTransform* carrier)
{
    const Matrix& place = object.GetTransform();
    if (carrier == nullptr)
        return place;
    return place == carrier->GetChildTransform() ? Matrix()
                                                 : Matrix::Multiply(carrier->GetChildTransform().GetInverse(), place);
}

Kind GetShape(const mkdKinematicObject& object)
{
    const auto* const holder = dynamic_cast<const mkdHeldTool*>(&object);
    if (holder != nullptr && holder->GetTool() && !holder->IsExcluded())
        return demsa::vxToolNode{.tool = holder->GetTool(),
                                 .meshTolerance = holder->GetMeshTolerance(),
                                 .partMeshes =
                                     holder->GetUsePartMeshes() ? holder->GetPartMeshes() : mkdHeldTool::PartMeshes()};
    const auto* const geometry = dynamic_cast<const mkdPolygonalGeometry*>(&object);
    return demsa::vxMachineGeometryNode{geometry != nullptr && holder == nullptr ? geometry->GetMesh() : demsa::Mesh()};
}

Kind GetKind(const mkdKinematicObject& object)
{
    const auto* const transform = dynamic_cast<const mkdCoordinateTransform*>(&object);
    if (transform == nullptr)
        return GetShape(object);
    const auto* const axis = dynamic_cast<const mkdAxis*>(transform);
    const float value = axis != nullptr ? static_cast<float>(axis->GetValue()) : 0;
    if (axis == nullptr || axis->HasGivenMatrix())
        return demsa::vxTransformationNode{transform->GetCurrentMatrix()};
    if (const auto* const rotary = dynamic_cast<const mkdRotationalAxis*>(axis))
        return demsa::vxRotationAxisNode{rotary->GetDirection(), rotary->GetRotationCenter(), value};
    return demsa::vxTranslationAxisNode{axis->GetDirection(), value};
}

} // namespace

vxDemsaPlugin::vxDemsaPlugin(const vxMachineKinematicsProcessor& processor, bool withComponentDetails)
    : m_engine(withComponentDetails)
{
    for (const auto& [object, parent] : processor.GetObjectsTopDown())
        OnObjectAdded(object.Get(), parent.Get());
}

void vxDemsaPlugin::Synchronize()
{
    for (const auto& [object, carrier, node] : m_objects)
    {
        if (node->name != object->GetName())
            node->name = object->GetName();
        node->place = GetPlace(*object, carrier);
        node->kind = GetKind(*object);
    }
    m_engine.PlaceNodes();
}

const vxDemsaPlugin::Mirrored* vxDemsaPlugin::Find(const mkdKinematicObject* object) const
{
    const auto found = std::ranges::find(m_objects, object, &Mirrored::object);
    return found != m_objects.end() ? &*found : nullptr;
}

vxDemsaPlugin::Node vxDemsaPlugin::GetNode(const mkdKinematicObject& object) const
{
    const Mirrored* const mirrored = Find(&object);
    return mirrored != nullptr ? mirrored->node : nullptr;
}

demsa::vxCollisionReport vxDemsaPlugin::CheckCollisions(const std::vector<demsa::vxEngine::NamePair>& pairs,
                                                        double tolerance)
{
    Synchronize();
    if (!m_objects.empty() && m_objects.front().object->GetUnits() != m_units)
    {
        m_units = m_objects.front().object->GetUnits();
        m_engine.ForgetShapes(); // meshes and tools have been converted where they are
    }
    return m_engine.CheckCollisions(pairs, tolerance);
}

void vxDemsaPlugin::OnObjectAdded(mkdKinematicObject* object, mkdKinematicObject* parent)
{
    const auto* const carrier = dynamic_cast<const mkdCoordinateTransform*>(parent);
    const Mirrored* const mirrored = carrier != nullptr ? Find(carrier) : nullptr;
    m_objects.push_back({object, carrier, m_engine.AddNode(mirrored != nullptr ? mirrored->node : nullptr)});
}

void vxDemsaPlugin::OnObjectRemoved(mkdKinematicObject* object)
{
    if (const Mirrored* const mirrored = Find(object))
    {
        m_engine.RemoveNode(mirrored->node);
        m_objects.erase(m_objects.begin() + (mirrored - m_objects.data()));
    }
}

void vxDemsaPlugin::OnClear()
{
    m_objects.clear();
    m_engine.Clear();
}

} // namespace rovan
