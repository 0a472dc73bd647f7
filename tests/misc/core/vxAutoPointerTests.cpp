/*
 * Checks a shared owning pointer: who deletes the object, when, and what the other owners see
 * meanwhile. Node counts its living objects, so each test can tell from Node::living whether a
 * deletion happened too early, too late or not at all. That counter is shared by the tests, which
 * compare it with absolute numbers, so each test has to end with no Node left.
 */
#include <misc/core/vxAutoPointer.h>

#include <misc/core/vxException.h>

#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

#include <atomic>
#include <functional>
#include <thread>
#include <vector>

namespace
{

using misc::vxAutoPointer;

struct Base
{
    virtual ~Base() = default;
};

/// Counts its living objects and can do something in its destructor.
struct Node : Base
{
    explicit Node(vxAutoPointer<Node> following = nullptr) : next(std::move(following)) { ++living; }
    // The body runs before the members are destroyed, so next still holds the rest of a list while
    // atEnd is called.
    ~Node() override
    {
        --living;
        if (atEnd)
            atEnd();
    }
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    // Atomic because the last test may destroy nodes in any of its threads.
    static inline std::atomic<int> living = 0;
    vxAutoPointer<Node> next;
    std::function<void()> atEnd;
};

auto RaisesNullAccess()
{
    return tests::Raises(0, u"Accessing VX_NULL pointer");
}

TEST(vxAutoPointer, RefusesAccessWhenEmpty)
{
    vxAutoPointer<Node> empty(static_cast<Node*>(nullptr));
    const vxAutoPointer<Node> copy = empty;
    EXPECT_TRUE(copy.IsNull() && copy == nullptr && copy.Get() == nullptr && !copy);
    EXPECT_THAT([&] { (void)copy->next; }, RaisesNullAccess());
    EXPECT_THAT([&] { (void)*copy; }, RaisesNullAccess());
    EXPECT_THAT([&] { (void)empty.Detach(); }, RaisesNullAccess());
}

TEST(vxAutoPointer, DeletesWithTheLastOwner)
{
    auto first = misc::MakeAutoPointer<Node>();
    vxAutoPointer<Base> second = first;
    // Moving takes over the share of first, so second and third are the two owners left.
    vxAutoPointer<const Node> third = std::move(first);
    EXPECT_TRUE(first.IsNull() && third.IsShared());
    second = nullptr;
    EXPECT_FALSE(third.IsShared());
    EXPECT_EQ(Node::living, 1);
    third = misc::MakeAutoPointer<Node>();
    EXPECT_EQ(Node::living, 1);
    // In a self-assignment the only owner must not delete the object before it has taken it again.
    third = *&third;
    EXPECT_EQ(Node::living, 1);
    third = nullptr;
    EXPECT_EQ(Node::living, 0);
}

TEST(vxAutoPointer, WalksAlongTheListThatItFrees)
{
    vxAutoPointer<Node> list;
    // Each new node holds the list so far, so the last one made becomes the head.
    for (int count = 0; count < 5; ++count)
        list = misc::MakeAutoPointer<Node>(list);
    for (int left = 5; left > 0; --left)
    {
        EXPECT_EQ(Node::living, left);
        // The source of this assignment lies inside the node that the assignment frees. The new
        // pointer has to be taken before the old node goes; next would otherwise be read from a
        // destroyed object.
        list = list->next;
    }
    EXPECT_TRUE(list.IsNull());
}

TEST(vxAutoPointer, IsEmptyInTheDestructorOfItsObject)
{
    vxAutoPointer<Node> pointer = misc::MakeAutoPointer<Node>();
    bool wasEmpty = false;
    // The lambda looks at the very pointer that is being cleared. That pointer has to be empty
    // before the deletion starts, or the copy would take a share in an object that is already
    // being destroyed.
    pointer->atEnd = [&]
    {
        const vxAutoPointer<Node> copy = pointer;
        wasEmpty = copy.IsNull();
    };
    pointer = nullptr;
    EXPECT_TRUE(wasEmpty);
}

TEST(vxAutoPointer, HandsTheObjectOver)
{
    auto pointer = misc::MakeAutoPointer<Node>();
    auto other = pointer;
    // From here on the unique_ptr owns the object. The other pointers still reach it, but dropping
    // the last of them must not delete it.
    const std::unique_ptr<Node> mine(pointer.Detach());
    pointer = nullptr;
    EXPECT_EQ(other.Get(), mine.get());
    EXPECT_TRUE(other->next.IsNull());
    other = nullptr;
    EXPECT_EQ(Node::living, 1);
}

TEST(vxAutoPointer, BorrowsWhatBelongsToSomeoneElse)
{
    // Lives on the stack, so a deletion by any of the pointers would be an error.
    Node mine;
    auto borrowed = misc::Borrow(&mine);
    const vxAutoPointer<Base> copy = borrowed;
    EXPECT_EQ(misc::DynamicPointerCast<Node>(copy).Get(), &mine);
    EXPECT_EQ(borrowed.Detach(), &mine);
    EXPECT_TRUE(copy.IsShared()) << "the owner holds it, too";
    borrowed = nullptr;
    EXPECT_EQ(Node::living, 1);
    EXPECT_TRUE(misc::Borrow(static_cast<Node*>(nullptr)).IsNull());
}

// Has no virtual destructor, so deleting a PlainHolder through a Plain pointer would not be valid.
// The Node in the holder shows whether the right destructor ran.
struct Plain
{
    int number = 7;
};
struct PlainHolder : Plain
{
    vxAutoPointer<Node> held = misc::MakeAutoPointer<Node>();
};
struct KnownElsewhere;

TEST(vxAutoPointer, DeletesWhatWasMadeWhateverItIsSeenAs)
{
    // The type is incomplete here; an empty pointer to it must still compile, including its
    // destructor.
    vxAutoPointer<KnownElsewhere> unknown;
    vxAutoPointer<const Plain> plain = misc::MakeAutoPointer<PlainHolder>();
    EXPECT_EQ(plain->number, 7);
    EXPECT_EQ(Node::living, 1);
    plain = nullptr;
    EXPECT_EQ(Node::living, 0) << "no virtual destructor needed";
}

TEST(vxAutoPointer, CastsToWhatTheObjectIs)
{
    vxAutoPointer<Base> base = misc::MakeAutoPointer<Node>();
    vxAutoPointer<Node> node = misc::DynamicPointerCast<Node>(base);
    EXPECT_EQ(node, base);
    // Frees no Node, because node shares the first object. The new Base is not counted, so the
    // number stays 1.
    base = misc::MakeAutoPointer<Base>();
    EXPECT_EQ(Node::living, 1);
    EXPECT_TRUE(misc::DynamicPointerCast<Node>(base).IsNull());
    EXPECT_TRUE(misc::DynamicPointerCast<Node>(vxAutoPointer<Base>()).IsNull());
}

TEST(vxAutoPointer, IsCopiedAndDroppedInManyThreads)
{
    constexpr int Threads = 8;
    auto pointer = misc::MakeAutoPointer<Node>(misc::MakeAutoPointer<Node>());
    std::vector<std::jthread> threads;
    for (int index = 0; index < Threads; ++index)
        threads.emplace_back(
            [own = pointer]() mutable
            {
                for (int round = 0; round < 20'000; ++round)
                {
                    // All threads raise and lower the counts of the same two nodes here, so an
                    // update that is not atomic would lose shares and delete too early or never.
                    const vxAutoPointer<Node> copy = own;
                    const vxAutoPointer<Base> next = copy->next;
                    own = copy;
                }
                own = nullptr;
            });
    pointer = nullptr; // the object now lives as long as the slowest thread
    // Destroying a jthread joins it, so the count is read only after each thread has dropped its
    // share.
    threads.clear();
    EXPECT_EQ(Node::living, 0);
}
} // namespace
