/*
 * Gives hosts a class with static methods over the library's own functions for key names and
 * binding texts. Names and codes are passed straight through; the two methods for whole bindings
 * report by their result whether they wrote to their second or first argument.
 */
#include <rovan/view/vxRovanActionKeyBindingSerializer.h>

#include <misc/input/keynames.h>

unsigned short vxRovanActionKeyBindingSerializer::GetModifierCode(const misc::vxstring& name)
{
    return misc::GetModifierCode(name);
}

misc::vxstring vxRovanActionKeyBindingSerializer::GetModifierName(const unsigned short& mask)
{
    return misc::GetModifierName(mask);
}

misc::vxVKey vxRovanActionKeyBindingSerializer::GetVKey(const misc::vxstring& name)
{
    return misc::GetVKeyByName(name);
}

misc::vxstring vxRovanActionKeyBindingSerializer::GetVKeyName(const misc::vxVKey& key)
{
    return misc::GetVKeyName(key);
}

bool vxRovanActionKeyBindingSerializer::GetNameFromActionBinding(misc::vxActionKeyBinding& binding,
                                                                 misc::vxstring& text)
{
    // Modifiers alone aren't enough for a text.
    if (!binding.GetKey().IsValid())
        return false;
    text = binding.ToString();
    return true;
}

bool vxRovanActionKeyBindingSerializer::SetActionBindingFromString(misc::vxActionKeyBinding& binding,
                                                                   misc::vxstring& text)
{
    // Read into a value of its own, so that a text that fails doesn't touch the caller's binding.
    const auto read = misc::vxActionKeyBinding::FromString(text);
    if (read)
        binding = *read;
    return read.has_value();
}
