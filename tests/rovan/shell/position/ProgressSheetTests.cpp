#include <rovan/shell/position/ProgressSheet.h>

#include <gtest/gtest.h>

namespace
{

TEST(ProgressSheet, GroupsDigits)
{
    EXPECT_EQ(shell::FormatGrouped(0U), u"0");
    EXPECT_EQ(shell::FormatGrouped(999U), u"999");
    EXPECT_EQ(shell::FormatGrouped(1'234'567U), u"1 234 567");
    EXPECT_EQ(shell::FormatGrouped(12345.678, 2), u"12 345.68");
    EXPECT_EQ(shell::FormatGrouped(0.004, 2), u"0.00");
}

TEST(ProgressSheet, ReadsTheClock)
{
    EXPECT_EQ(shell::FormatClock(3725.4), u"01:02:05.4");
    EXPECT_EQ(shell::FormatClock(59.97), u"00:01:00.0");
    EXPECT_EQ(shell::FormatClock(360000), u"100:00:00.0");
}

} // namespace
