/*
 * Checks the tolerance for collisions that is worked out from the tools of a programme. A thin
 * tool brings a finer tolerance and a warning, unless no group names it, checking is off or its
 * parts have distances of their own. Each case goes to the function itself and, where it warns,
 * also to a control that takes the programme.
 */
#include "CheckedMachine.h"

#include <rovan/shell/collision/tooltolerance.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;

misc::vxAutoPointer<cadcam::vxTool> NewMill(double diameter, measures::vxUnitsFactory::Units units)
{
    const auto mill = misc::MakeAutoPointer<cadcam::vxEndMill>(
        cadcam::MillBody{.diameter = diameter,
                         .fluteLength = 20,
                         .shoulderLength = 20,
                         .holder = cadcam::vxHolderDefinition(10, 10, measures::vxUnitsFactory::Metric),
                         .arbor = cadcam::vxArborDefinition(10, 10, measures::vxUnitsFactory::Metric),
                         .units = Metric});
    // The mill is made with metric units, and its own units are set only afterwards.
    mill->SetUnits(units);
    return mill;
}

TEST(ComputeCollDetToleranceForTools, SeesThinTools)
{
    constexpr double Plain = 0.1;
    const struct
    {
        const char* name;
        double diameter;
        bool isInGroup;
        bool isChecked;
        bool watchesToolParts;
        // 0.07125 is 0.475 times 0.15. The same share of 0.3 would be 0.1425, above the plain 0.1,
        // which therefore stays.
        double tolerance;
        measures::vxUnitsFactory::Units units = Metric; ///< of the tool
    } cases[] = {{"thick enough", 0.3, true, true, false, Plain},
                 {"thick enough, in inches", 0.3, true, true, false, Plain, measures::vxUnitsFactory::Inch},
                 {"too thin, in inches", 0.15, true, true, false, 0.0712499991, measures::vxUnitsFactory::Inch},
                 {"too thin", 0.15, true, true, false, 0.0712499991},
                 {"nobody checks it", 0.15, false, true, false, Plain},
                 {"nobody checks anything", 0.15, true, false, false, Plain},
                 {"its parts have distances of their own", 0.15, true, true, true, Plain}};
    for (const auto& [name, diameter, isInGroup, isChecked, watchesToolParts, tolerance, units] : cases)
    {
        CheckedMachine machine;
        // Without a thin tool the tolerance comes out as twice this setting: 0.05 gives 0.1.
        machine.core.settings.stlTolerance = Plain / 2;
        machine.Separate({isInGroup ? u"T1" : u"other"}, {u"table"});
        // The machine stands in the first operation, so a tool counts before its operation is
        // reached.
        auto& operation = *machine.core.programme->operations->GetOperationAt(1);
        operation.number = 20;
        vxRovanToolData& data = operation.tools.emplace_back();
        data.name = u"T1";
        data.number = 7;
        data.tool = NewMill(diameter, units);
        vxRovanProximityDetectionParameters distances;
        distances.SetToolPartsProximityDetectionEnabled(watchesToolParts);
        const auto found = shell::ComputeCollDetToleranceForTools(machine.core, distances, isChecked);
        EXPECT_NEAR(found.tolerance, tolerance, 1e-9) << name;
        EXPECT_EQ(found.warning ? found.warning->kind : 0U, tolerance == Plain ? 0U : 1600U) << name;

        // It counts, whatever a handler does with the warning.
        machine.listener.react = [](const std::string&) { throw misc::vxException(0, u"on purpose"); };
        if (found.warning && isChecked)
        {
            // The handler's exception comes through, so the tolerance must have been set before
            // the warning went out.
            EXPECT_ANY_THROW(machine.control.TakeProgramme()) << name;
            EXPECT_NEAR(machine.control.GetCollisionDetectionTolerance(), tolerance, 1e-9) << name;
            // The throwing reaction and the old text go first, so an empty text below means that
            // no second warning came.
            machine.listener.react = nullptr;
            machine.listener.Take();
            machine.control.SetCollisionControlEnabled(false);
            machine.control.SetCollisionControlEnabled(true);
            EXPECT_EQ(machine.listener.Take(), "") << name << ", of which the user has been told";
        }
    }
}

} // namespace
