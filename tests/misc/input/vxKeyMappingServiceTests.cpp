/*
 * Checks how a key mapping service fills its default bindings, lays files over them and finds the
 * action of a key. The fixture gives each test its own temporary folder and a service whose sheet
 * knows Fit, Pan and Zoom. Files name an action by the second string of its pair in the sheet,
 * such as ZOOM, while the binding maps use the first, Zoom.
 */
#include <misc/core/codes.h>
#include <misc/input/vxKeyMappingService.h>

#include <platform/path.h>

#include <tests/misc/input/Sheet.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace
{

using namespace misc;
using tests::Raises;

const vxActionKeyBinding A(vxVKey(65, false));
const vxActionKeyBinding B(vxVKey(66, false));
const vxActionKeyBinding C(vxVKey(67, false));

class Service final : public vxKeyMappingService
{
public:
    using vxKeyMappingService::vxKeyMappingService;

    void InitDefaultBindings() override
    {
        // Fit is added twice and the map must keep A, the first; A may still serve Zoom as well.
        AddBinding(GetDefaultBindings(), {u"Fit", A});
        AddBinding(GetDefaultBindings(), {u"Fit", B});
        AddBinding(GetDefaultBindings(), {u"Zoom", A});
    }
};

class vxKeyMappingServiceTest : public testing::Test
{
public:
    [[nodiscard]] vxstring Write(const std::string& name, const std::string& text) const
    {
        tests::WriteBytes(folder.Path() / name, text);
        return platform::FromSystemPath((folder.Path() / name).string());
    }

    const tests::TemporaryFolder folder;
    Service service{MakeAutoPointer<tests::Sheet>(
        std::vector<std::pair<vxstring, vxstring>>{{u"Fit", u"FIT"}, {u"Pan", u"PAN"}, {u"Zoom", u"ZOOM"}})};
};

TEST_F(vxKeyMappingServiceTest, KeepsTheFirstDefaultOfKnownActions)
{
    service.InitDefaultBindings();
    const BindingMap expected = {{u"Fit", A}, {u"Zoom", A}};
    EXPECT_TRUE(service.GetDefaultBindings() == expected);
    EXPECT_TRUE(service.GetCurrentBindings().empty());
    EXPECT_THAT([&] { service.AddBinding(service.GetDefaultBindings(), {u"Fly", A}); },
                Raises(misc::codes::ActionNotInSheet));
    EXPECT_THAT([] { Service(nullptr).InitDefaultBindings(); }, Raises(0, u"Accessing VX_NULL pointer"));
}

TEST_F(vxKeyMappingServiceTest, MergesFiles)
{
    service.InitDefaultBindings();
    // The file changes only what it names: Zoom goes from A to B and Fit stays A. No current
    // bindings were loaded before, so they become equal to the defaults.
    ASSERT_TRUE(service.LoadDefaultBindings(Write("default", "ZOOM=B")));
    const BindingMap defaults = {{u"Fit", A}, {u"Zoom", B}};
    EXPECT_TRUE(service.GetDefaultBindings() == defaults);
    EXPECT_TRUE(service.GetCurrentBindings() == defaults);

    // An action with nothing after the equals sign stays in the map with an empty binding; Zoom
    // isn't named and keeps B.
    ASSERT_TRUE(service.LoadCurrentBindings(Write("current", "PAN=C\r\nFIT=")));
    const BindingMap current = {{u"Fit", {}}, {u"Pan", C}, {u"Zoom", B}};
    EXPECT_TRUE(service.GetCurrentBindings() == current);

    // These loads fail by an empty name, a leading UTF-8 byte order mark, a file that isn't there
    // or the lack of a sheet, and both maps must stay as they were.
    EXPECT_FALSE(service.LoadCurrentBindings(u""));
    EXPECT_FALSE(service.LoadCurrentBindings(Write("UTF-8", "\xEF\xBB\xBFPAN=A")));
    EXPECT_FALSE(service.LoadDefaultBindings(u"missing"));
    EXPECT_FALSE(Service(nullptr).LoadCurrentBindings(Write("current", "PAN=A")));
    EXPECT_TRUE(service.GetCurrentBindings() == current);
    EXPECT_TRUE(service.GetDefaultBindings() == defaults);

    const vxstring saved = Write("saved", "");
    service.SaveCurrentBindings(saved);
    service.GetCurrentBindings().clear();
    ASSERT_TRUE(service.LoadCurrentBindings(saved));
    EXPECT_TRUE(service.GetCurrentBindings() == current);
}

TEST_F(vxKeyMappingServiceTest, LeavesLoadedBindingsInForce)
{
    // An empty file loads with success and counts as loaded, so the defaults no longer fill the
    // current map.
    ASSERT_TRUE(service.LoadCurrentBindings(Write("current", "")));
    ASSERT_TRUE(service.LoadDefaultBindings(Write("default", "ZOOM=B")));
    EXPECT_TRUE(service.GetCurrentBindings().empty());
}

TEST_F(vxKeyMappingServiceTest, FindsTheActionOfAKey)
{
    const vxActionKeyBinding onlyControl(vxVKey(), 2);
    // B belongs to two actions and Pan is found, though Zoom is listed first. A binding without a
    // key finds nothing even if it is in the map.
    service.MergeIntoCurrent({{u"Zoom", B}, {u"Pan", B}, {u"Fit", onlyControl}});
    EXPECT_EQ(service.GetAction(B), u"Pan");
    EXPECT_EQ(service.GetAction(A), u"Action_Unknown");
    EXPECT_EQ(service.GetAction(vxActionKeyBinding(B.GetKey(), 1)), u"Action_Unknown");
    EXPECT_EQ(service.GetAction(vxActionKeyBinding(vxVKey(66, true))), u"Action_Unknown");
    EXPECT_EQ(service.GetAction(onlyControl), u"Action_Unknown");
}

} // namespace
