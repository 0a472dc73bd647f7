/*
 * Exercises a private heap and the float arrays that can keep their numbers in it. The heap tests
 * check its errors and that blocks of many sizes don't overlap while some are freed and taken
 * again. The array tests compare contents with and without a heap, then let many arrays share one
 * heap and end in different threads.
 */
#include <misc/memory/vxHeapArray.h>
#include <misc/memory/vxMemoryHeap.h>

#include <tests/support/Exceptions.h>

#include <limits>
#include <numeric>
#include <thread>
#include <tuple>
#include <vector>

namespace
{

constexpr std::size_t InitialSize = 0x20000;
constexpr std::size_t LargestSize = misc::NodeArenas::LargestArena;

TEST(vxMemoryHeap, SaysWhatFails)
{
    EXPECT_THAT([] { misc::vxMemoryHeap heap(LargestSize + 1); },
                tests::Raises(0, u"misc::vxMemoryHeap::vxMemoryHeap: Failed to create private heap"));

    misc::vxMemoryHeap heap(InitialSize);
    misc::vxMemoryHeap otherHeap(InitialSize);
    EXPECT_THAT([&] { std::ignore = heap.Allocate(LargestSize + 1); }, tests::Raises(0, u"Failed to allocate memory"));
    void* const block = heap.Allocate(24);
    // A block can be freed only by the heap it came from, and the refused call leaves it valid for
    // its own heap.
    EXPECT_THAT([&] { otherHeap.Free(block); }, tests::Raises(0, u"Failed to free memory"));
    heap.Free(block);
    heap.Free(nullptr);
}

TEST(vxMemoryHeap, KeepsBlocksOfAllSizesApart)
{
    misc::vxMemoryHeap heap(InitialSize);
    std::vector<std::pair<unsigned char*, std::size_t>> blocks;
    const auto allocate = [&](std::size_t index)
    {
        auto& [block, size] = blocks[index];
        block = static_cast<unsigned char*>(heap.Allocate(size));
        // The mark is one byte while the check at the end compares with the whole index + 1, so
        // this works for up to 255 blocks.
        std::fill_n(block, size, static_cast<unsigned char>(index + 1));
    };
    // Sizes grow by about half, 1, 2, 4, 7, 11, 17 and so on, and each round takes all of them
    // again.
    for (std::size_t round = 0; round < 3; ++round)
        for (std::size_t size = 1; size <= LargestSize; size = size * 3 / 2 + 1)
        {
            blocks.emplace_back(nullptr, size);
            allocate(blocks.size() - 1);
        }
    // Every other block is freed and taken again at its old size; the neighbours that stayed must
    // still hold their marks.
    for (std::size_t index = 0; index < blocks.size(); index += 2)
        heap.Free(blocks[index].first);
    for (std::size_t index = 0; index < blocks.size(); index += 2)
        allocate(index);
    for (std::size_t index = 0; index < blocks.size(); ++index)
        EXPECT_EQ(std::count(blocks[index].first, blocks[index].first + blocks[index].second, index + 1),
                  blocks[index].second);
    // What is still in use goes with the heap.
}

using Array = misc::vxHeapArray<float>;

std::vector<float> Read(const Array& array)
{
    return {array.begin(), array.end()};
}

TEST(vxHeapArray, HoldsItsNumbersInAHeapOrWithout)
{
    const float numbers[] = {1, 2, 3};
    const auto heap = misc::MakeAutoPointer<misc::vxMemoryHeap>(InitialSize);
    for (Array array : {Array(heap), Array()})
    {
        array.Assign(3);
        EXPECT_EQ(Read(array), (std::vector<float>{0, 0, 0}));
        array.Assign(3, numbers);
        // Without a source, an unchanged size keeps the numbers that are there.
        array.Assign(3);
        EXPECT_EQ(Read(array), (std::vector<float>{1, 2, 3}));
        // The source lies in the array itself, so its numbers must be read before they are
        // overwritten or their memory is given up: two from index 1 of {1, 2, 3} leave {2, 3}.
        array.Assign(2, &array[1]);
        EXPECT_EQ(Read(array), (std::vector<float>{2, 3}));

        const Array inHeap(array, heap);
        Array moved = std::move(array);
        EXPECT_EQ(moved, inHeap);
        array = moved;
        EXPECT_EQ(array, inHeap);
        array.Assign(0, numbers);
        EXPECT_EQ(array.begin(), nullptr);

        // 65535 is the largest size that the 16-bit count can express.
        std::vector<float> many(std::numeric_limits<std::uint16_t>::max());
        std::iota(many.begin(), many.end(), 1.0F);
        array.Assign(static_cast<std::uint16_t>(many.size()), many.data());
        EXPECT_EQ(Read(array), many);
    }
}

TEST(vxHeapArray, EqualsWhatIsNearlyTheSame)
{
    constexpr float infinity = std::numeric_limits<float>::infinity();
    constexpr float noNumber = std::numeric_limits<float>::quiet_NaN();
    struct Case
    {
        std::vector<float> left;
        std::vector<float> right;
        bool areEqual;
    };
    // The tolerance lies between 9e-7 and 2e-6. Infinity has to equal itself although the
    // difference of two infinities is no number, and NaN doesn't equal even itself.
    for (const auto& [left, right, areEqual] : {Case{{}, {}, true},
                                                Case{{1, 0}, {1, 9e-7F}, true},
                                                Case{{1, 0}, {1, 2e-6F}, false},
                                                Case{{1}, {1, 1}, false},
                                                Case{{infinity}, {infinity}, true},
                                                Case{{infinity}, {1}, false},
                                                Case{{noNumber}, {noNumber}, false}})
    {
        Array one;
        one.Assign(static_cast<std::uint16_t>(left.size()), left.data());
        Array other;
        other.Assign(static_cast<std::uint16_t>(right.size()), right.data());
        EXPECT_EQ(one == other, areEqual) << testing::PrintToString(left) << testing::PrintToString(right);
    }
}

TEST(vxHeapArray, MayEndInAnotherThread)
{
    std::vector<Array> arrays;
    std::thread(
        [&]
        {
            const auto heap = misc::MakeAutoPointer<misc::vxMemoryHeap>(InitialSize);
            const Array numbers = []
            {
                Array array;
                array.Assign(6);
                return array;
            }();
            for (int count = 0; count < 20'000; ++count)
                arrays.emplace_back(numbers, heap);
        })
        .join();

    // The thread's own pointer to the heap has ended, so the arrays must keep it alive. Half of
    // them move to a second vector, and both halves are destroyed at the same time in two threads.
    const auto half = arrays.begin() + 10'000;
    std::vector<Array> others(std::make_move_iterator(half), std::make_move_iterator(arrays.end()));
    std::jthread thread([&] { others.clear(); });
    arrays.clear();
}

} // namespace
