/*
 * Exercises a doubly linked list whose nodes come from pools, and the registry that hands out
 * these pools and heaps by thread and size. The element traits choose the registry: plain numbers
 * use the one for posting, while Move uses the one for operations and also reports its number of
 * axes, which has to be the same throughout a list. The later tests are about lifetime: lists must
 * go on working after their thread has ended, after pools were released and while the process
 * shuts down.
 */
#include <misc/memory/vxHeapArray.h>
#include <misc/memory/vxMemoryPoolList.h>

#include <tests/support/Exceptions.h>

#include <cstdlib>
#include <iterator>
#include <memory>
#include <stdexcept>
#include <thread>
#include <vector>

namespace
{

/// Keeps its values in the registry's heap once it is in a list, as moves do.
struct Move
{
    Move(int number, std::vector<float> axisValues) : id(number)
    {
        values.Assign(static_cast<std::uint16_t>(axisValues.size()), axisValues.data());
    }
    Move(const Move& other) : id(other.id), values(other.values)
    {
        if (id < 0)
            throw std::runtime_error("can't be copied");
    }
    // The list builds its elements with this constructor. It copies first, so a negative id throws
    // before the heap is asked for.
    Move(const Move& other, vxMemoryPoolRegistry& registry) : Move(other)
    {
        values = misc::vxHeapArray<float>(other.values, registry.GetThreadHeap());
        isInHeap = true;
    }

    friend bool operator==(const Move& left, const Move& right) { return left.id == right.id; }

    int id;
    misc::vxHeapArray<float> values;
    bool isInHeap = false;
};

} // namespace

template <>
struct vxMemoryPoolElement<Move>
{
    static vxMemoryPoolRegistry& GetRegistry() { return vxMemoryPoolRegistry::ForOperations(); }
    static std::uint16_t GetAxisCount(const Move& move) { return move.values.size(); }
    [[noreturn]] static void ThrowInvalidAxisCount() { throw misc::vxException(2156, u"Invalid number of axes"); }
};

template <>
struct vxMemoryPoolElement<int>
{
    static vxMemoryPoolRegistry& GetRegistry() { return vxMemoryPoolRegistry::ForPosting(); }
};

