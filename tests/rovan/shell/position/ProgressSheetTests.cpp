/*
 * Checks how the progress sheet writes numbers and times, and when it shows itself. The two
 * formatting functions are tested on fixed pairs of value and text, the sheet itself within a
 * simulation that loads jobs.
 */
#include <rovan/shell/position/ProgressSheet.h>

#include <tests/rovan/shell/Simulation.h>

#include <gtest/gtest.h>

namespace
{

TEST(ProgressSheet, WritesNumbersInGroupsOfThree)
{
    struct Case
    {
        double value;
        int decimals;
        const char* text;
    };
    // The minus sign is no digit, so -123 gets no space after it. Decimals are rounded, from
    // 12345.678 to 12 345.68, and are not grouped.
    for (const Case& each : {Case{1234567, 0, "1 234 567"},
                             {999, 0, "999"},
                             {1000, 0, "1 000"},
                             {0, 0, "0"},
                             {12345.678, 2, "12 345.68"},
                             {-123, 0, "-123"},
                             {-1234, 1, "-1 234.0"}})
        EXPECT_EQ(shell::FormatGrouped(each.value, each.decimals).ToAscii(), each.text);
}

TEST(ProgressSheet, WritesTimesAsClocksDo)
{
    // Rounding comes before the split into units: 59.96 becomes 60.0 and must carry into the
    // minutes, not show as 60 seconds. Hours grow past two digits, as 360000 / 3600 is 100.
    for (const auto& [seconds, text] : {std::pair{3725.4, "01:02:05.4"},
                                        {0.0, "00:00:00.0"},
                                        {59.96, "00:01:00.0"},
                                        {360000.0, "100:00:00.0"},
                                        {847.5, "00:14:07.5"}})
        EXPECT_EQ(shell::FormatClock(seconds).ToAscii(), text);
}

TEST(ProgressSheet, ComesBackWithTheNextJob)
{
    tests::Simulation simulation("mill3");
    shell::ProgressSheet& sheet = simulation.shell.GetProgressDisplay();
    const auto isVisibleAfterLoad = [&]
    {
        simulation.Load(tests::sampleJobs[0]);
        return sheet.IsSheetVisible();
    };
    EXPECT_FALSE(isVisibleAfterLoad()) << "nobody has wanted it";
    sheet.SetEnabled(true);
    EXPECT_TRUE(sheet.IsSheetVisible());
    // Switching it off hides it at once, but the next load brings it back.
    sheet.SetEnabled(false);
    EXPECT_FALSE(sheet.IsSheetVisible());
    EXPECT_TRUE(isVisibleAfterLoad());
}

} // namespace
