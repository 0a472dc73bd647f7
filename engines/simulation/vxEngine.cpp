#include <engines/simulation/vxEngine.h>

#include <algorithm>

namespace demsa
{

/// Gathers what a check finds.
class vxEngine::Listener final : public vxRovCollisionCheckerNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& /*depthLevel*/) override
    {
        report.push_back(event);
    }

    vxCollisionReport report;
};

vxEngine::vxEngine(bool withComponentDetails)
    : m_checker(0, {}, false, true, 0, withComponentDetails, {}), m_listener(misc::MakeAutoPointer<Listener>())
{
    m_checker.RegisterNotificationHandler(m_listener, true);
}

vxEngine::Node vxEngine::AddNode(const Node& carrier)
{
    m_hasOtherNodes = true;
    return m_nodes.emplace_back(std::make_shared<vxMachineItemNode>(carrier));
}

void vxEngine::RemoveNode(const Node& node)
{
    m_hasOtherNodes = true;
    std::erase(m_nodes, node);
}

void vxEngine::Clear() noexcept
{
    m_hasOtherNodes = true;
    m_nodes.clear();
}

vxEngine::Node vxEngine::FindNodeByName(const misc::vxstring& name) const
{
    const auto found = std::ranges::find_if(m_nodes, [&](const Node& node) { return node->name == name; });
    return found != m_nodes.end() ? *found : nullptr;
}

void vxEngine::ForgetShapes()
{
    m_checker.Reset();
    m_checked.clear();
    m_pairs.clear();
}

void vxEngine::PlaceNodes()
{
    for (const Node& node : m_nodes)
        node->UpdateGlobalMatrix();
}

vxCollisionReport vxEngine::CheckCollisions(const std::vector<NamePair>& pairs, double tolerance)
{
    if (tolerance != m_checker.GetCollisionDetectionTolerance())
        m_checker.SetCollisionDetectionTolerance(tolerance, {});
    const auto isRenamed = [](const auto& checked) { return checked.first != checked.second.node->name; };
    if (m_hasOtherNodes || pairs != m_pairs || std::ranges::any_of(m_checked, isRenamed))
        TakePairs(pairs);
    for (auto& [name, part] : m_checked)
    {
        TakeShape(name, part);
        m_checker.ObjectChanged(name, part.node->GetGlobalMatrix());
    }
    m_listener->report.clear();
    m_checker.CheckCollision(false);
    return std::move(m_listener->report);
}

/// Keeps the shapes that are there, for they take their time.
void vxEngine::TakePairs(const std::vector<NamePair>& pairs)
{
    std::map<misc::vxstring, Checked> checked;
    const auto take = [&](const misc::vxstring& name)
    {
        if (checked.contains(name))
            return true;
        Node node = FindNodeByName(name);
        if (node == nullptr)
            return false;
        const auto before = m_checked.find(name);
        checked[name] = {std::move(node), before != m_checked.end() ? before->second.shape : std::nullopt};
        return true;
    };
    std::vector<NamePair> known;
    std::ranges::copy_if(
        pairs, std::back_inserter(known), [&](const NamePair& pair) { return take(pair.first) && take(pair.second); });

    for (const auto& [name, part] : m_checked)
        if (checked.contains(name))
            m_checker.RemoveCollisionPairsInvolvingGivenObject(name);
        else
            m_checker.RemoveObject(name);
    for (const auto& [first, second] : known)
        m_checker.AddCollisionPair(first, second);
    m_checked = std::move(checked);
    m_pairs = pairs;
    m_hasOtherNodes = false;
}

void vxEngine::TakeShape(const misc::vxstring& name, Checked& part)
{
    const vxMachineItemNode::Kind& kind = part.node->kind;
    if (part.shape == kind)
        return;
    part.shape.reset(); // should the checker raise
    const auto* const tool = std::get_if<vxToolNode>(&kind);
    const auto* const geometry = std::get_if<vxMachineGeometryNode>(&kind);
    if (tool == nullptr)
        m_checker.AddObject(name, geometry != nullptr ? geometry->mesh : Mesh());
    else if (tool->partMeshes.empty())
        m_checker.AddObject(name, tool->tool, tool->meshTolerance);
    else
        m_checker.AddObject(name, tool->partMeshes);
    part.shape = kind;
}

} // namespace demsa
