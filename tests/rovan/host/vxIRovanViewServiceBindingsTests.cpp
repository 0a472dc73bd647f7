/*
 * Checks that keyboard bindings can be replaced, saved and read back while the mouse bindings stay
 * the same. A first host sets one key and saves the set, and a second one, made after the first
 * has gone, reads it from the file, so that nothing but the file carries the key over.
 */
#include <misc/input/keynames.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace
{

using misc::vxActionKeyBinding;

TEST(vxIRovanViewServiceBindings, HostsChangeOneKindAtATime)
{
    const tests::TemporaryFolder folder;
    const misc::vxstring file = (folder.Path() / "keys.txt").string();
    const vxActionKeyBinding g(misc::GetVKeyByName(u"G"), 2);
    vxRovanMouseBindings buttons;
    {
        tests::Host host;
        vxIRovanViewService& view = host.facade.GetViewService();
        buttons = view.GetMouseBindings();
        EXPECT_EQ(buttons.GetPaneBinding(), vxActionKeyBinding(misc::GetVKeyByName(u"rMouse")));

        vxRovanKeyboardBindings keys;
        keys.SetFitToScreenBinding(g);
        view.SetKeyboardBindings(keys);
        EXPECT_EQ(view.GetKeyboardBindings().GetFitToScreenBinding(), g);
        EXPECT_EQ(view.GetKeyboardBindings().GetZoomInBinding(), vxActionKeyBinding()) << "not set, so unbound";
        EXPECT_NE(view.GetDefaultKeyboardBindings().GetZoomInBinding(), vxActionKeyBinding());
        EXPECT_EQ(view.GetMouseBindings(), buttons);
        view.SaveKeyboardBindings(file);
    }
    tests::Host host;
    vxIRovanViewService& view = host.facade.GetViewService();
    // The new host doesn't know the key yet, so the load below is what brings it. The missing file
    // is answered with false, not with an exception.
    EXPECT_NE(view.GetKeyboardBindings().GetFitToScreenBinding(), g);
    EXPECT_FALSE(view.SetGraphPluginCurrentKeyBindingsFromStdFile(u"nowhere.txt"));
    EXPECT_TRUE(view.SetGraphPluginCurrentKeyBindingsFromStdFile(file));
    EXPECT_EQ(view.GetKeyboardBindings().GetFitToScreenBinding(), g);
    EXPECT_EQ(view.GetMouseBindings(), buttons);
}

} // namespace
