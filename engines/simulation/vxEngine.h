#pragma once

#include <engines/collision/vxRovCollisionChecker.h>
#include <engines/collision/vxRovObjectInterferenceEvent.h>
#include <engines/simulation/vxMachineItemNode.h>

#include <optional>

namespace demsa
{

using vxCollisionReport = std::vector<vxRovCollisionEvent>;

/// Works out where the parts of a machine stand, and looks which of them touch. It knows nothing but its nodes.
class vxEngine
{
public:
    using Node = std::shared_ptr<vxMachineItemNode>;
    using NamePair = vxRovCollisionChecker::NamePair;

    /// @param withComponentDetails reports each part of a tool by itself
    explicit vxEngine(bool withComponentDetails);

    /// @param carrier null for what stands on the ground
    Node AddNode(const Node& carrier);
    /// What it carries should have gone before, or stays where it is.
    void RemoveNode(const Node& node);
    void Clear() noexcept;
    /// Null for an unknown name.
    [[nodiscard]] Node FindNodeByName(const misc::vxstring& name) const;

    /// Has the next check take all shapes anew, for the machine has other units.
    void ForgetShapes();

    /// After changes of nodes.
    void PlaceNodes();

    /// Looks which of the pairs touch where the machine stands. Those with unknown names are left out.
    /// @param tolerance how deep parts may lie in each other
    [[nodiscard]] vxCollisionReport CheckCollisions(const std::vector<NamePair>& pairs, double tolerance);

private:
    class Listener;
    struct Checked
    {
        Node node;
        std::optional<vxMachineItemNode::Kind> shape; ///< that the checker has
    };

    void TakePairs(const std::vector<NamePair>& pairs);
    void TakeShape(const misc::vxstring& name, Checked& part);

    std::vector<Node> m_nodes;    ///< each after the one that carries it
    bool m_hasOtherNodes = false; ///< than when the pairs were taken
    vxRovCollisionChecker m_checker;
    misc::vxAutoPointer<Listener> m_listener;
    std::map<misc::vxstring, Checked> m_checked;
    std::vector<NamePair> m_pairs; ///< that the checker has
};

} // namespace demsa
