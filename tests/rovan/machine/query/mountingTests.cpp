#include <rovan/machine/query/mounting.h>

#include <tests/rovan/machine/query/Machines.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using rovan::vxRovanMachDef;

/// Only on adapters all is taken for mounted: files have nothing there.
TEST(Mounting, LeavesWhatBelongsToTheMachine)
{
    vxRovanMachDef machine(Metric, true);
    AddObjects(machine, "slide:X ( transform:table ( fixture:vice ) adapter:nose ( part:head ) )");
    AddObjects(machine, "transform:pallet ( fixture:claw )", u"pallet");
    AddObjects(machine, "part:probe", u"probe");
    machine.SetObjectsToClear({u"table", u"nose", u"nobody"});
    const auto mount = [](vxRovanMachDef& definition)
    {
        rovan::vxRovanMachDefHelper::MountSubDefinition(definition, u"table", u"pallet");
        rovan::vxRovanMachDefHelper::MountSubDefinition(definition, u"nose", u"probe");
        return Join(definition.GetChildNames(u"table")) + u" | " + Join(definition.GetChildNames(u"nose"));
    };
    EXPECT_EQ(mount(machine), u"vice pallet | probe");
    EXPECT_EQ(mount(machine), u"vice pallet | probe"); // once more

    const auto copy = machine.Clone(false);
    EXPECT_EQ(copy->GetNameMap().size(), machine.GetNameMap().size());
    for (vxRovanMachDef* const each : {&machine, copy.Get()})
    {
        each->ClearListedObjects();
        EXPECT_EQ(Join(each->GetChildNames(u"table")), u"vice");
        EXPECT_EQ(Join(each->GetChildNames(u"nose")), u"");
        EXPECT_EQ(each->GetNameMap(u"pallet").size(), 2);
    }
    EXPECT_EQ(mount(*copy), u"vice pallet | probe");
}

} // namespace
