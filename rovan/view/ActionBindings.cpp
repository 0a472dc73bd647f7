/*
 * Looks actions up in a map; an unset one yields a shared default binding by reference, without
 * adding an entry.
 */
#include <rovan/view/ActionBindings.h>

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
