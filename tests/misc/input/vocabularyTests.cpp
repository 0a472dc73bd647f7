/*
 * Checks two lookup tables: the sheet that pairs actions with keywords, and the builder that pairs
 * actions with commands. In both, registering an action a second time raises and leaves the first
 * entry in place, and looking up an unknown name raises instead of giving an empty result.
 */
#include <misc/core/codes.h>
#include <misc/input/vxGenericCommandObjectBuilder.h>

#include <tests/misc/input/Sheet.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using namespace misc;
using tests::Raises;

TEST(vxKeyMappingActionStringSheet, PairsActionsWithKeywords)
{
    // Two actions may share a keyword: FIT leads back to Fit, while Fit_2 still has FIT as its
    // keyword.
    tests::Sheet sheet({{u"Zoom", u"ZOOM"}, {u"Fit_2", u"FIT"}, {u"Fit", u"FIT"}});
    EXPECT_EQ(sheet.GetActionString(u"FIT"), u"Fit");
    EXPECT_EQ(sheet.GetFileKeyword(u"Fit_2"), u"FIT");
    EXPECT_TRUE(sheet.IsValidAction(u"Zoom"));
    EXPECT_TRUE(sheet.IsValidKeyword(u"ZOOM"));

    EXPECT_FALSE(sheet.IsValidAction(u"ZOOM"));
    // Keywords are compared exactly, case and spaces included.
    for (const char16_t* const keyword : {u"zoom", u"ZOOM ", u""})
    {
        EXPECT_FALSE(sheet.IsValidKeyword(keyword));
        EXPECT_THAT([&] { (void)sheet.GetActionString(keyword); }, Raises(misc::codes::UnknownFileKeyword));
    }
    EXPECT_THAT([&] { (void)sheet.GetFileKeyword(u"ZOOM"); }, Raises(misc::codes::ActionWithoutKeyword));
    EXPECT_THAT([&] { sheet.AddAction({u"Zoom", u"NEW"}); }, Raises(misc::codes::ActionHasKeyword));
    EXPECT_EQ(sheet.GetFileKeyword(u"Zoom"), u"ZOOM");
}

class Command final : public vxCommand
{
public:
    void Execute() override {}
};

class Builder final : public vxGenericCommandObjectBuilder
{
public:
    void InitCommands() override { RegisterCommand({u"Zoom", zoom}); }

    // Kept as a member so that the test can tell by identity that the refused command did not
    // replace it.
    const vxAutoPointer<vxCommand> zoom = MakeAutoPointer<Command>();
};

TEST(vxGenericCommandObjectBuilder, KeepsTheFirstCommandOfAnAction)
{
    Builder builder;
    builder.InitCommands();
    EXPECT_THAT([&] { builder.RegisterCommand({u"Zoom", MakeAutoPointer<Command>()}); },
                Raises(misc::codes::ActionHasCommand));
    EXPECT_TRUE(builder.GetCommand(u"Zoom") == builder.zoom);
    EXPECT_THAT([&] { (void)builder.GetCommand(u"Fit"); }, Raises(misc::codes::UnknownAction));
}

} // namespace
