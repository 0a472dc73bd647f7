/*
 * Exercises a pool that serves nodes of one size from arenas of 256 KiB. The tests follow the
 * number of arenas through allocating and freeing, check that unused arenas go back to the system
 * except for a last one, and that sizes and addresses that don't fit are refused. Nodes are marked
 * with numbers to show that they don't overlap, first in shuffled order and then with threads that
 * free what others allocated.
 */
#include <misc/memory/vxMemoryPool.h>

#include <tests/support/Exceptions.h>

#include <algorithm>
#include <fstream>
#include <random>
#include <thread>
#include <tuple>
#include <vector>

namespace
{

constexpr std::size_t ArenaSize = 0x40000;

TEST(vxMemoryPool, ServesAscendingNodesAndKeepsOnlyTheLastEmptyArena)
{
    constexpr std::size_t nodeSize = 1000;
    vxMemoryPool pool(nodeSize);
    EXPECT_EQ(pool.GetArenaCount(), 0u);

    // 262144 / 1000 gives 262 nodes, which fill one arena, so the next node needs a second.
    std::vector<char*> nodes(ArenaSize / nodeSize);
    for (char*& node : nodes)
        node = static_cast<char*>(pool.Alloc(nodeSize));
    for (std::size_t index = 1; index < nodes.size(); ++index)
        ASSERT_EQ(nodes[index], nodes[index - 1] + nodeSize);
    EXPECT_EQ(pool.GetArenaCount(), 1u);

    void* const nodeOfSecondArena = pool.Alloc(nodeSize);
    EXPECT_EQ(pool.GetArenaCount(), 2u);
    for (char* node : nodes)
        pool.Free(node);
    // The first arena is empty and goes, as the second is still in use. Once that one is empty
    // too, it is kept and serves the same node again.
    EXPECT_EQ(pool.GetArenaCount(), 1u);
    pool.Free(nodeOfSecondArena);
    EXPECT_EQ(pool.GetArenaCount(), 1u);
    EXPECT_EQ(pool.Alloc(nodeSize), nodeOfSecondArena);
}

std::size_t CountPagesOfProcess()
{
    std::size_t count = 0;
    // The first number there is the size of the address space in pages. If the file can't be
    // opened, the count stays 0.
    std::ifstream("/proc/self/statm") >> count;
    return count;
}

/// Not only its content: a process may be limited in what it maps.
TEST(vxMemoryPool, GivesMemoryBackToTheSystem)
{
    // A node as large as an arena needs one to itself, so the loop takes 500 times 256 KiB, which
    // is 125 MiB.
    constexpr std::size_t nodeCount = 500;
    vxMemoryPool pool(ArenaSize);
    std::vector<void*> nodes(nodeCount);
    const std::size_t pagesBefore = CountPagesOfProcess();
    for (void*& node : nodes)
        node = pool.Alloc(ArenaSize);
    const std::size_t pagesInUse = CountPagesOfProcess() - pagesBefore;
    for (void* node : nodes)
        pool.Free(node);
    EXPECT_LT(CountPagesOfProcess() - pagesBefore, pagesInUse / 10);
}

TEST(vxMemoryPool, RefusesSizesThatDoNotFit)
{
    vxMemoryPool pool(40);
    EXPECT_THAT([&] { std::ignore = pool.Alloc(41); }, tests::Raises(0, u"Allocation request size too big"));
    EXPECT_NE(pool.Alloc(40), nullptr);

    EXPECT_NE(vxMemoryPool(ArenaSize).Alloc(1), nullptr);
    EXPECT_THAT([] { std::ignore = vxMemoryPool(ArenaSize + 1).Alloc(1); },
                tests::Raises(0, u"Failed to allocate memory"));
}

TEST(vxMemoryPool, TakesBackOnlyItsOwnNodes)
{
    constexpr std::size_t nodeSize = 64;
    vxMemoryPool pool(nodeSize);
    vxMemoryPool otherPool(nodeSize);
    char* const node = static_cast<char*>(pool.Alloc(nodeSize));
    int local = 0;

    // None of these is a node of this pool: a local variable, a node of another pool, an address
    // one arena further on and one a node before the first.
    for (void* foreign : {static_cast<void*>(&local),
                          otherPool.Alloc(nodeSize),
                          static_cast<void*>(node + ArenaSize),
                          static_cast<void*>(node - nodeSize)})
        EXPECT_THAT([&] { pool.Free(foreign); },
                    tests::Raises(0, u"vxMemoryPool::Free: Node not allocated by one of our arenas"));
    EXPECT_NO_THROW(pool.Free(nullptr));
    EXPECT_NO_THROW(pool.Free(node));

    // Drops even the last empty arena, so that the old address is a foreign one from now on.
    pool.Clear();
    EXPECT_EQ(pool.GetArenaCount(), 0u);
    EXPECT_THROW(pool.Free(node), misc::vxException);
}

/// Marks each node at both ends, whatever the order in which they come and go.
TEST(vxMemoryPool, KeepsNodesApart)
{
    struct Case
    {
        std::size_t nodeSize;
        std::size_t count;
    };
    for (const auto& [nodeSize, count] : {Case{8, 100'000}, Case{72, 100'000}, Case{ArenaSize, 500}})
    {
        vxMemoryPool pool(nodeSize);
        std::vector<std::size_t*> nodes(count);
        // Index of the last word in a node: 8 for 72 bytes, and 0 for 8 bytes, where both marks
        // share one word.
        const std::size_t last = nodeSize / sizeof(std::size_t) - 1;
        const auto allocateFrom = [&](std::size_t first)
        {
            for (std::size_t index = first; index < count; ++index)
            {
                nodes[index] = static_cast<std::size_t*>(pool.Alloc(nodeSize));
                nodes[index][0] = nodes[index][last] = index;
            }
        };
        const auto freeFrom = [&](std::size_t first)
        {
            for (std::size_t index = first; index < count; ++index)
                pool.Free(nodes[index]);
        };

        allocateFrom(0);
        // After the shuffle the marks still hold the old indices, so the two ends are compared
        // with each other before they get the new ones. Freeing the second half then gives nodes
        // back in mixed order.
        std::ranges::shuffle(nodes, std::mt19937(1));
        for (std::size_t index = 0; index < count; ++index)
        {
            ASSERT_EQ(nodes[index][0], nodes[index][last]);
            nodes[index][0] = nodes[index][last] = index;
        }
        freeFrom(count / 2);
        allocateFrom(count / 2);
        for (std::size_t index = 0; index < count; ++index)
            ASSERT_TRUE(nodes[index][0] == index && nodes[index][last] == index);
        freeFrom(0);
        EXPECT_EQ(pool.GetArenaCount(), 1u);
    }
}

TEST(vxMemoryPool, ServesThreadsThatFreeEachOthersNodes)
{
    constexpr std::size_t threadCount = 4;
    constexpr std::size_t nodesPerThread = 20'000;
    vxMemoryPool pool(sizeof(std::size_t));
    std::vector<std::vector<std::size_t*>> nodes(threadCount);

    // The threads are joined when the vector is destroyed, so a call returns only after their work
    // is done and the second stage finds complete vectors.
    const auto inAllThreads = [](auto work)
    {
        std::vector<std::jthread> threads;
        for (std::size_t number = 0; number < threadCount; ++number)
            threads.emplace_back(work, number);
    };
    inAllThreads(
        [&](std::size_t number)
        {
            // Each thread appends only to its own vector, so no lock is needed for these.
            for (std::size_t index = 0; index < nodesPerThread; ++index)
                nodes[number].push_back(new (pool.Alloc(sizeof(std::size_t))) std::size_t(number));
        });
    inAllThreads(
        [&](std::size_t number)
        {
            // Wraps around: thread 3 frees the nodes of thread 0.
            const std::size_t neighbour = (number + 1) % threadCount;
            for (std::size_t* node : nodes[neighbour])
            {
                EXPECT_EQ(*node, neighbour);
                pool.Free(node);
            }
        });
    EXPECT_EQ(pool.GetArenaCount(), 1u);
}

} // namespace
