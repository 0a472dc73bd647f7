/*
 * Checks when a report takes two events or warnings for the same thing, how it orders the events
 * of a move, and what copying and moving leave behind. Small makers build events that differ in
 * just the argument under test. These go into a fresh report, and the tests look at its count, its
 * map from block to event indices, or its warnings.
 */
#include <rovan/report/vxRovanSimulationEventCounter.h>
#include <rovan/report/vxRovanSimulationReport.h>

#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

namespace
{

using Report = vxRovanSimulationReport;
using testing::ElementsAre;

Report::Event MakeCollision(unsigned int nciNr, double fraction, const char* first = "tool", const char* comment = "",
                            double leftMargin = 0)
{
    return misc::MakeAutoPointer<vxRovanSimulationCollisionEvent>(
        nciNr, nciNr, fraction, comment, vxRovCollisionEvent(first, u"vise", leftMargin, 0));
}

Report::Event MakeNearMiss(double threshold)
{
    return misc::MakeAutoPointer<vxRovanSimulationProximityEvent>(
        5U, 5U, 1.0, u"", vxRovProximityEvent(u"tool", u"vise", threshold));
}

Report::Event MakeGouge(float size)
{
    return misc::MakeAutoPointer<vxRovanSimulationVerifierGouge>(5U, 5U, u"", size, 1.0F, 2.0F, 3.0F, 7);
}

Report::Event MakeExcess(float size)
{
    return misc::MakeAutoPointer<vxRovanSimulationVerifierExcess>(5U, 5U, u"", size, 1.0F, 2.0F, 3.0F, 7);
}

Report::Event MakeRange(unsigned int kind)
{
    return misc::MakeAutoPointer<vxRovanSimulationOutOfRangeEvent>(5U, 5U, 1.0, u"", kind, u"X");
}

Report::Event MakeWarning(std::uint64_t kind, const char* text, unsigned int operation = 0)
{
    return misc::MakeAutoPointer<vxRovanSimulationWarningEvent>(
        5U, 5U, 1.0, u"", operation, misc::vxWarningMessage{kind, text});
}

TEST(vxRovanSimulationReport, TellsOfTheSameThingOnce)
{
    // In each row, count is how many events remain after adding first, second and first again. The
    // third call shows that the search isn't limited to the latest event: for a collision in
    // another place the report must still hold 2, not 3.
    const struct
    {
        const char* name;
        Report::Event first;
        Report::Event second;
        std::size_t count;
    } cases[] = {
        {"another comment", MakeCollision(5, 1), MakeCollision(5, 1, "tool", "hole"), 1},
        {"nearly the same place", MakeCollision(5, 0.5), MakeCollision(5, 0.5 + 5e-7), 1},
        {"another place", MakeCollision(5, 0.5), MakeCollision(5, 0.5 + 2e-6), 2},
        {"another move", MakeCollision(5, 1), MakeCollision(6, 1), 2},
        {"another object", MakeCollision(5, 1), MakeCollision(5, 1, "holder"), 2},
        {"another depth", MakeCollision(5, 1), MakeCollision(5, 1, "tool", "", 0.5), 2},
        {"another kind", MakeCollision(5, 1), MakeNearMiss(0), 2},
        {"the same near miss", MakeNearMiss(5), MakeNearMiss(5), 1},
        {"another distance", MakeNearMiss(5), MakeNearMiss(4), 2},
        {"nearly the same gouge", MakeGouge(0.1F), MakeGouge(0.100008F), 1},
        {"another gouge", MakeGouge(0.1F), MakeGouge(0.10002F), 2},
        {"gouge and excess", MakeGouge(0.1F), MakeExcess(0.1F), 2},
        {"another limit", MakeRange(0), MakeRange(1), 2},
        {"another kind of warning", MakeWarning(1, "hot"), MakeWarning(2, "hot"), 1},
        {"another warning", MakeWarning(1, "hot"), MakeWarning(1, "cold"), 2},
        {"a warning of another operation", MakeWarning(1, "hot", 1), MakeWarning(1, "hot", 2), 2},
    };
    // The rows also fix tolerances: fractions 5e-7 apart are one place and 2e-6 apart are two;
    // gouge sizes 0.1 and 0.100008 are one, 0.1 and 0.10002 are two.
    for (const auto& [name, first, second, count] : cases)
    {
        Report report;
        report.AddEvent(first);
        report.AddEvent(second);
        report.AddEvent(first);
        EXPECT_EQ(report.GetEventsCount(), count) << name;
    }
    EXPECT_THAT([] { Report().AddEvent(nullptr); }, tests::Raises(0, u"Accessing VX_NULL pointer"));
}

TEST(vxRovanSimulationReport, ListsTheEventsOfAMoveInTheOrderOfTheWay)
{
    Report report;
    for (const double fraction : {0.8, 0.2, 0.5})
        report.AddEvent(MakeCollision(3, fraction));
    // Index 3 ties with index 2 at 0.5 and goes behind it, so equal fractions keep the order of
    // adding: 0.2, 0.5, 0.5, 0.8 gives 1, 2, 3, 0.
    report.AddEvent(MakeCollision(3, 0.5, "holder"));
    Report copy = report;
    // The copy has its own map: 0.1 becomes index 4 and goes to the front there, while the report
    // keeps four entries.
    copy.AddEvent(MakeCollision(3, 0.1));

    EXPECT_THAT(report.GetBlocksMap().at(3), ElementsAre(1, 2, 3, 0));
    EXPECT_THAT(copy.GetBlocksMap().at(3), ElementsAre(4, 1, 2, 3, 0));
    EXPECT_EQ(copy.GetEvents().at(0), report.GetEvents().at(0));
    EXPECT_EQ(vxRovanSimulationEventCounter(copy.GetEvents()).GetCollisionsCount(), 5U);
}

// Unlike AddEvent with warning events, AddWarning tells kinds apart: 1 and 2 with the same text
// both stay, and the repeated 1 is dropped.
TEST(vxRovanSimulationReport, KeepsEachWarningOnce)
{
    Report report;
    for (const std::uint64_t kind : {1, 2, 1})
        report.AddWarning({kind, u"hot"});
    EXPECT_EQ(report.GetWarningsList(), (std::vector<misc::vxWarningMessage>{{1, u"hot"}, {2, u"hot"}}));
}

TEST(vxRovanSimulationReport, StaysWhenItIsMovedOntoItself)
{
    Report report;
    report.SetTime(u"12:00:00");
    report.SetTools({{1, {}}});
    report.AddWarning({1, u"hot"});
    Report& same = report;
    // A move assignment from the object itself must leave tools, warnings and time in place.
    report = std::move(same);
    const Report taken = std::move(report);
    EXPECT_EQ(taken.GetTools().size(), 1);
    EXPECT_EQ(taken.GetWarningsList().size(), 1);
    EXPECT_EQ(taken.GetTime(), u"12:00:00");
    EXPECT_EQ(report.GetTime(), u"12:00:00"); // NOLINT(bugprone-use-after-move)
}

} // namespace
