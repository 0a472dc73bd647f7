/*
 * Gives hosts one object through which they browse, edit and show a machine by means of records.
 * Reading goes through ReadNode; edits call the functions for applying, adding or removing and
 * then flush the graph, holding the simulation all the while. The simulation is shared and not
 * owned, whereas each instance has its own highlighter and its own listener for view changes.
 * Without a machine the lists of children and names simply stay as they were, but what goes
 * through GetMachine needs one.
 */
#include <rovan/machine/editing/vxRovanMDef.h>

#include <rovan/machine/editing/applynode.h>
#include <rovan/machine/editing/changetree.h>
#include <rovan/machine/editing/nodekinds.h>
#include <rovan/machine/editing/nodeobjects.h>
#include <rovan/machine/editing/readnode.h>
#include <rovan/machine/editing/visibility.h>
#include <rovan/machine/editing/vxRovanMDefNodeHighlighter.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/toolparts.h>

#include <algorithm>

using rovan::mkdObjectType;
using rovan::vxRovanMachDef;
using Node = vxRovanMDefNode;

namespace
{

void Append(std::vector<misc::vxstring>& names, const std::vector<misc::vxstring>& others)
{
    names.insert(names.end(), others.begin(), others.end());
}

/// Names of objects of the machine itself, and of what a job has mounted.
void AppendNames(const EditedSimulation& simulation, rovan::mkdObjectTypes kinds, std::vector<misc::vxstring>& names)
{
    // Names are added behind those that the caller's list already holds; without a machine nothing
    // is added.
    if (const EditedSimulation::Definition machine = simulation.GetEditedMachine())
        Append(names, rovan::vxRovanMachDefHelper::CollectNamesOfKind(machine->GetNameMap(), kinds));
}

} // namespace

// The simulation must not be null and has to outlive this object, which keeps only the pointer.
vxRovanMDef::vxRovanMDef(EditedSimulation* simulation)
    : m_simulation(simulation), m_highlighter(std::make_unique<vxRovanMDefNodeHighlighter>(*simulation))
{
    ListenToViews();
}

vxRovanMDef::vxRovanMDef(const vxRovanMDef& other)
    : m_simulation(other.m_simulation),
      m_highlighter(std::make_unique<vxRovanMDefNodeHighlighter>(*other.m_highlighter))
{
    // The copy needs a listener of its own, since the function in the other one is bound to the
    // other object.
    ListenToViews();
}

const vxRovanMDef& vxRovanMDef::operator=(const vxRovanMDef& other)
{
    if (this == &other)
        return *this;
    // The highlighter is replaced first: if making the copy throws, this object still has its old
    // highlighter and simulation.
    m_highlighter = std::make_unique<vxRovanMDefNodeHighlighter>(*other.m_highlighter);
    m_simulation = other.m_simulation;
    // The listener is made anew because it has to be registered with the simulation just taken
    // over.
    ListenToViews();
    return *this;
}

void vxRovanMDef::ListenToViews()
{
    m_onViewChange = std::make_shared<const std::function<void()>>(
        [this]
        {
            // Without highlights a change of view costs no flush of the graph.
            if (m_highlighter->HasHighlights())
                UnhighlightAll(true);
        });
    m_simulation->AddViewChangeListener(m_onViewChange);
}

vxRovanMDef::~vxRovanMDef() = default;

void vxRovanMDef::AddEventHandler(misc::vxAutoPointer<vxRovanMDefEvents> /*handler*/) {}

void vxRovanMDef::RemoveEventHandler(misc::vxAutoPointer<vxRovanMDefEvents> /*handler*/) {}

// The tree

