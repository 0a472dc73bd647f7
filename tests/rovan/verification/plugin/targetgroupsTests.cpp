/*
 * Loads sample jobs into simulated machines and checks which stocks count as targets, and with
 * which finished parts. FindParts turns the groups into names that the tests compare with their
 * lists, in order.
 */
#include <rovan/verification/plugin/targetgroups.h>

#include <gtest/gtest.h>

#include <tests/rovan/shell/Simulation.h>

namespace
{

using Names = std::vector<misc::vxstring>;
using Mounting = vxRovanOperationDefines::Mounting;

/// Each stock with its workpiece.
Names FindParts(tests::Simulation& simulation, const tests::SampleJob& job, const std::vector<Mounting>& mountings)
{
    // Every operation gets the same mountings before loading. A group without a workpiece ends at
    // the slash, as in "stock/".
    auto operations = tests::MakeOperations(job);
    for (vxRovanCADCAMInputOperation& operation : operations)
        operation.SetMountings(mountings);
    simulation.Load(operations);
    Names names;
    for (const auto& group : rovan::FindTargetGroups(simulation.shell))
        names.push_back(group->stock->GetName() + u"/" +
                        (group->workpiece ? group->workpiece->GetName() : misc::vxstring()));
    return names;
}

TEST(FindTargetGroups, LeavesOutWhatMakesRoomForTheJob)
{
    const tests::SampleJob& mill = tests::sampleJobs[0];
    const tests::SampleJob& lathe = tests::sampleJobs[3];
    const struct
    {
        // What is mounted on workpiece_transform replaces the machine's own stock there: a probe
        // leaves no group, and first_part leaves only its own. Mounted on sub_workpiece_transform,
        // first_part comes after the machine's stock.
        const char* name;
        const tests::SampleJob& job;
        std::vector<Mounting> mountings;
        Names parts;
    } cases[] = {
        {"nothing is mounted", mill, {}, {u"stock/workpiece"}},
        {"no part", mill, {{u"workpiece_transform", u"probe", false}}, {}},
        {"a part in its place",
         lathe,
         {{u"workpiece_transform", u"first_part", false}},
         {u"first_stock/first_workpiece"}},
        {"a part elsewhere",
         lathe,
         {{u"sub_workpiece_transform", u"first_part", false}},
         {u"stock/workpiece", u"first_stock/first_workpiece"}},
    };
    for (const auto& [name, job, mountings, parts] : cases)
    {
        tests::Simulation simulation(job.machine);
        EXPECT_EQ(FindParts(simulation, job, mountings), parts) << name;
    }
}

TEST(FindTargetGroups, TakesAStockWithoutAFinishedPart)
{
    const tests::SampleJob& mill = tests::sampleJobs[0];
    tests::Simulation simulation(mill.machine);
    // The objects go before FindParts loads the job, so the groups are sought on the changed
    // machine.
    rovan::vxRovanMachDef& machine = *simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition();
    for (const char16_t* const name : {u"workpiece", u"initialstock"})
        machine.RemoveObject(machine.GetKinematicObject(name));
    EXPECT_EQ(FindParts(simulation, mill, {}), Names{u"stock/"});
}

} // namespace
