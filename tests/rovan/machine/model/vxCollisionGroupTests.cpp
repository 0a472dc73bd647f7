/*
 * Checks that a vxCollisionGroup keeps its names in the order given, duplicates included, that
 * renaming or removing a name affects each entry equal to it, and that case matters.
 */
#include <rovan/machine/model/vxCollisionGroup.h>

#include <gmock/gmock.h>

namespace
{

using testing::ElementsAre;

TEST(vxCollisionGroupTest, FollowsItsObjects)
{
    rovan::vxCollisionGroup group;
    for (const char16_t* const name : {u"X", u"Y", u"X", u"A"})
        group.AddName(name);

    group.RenameName(group.GetNames().front(), u"Z"); // a reference into the list itself
    EXPECT_THAT(group.GetNames(), ElementsAre(u"Z", u"Y", u"Z", u"A"));
    group.RemoveName(group.GetNames().front());
    EXPECT_THAT(group.GetNames(), ElementsAre(u"Y", u"A"));
    EXPECT_TRUE(group.Contains(u"Y"));
    EXPECT_FALSE(group.Contains(u"y"));
}

} // namespace
