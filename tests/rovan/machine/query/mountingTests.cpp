/*
 * Mounts separate trees on places of a machine and checks that the objects they displace come
 * back. The order matters: mount, clear the listed objects, then return what was replaced, after
 * which mounting works again. A clone has to go through the same steps on its own.
 */
#include <rovan/machine/query/mounting.h>

#include <tests/rovan/machine/query/Machines.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using rovan::vxRovanMachDef;

/// A job has the place for itself.
TEST(Mounting, GivesBackWhatBelongsToTheMachine)
{
    vxRovanMachDef machine(Metric, true);
    AddObjects(machine, "slide:X ( transform:table ( fixture:vice ) adapter:nose ( part:head ) )");
    AddObjects(machine, "transform:pallet ( fixture:claw )", u"pallet");
    AddObjects(machine, "part:probe", u"probe");
    // No object is called nobody; a listed name without an object must do no harm.
    machine.SetObjectsToClear({u"table", u"nose", u"nobody"});
    const auto mount = [](vxRovanMachDef& definition)
    {
        rovan::vxRovanMachDefHelper::MountSubDefinition(definition, u"table", u"pallet");
        rovan::vxRovanMachDefHelper::MountSubDefinition(definition, u"nose", u"probe");
        return Join(definition.GetChildNames(u"table")) + u" | " + Join(definition.GetChildNames(u"nose"));
    };
    EXPECT_EQ(mount(machine), u"pallet | probe");
    EXPECT_EQ(mount(machine), u"pallet | probe"); // once more

    const auto copy = machine.Clone(false);
    EXPECT_EQ(copy->GetNameMap().size(), machine.GetNameMap().size());
    for (vxRovanMachDef* const each : {&machine, copy.Get()})
    {
        each->ClearListedObjects();
        each->ReturnReplaced();
        EXPECT_EQ(Join(each->GetChildNames(u"table")), u"vice");
        EXPECT_EQ(Join(each->GetChildNames(u"nose")), u"head");
        // Pallet and claw are back in their own tree, which mounting had drawn on.
        EXPECT_EQ(each->GetNameMap(u"pallet").size(), 2);
    }
    EXPECT_EQ(mount(*copy), u"pallet | probe");

    machine.SetObjectsToClear({u"table", u"X"}); // one carries the other
    machine.ClearListedObjects();
    // X carries both table and nose, so clearing it leaves a single name. The clone taken
    // afterwards must still be able to bring the vice back.
    EXPECT_EQ(machine.GetNameMap().size(), 1);
    const auto whole = machine.Clone(false);
    whole->ReturnReplaced();
    EXPECT_EQ(Join(whole->GetChildNames(u"table")), u"vice");
}

} // namespace
