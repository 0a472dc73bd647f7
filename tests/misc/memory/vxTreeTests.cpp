/*
 * Checks a tree that is built through iterators: AddChild returns the place of the new node, which
 * serves as parent for further ones, and without a parent the node goes below the root. The tests
 * compare the structure as nested text, the order of destruction and the erasing of a very deep
 * branch.
 */
#include <misc/memory/vxTree.h>

#include <gmock/gmock.h>

#include <string>
#include <vector>

namespace
{

std::string Write(const misc::vxTreeNode<std::string>& node)
{
    std::string text = node.GetValue();
    for (const auto& child : node.GetChildren())
    {
        EXPECT_EQ(child->GetParent(), &node);
        text += "(" + Write(*child) + ")";
    }
    return text;
}

TEST(vxTree, KeepsChildrenInOrder)
{
    misc::vxTree<std::string> tree;
    const auto x = tree.AddChild("X");
    const auto y = tree.AddChild("Y");
    const auto table = tree.AddChild("table", x);
    tree.AddChild("stock", table);
    tree.AddChild("vice", x);
    EXPECT_EQ(Write(tree.GetRoot()), "(X(table(stock))(vice))(Y)");

    EXPECT_EQ(misc::vxTreeIterator(*x->GetChildren().front()), table);
    EXPECT_TRUE(misc::vxTreeIterator(*x->GetParent()).IsRoot());

    tree.Erase(table);
    tree.Erase(y);
    EXPECT_EQ(Write(tree.GetRoot()), "(X(vice))");
    tree.Clear();
    EXPECT_EQ(Write(tree.GetRoot()), "");
}

struct Recorder
{
    Recorder() = default;
    Recorder(int number, std::vector<int>& target) : id(number), destroyed(&target) {}
    // Takes the target away from the source, so that temporaries leave no entry and each id is
    // recorded once.
    Recorder(Recorder&& other) noexcept : id(other.id), destroyed(std::exchange(other.destroyed, nullptr)) {}
    ~Recorder()
    {
        if (destroyed != nullptr)
            destroyed->push_back(id);
    }
    int id = 0;
    std::vector<int>* destroyed = nullptr;
};

TEST(vxTree, DestroysChildrenFirst)
{
    std::vector<int> destroyed;
    {
        misc::vxTree<Recorder> tree;
        // 5 holds 2 and 4, which hold 1 and 3, and 6 stands beside 5. Children go before their
        // parent and siblings in order.
        const auto top = tree.AddChild({5, destroyed});
        tree.AddChild({1, destroyed}, tree.AddChild({2, destroyed}, top));
        tree.AddChild({3, destroyed}, tree.AddChild({4, destroyed}, top));
        tree.AddChild({6, destroyed});
    }
    EXPECT_THAT(destroyed, testing::ElementsAre(1, 2, 3, 4, 5, 6));
}

TEST(vxTree, MayBeDeeperThanTheStack)
{
    misc::vxTree<int> tree;
    const auto top = tree.AddChild(0);
    auto lowest = top;
    // Erasing this chain of a million nodes with one nested call per level would exhaust the
    // stack.
    for (int depth = 1; depth < 1'000'000; ++depth)
        lowest = tree.AddChild(depth, lowest);
    tree.Erase(top);
    EXPECT_TRUE(tree.GetRoot().GetChildren().empty());
}

} // namespace
