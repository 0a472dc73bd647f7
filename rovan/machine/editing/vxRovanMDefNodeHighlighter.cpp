/*
 * Colours geometries of the edited machine, marks axes, and undoes both. What stands out is kept
 * in a map of painted objects and a list of axes, and that list is also handed to the simulation.
 * Highlight, Unhighlight and UnhighlightAll first drop entries whose object has left the machine,
 * so that later steps don't work on stale ones. Old colours aren't stored: Restore asks the object
 * for the ones that it has by its definition.
 */
#include <rovan/machine/editing/vxRovanMDefNodeHighlighter.h>

#include <rovan/machine/editing/nodekinds.h>
#include <rovan/machine/editing/nodeobjects.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/query/walks.h>

#include <algorithm>
#include <set>

using rovan::mkdGeometry;
using rovan::mkdHeldTool;
using rovan::mkdObjectType;
using rovan::ToolPartDisplays;
using Node = vxRovanMDefNode;

namespace
{

// The appearance comes in as a copy, so whatever isn't set here, such as transparency, is carried
// over from the object.
mmedia::vxAppearance Highlighted(mmedia::vxAppearance appearance, const misc::vxColor& color, bool showsTriad)
{
    appearance.SetColor(color);
    appearance.SetSecondColor(color);
    appearance.SetShowAxisTriad(showsTriad);
    return appearance;
}

/// With the colours that the object has now, not with those of the moment when it began to stand out: it may have been
/// in a collision then, or the tool of another job.
mmedia::vxAppearance Plain(mmedia::vxAppearance appearance, const mmedia::vxAppearance& own)
{
    appearance.SetColor(own.GetColor());
    appearance.SetSecondColor(own.GetSecondColor());
    appearance.SetShowAxisTriad(false);
    return appearance;
}

/// The axes of tools have letters of their own.
void LetterTool(mkdHeldTool& tool)
{
    static constexpr char16_t Letters[] = u"UVW";
    const auto letter = [](mmedia::vxAppearance appearance)
    {
        appearance.SetAxisLetters(Letters);
        return appearance;
    };
    for (const ToolPartDisplays::Part part : ToolPartDisplays::AllParts)
        tool.GetPart(part).Set(letter(tool.GetPart(part).Get()));
    tool.SetAppearance(letter(tool.GetAppearance()));
}

bool CanBeHighlighted(Node::NodeType type)
{
    switch (type)
    {
    // These end before the lookup by type, so Highlight does nothing for them and Unhighlight
    // doesn't even search for the object.
    case Node::CoordinateTransform:
    case Node::MountAdapter:
    case Node::RevolvingSet:
        return false;
    default:
        return rovan::GetObjectType(type) || rovan::GetToolPart(type);
    }
}

using Names = std::vector<misc::vxstring>;

/// A mount adapter stands for what is mounted on it.
std::set<misc::vxstring> ExpandGroup(const rovan::vxRovanMachDef& machine, const Names& names)
{
    // The names themselves stay in the set, also those that the machine doesn't know. If A is a
    // mount adapter that carries T, the group {A} becomes {A, T}.
    std::set<misc::vxstring> expanded(names.begin(), names.end());
    for (const misc::vxstring& name : names)
        if (const auto entry = machine.GetNameMap().find(name);
            entry != machine.GetNameMap().end() && entry->second.type == mkdObjectType::MountAdapter)
            for (const auto& object : rovan::vxRovanMachDefHelper::CollectSubtree(*entry->second.position))
                expanded.insert(object->GetName());
    return expanded;
}

} // namespace

void vxRovanMDefNodeHighlighter::Highlight(const Node& node, bool showsTriad, const misc::vxColor& color)
{
    ForgetRemoved();
    if (!node.OwnerName.empty())
        return;
    if (node.Type == Node::CollisionCheck)
        return PaintCollisionCheck(node);
    const EditedSimulation::Definition machine = m_simulation->GetEditedMachine();
    const bool isAxis = node.Type == Node::TranslationalAxis || node.Type == Node::RotationalAxis;
    // An unknown axis has to end here, because FindObject below throws for a part that it can't
    // find.
    if (!CanBeHighlighted(node.Type) || (isAxis && !machine->ContainsObject(node.Name)))
        return;
    const Object object = rovan::FindObject(*machine, node).object;
    const auto axis = misc::DynamicPointerCast<rovan::mkdAxis>(object);
    // The class of the object decides, not the type in the record. An axis that is listed already
    // isn't added again, so highlighting it twice gives one mark.
    if (!axis)
        Paint(object, rovan::GetToolPart(node.Type), color, showsTriad);
    else if (std::ranges::find(*m_axes, axis) == m_axes->end())
    {
        m_axes->push_back(axis);
        m_simulation->AddAxisMarks(m_axes);
    }
}

/// @param onlyPart of a tool; empty for all of them
void vxRovanMDefNodeHighlighter::Paint(const Object& object, std::optional<ToolPartDisplays::Part> onlyPart,
                                       const misc::vxColor& color, bool showsTriad)
{
    auto* const geometry = dynamic_cast<mkdGeometry*>(object.Get());
    // Objects without a shape end here, which lets PaintCollisionCheck pass on whatever
    // ForEachObject visits.
    if (geometry == nullptr)
        return;
    if (geometry->GetType() == mkdObjectType::StockGeometry)
        m_simulation->HighlightVerificationObject(true, geometry->GetName());
    if (geometry->GetType() == mkdObjectType::ToolpathGeometry)
        m_simulation->SetNodeHighlightFlag(true);

    geometry->SetAppearance(geometry->GetAppearance()); // to which it returns, should it never have had one
    if (auto* const tool = dynamic_cast<mkdHeldTool*>(geometry))
    {
        LetterTool(*tool);
        // With onlyPart set to the holder, the holder alone gets the colour, though LetterTool has
        // put the letters on the other parts as well.
        for (const ToolPartDisplays::Part part : ToolPartDisplays::AllParts)
            if (!onlyPart || part == *onlyPart)
                tool->GetPart(part).Set(Highlighted(tool->GetPart(part).Get(), color, showsTriad));
    }
    else
        geometry->SetAppearance(Highlighted(geometry->GetAppearance(), color, showsTriad));
    // A part that is painted again keeps its one entry, and a single Restore is enough however
    // often its colour has changed.
    m_painted.try_emplace(object.Get(), object);
    m_simulation->UpdateObjectColours(object);
}

