/*
 * Checks which object FindFocusObject picks on small machines built from strings such as "tool:T
 * workpiece:W". Each round makes a fresh core, asks for each focus without a verification, then
 * sets one and asks for the work area again. An empty name stands for no object.
 */
#include <rovan/shell/view/focusobject.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/rovan/shell/Simulation.h>
#include <tests/rovan/shell/material/CutBar.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using Focus = shell::ViewRecord::Focus;

TEST(focusobject, IsTheOnlyOneOfItsKindWithoutAnOperation)
{
    const struct
    {
        const char* machine;
        const char* tool;
        const char* workArea;
        // The work area once a verification is set: a stock then goes before a workpiece, so
        // "workpiece:W stock:S" changes from W to S. Two stocks give nothing, even beside a single
        // workpiece.
        const char* cutWorkArea;
    } cases[] = {
        {"part:bed", "", "", ""},
        {"tool:T workpiece:W", "T", "W", "W"},
        {"tool:T workpiece:W stock:S", "T", "W", "S"},
        {"tool:T stock:S", "T", "S", "S"},
        {"tool:T tool:U workpiece:W workpiece:V stock:S", "", "", "S"},
        {"workpiece:W stock:S stock:R", "", "W", ""},
    };
    Simulation simulation("mill3");
    BarVerification verification;
    for (const auto& each : cases)
    {
        SCOPED_TRACE(each.machine);
        shell::Core core(simulation.shell, simulation.shell.GetFacadeLink(), nullptr);
        const auto machine = misc::MakeAutoPointer<rovan::vxRovanMachDef>(Metric, false);
        AddObjects(*machine, each.machine);
        core.machine.SetMachineDefinition(machine);
        core.processor.SetMachineDefinition(*machine);
        const auto find = [&](Focus focus)
        {
            const rovan::mkdKinematicObject* const object = FindFocusObject(core, focus);
            // A null result becomes an empty name, so it can be compared with the table.
            return object != nullptr ? object->GetName() : misc::vxstring();
        };
        EXPECT_EQ(find(Focus::None), u"");
        EXPECT_EQ(find(Focus::Tool), each.tool);
        EXPECT_EQ(find(Focus::WorkArea), each.workArea);
        core.verification = &verification;
        EXPECT_EQ(find(Focus::WorkArea), each.cutWorkArea);
    }
}

} // namespace
