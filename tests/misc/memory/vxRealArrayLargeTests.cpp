/*
 * Checks that an array holds exactly as many fresh elements as the last resize asked for, and that
 * an assigned copy is independent.
 */
#include <misc/memory/vxRealArrayLarge.h>

#include <gtest/gtest.h>

#include <string>

namespace
{

TEST(vxRealArrayLarge, HoldsAsManyElementsAsAskedFor)
{
    for (const std::size_t count : {0, 1, 3, 4, 5, 8, 11})
    {
        misc::vxRealArrayLarge<std::string> array(4);
        array.Resize(7);
        // With 8 elements this place exists again after the next resize and must read empty, not
        // old.
        array[6] = "old";
        array.Resize(count);
        ASSERT_EQ(array.size(), count);
        for (std::size_t index = 0; index < count; ++index)
        {
            EXPECT_EQ(array[index], "");
            array[index] = std::to_string(index);
        }

        misc::vxRealArrayLarge<std::string> copy(9);
        copy = array;
        array.Clear();
        EXPECT_EQ(array.size(), 0u);
        for (std::size_t index = 0; index < count; ++index)
            EXPECT_EQ(copy[index], std::to_string(index));
    }
}

} // namespace
