/*
 * Joins a running simulation of a sample machine with the tree that edits it, so that tests can
 * change the machine by records and watch the simulation at the same time. Records go in through
 * the tree and come back as copies by Read and GetChildren.
 */
#pragma once

#include <rovan/machine/editing/vxRovanMDef.h>

#include <tests/rovan/machine/v2xml/MachineFolder.h>
#include <tests/rovan/shell/Simulation.h>

namespace tests
{

/// A simulation whose machine is edited.
struct EditedTree
{
    using Node = vxRovanMDefNode;

    explicit EditedTree(const std::string& sampleMachine, const vxRovanStartUpParams& params = WithoutChecks())
        : simulation(sampleMachine, params)
    {
    }

    void Load(const misc::vxstring& path)
    {
        vxIMachineStream stream(path);
        vxRovanProcLoadMachineDefinition loading(stream);
        simulation.shell.LoadMachineDefinition(loading);
    }

    [[nodiscard]] Node Read(const misc::vxstring& name, Node::NodeType type = Node::Geometry,
                            const misc::vxstring& ownerName = {})
    {
        // Name, type and owner are the key, and the tree fills in the rest. The type matters for a
        // tool, whose parts share its name.
        Node node;
        node.Name = name;
        node.Type = type;
        node.OwnerName = ownerName;
        tree.GetNodeData(node);
        return node;
    }

    [[nodiscard]] std::vector<Node> GetChildren(const Node& node)
    {
        std::vector<Node*> children;
        tree.GetChildren(node, children);
        std::vector<Node> copies;
        for (Node* const child : children)
        {
            copies.push_back(*child);
            // The tree hands out records that the caller has to free, so each is copied first.
            Node::Free(child);
        }
        return copies;
    }

    [[nodiscard]] rovan::vxRovanMachDef& GetMachine() { return *tree.GetCoreMachDef(true); }

    // Must stay above the tree, which is initialised with an address taken from this simulation.
    Simulation simulation;
    vxRovanMDef tree{&simulation.shell.GetEditedSimulation()};
};

/// A new record.
inline vxRovanMDefNode MakeNode(vxRovanMDefNode::NodeType type, const misc::vxstring& name)
{
    vxRovanMDefNode node;
    node.Type = type;
    node.Name = name;
    return node;
}

} // namespace tests
