/*
 * Checks that a ValueScope changes a variable for its own lifetime and gives the earlier value
 * back, also when an exception ends the block.
 */
#include <misc/core/ValueScope.h>

#include <gtest/gtest.h>

#include <stdexcept>

namespace
{

using misc::ValueScope;

TEST(ValueScope, GivesValuesBackOnEveryWayOut)
{
    int value = 1;
    {
        const ValueScope outer(value, 2);
        // Destroyed before outer, so value goes from 3 to 2 and then to 1.
        const ValueScope inner(value, 3);
        EXPECT_EQ(value, 3);
    }
    EXPECT_EQ(value, 1);
    try
    {
        const ValueScope change(value, 2);
        throw std::runtime_error("");
    }
    catch (const std::runtime_error&)
    {
        EXPECT_EQ(value, 1);
    }
}

} // namespace