/// The groups stand out against the rest of the machine.
void vxRovanMDefNodeHighlighter::PaintCollisionCheck(const Node& node)
{
    constexpr misc::vxColor Grey(0.78F, 0.78F, 0.78F);
    constexpr misc::vxColor Blue(0, 0, 1);
    constexpr misc::vxColor Wine(0.53F, 0.12F, 0.25F);
    const EditedSimulation::Definition machine = m_simulation->GetEditedMachine();
    const std::set<misc::vxstring> first = ExpandGroup(*machine, node.CollisionGroup1);
    const std::set<misc::vxstring> second = ExpandGroup(*machine, node.CollisionGroup2);
    machine->ForEachObject(
        [&](const Object& object)
        {
            const misc::vxstring& name = object->GetName();
            // The second group is asked first, so a name in both groups becomes Wine. Grey objects
            // are entered in m_painted like the others, and UnhighlightAll gives them their
            // colours back, too.
            Paint(object, {}, second.contains(name) ? Wine : first.contains(name) ? Blue : Grey, false);
        });
}

void vxRovanMDefNodeHighlighter::Unhighlight(const Node& node)
{
    ForgetRemoved();
    if (!node.OwnerName.empty() || !CanBeHighlighted(node.Type))
        return;
    const Object object = rovan::FindObject(*m_simulation->GetEditedMachine(), node).object;
    // Compares addresses, so nothing is erased when the record means a geometry.
    std::erase_if(*m_axes, [&](const auto& axis) { return axis.Get() == object.Get(); });
    if (object->GetType() == mkdObjectType::StockGeometry)
        m_simulation->HighlightVerificationObject(false, object->GetName());
    if (object->GetType() == mkdObjectType::ToolpathGeometry)
        m_simulation->SetNodeHighlightFlag(false);
    // A part that wasn't painted isn't restored, and so keeps colours that it has for another
    // reason.
    if (m_painted.erase(object.Get()) > 0)
        Restore(object);
}

void vxRovanMDefNodeHighlighter::UnhighlightAll()
{
    ForgetRemoved();
    // Emptied in place, because copies of the highlighter share this list; a new list would leave
    // theirs filled.
    m_axes->clear();
    m_simulation->SetNodeHighlightFlag(false);
    // The member is emptied before the loop, which walks a map of its own. Calls to the simulation
    // therefore can't disturb the loop, and HasHighlights is already false while they run.
    for (const auto& [address, object] : std::exchange(m_painted, {}))
    {
        if (object->GetType() == mkdObjectType::StockGeometry)
            m_simulation->HighlightVerificationObject(false, object->GetName());
        Restore(object);
    }
}

void vxRovanMDefNodeHighlighter::Restore(const Object& object)
{
    // The cast to a reference would throw for anything but a geometry. It holds because Paint
    // fills m_painted only after the same cast has succeeded.
    auto& geometry = dynamic_cast<mkdGeometry&>(*object);
    // A tool has colours for each part, so these are restored one by one. The letters of its axes
    // stay; just the triad is turned off.
    if (auto* const tool = dynamic_cast<mkdHeldTool*>(&geometry))
        for (const ToolPartDisplays::Part part : ToolPartDisplays::AllParts)
            tool->GetPart(part).Set(Plain(tool->GetPart(part).Get(), tool->GetPart(part).GetInitial()));
    else
        geometry.SetAppearance(Plain(geometry.GetAppearance(), geometry.GetInitialAppearance()));
    m_simulation->UpdateOwnColours(object);
}

void vxRovanMDefNodeHighlighter::ForgetColors(const Object& object)
{
    // Erases the entry without Restore, which would overwrite the new colours. A stock still has
    // to lose its highlight in the verification.
    if (m_painted.erase(object.Get()) > 0 && object->GetType() == mkdObjectType::StockGeometry)
        m_simulation->HighlightVerificationObject(false, object->GetName());
}

/// What a job had mounted is still in its magazine.
void vxRovanMDefNodeHighlighter::ForgetRemoved()
{
    const EditedSimulation::Definition machine = m_simulation->GetEditedMachine();
    const auto isGone = [&](const auto& object)
    {
        // Asked first, so that the object is fetched only under a name that exists.
        if (!machine || !machine->ContainsObject(object->GetName()))
            return true;
        // The name alone isn't enough: when a tool T has been replaced by another one called T,
        // the address differs and the old entry goes.
        return machine->GetKinematicObject(object->GetName(), machine->FindOwnerName(object->GetName())).Get() !=
               object.Get();
    };
    std::erase_if(m_painted, [&](const auto& entry) { return isGone(entry.second); });
    std::erase_if(*m_axes, isGone);
}

std::vector<rovan::AxisArrow> vxRovanMDefNodeHighlighter::GetAxisArrows() const
{
    const EditedSimulation::Definition machine = m_simulation->GetEditedMachine();
    return machine ? rovan::GetAxisArrows(*machine, *m_axes) : std::vector<rovan::AxisArrow>();
}
