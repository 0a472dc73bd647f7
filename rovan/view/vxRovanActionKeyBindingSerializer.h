#pragma once

#include <misc/input/vxActionKeyBinding.h>

/// Bindings as texts, for hosts that keep them: "UpArrw,C" for the arrow with Control.
class ROVAN_API vxRovanActionKeyBindingSerializer
{
public:
    // Without such a name, what comes back is 0 or empty.

    [[nodiscard]] static unsigned short GetModifierCode(const misc::vxstring& name);
    [[nodiscard]] static misc::vxstring GetModifierName(const unsigned short& mask);
    /// Capitals don't count.
    [[nodiscard]] static misc::vxVKey GetVKey(const misc::vxstring& name);
    [[nodiscard]] static misc::vxstring GetVKeyName(const misc::vxVKey& key);

    /// False, and the text stays, for a binding without a key.
    static bool GetNameFromActionBinding(misc::vxActionKeyBinding& binding, misc::vxstring& text);
    /// False, and the binding stays, for a text without any name. Unknown names give no key and no modifiers.
    static bool SetActionBindingFromString(misc::vxActionKeyBinding& binding, misc::vxstring& text);
};
