// Puts a clamp beside the workpiece of a machine, has the spindle keep clear of it, and saves the machine under another
// name.

#include <rovan/host/vxRovanFacade.h>
#include <rovan/machine/editing/vxRovanMDef.h>

#include <cstdio>

using Node = vxRovanMDefNode;

void AddClamp(vxRovanMDef& machine, const char* meshFile)
{
    Node place;
    place.Name = "workpiece_transform";
    machine.GetNodeData(place);

    Node clamp;
    clamp.Type = Node::Fixture;
    clamp.Name = "clamp";
    clamp.FileName = meshFile;
    clamp.Color = 0x0000FF; // red
    machine.AddNode(place, clamp);

    Node check;
    check.Type = Node::CollisionCheck;
    check.Name = "spindle and clamp";
    check.CollisionGroup1 = {"spindle", "tool"};
    check.CollisionGroup2 = {"clamp"};
    machine.AddNode(Node(), check); // a new record stands for the whole machine
}

/// Each part below what carries it.
void Print(vxRovanMDef& machine, const Node& node, int depth)
{
    std::vector<Node*> children;
    machine.GetChildren(node, children);
    for (Node* const child : children)
    {
        std::printf("%*s%s\n", 2 * depth, "", child->Name.ToAscii().c_str());
        Print(machine, *child, depth + 1);
        Node::Free(child);
    }
}

int main(int argc, char** argv)
try
{
    if (argc != 4)
    {
        std::fprintf(stderr, "usage: edit machine.xml clamp.stl edited.xml\n");
        return 1;
    }
    vxRovanFacade& simulation = *vxRovanFacade::Create(0, vxRovanStartUpParams(), 0);
    simulation.LoadMachineDefinition(argv[1], nullptr);
    simulation.EditMachineDefinition(true);
    AddClamp(*simulation.GetMDef(), argv[2]);
    simulation.EditMachineDefinition(false);
    simulation.SaveMachineDefinition(argv[3]);
    Print(*simulation.GetMDef(), Node(), 0);
    vxRovanFacade::Destroy();
    return 0;
}
catch (const misc::vxException& error)
{
    std::fprintf(stderr, "edit: %s\n", error.GetMessageWithHistory().ToAscii().c_str());
    return 1;
}
