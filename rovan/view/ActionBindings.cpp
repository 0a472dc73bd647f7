#include <rovan/view/ActionBindings.h>

#include <rovan/view/vxRovanKeyboardBindings.h>

#include <misc/input/keynames.h>

namespace rovan
{

const ActionBindings::Binding& ActionBindings::Get(const misc::vxstring& action) const
{
    static const Binding None;
    const auto found = m_bindings.find(action);
    return found == m_bindings.end() ? None : found->second;
}

void ActionBindings::Set(const misc::vxstring& action, const Binding& binding)
{
    m_bindings[action] = binding;
}

} // namespace rovan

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
