/*
 * Checks that a posting machine is built once per configuration and then reused, whether building
 * it succeeded or failed. The build function given to the cache writes down each name it is called
 * with, so the string shows what was really built. Renewing the holder's copies makes earlier
 * results void.
 */
#include <rovan/shell/motion/PostingMachines.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/rovan/machine/v2xml/ApplicationLog.h>

#include <post/machines/vx3axMachDef.h>

#include <gmock/gmock.h>

namespace
{

using namespace tests;

TEST(PostingMachines, AreBuiltOnceForEachWayOfPosting)
{
    ApplicationLog log;
    const auto machine = misc::MakeAutoPointer<rovan::vxRovanMachDef>(Metric, false);
    AddObjects(*machine, "slide:X slide:Y");
    rovan::vxMachineKinematicsProcessor processor(true);
    processor.SetMachineDefinition(*machine);
    vxRovanMachineDefinitionHolder holder;

    std::string built;
    const auto build = [&](const rovan::vxRovanMachDef&, const PostingSettings& settings)
    {
        const misc::vxstring& name = settings.configuration.configuration;
        built += name.ToAscii();
        if (name == u"f")
            throw misc::vxException(7, u"broken");
        // The machine under test has only X and Y, so the axis name given for "u" can't be found
        // there, although building succeeds.
        return PostingMachines::Built{misc::MakeAutoPointer<post::vx3axMachDef>(post::vxMachDef::Basics()),
                                      {name == u"u" ? u"lost" : u"X"}};
    };
    PostingMachines machines(holder, processor, build);
    const auto update = [&](const char* name)
    {
        machines.UpdatePostingData({.configuration = {name, {}, {}}, .mountings = {}});
        return holder.GetPostingMachine();
    };

    // Returns before building: the string further down has no extra "a" for this call.
    EXPECT_FALSE(update("a")); // no machine yet
    holder.SetMachineDefinition(machine);
    holder.RenewCopies();
    const auto first = update("a");
    ASSERT_TRUE(first);
    EXPECT_THAT(holder.GetPostingAxisNames(), testing::ElementsAre(u"X"));
    first->SetSpindleDirection({1, 0, 0}); // as the operation needs it

    // Asked for twice, yet the string and the log hold one entry for each, so failures are
    // remembered too. They also clear the axis names left by "a".
    for (const char* const name : {"f", "u", "f", "u"})
        EXPECT_FALSE(update(name)) << name;
    EXPECT_TRUE(holder.GetPostingAxisNames().empty());
    EXPECT_THAT(log.TakeLines(), testing::ElementsAre(testing::HasSubstr("7 broken"), testing::HasSubstr("lost")));
    EXPECT_TRUE(update("b"));
    // Comes from the cache, but with the direction it was built with: the change to {1, 0, 0}
    // above must not reach the next user.
    EXPECT_EQ(update("a")->GetSpindleDirection().z, 1);
    EXPECT_EQ(built, "afub");

    holder.RenewCopies(); // the machine was edited
    // Both are built again, also the one that failed, as an edited machine may suit it.
    update("f");
    update("a");
    EXPECT_EQ(built, "afubfa");
}

} // namespace
