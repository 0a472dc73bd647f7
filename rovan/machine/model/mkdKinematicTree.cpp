/*
 * Places the objects of a machine, parents before children. Arrange lays the tree out as a flat
 * list of slots, in which a branch is one unbroken run; PlaceBelow goes through it once and
 * compares marks with m_pass to see which parents have moved. Outside a posing, a new value or
 * placement works its way down at once. Within one, the children wait for the end of the outermost
 * posing, or for a change that calls FinishPass.
 */
#include <rovan/machine/model/mkdKinematicTree.h>

#include <rovan/machine/model/mkdCoordinateTransform.h>

#include <span>
#include <utility>

namespace rovan
{

mkdKinematicTree::Position mkdKinematicTree::AddObject(const Object& object, Position parent)
{
    mkdKinematicObject& added = *object;
    const Position position = m_tree.AddChild(object, parent);
    if (m_listens)
    {
        added.m_tree = this;
        added.m_place = 0; // when it comes back, where it once was is forgotten
    }
    OnEdited();
    return position;
}

void mkdKinematicTree::RemoveObject(Position position)
{
    // Waiting values are placed while the branch still belongs to this tree: after Leave, a pass
    // would skip its objects.
    FinishPass();
    for (const Node* node = &*position; node != nullptr; node = node->GetNext(*position))
        Leave(*node->GetValue());
    m_tree.Erase(position);
    OnEdited();
}

void mkdKinematicTree::Clear()
{
    FinishPass();
    const Node& root = m_tree.GetRoot();
    for (const Node* node = root.GetNext(root); node != nullptr; node = node->GetNext(root))
        Leave(*node->GetValue());
    m_tree.Clear();
    m_order.clear();
    OnEdited();
}

void mkdKinematicTree::SetTrackChanges(bool tracks) noexcept
{
    FinishPass();
    m_tracksChanges = tracks;
}

void mkdKinematicTree::SetRebaseChanges(bool rebases) noexcept
{
    FinishPass();
    m_rebasesChanges = rebases;
}

/// Amid a posing, all values given so far take effect before something changes that makes a difference to them.
void mkdKinematicTree::FinishPass() noexcept
{
    if (m_posings > 0)
        PlaceBelow(0);
}

void mkdKinematicTree::Leave(mkdKinematicObject& object) noexcept
{
    // An object that has since joined another listening tree stays with that one.
    if (object.m_tree == this)
        object.m_tree = nullptr;
}

misc::vxAutoPointer<mkdKinematicTree> mkdKinematicTree::Clone(bool light) const
{
    const auto clone = misc::MakeAutoPointer<mkdKinematicTree>(m_listens);
    clone->m_tracksChanges = m_tracksChanges;
    clone->m_rebasesChanges = m_rebasesChanges;

    // On the way through this tree, the copy of the last object leads to the copy of the next one's parent.
    const Node& root = m_tree.GetRoot();
    const Node* last = &root;
    Position copy;
    for (const Node* node = root.GetNext(root); node != nullptr; node = node->GetNext(root))
    {
        // Say A carries B, and C comes next, beside A: after B, two steps lead over A to the root,
        // in both trees, and the copy of C goes there. The first object needs no step, and the
        // empty position means the root.
        for (; last != node->GetParent(); last = last->GetParent())
            copy = Position(*copy->GetParent());
        copy = clone->AddObject(node->GetValue()->Clone(light), copy);
        last = node;
    }
    return clone;
}

void mkdKinematicTree::OnEdited()
{
    m_isArranged = false;
    if (m_posings > 0)
        Arrange(); // the end of the posing cannot: it must not fail
}

void mkdKinematicTree::Arrange()
{
    if (m_isArranged)
        return;

    std::vector<Slot> order;
    order.reserve(m_order.size() + 1);
    const Node& root = m_tree.GetRoot();
    order.emplace_back().node = &root;
    for (const Node* node = root.GetNext(root); node != nullptr; node = node->GetNext(root))
    {
        std::size_t parent = order.size() - 1;
        while (order[parent].node != node->GetParent())
            parent = order[parent].parent;

        mkdKinematicObject* const object = node->GetValue().Get();
        const auto* const transform = dynamic_cast<const mkdCoordinateTransform*>(object);
        // Known objects keep their marks and records. A new one has place 0, the root's slot,
        // whose object is null, and so starts afresh.
        const bool isKnown = object->m_place < m_order.size() && m_order[object->m_place].object == object;
        Slot& slot = order.emplace_back(isKnown ? m_order[object->m_place] : Slot());
        slot.node = node;
        slot.object = object;
        slot.childTransform = transform != nullptr ? &transform->GetChildTransform() : nullptr;
        slot.parent = static_cast<std::uint32_t>(parent);
    }

    // Places change only now: if the list fails to grow, the old ones still fit m_order.
    for (std::size_t place = 1; place < order.size(); ++place)
        if (order[place].object->m_tree == this)
            order[place].object->m_place = static_cast<std::uint32_t>(place);
    m_order = std::move(order);
    m_isArranged = true;
}

mkdKinematicTree::Posing::Posing(mkdKinematicTree& tree) : m_tree(tree)
{
    // Arranging may throw, so it comes before the count goes up, which only the destructor lowers.
    m_tree.Arrange();
    ++m_tree.m_posings;
}

mkdKinematicTree::Posing::~Posing()
{
    if (--m_tree.m_posings == 0)
        m_tree.PlaceBelow(0);
}

void mkdKinematicTree::PlaceObject(mkdKinematicObject& object, const Matrix& placement)
{
    Arrange();
    Place(m_order[object.m_place], placement);
    if (m_posings == 0)
        PlaceBelow(object.m_place);
}

void mkdKinematicTree::PlaceChildren(mkdKinematicObject& object)
{
    Arrange();
    Slot& slot = m_order[object.m_place];
    slot.changed = m_pass;
    if (m_posings > 0)
        return;
    Refresh(slot);
    PlaceBelow(object.m_place);
}

/// Has the object work out anew what it hands on, without moving it.
void mkdKinematicTree::Refresh(Slot& slot) noexcept
{
    slot.object->Place(slot.object->m_transform);
    slot.moved = m_pass;
}

inline void mkdKinematicTree::Place(Slot& slot, const Matrix& placement) noexcept
{
    mkdKinematicObject& object = *slot.object;
    if (m_tracksChanges && slot.recorded != m_trackedSince)
    {
        // Taken once for each value of m_trackedSince, before the object moves, so further moves
        // keep the oldest transform.
        slot.before = object.m_transform;
        slot.recorded = m_trackedSince;
    }
    if (object.m_isPlain)
        object.m_transform = placement;
    else
    {
        object.Place(placement);
        if (slot.childTransform != nullptr)
            slot.moved = m_pass;
    }
    if (m_rebasesChanges)
        slot.before = object.m_transform;
}

/// Places the children of all objects in this branch that have moved or changed, and so on down to the last.
void mkdKinematicTree::PlaceBelow(std::uint32_t top) noexcept
{
    const std::span order(m_order); // nothing below can edit the tree
    for (Slot& slot : order.subspan(top + 1))
    {
        // With root 0, A 1, B 2 under A and C 3 under the root, a pass below A looks at B and ends
        // at C, whose parent 0 lies before 1. With top 0, the whole list is run through.
        if (slot.parent < top)
            break;
        const Slot& parent = order[slot.parent];
        // Placing also works out what the object hands on, so a changed value of its own needs no
        // Refresh as well.
        if (parent.moved == m_pass && slot.object->m_tree == this)
            Place(slot, *parent.childTransform);
        else if (slot.changed == m_pass)
            Refresh(slot);
    }
    // Makes the marks of this pass stale at once, with no slot to reset.
    ++m_pass;
}

} // namespace rovan
