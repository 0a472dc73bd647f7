#pragma once

#include <engines/collision/vxRovCollisionChecker.h>
#include <engines/simulation/vxMachineItemNode.h>

namespace demsa
{

/// Works out where the parts of a machine stand, and looks which of them touch. It knows nothing but its nodes.
class vxEngine
{
public:
    using Handler = vxRovCollisionChecker::Handler;
    using NamePair = vxRovCollisionChecker::NamePair;

    /// @param withComponentDetails reports each part of a tool by itself
    vxEngine(const Handler& handler, bool withComponentDetails);

    /// The machine is what these say, and nothing else.
    /// @param nodes each after the one that carries it
    void SetNodes(const std::vector<vxMachineItemNode>& nodes);

    /// From the node's own coordinates to the machine's; no motion for an unknown name.
    [[nodiscard]] Matrix GetGlobalMatrix(const misc::vxstring& name) const;

    /// Tells the handler which of the pairs touch where the machine stands. Pairs with unknown names are left out.
    /// @param tolerance how deep parts may lie in each other
    void CheckCollisions(const std::vector<NamePair>& pairs, double tolerance);

private:
    struct Part
    {
        Matrix place;
        Matrix placeOfCarried;
        decltype(vxMachineItemNode::kind) kind;
    };

    void TakeShape(const misc::vxstring& name, const Part& part);

    std::map<misc::vxstring, Part> m_parts;
    std::map<misc::vxstring, std::variant<vxMachineGeometryNode, vxToolNode>> m_checkedShapes;
    vxRovCollisionChecker m_checker;
};

} // namespace demsa