void vxRovanMDef::GetChildren(const Node& node, std::vector<Node*>& children)
{
    // Children are added to the list, which isn't cleared. Each is a separate record from
    // Node::Alloc, and nothing here frees them.
    const EditedSimulation::Definition machine = m_simulation->GetEditedMachine();
    if (!machine || node.Type == Node::CollisionCheck)
        return;
    const auto add = [&](const misc::vxstring& name, Node::NodeType type, const misc::vxstring& ownerName = {})
    {
        Node child;
        child.Name = name;
        child.OwnerName = ownerName;
        child.Type = type;
        // Reading comes before the list grows, so an object that can't be read leaves no empty
        // entry behind. It also replaces the type Geometry by the real one.
        rovan::ReadNode(*m_simulation, child);
        children.push_back(nullptr); // so that nothing can fail once there is a record
        children.back() = Node::Alloc(child);
    };

    if (node.Type == Node::SubDefinitions)
    {
        for (const misc::vxstring& name : machine->GetMagazineNames())
            add(name, Node::SubDefinition);
        return;
    }
    if (node.Type == Node::SubDefinition)
    {
        // Only the top level of the magazine is listed. Its name goes along as the owner, so that
        // asking for the children of these records searches the same tree further down.
        for (const auto& child : machine->GetTree(node.Name).GetRoot().GetChildren())
            add(child->GetValue()->GetName(), Node::Geometry, node.Name);
        return;
    }
    const bool isRoot = node.Name.empty();
    // A name that isn't in the tree gives no children. The root has no name and is let through
    // without the test.
    if (isRoot || machine->ContainsObjectInTree(node.Name, node.OwnerName))
        for (const misc::vxstring& name : machine->GetChildNames(node.Name, node.OwnerName))
            add(name, Node::Geometry, node.OwnerName);
    if (node.Type != Node::Machine)
        return;
    for (const auto& [name, group] : machine->GetCollisionGroups())
        add(name, Node::CollisionCheck);
    // All magazines share one nameless record, which appears only if there are any.
    if (!machine->GetMagazineNames().empty())
        add({}, Node::SubDefinitions);
}

void vxRovanMDef::GetNodeData(Node& node)
{
    rovan::ReadNode(*m_simulation, node);
}

/// The name follows although the record is handed over as a constant one: hosts rely on that.
void vxRovanMDef::SetNodeData(const Node& node)
{
    const auto share = m_simulation->Hold();
    const bool isRenamed = rovan::ApplyNode(*m_simulation, node);
    // The record needs the new name before the lines below, because FindObject and the highlighter
    // are given the record and the old name no longer exists.
    if (isRenamed)
        const_cast<Node&>(node).Name = node.NewName;
    // The machine, collision checks and groups of magazines have no object whose colours could be
    // forgotten.
    if (rovan::GetObjectType(node.Type) || rovan::GetToolPart(node.Type))
    {
        constexpr misc::vxColor Green(0, 1, 0);
        m_highlighter->ForgetColors(rovan::FindObject(GetMachine(), node).object);
        if (isRenamed)
            m_highlighter->Highlight(node, true, Green);
    }
    // One flush at the end covers both the edit and the highlight.
    m_simulation->FlushGraphUpdates();
}

void vxRovanMDef::AddNode(const Node& parent, Node& node)
{
    const auto share = m_simulation->Hold();
    rovan::AddNode(*m_simulation, parent, node);
    // The new object is read back, so the record tells what was really made and not only what was
    // asked for.
    rovan::ReadNode(*m_simulation, node);
    m_simulation->FlushGraphUpdates();
}

void vxRovanMDef::RemoveNode(const Node& node)
{
    const auto share = m_simulation->Hold();
    // The highlight has to go while the object can still be found in the machine.
    m_highlighter->Unhighlight(node);
    rovan::RemoveNode(*m_simulation, node);
    m_simulation->FlushGraphUpdates();
}

bool vxRovanMDef::IsCanDelete(const Node& node)
{
    // This relies on the order of the enumerators: types that can be deleted have to stand between
    // these two, and no others may.
    return node.Type >= Node::TranslationalAxis && node.Type <= Node::TailStock;
}

// Names

void vxRovanMDef::GetFixtures(Names& names)
{
    AppendNames(*m_simulation, mkdObjectType::Fixture, names);
}

void vxRovanMDef::GetGeometries(Names& names)
{
    // Initial stocks are asked for along with the solid kinds, so both appear in one list.
    AppendNames(*m_simulation, rovan::vxRovanMachDefHelper::SolidKinds | mkdObjectType::InitialStock, names);
}

void vxRovanMDef::GetHeadAdapters(Names& names)
{
    AppendNames(*m_simulation, mkdObjectType::MountAdapter, names);
}

void vxRovanMDef::GetInitialStocks(Names& names)
{
    AppendNames(*m_simulation, mkdObjectType::InitialStock, names);
}

void vxRovanMDef::GetStocks(Names& names)
{
    AppendNames(*m_simulation, mkdObjectType::StockGeometry, names);
}

void vxRovanMDef::GetToolpath(Names& names)
{
    AppendNames(*m_simulation, mkdObjectType::ToolpathGeometry, names);
}

void vxRovanMDef::GetTools(Names& names)
{
    AppendNames(*m_simulation, mkdObjectType::HeldTool, names);
}