namespace
{

using Numbers = vxMemoryPoolList<int>;

Numbers MakeNumbers(std::initializer_list<int> numbers)
{
    Numbers list;
    for (const int number : numbers)
        list.push_back(number);
    return list;
}

Numbers Take(Numbers& list)
{
    // The parameter is a reference, so without the move the list would be copied and the source
    // would keep its elements.
    return std::move(list);
}

/// The elements, once it is sure that the links back say the same.
std::vector<int> Read(const Numbers& list)
{
    const std::vector<int> numbers(list.begin(), list.end());
    const std::vector<int> backwards(std::reverse_iterator(list.end()), std::reverse_iterator(list.begin()));
    EXPECT_EQ(numbers, std::vector(backwards.rbegin(), backwards.rend()));
    EXPECT_EQ(numbers.size(), list.size());
    return numbers;
}

TEST(vxMemoryPoolList, InsertsBeforeAPosition)
{
    Numbers list;
    EXPECT_EQ(*list.insert(list.end(), 3), 3);
    // This iterator must stay valid while elements are put in before it.
    const auto three = list.begin();
    list.insert(three, 1);
    EXPECT_EQ(*list.insert(three, 2), 2);
    list.push_back(4) += 10;
    EXPECT_EQ(*three, 3);
    EXPECT_EQ(Read(list), (std::vector{1, 2, 3, 14}));
}

TEST(vxMemoryPoolList, ErasesElementsAndRanges)
{
    // Erases from position first up to but not including last: 1 and 3 leave {0, 3}, while 2 and 2
    // erase nothing.
    struct Case
    {
        int first;
        int last;
        std::vector<int> left;
    };
    for (const Case& example :
         {Case{0, 1, {1, 2, 3}}, Case{3, 4, {0, 1, 2}}, Case{1, 3, {0, 3}}, Case{2, 2, {0, 1, 2, 3}}, Case{0, 4, {}}})
    {
        Numbers list = MakeNumbers({0, 1, 2, 3});
        const auto last = std::next(list.begin(), example.last);
        EXPECT_EQ(list.erase(std::next(list.begin(), example.first), last), last);
        EXPECT_EQ(Read(list), example.left);
        EXPECT_EQ(list.empty(), example.left.empty());
        // Appending shows that the end is still linked correctly, even when nothing was left.
        list.push_back(9);
        EXPECT_EQ(Read(list).back(), 9);
    }
}

TEST(vxMemoryPoolList, RefusesToLeaveTheList)
{
    const auto runsOut = tests::Raises(0, u"vxMemoryPoolList::const_iterator will run out of scope (operator ++)");
    Numbers list = MakeNumbers({1});
    auto position = list.begin();
    EXPECT_EQ(++position, list.end());
    // The failed step leaves the iterator at the end, which is why one step back finds 1 again.
    EXPECT_THAT([&] { ++position; }, runsOut);
    EXPECT_THAT([&] { list.erase(list.end()); }, runsOut);
    EXPECT_EQ(*--position, 1);

    list.clear();
    // The element this iterator stood on is gone, so the insert is refused and the list stays
    // empty.
    EXPECT_THAT([&] { list.insert(position, 1); }, tests::Raises(0, u"Invalide iterator!"));
    EXPECT_EQ(Read(list), std::vector<int>());
}

TEST(vxMemoryPoolList, ComparesCopiesAndMoves)
{
    const Numbers list = MakeNumbers({1, 2, 3});
    Numbers copy = MakeNumbers({5, 6, 7, 8});
    copy = list;
    EXPECT_EQ(copy, list);
    copy = *&copy;
    EXPECT_EQ(copy, list);
    EXPECT_NE(copy, MakeNumbers({1, 3, 2}));
    EXPECT_NE(copy, MakeNumbers({1, 2}));
    EXPECT_EQ(Numbers(), Numbers());

    Numbers moved = Take(copy);
    EXPECT_EQ(moved, list);
    // A list that was moved from is empty and can be used again, so it holds just the 4. Assigning
    // it drops the 1, 2 and 3 that the target had.
    copy.push_back(4);
    moved = Take(copy);
    EXPECT_EQ(Read(moved), std::vector{4});
}

TEST(vxMemoryPoolList, KeepsTheNumberOfAxesUniform)
{
    vxMemoryPoolList<Move> moves;
    // The first element sets the number of axes to 3. Two axes or none are then refused until the
    // list is cleared, after which 2 are accepted.
    moves.push_back(Move(1, {1, 2, 3}));
    EXPECT_THAT([&] { moves.push_back(Move(2, {1, 2})); }, tests::Raises(2156));
    EXPECT_THAT([&] { moves.insert(moves.begin(), Move(2, {})); }, tests::Raises(2156));
    EXPECT_EQ(moves.size(), 1u);
    moves.clear();
    moves.push_back(Move(2, {1, 2}));
    EXPECT_TRUE(moves.front().isInHeap);
    EXPECT_EQ(moves.front().values[1], 2);
}

TEST(vxMemoryPoolList, StaysAsItWasWhenAnElementFails)
{
    vxMemoryPoolRegistry& registry = vxMemoryPoolRegistry::ForOperations();
    // Leaves this thread without pools, so that the arenas counted below come from this test
    // alone.
    registry.ReleaseThreadPools();
    vxMemoryPoolList<Move> moves;
    moves.push_back(Move(1, {7}));
    for (int attempt = 0; attempt < 10'000; ++attempt) // more than an arena holds
        ASSERT_THROW(moves.push_back(Move(-1, {8})), std::runtime_error);
    EXPECT_EQ(moves.size(), 1u);
    EXPECT_EQ(moves.back().id, 1);
    // A node takes two links and the value. One arena means that the failed attempts gave their
    // nodes back.
    EXPECT_EQ(registry.GetPoolForSize(2 * sizeof(void*) + sizeof(Move))->GetArenaCount(), 1u);
}

TEST(vxMemoryPoolList, OutlivesTheThreadThatMadeIt)
{
    std::unique_ptr<vxMemoryPoolList<Move>> moves;
    std::thread(
        [&]
        {
            moves = std::make_unique<vxMemoryPoolList<Move>>();
            for (int id = 0; id < 10'000; ++id)
                moves->push_back(Move(id, {1, 2, static_cast<float>(id)}));
        })
        .join();

    // The thread whose pools served the list has ended. Another one adds to the list, and the main
    // thread reads and destroys it.
    std::thread([&] { moves->push_back(Move(10'000, {1, 2, 10'000})); }).join();
    for (const Move& move : *moves)
        ASSERT_EQ(move.values[2], static_cast<float>(move.id));
    EXPECT_EQ(moves->size(), 10'001u);
    moves.reset();
}

/// Uses pools where the process, or a thread, has already taken its own down.
struct LateUser
{
    ~LateUser()
    {
        Numbers late = list;
        late.push_back(4);
        // Releasing the pools must not take the memory from lists that still exist, as the read
        // afterwards shows.
        vxMemoryPoolRegistry::ForPosting().ReleaseThreadPools();
        if (Read(late) != std::vector{1, 2, 4})
            std::abort();
    }
    Numbers list = MakeNumbers({1, 2});
};

TEST(vxMemoryPoolList, WorksUntilThreadAndProcessHaveEnded)
{
    // Runs in a child process, where an abort in the destructor of LateUser would spoil the
    // expected exit code 0.
    EXPECT_EXIT(
        {
            static std::unique_ptr<LateUser> ofProcess; // made before anything of the pools
            std::thread(
                []
                {
                    // Declared before the thread first uses the pools. Thread locals are destroyed
                    // in reverse order, so this one outlives those made later for the pools.
                    thread_local std::unique_ptr<LateUser> ofThread;
                    ofThread = std::make_unique<LateUser>();
                })
                .join();
            ofProcess = std::make_unique<LateUser>();
            std::exit(0);
        },
        testing::ExitedWithCode(0),
        "");
}

TEST(vxMemoryPoolRegistry, GivesEachThreadItsOwn)
{
    vxMemoryPoolRegistry& registry = vxMemoryPoolRegistry::ForGeometry();
    const auto pool = registry.GetPoolForSize(40);
    const auto heap = registry.GetThreadHeap();
    EXPECT_EQ(registry.GetPoolForSize(40), pool);
    EXPECT_EQ(registry.GetThreadHeap(), heap);
    EXPECT_NE(registry.GetPoolForSize(48), pool);
    EXPECT_NE(vxMemoryPoolRegistry::ForPosting().GetPoolForSize(40), pool);
    std::thread(
        [&]
        {
            EXPECT_NE(registry.GetPoolForSize(40), pool);
            EXPECT_NE(registry.GetThreadHeap(), heap);
            registry.ReleaseThreadPools();
        })
        .join();
    EXPECT_EQ(registry.GetPoolForSize(40), pool);

    registry.ReleaseThreadPools();
    // After the release these two are the only references left. They keep the old pool alive, so
    // its address can't be reused and a new pool must differ.
    EXPECT_FALSE(pool.IsShared() || heap.IsShared());
    EXPECT_NE(registry.GetPoolForSize(40), pool);
}

} // namespace
