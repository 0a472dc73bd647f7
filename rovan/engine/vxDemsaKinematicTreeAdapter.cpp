/*
 * Keeps the engine's tree of nodes in step with the objects of the machine. Each object has an
 * entry with its parent, its node and the shape that the node was made from. UpdateObject makes or
 * replaces a node; Synchronize does so only where the shape has changed, and otherwise carries
 * over names, values, places and looks. The nodes of removed stocks are kept by name, so that a
 * later stock of the same name takes over their cuts.
 */
#include <rovan/engine/vxDemsaKinematicTreeAdapter.h>

#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdWireEDMHead.h>

#include <misc/core/Attempts.h>
#include <misc/core/numbertext.h>

#include <algorithm>

namespace rovan
{
namespace
{

bool IsStock(const demsa::vxMachineItemNode& node)
{
    // An object can be without a node, and its handle is invalid then.
    return node.IsValidHandle() && node.GetNodeType() == demsa::NodeType::Stock;
}

} // namespace

vxDemsaKinematicTreeAdapter::Shape vxDemsaKinematicTreeAdapter::GetShape(const Object& object)
{
    // Gathers what calls for a new node when it changes. Axis values and places are left out,
    // since Synchronize can set them on the node there is. The questions don't exclude each other:
    // a rotational axis fills in both direction and centre.
    Shape shape;
    shape.units = object.GetUnits();
    if (const auto* const geometry = dynamic_cast<const mkdPolygonalGeometry*>(&object))
        shape.mesh = geometry->GetMesh();
    if (const auto* const holder = dynamic_cast<const mkdHeldTool*>(&object))
    {
        shape.tool = holder->GetTool();
        shape.isExcluded = holder->IsExcluded();
        shape.usesPartMeshes = holder->GetUsePartMeshes();
    }
    if (const auto* const axis = dynamic_cast<const mkdAxis*>(&object))
        shape.direction = axis->GetDirection();
    if (const auto* const axis = dynamic_cast<const mkdRotationalAxis*>(&object))
        shape.centre = axis->GetRotationCenter();
    return shape;
}

void vxDemsaKinematicTreeAdapter::Synchronize()
{
    for (Mirrored& mirrored : m_objects)
    {
        const Object& object = *mirrored.object;
        // Comes first, as it may replace the node that the lines below write to.
        if (GetShape(object) != mirrored.shape)
            UpdateObject(mirrored);
        // FindKinematicObject throws when the names differ, so a renamed object must pass its name
        // on.
        if (mirrored.node.GetName() != object.GetName())
            mirrored.node.SetName(object.GetName());
        if (const auto* const transform = dynamic_cast<const mkdCoordinateTransform*>(&object))
        {
            const auto* const axis = dynamic_cast<const mkdAxis*>(transform);
            // The node is given a float, so floats are compared. As a double, 0.1 would differ
            // from its float and be set anew each time.
            if (axis != nullptr && demsa::vxAxisNode(mirrored.node).GetValue() != static_cast<float>(axis->GetValue()))
                demsa::vxAxisNode(mirrored.node).SetValue(static_cast<float>(axis->GetValue()));
            mirrored.node.SetLocalMatrix(transform->GetCurrentMatrix()); // axes may have been given one, too
        }
        else if (object.GetType() != mkdObjectType::HeldTool && mirrored.node.IsValidHandle())
            m_converter.SetLook(mirrored.node, dynamic_cast<const mkdGeometry&>(object).GetAppearance());
        mirrored.node.StandAt(object.GetTransform()); // wires are turned, and some parts have a place of their own
    }
    // Once for all objects, after the last change.
    m_engine.RefreshVisualization();
}

vxDemsaKinematicTreeAdapter::Mirrored* vxDemsaKinematicTreeAdapter::Find(const Object* object)
{
    // The result points into the vector and holds only until an entry comes or goes. A parent that
    // is null or unknown gives null, which ends the climb in AttachToParent.
    const auto found = std::ranges::find(m_objects, object, &Mirrored::object);
    return found != m_objects.end() ? &*found : nullptr;
}

vxDemsaKinematicTreeAdapter::Node vxDemsaKinematicTreeAdapter::GetNode(const Object& object) const
{
    const auto found = std::ranges::find(m_objects, &object, &Mirrored::object);
    // An unknown object gets an empty node, so callers have to check the handle.
    return found != m_objects.end() ? found->node : Node();
}

const vxDemsaKinematicTreeAdapter::Object& vxDemsaKinematicTreeAdapter::FindKinematicObject(const Node& node) const
{
    if (!node.IsValidHandle())
        throw misc::vxException(
            0, u"Could not find kinematic node for invalid handle. ID=" + misc::ToString(node.GetId()));
    const auto found = std::ranges::find(m_objects, node, &Mirrored::node);
    if (found == m_objects.end())
        throw misc::vxException(0,
                                u"Could not find kinematic node for \"" + node.GetName() + u"\" (ID=" +
                                    misc::ToString(node.GetId()) + u",Type=" + node.GetTypeName() + u")");
    // The names can differ when an object was renamed and Synchronize hasn't run since.
    if (found->object->GetName() != node.GetName())
        throw misc::vxException(
            0, u"Node mismatch: " + node.GetName() + u" (Demsa) vs. " + found->object->GetName() + u" rovan");
    return *found->object;
}

vxDemsaKinematicTreeAdapter::Node vxDemsaKinematicTreeAdapter::FindWireGuideNode(const Node& node)
{
    // An invalid node comes back as it is, which callers read as none found. Otherwise the search
    // goes down depth first and ends at the first guide.
    if (!node.IsValidHandle() || node.GetNodeType() == demsa::NodeType::WireGuide)
        return node;
    for (const Node& child : node.GetChildren())
        if (const Node found = FindWireGuideNode(child); found.IsValidHandle())
            return found;
    return {};
}

// Objects that come and go

void vxDemsaKinematicTreeAdapter::OnObjectAdded(Object* object, Object* parent)
{
    // The entry is stored before its node is made, because UpdateObject writes into it and
    // GuidesWire searches the stored objects.
    UpdateObject(m_objects.emplace_back(Mirrored{object, parent, {}, {}}));
    // The new object may be either half of a pair, so all heads are looked at again.
    PairWireGuides();
}

void vxDemsaKinematicTreeAdapter::OnObjectRemoved(Object* object)
{
    if (const Mirrored* const mirrored = Find(object))
    {
        // Of several removed stocks with one name, the last one counts.
        if (IsStock(mirrored->node))
            m_removedStocks.insert_or_assign(object->GetName(), mirrored->node);
        mirrored->node.RemoveNode();
        // Comes last: erasing moves the later entries up, and the pointer no longer means this
        // one.
        m_objects.erase(m_objects.begin() + (mirrored - m_objects.data()));
    }
}

void vxDemsaKinematicTreeAdapter::OnClear()
{
    m_objects.clear();
    ForgetCuts();
    m_engine.Clear();
}

/// Gives the object the node that it needs now. What the former one carries goes over to the new one.
void vxDemsaKinematicTreeAdapter::UpdateObject(Mirrored& mirrored)
{
    const Node former = mirrored.node;
    const misc::vxstring& name = mirrored.object->GetName();
    mirrored.shape = GetShape(*mirrored.object);
    mirrored.node = m_converter.Convert(*mirrored.object, former, GuidesWire(*mirrored.object));
    // The converter may give back the former node. It must stay then, with its children; going on
    // would remove the node in use.
    if (mirrored.node == former)
        return;
    if (const auto removed = m_removedStocks.find(name); removed != m_removedStocks.end() && IsStock(mirrored.node))
        demsa::vxStockNode(mirrored.node).TakeOverCuts(removed->second);
    // The new node must hang in the tree before it takes over the children. If it is invalid, they
    // go to the parent of the former node instead.
    AttachToParent(mirrored);
    for (const Node& carried : former.GetChildren())
        carried.SetParentNode(mirrored.node.IsValidHandle() ? mirrored.node : former.GetParentNode());
    // Only now, as the former node was still needed for its children and its parent.
    former.RemoveNode();
}

void vxDemsaKinematicTreeAdapter::UpdateAll()
{
    // Each object is tried on its own, so that one failure doesn't keep the others from their
    // update. The edit is ended before Finish is called.
    misc::Attempts attempts;
    m_engine.BeginTreeEdit();
    for (Mirrored& mirrored : m_objects)
        attempts.Try([&] { UpdateObject(mirrored); });
    attempts.Try([this] { m_engine.CommitTreeEdit(); });
    m_engine.EndTreeEdit();
    attempts.Finish();
}

void vxDemsaKinematicTreeAdapter::AttachToParent(const Mirrored& mirrored)
{
    // The root is made when the first object needs it.
    if (!m_engine.GetRootNode().IsValidHandle())
        m_engine.SetRootNode(m_engine.GetNodeFactory().CreateRootNode());
    const Mirrored* carrier = Find(mirrored.parent);
    // Carriers without a node are passed over. If A carries B and B carries C, and B has no node,
    // then C hangs on A; with no such ancestor it hangs on the root.
    while (carrier != nullptr && !carrier->node.IsValidHandle())
        carrier = Find(carrier->parent);
    const Node parent = carrier != nullptr ? carrier->node : m_engine.GetRootNode();
    // A wire belongs under a guide, if there is one at the parent or below it.
    const Node guide = mirrored.node.IsValidHandle() && mirrored.node.GetNodeType() == demsa::NodeType::WireTool
                           ? FindWireGuideNode(parent)
                           : Node();
    mirrored.node.SetParentNode(guide.IsValidHandle() ? guide : parent);
    mirrored.node.StandAt(mirrored.object->GetTransform());
}

// Wires

bool vxDemsaKinematicTreeAdapter::GuidesWire(const Object& object) const
{
    // Whether an object guides a wire is said by another one, the head that names it. The answer
    // can therefore change without any change to the object itself.
    return std::ranges::any_of(m_objects,
                               [&](const Mirrored& other)
                               {
                                   const auto* const head = dynamic_cast<const mkdWireEDMHead*>(other.object);
                                   return head != nullptr && head->GetAssociatedHeadName() == object.GetName();
                               });
}

/// Whichever of two guides came first.
void vxDemsaKinematicTreeAdapter::PairWireGuides()
{
    for (const Mirrored& first : m_objects)
        if (const auto* const head = dynamic_cast<const mkdWireEDMHead*>(first.object))
        {
            const auto second = std::ranges::find(m_objects,
                                                  head->GetAssociatedHeadName(),
                                                  [](const Mirrored& other) { return other.object->GetName(); });
            // The partner hasn't been added yet. Its own OnObjectAdded brings the pair together.
            if (second == m_objects.end())
                continue;
            // It came before the head that names it and was taken for plain geometry. GuidesWire
            // now says yes, so a new conversion can make it a guide.
            if (second->node.GetNodeType() == demsa::NodeType::MachineGeometry)
                UpdateObject(*second);
            // An object that still isn't a guide can't be a partner.
            if (second->node.GetNodeType() != demsa::NodeType::WireGuide)
                continue;
            // Each must know the other, so both directions are set.
            demsa::vxWireGuideNode(first.node).SetPartner(second->node);
            demsa::vxWireGuideNode(second->node).SetPartner(first.node);
        }
}

// Settings

void vxDemsaKinematicTreeAdapter::SetCuttingDisabled(bool isDisabled)
{
    // The exchange stores the setting and tells whether it is new; the costly pass over all
    // objects is spared when it isn't.
    if (std::exchange(m_converter.isCuttingDisabled, isDisabled) != isDisabled)
        UpdateAll();
}

void vxDemsaKinematicTreeAdapter::SetToolComponentCollisionDetection(bool isOn)
{
    if (std::exchange(m_converter.tellsOfToolParts, isOn) != isOn)
        UpdateAll();
}

void vxDemsaKinematicTreeAdapter::SetEdgesDisplay(bool areShown, float size)
{
    // There is no comparison with the former values here, so each call updates all objects.
    m_converter.showsEdges = areShown;
    m_converter.edgeSize = size;
    UpdateAll();
}

} // namespace rovan