void vxRovanMDef::GetWireEDMHeads(Names& names)
{
    AppendNames(*m_simulation, mkdObjectType::WireEDMHead, names);
}

void vxRovanMDef::GetWorkpieces(Names& names)
{
    AppendNames(*m_simulation, mkdObjectType::WorkPiece, names);
}

void vxRovanMDef::GetCollisionDetection(Names& names)
{
    // Collision checks aren't objects, so their names come from the groups and not from the name
    // map.
    if (const EditedSimulation::Definition machine = m_simulation->GetEditedMachine())
        for (const auto& [name, group] : machine->GetCollisionGroups())
            names.push_back(name);
}

void vxRovanMDef::GetMachineHousing(Names& names)
{
    if (const EditedSimulation::Definition machine = m_simulation->GetEditedMachine())
        Append(names, rovan::vxRovanMachDefHelper::GetHousingNames(machine->GetNameMap()));
}

misc::vxAutoPointer<vxRovanMachDef> vxRovanMDef::GetCoreMachDef(bool isEdited)
{
    // Either pointer may be handed on as null, unlike in GetMachine, which needs a machine.
    return isEdited ? m_simulation->GetEditedMachine() : m_simulation->GetMachineWithoutJob();
}

mkdObjectType vxRovanMDef::GetObjectType(const misc::vxstring& name) const
{
    return rovan::vxRovanMachDefHelper::GetObjectTypeByName(GetMachine(), name);
}

rovan::ToolPartDisplays::Part vxRovanMDef::GetToolComponentType(const misc::vxstring& name) const
{
    // The name alone decides; no machine is needed for this.
    return rovan::vxRovanMachDefHelper::GetToolComponent(name);
}

vxRovanMachDef& vxRovanMDef::GetMachine() const
{
    // The reference is good only as long as the simulation keeps this machine, so it shouldn't be
    // stored.
    return *m_simulation->GetEditedMachine();
}

// Looks

void vxRovanMDef::SetVisibility(Node& node, bool isVisible)
{
    const auto share = m_simulation->Hold();
    // The record takes the new value even if the object turns out to be one that can't be shown.
    // ToggleVisibility goes by the record and so flips each time.
    node.Visible = isVisible;
    rovan::ApplyVisible(*m_simulation, node);
}

void vxRovanMDef::ToggleVisibility(Node& node)
{
    SetVisibility(node, !node.Visible);
}

void vxRovanMDef::SetTransparency(Node& node, bool isTransparent)
{
    const auto share = m_simulation->Hold();
    constexpr float Glass = 50; ///< for what was defined as opaque
    // Defined as 0 gives 50 percent, defined as 20 gives 20. A tool defined as 100 is hidden by
    // this.
    const float transparency = node.InitialTransparency == 0 ? Glass : node.InitialTransparency;
    // Switching off means 0, and so Opaque, also for what was defined as transparent;
    // ResetTransparency is the way back to the definition.
    node.Transparency = isTransparent ? transparency : 0;
    rovan::ApplyTransparency(*m_simulation, node);
}

void vxRovanMDef::ToggleTransparency(Node& node)
{
    // The record decides and not the simulation, so it should have been read recently.
    SetTransparency(node, node.Transparency <= 0);
}

void vxRovanMDef::ResetTransparency(Node& node)
{
    const auto share = m_simulation->Hold();
    rovan::ResetTransparency(*m_simulation, node);
}

bool vxRovanMDef::CheckIfMachineHousingIsPartiallyVisible()
{
    // The look is worked out anew with each call, so it follows changes made elsewhere.
    return rovan::GetHousingLook(*m_simulation).isPartiallyVisible;
}

bool vxRovanMDef::CheckIfMachineHousingIsCompletelyTransparent()
{
    return rovan::GetHousingLook(*m_simulation).isCompletelyTransparent;
}

void vxRovanMDef::Highlight(const Node& node, bool showsTriad, misc::vxColor color)
{
    m_highlighter->Highlight(node, showsTriad, color);
    m_simulation->FlushGraphUpdates();
}

void vxRovanMDef::Unhighlight(const Node& node, bool isShown)
{
    m_highlighter->Unhighlight(node);
    // Without the flush, a caller can remove several highlights and have the graph updated once
    // afterwards.
    if (isShown)
        m_simulation->FlushGraphUpdates();
}

void vxRovanMDef::UnhighlightAll(bool isShown)
{
    m_highlighter->UnhighlightAll();
    if (isShown)
        m_simulation->FlushGraphUpdates();
}
