/*
 * Checks that the choice to show the stock is stored below XDG_CONFIG_HOME and read back.
 */
#include <rovan/settings/stockvisibility.h>

#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <cstdlib>

namespace
{

TEST(stockvisibility, RemembersTheLastChoice)
{
    const tests::TemporaryFolder folder;
    setenv("XDG_CONFIG_HOME", folder.Path().c_str(), 1);
    EXPECT_TRUE(rovan::IsStockShownAtStart());
    for (const bool isShown : {false, true})
    {
        rovan::SetStockShownAtStart(isShown);
        EXPECT_EQ(rovan::IsStockShownAtStart(), isShown);
    }
    rovan::SetStockShownAtStart(false);
    // Nothing can be stored below /dev/null, which is no directory: the false is lost and the
    // answer is the default true.
    setenv("XDG_CONFIG_HOME", "/dev/null/nowhere", 1);
    rovan::SetStockShownAtStart(false);
    EXPECT_TRUE(rovan::IsStockShownAtStart());
    unsetenv("XDG_CONFIG_HOME");
}

} // namespace
