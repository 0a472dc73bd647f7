/*
 * Lets handles read and change nodes without an error when the node is gone. Reading falls back to
 * a shared placeholder, and Change then does nothing. Parents hold their children by shared
 * pointers, while children know their parent by a plain one, so both links have to change
 * together. A new parent or motion places the node again at once.
 */
#include <engines/simulation/vxMachineItemNode.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxException.h>

#include <platform/lasting.h>

#include <algorithm>

namespace demsa
{
namespace
{

// One placeholder serves all invalid handles, so it must stay as it was made; Read gives it out as
// const.
struct Nowhere : Node
{
    Nowhere() : Node(vxMachineItemNode::NoId, NodeType::Transformation) {}
};

} // namespace

const Node& vxMachineItemNode::Read() const
{
    return IsValidHandle() ? *m_node : platform::GetLasting<Nowhere>();
}

void vxMachineItemNode::AttachHandle(std::shared_ptr<Node> node)
{
    m_node = std::move(node);
    m_id = m_node != nullptr ? m_node->id : NoId;
}

const vxMachineItemNode& vxMachineItemNode::Cast(const vxMachineItemNode& node, std::initializer_list<NodeType> types,
                                                 const char16_t* className)
{
    // Invalid handles pass whatever the kind, so the result of a failed search can be turned into
    // any handle class without an exception.
    if (node.IsValidHandle() && std::ranges::find(types, node.GetNodeType()) == types.end())
        throw misc::vxException(0, u"Cannot cast node " + node.ToString() + u" to " + className);
    return node;
}

misc::vxstring vxMachineItemNode::GetTypeName() const
{
    switch (GetNodeType())
    {
    case NodeType::RotationAxis:
        return u"RotationAxis";
    case NodeType::TranslationAxis:
        return u"TranslationAxis";
    case NodeType::Root:
        return u"Root";
    case NodeType::MachineGeometry:
        return u"MachineGeometry";
    case NodeType::Stock:
        return u"Stock";
    case NodeType::Tool:
        return u"Tool";
    case NodeType::WireGuide:
        return u"WireGuide";
    case NodeType::WireTool:
        return u"WireTool";
    // Invalid handles end here too, since the placeholder has this type.
    default:
        return u"Transformation";
    }
}

misc::vxstring vxMachineItemNode::ToString() const
{
    return u"\"" + GetName() + u"\" (ID=" + misc::ToString(GetId()) + u",Type=" + GetTypeName() + u")";
}

void vxMachineItemNode::SetName(const misc::vxstring& name) const
{
    Change([&](Node& node) { node.name = name; });
}

vxMachineItemNode vxMachineItemNode::GetParentNode() const
{
    Node* const parent = Read().parent;
    return parent != nullptr ? vxMachineItemNode(parent->shared_from_this()) : vxMachineItemNode();
}

void vxMachineItemNode::SetParentNode(const vxMachineItemNode& parent) const
{
    if (!parent.IsValidHandle())
        return;
    Change(
        [&](Node& node)
        {
            // The old parent lets go first, or two would carry the node. This handle keeps it
            // alive in between.
            if (node.parent != nullptr)
                std::erase(node.parent->children, m_node);
            node.parent = parent.m_node.get();
            node.parent->children.push_back(m_node);
            node.Place();
        });
}

std::vector<vxMachineItemNode> vxMachineItemNode::GetChildren() const
{
    std::vector<vxMachineItemNode> children;
    for (const auto& child : Read().children)
        children.emplace_back(child);
    return children;
}

void vxMachineItemNode::RemoveNode() const
{
    Change(
        [this](Node& node)
        {
            // Keeps the node alive while the parent drops its own reference.
            const std::shared_ptr<Node> kept = m_node;
            // What it carries stays linked below it and is only marked, which is enough to make
            // those handles invalid.
            node.Visit([](Node& removed) { removed.isRemoved = true; });
            if (node.parent != nullptr)
                std::erase(std::exchange(node.parent, nullptr)->children, kept);
        });
}

bool vxMachineItemNode::IsAttachedToSimulator() const
{
    // From an invalid handle this starts at the placeholder, which isn't a root, so the answer is
    // false.
    const Node* top = &Read();
    while (top->parent != nullptr)
        top = top->parent;
    return top->type == NodeType::Root;
}

void vxMachineItemNode::StandAt(const Matrix& global) const
{
    Change([&](Node& node) { node.StandAt(global); });
}

void vxMachineItemNode::SetLocalMatrix(const Matrix& matrix) const
{
    Change(
        [&](Node& node)
        {
            // An unchanged matrix spares placing all that hangs below.
            if (node.motion == matrix)
                return;
            node.motion = matrix;
            node.Place();
        });
}

} // namespace demsa
