#pragma once

#include <compare>
#include <iterator>
#include <list>
#include <memory>
#include <utility>

namespace misc
{

/// A value with its place in a tree.
template <class T>
class vxTreeNode
{
public:
    vxTreeNode() = default;
    vxTreeNode(T value, vxTreeNode& parent) : m_value(std::move(value)), m_parent(&parent) {}
    vxTreeNode(const vxTreeNode&) = delete;
    vxTreeNode& operator=(const vxTreeNode&) = delete;
    ~vxTreeNode() { Clear(); }

    [[nodiscard]] const T& GetValue() const noexcept { return m_value; }

    /// Null only for the root, which stands above the top-level nodes and has an empty value.
    [[nodiscard]] vxTreeNode* GetParent() const noexcept { return m_parent; }

    /// The children have the order in which they were added.
    [[nodiscard]] const std::list<std::unique_ptr<vxTreeNode>>& GetChildren() const noexcept { return m_children; }

    /// The next node below `top`, on a way on which parents come before their children; null after the last.
    [[nodiscard]] vxTreeNode* GetNext(const vxTreeNode& top) const noexcept
    {
        if (!m_children.empty())
            return m_children.front().get();
        for (const vxTreeNode* node = this; node != &top; node = node->m_parent)
            if (const auto next = std::next(node->m_position); next != node->m_parent->m_children.end())
                return next->get();
        return nullptr;
    }

private:
    template <class>
    friend class vxTree;

    /// Removes all that is below, children before their parents. No recursion: a tree may be deeper than the stack.
    void Clear() noexcept
    {
        vxTreeNode* node = this;
        while (node != this || !m_children.empty())
        {
            while (!node->m_children.empty())
                node = node->m_children.front().get();
            node = node->m_parent;
            node->m_children.pop_front();
        }
    }

    T m_value{};
    vxTreeNode* m_parent = nullptr;
    std::list<std::unique_ptr<vxTreeNode>> m_children;
    typename std::list<std::unique_ptr<vxTreeNode>>::iterator m_position; ///< among the parent's children
};

/// Designates a node of a tree, as long as that exists, or its root. Ordered by address.
template <class T>
class vxTreeIterator
{
public:
    /// The root.
    vxTreeIterator() = default;
    explicit vxTreeIterator(vxTreeNode<T>& node) noexcept : m_node(node.GetParent() != nullptr ? &node : nullptr) {}

    [[nodiscard]] bool IsRoot() const noexcept { return m_node == nullptr; }

    /// The node mustn't be the root.
    vxTreeNode<T>& operator*() const noexcept { return *m_node; }
    vxTreeNode<T>* operator->() const noexcept { return m_node; }

    friend auto operator<=>(const vxTreeIterator&, const vxTreeIterator&) = default;

private:
    vxTreeNode<T>* m_node = nullptr;
};

/// Values that stand above, below and beside one another.
template <class T>
class vxTree
{
public:
    [[nodiscard]] const vxTreeNode<T>& GetRoot() const noexcept { return m_root; }

    /// Adds a last child. Below the root it is a top-level node.
    vxTreeIterator<T> AddChild(T value, vxTreeIterator<T> parent = {})
    {
        vxTreeNode<T>& above = parent.IsRoot() ? m_root : *parent;
        above.m_children.push_back(std::make_unique<vxTreeNode<T>>(std::move(value), above));
        vxTreeNode<T>& node = *above.m_children.back();
        node.m_position = std::prev(above.m_children.end());
        return vxTreeIterator<T>(node);
    }

    /// Removes the node and all that is below it.
    void Erase(vxTreeIterator<T> position) noexcept { position->m_parent->m_children.erase(position->m_position); }

    void Clear() noexcept { m_root.Clear(); }

private:
    vxTreeNode<T> m_root;
};

} // namespace misc
