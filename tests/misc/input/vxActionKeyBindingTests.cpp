/*
 * Checks how the text of a binding, with quotes around a part or around the whole, becomes a key
 * and its modifiers.
 */
#include <misc/input/vxActionKeyBinding.h>

#include <gtest/gtest.h>

namespace
{

using misc::vxActionKeyBinding;
using misc::vxVKey;

TEST(vxActionKeyBinding, IsReadFromTextWithQuotes)
{
    struct Case
    {
        misc::vxstring text;
        std::optional<vxActionKeyBinding> binding;
    };
    const vxVKey up(38, true);
    const vxVKey comma(188, false);
    // Quotes hold UpArrw,C together as one name that fits no key, so the binding is empty; a text
    // without content gives no binding at all.
    const std::vector<Case> cases = {
        {u"\"UpArrw\",C", vxActionKeyBinding(up, 2)},
        {u"\"UpArrw,C\"", vxActionKeyBinding()},
        {u"\",\",S", vxActionKeyBinding(comma, 1)},
        {u",,\"S\"", vxActionKeyBinding(comma, 1)},
        {u"\"\"", std::nullopt},
        {u"", std::nullopt},
    };
    for (const Case& one : cases)
        EXPECT_TRUE(vxActionKeyBinding::FromString(one.text) == one.binding) << one.text.ToAscii();
}

} // namespace
