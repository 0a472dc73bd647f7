/*
 * Checks reading axis values from a machine and putting its parts and tools back. A small machine
 * built from a text tree goes into a kinematics processor, and the functions under test read or
 * change the objects which that processor holds. Axis values come from the processor unless an
 * operation and its move supply them.
 */
#include <rovan/operations/machinestate/axisstate.h>
#include <rovan/operations/machinestate/partstate.h>

#include <tests/rovan/machine/query/Machines.h>

#include <gmock/gmock.h>

#include <limits>

namespace
{

using misc::vxstring;

misc::vxAutoPointer<rovan::vxRovanMachDef> MakeMachine()
{
    const auto machine = misc::MakeAutoPointer<rovan::vxRovanMachDef>(tests::Metric, true);
    // Brackets nest what an axis carries: C turns on X and bears the part and the toolpath, while
    // B bears both tools.
    tests::AddObjects(*machine, "slide:X ( turn:C ( workpiece:part toolpath:way ) ) slide:B ( tool:T1 tool:T2 )");
    return machine;
}

TEST(AxisState, TakesFromTheMoveWhatTheOperationDrives)
{
    rovan::vxMachineKinematicsProcessor processor(MakeMachine(), nullptr);
    processor.ApplyAxisValues({{u"B", 1}, {u"C", 2}, {u"X", 3}});
    EXPECT_THAT(rovan::GetAxisState(processor).names, testing::ElementsAre(u"B", u"C", u"X"));
    EXPECT_THAT(rovan::GetAxisState(processor).values, testing::ElementsAre(1, 2, 3));

    opCollection::vxRovanCoreOperation operation;
    opCollection::AxisNames::List names;
    for (const vxstring name : {u"x", u"X", u"W", u"B"})
        names.push_back(misc::MakeAutoPointer<vxstring>(name));
    operation.axisNames = opCollection::AxisNames(names);
    vxEnrichedPostedMove posted(4);
    for (std::size_t axis = 0; axis < 4; ++axis)
        posted.SetAxisValue(axis, 10.0F + static_cast<float>(axis));
    const opCollection::vxRovanCoreMove move(posted);
    // The move brings x=10, X=11, W=12 and B=13. B and X take theirs, and C keeps the machine's 2.
    // Names match by case, so x doesn't touch X, and W has no axis here.
    EXPECT_THAT(rovan::GetAxisState(processor, operation, move).values, testing::ElementsAre(13, 2, 11));
    EXPECT_EQ(rovan::GetAxes(processor).at(1).value, 2);
}

TEST(AxisState, HasNoEndlessValues)
{
    const auto machine = MakeMachine();
    rovan::vxRovanMachDef::GetObject<rovan::mkdAxis>(u"X", machine->GetNameMap())->SetValue(-1e300);
    rovan::vxRovanMachDef::GetObject<rovan::mkdAxis>(u"C", machine->GetNameMap())->SetValue(1e-300);
    rovan::vxMachineKinematicsProcessor processor(true);
    processor.SetMachineDefinition(*machine);
    // The order is B, C, X. X is cut off at -1e12 since -1e300 doesn't fit into a float, and the
    // tiny value of C becomes 0.
    EXPECT_THAT(rovan::GetAxisState(processor).values, testing::ElementsAre(0, 0, -1e12F));
}

TEST(PartState, TakesBackTransformsAndTools)
{
    rovan::vxMachineKinematicsProcessor processor(MakeMachine(), nullptr);
    const auto get = [&](const vxstring& name) -> rovan::mkdGeometry&
    { return dynamic_cast<rovan::mkdGeometry&>(*processor.GetObjectMap().at(name).position->GetValue()); };
    rovan::mkdGeometry::Matrix displaced;
    displaced(0, 3) = 1;
    get(u"part").SetGeometryTransform(displaced);
    get(u"way").SetGeometryTransform(displaced);
    rovan::ResetGeometryTransforms(processor);
    EXPECT_EQ(get(u"part").GetGeometryTransform(), rovan::mkdGeometry::Matrix());
    // Workpieces are reset, but the toolpath keeps its displacement.
    EXPECT_EQ(get(u"way").GetGeometryTransform(), displaced);

    const std::vector<vxstring> kept = {u"T1"};
    // The result names the tools that were excluded, thus those which aren't in the kept list.
    EXPECT_THAT(rovan::ExcludeHeldTools(processor, kept), testing::ElementsAre(u"T2"));
    EXPECT_FALSE(dynamic_cast<rovan::mkdHeldTool&>(get(u"T1")).IsExcluded());
    EXPECT_TRUE(dynamic_cast<rovan::mkdHeldTool&>(get(u"T2")).IsExcluded());
}

} // namespace
