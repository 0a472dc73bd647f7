/*
 * Turns names of keys and modifiers into numbers and back by handing each call on to misc; nothing
 * is kept here, so the static functions need no object.
 */
#include <rovan/view/vxRovanKeyboardBindings.h>

#include <misc/input/keynames.h>

unsigned short vxRovanKeyboardBindings::GetKeyCode(const misc::vxstring& name)
{
    return static_cast<unsigned short>(misc::GetVKeyByName(name).GetCode());
}

misc::vxstring vxRovanKeyboardBindings::GetKeyName(const unsigned short& code)
{
    return misc::GetVKeyName({code, false});
}

unsigned short vxRovanKeyboardBindings::GetModifierCode(const misc::vxstring& name)
{
    return misc::GetModifierCode(name);
}

misc::vxstring vxRovanKeyboardBindings::GetModifierName(const unsigned short& mask)
{
    return misc::GetModifierName(mask);
}
