/*
 * Checks how the times of single moves add up to those of operations and of a whole programme, and
 * how they are written out for the status. The programmes come from LoadProgramme, where the first
 * move of an operation takes no time and the others 1, unless a test sets another value.
 */
#include <rovan/control/measures/vxRovanDynamicMoveInfo.h>

#include <rovan/control/modes/TimeStatus.h>
#include <rovan/errors/vxRovanTimeBasedException.h>

#include <gtest/gtest.h>

#include <tests/rovan/control/SmallSimulation.h>

#include <limits>

namespace
{

TEST(vxRovanDynamicMoveInfo, AddsTimesUp)
{
    const auto programme = tests::LoadProgramme("mmm|mm|m");
    // The three operations now last 0 + 1 + 4, 0 + 1 and 0.
    programme->GetMoveByNciNumber(3).move->SetTime(4);
    const vxRovanDynamicMoveInfo times(*programme);
    EXPECT_EQ(times.GetTotalTime(), 6);
    opCollection::vxRovanCoreMove part = *programme->GetMoveByNciNumber(3).move;
    EXPECT_EQ(times.TimeAt(part), 5);
    // A quarter of the 4 comes on top of the 1 before: 1 + 0.25 * 4 = 2.
    part.SetCompletionFactor(0.25);
    EXPECT_EQ(times.TimeAt(part), 2);
    EXPECT_EQ(times.GetOperationTime(*programme->GetOperationAt(0)), 5);
    EXPECT_EQ(times.GetOperationTime(*programme->GetOperationAt(2)), 0);
    // The second operation begins at 5, so 5.5 is 0.5 into it, and points before its start count
    // as 0.
    EXPECT_EQ(times.GetTimeInOperation(*programme->GetOperationAt(1), 5.5), 0.5);
    EXPECT_EQ(times.GetTimeInOperation(*programme->GetOperationAt(1), 3), 0);
}

TEST(vxRovanDynamicMoveInfo, RefusesTimesThatNeverEnd)
{
    const auto programme = tests::LoadProgramme("mmm");
    programme->GetMoveByNciNumber(2).move->SetTime(std::numeric_limits<float>::infinity());
    EXPECT_THROW(vxRovanDynamicMoveInfo{*programme}, exceptions::vxRovanTimeBasedException);
}

TEST(TimeStatus, SaysHowFarItIs)
{
    // Fractions of a second are cut off, not rounded.
    EXPECT_EQ(FormatDuration(3725.9), u"1:02:05");
    EXPECT_EQ(FormatDuration(90061), u"1 day, 01:01:01");
    EXPECT_EQ(FormatDuration(2 * 86400), u"2 days, 00:00:00");

    tests::SmallSimulation simulation("mm|mm");
    simulation.programme->GetMoveByNciNumber(2).move->SetTime(1000);
    simulation.programme->GetMoveByNciNumber(4).move->SetTime(2725);
    // Of the 1075 below, 1000 pass in the first operation, which leaves 75 for this one.
    simulation.position.operation = simulation.programme->GetOperationAt(1);
    const TimeStatus status = TimeStatus::Build(simulation, 1075);
    EXPECT_EQ(status.operation, u" Operation 2: 0:01:15 / 0:45:25 ");
    EXPECT_EQ(status.programme, u" Total: 0:17:55 / 1:02:05 ");
}

} // namespace
