/*
 * Checks key bindings on three ways: from text to binding, from the default bindings to their
 * actions and back, and through the stored settings. The tests share only MakeBinding, and the one
 * on settings redirects the folder of the configuration for as long as it runs.
 */
#include <rovan/view/storedbindings.h>
#include <rovan/view/vxRovanActionKeyBindingSerializer.h>
#include <rovan/view/vxRovanGLKeyMappingService.h>

#include <misc/input/keynames.h>

#include <platform/settings.h>

#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <stdlib.h>

namespace
{

using misc::vxActionKeyBinding;
using misc::vxstring;
using Serializer = vxRovanActionKeyBindingSerializer;

vxActionKeyBinding MakeBinding(const char16_t* key, std::uint16_t modifiers)
{
    return vxActionKeyBinding(misc::GetVKeyByName(key), modifiers);
}

TEST(bindings, TextsAreReadAsHostsWriteThem)
{
    // The letters after the comma are bits: C alone gives 2 and SC gives 3, so S is 1. Small
    // letters give none, whereas the name of the key is read in either case. An unknown name still
    // succeeds, with an empty key.
    const struct
    {
        const char16_t* text;
        vxActionKeyBinding binding;
    } cases[] = {
        {u"UpArrw,NONE", vxActionKeyBinding({38, true})},
        {u"uparrw,SC", vxActionKeyBinding({38, true}, 3)},
        {u"UpArrw,sc", vxActionKeyBinding({38, true})}, // capitals count for modifiers
        {u"lMouse", MakeBinding(u"lMouse", 0)},
        {u"nothing,C", vxActionKeyBinding({}, 2)},
    };
    for (const auto& [text, binding] : cases)
    {
        vxActionKeyBinding read;
        vxstring copy = text;
        EXPECT_TRUE(Serializer::SetActionBindingFromString(read, copy)) << copy.ToAscii();
        EXPECT_EQ(read, binding) << copy.ToAscii();
    }

    // An empty text has to fail without touching the binding passed in.
    vxActionKeyBinding kept = MakeBinding(u"F", 1);
    vxstring text;
    EXPECT_FALSE(Serializer::SetActionBindingFromString(kept, text));
    EXPECT_EQ(kept, MakeBinding(u"F", 1));
    vxActionKeyBinding unbound;
    EXPECT_FALSE(Serializer::GetNameFromActionBinding(unbound, text));
}

TEST(bindings, EachKeyHasOneMeaningByDefault)
{
    const auto service = vxRovanGLKeyMappingService::Create();
    EXPECT_FALSE(service->GetCurrentBindings().empty());
    for (const auto& [action, binding] : service->GetCurrentBindings())
    {
        EXPECT_TRUE(binding.GetKey().IsValid()) << action.ToAscii();
        // If two actions shared a binding, the lookup could return only one of them and the other
        // would fail here.
        EXPECT_EQ(service->GetAction(binding).ToAscii(), action.ToAscii());
    }
    EXPECT_EQ(service->GetAction(vxActionKeyBinding({38, true}, 2)), u"Action_Move_Up");
    EXPECT_EQ(service->GetAction(vxActionKeyBinding({38, false}, 2)), u"Action_Unknown") << "that of the number pad";
}

TEST(bindings, SettingsKeepThem)
{
    const tests::TemporaryFolder folder;
    // Settings then go to the temporary folder and not to those of the user. The variable counts
    // for the whole process, hence its removal at the end.
    setenv("XDG_CONFIG_HOME", folder.Path().c_str(), 1);

    const misc::BindingMap defaults = vxRovanGLKeyMappingService::Create()->GetDefaultBindings();
    misc::BindingMap bindings = defaults;
    bindings[u"Action_Fit"] = MakeBinding(u"G", 6);
    // The map read into starts from the defaults, so an action without a key must be stored too,
    // or its default key would come back.
    bindings[u"Action_Zoom_In"] = {};
    EXPECT_TRUE(StoreBindings(bindings, u"Software\\CAM\\Keys"));
    misc::BindingMap read = defaults;
    ReadStoredBindings(read, u"Software\\CAM"); // also below the section
    EXPECT_EQ(read, bindings);

    read = defaults;
    ReadStoredBindings(read, u"Software\\Other");
    EXPECT_EQ(read, defaults);
    unsetenv("XDG_CONFIG_HOME");
}

} // namespace
