#pragma once

#include <rovan/machine/model/mkdKinematicObject.h>

#include <misc/memory/vxTree.h>

#include <cstdint>
#include <vector>

namespace rovan
{

/// What carries what in a machine or in a magazine.
///
/// In a listening tree, whatever an object hands on to its children reaches all that stand below it, and the tree
/// remembers what has moved. A tree that doesn't listen only holds its objects.
///
/// An object takes up its place when its parent next moves or is placed, not when it is added.
class ROVAN_API mkdKinematicTree
{
public:
    using Object = misc::vxAutoPointer<mkdKinematicObject>;
    using Node = misc::vxTreeNode<Object>;
    using Position = misc::vxTreeIterator<Object>;
    using Matrix = mkdKinematicObject::Matrix;

    explicit mkdKinematicTree(bool listens) : m_listens(listens) {}
    /// A copy would take the objects away from the tree that moves them: Clone makes a tree with objects of its own.
    mkdKinematicTree(const mkdKinematicTree&) = delete;
    mkdKinematicTree& operator=(const mkdKinematicTree&) = delete;
    ~mkdKinematicTree() { Clear(); }

    /// The node above all top-level objects.
    [[nodiscard]] const Node& GetRoot() const noexcept { return m_tree.GetRoot(); }

    /// Adds the object as the last child. A listening tree is from now on the one that places it.
    /// @param parent the root for a top-level object
    /// @throws misc::vxException "Accessing VX_NULL pointer" for no object
    Position AddObject(const Object& object, Position parent = {});

    /// Removes the object and all that stands below it.
    void RemoveObject(Position position);
    void Clear();

    /// Whether the object takes its places from this tree.
    [[nodiscard]] bool Places(const mkdKinematicObject& object) const noexcept { return object.m_tree == this; }

    /// The same tree with copies of the objects, in which nothing has moved yet.
    [[nodiscard]] misc::vxAutoPointer<mkdKinematicTree> Clone(bool light) const;

    /// Lets many axes and transforms change at the cost of one: while this object lives, they only take note of their
    /// new values; in the end everything is placed in one pass from the top.
    class ROVAN_API Posing
    {
    public:
        explicit Posing(mkdKinematicTree& tree);
        Posing(const Posing&) = delete;
        Posing& operator=(const Posing&) = delete;
        ~Posing();

    private:
        mkdKinematicTree& m_tree;
    };

    /// Whether the tree remembers from where objects have moved. It does at first.
    void SetTrackChanges(bool tracks) noexcept;

    /// Whether changes count as jumps: an object then seems to have been in its new place all along, so that nobody
    /// looks for a collision on the way.
    void SetRebaseChanges(bool rebases) noexcept;
    [[nodiscard]] bool IsRebasingChanges() const noexcept { return m_rebasesChanges; }

    void ForgetChanges() noexcept { ++m_trackedSince; }

    /// Calls the function with each object that was placed since the changes were last forgotten, from the top down,
    /// and with its transform before the first of them. The tree must not change meanwhile.
    template <class Function>
    void ForEachChange(Function function)
    {
        Arrange();
        for (const Slot& slot : m_order)
            if (slot.recorded == m_trackedSince)
                function(slot.node->GetValue(), slot.before);
    }

private:
    friend class mkdKinematicObject;

    /// A node in the order in which objects are placed: parents before their children, the root first.
    struct Slot
    {
        const Node* node = nullptr;
        mkdKinematicObject* object = nullptr;   ///< null for the root
        const Matrix* childTransform = nullptr; ///< what the object hands on; null when it carries nothing
        std::uint32_t parent = 0;               ///< its index in the order
        std::uint64_t changed = 0;              ///< the pass that has to work out what the object hands on
        std::uint64_t moved = 0;                ///< the pass that has to place the children
        std::uint64_t recorded = 0;             ///< the tracking to which `before` belongs
        Matrix before;
    };

    void PlaceObject(mkdKinematicObject& object, const Matrix& placement);
    void PlaceChildren(mkdKinematicObject& object);
    void PlaceBelow(std::uint32_t top) noexcept;
    void Refresh(Slot& slot) noexcept;
    void Place(Slot& slot, const Matrix& placement) noexcept;

    void FinishPass() noexcept;
    void Leave(mkdKinematicObject& object) noexcept;
    void OnEdited();
    void Arrange();

    misc::vxTree<Object> m_tree;
    std::vector<Slot> m_order; ///< of no use before Arrange after an edit
    bool m_isArranged = false;
    bool m_listens;
    bool m_tracksChanges = true;
    bool m_rebasesChanges = false;
    unsigned m_posings = 0; ///< how many are alive
    std::uint64_t m_pass = 1;
    std::uint64_t m_trackedSince = 1;
};

} // namespace rovan
