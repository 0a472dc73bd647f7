#include <rovan/host/HostedSimulation.h>
#include <rovan/host/vxIRovanViewService.h>
#include <rovan/view/storedbindings.h>
#include <rovan/view/viewactions.h>

namespace
{

using Group = ViewAction::Group;

template <class Bindings, Group group>
Bindings Take(const misc::BindingMap& map)
{
    Bindings bindings;
    for (const ViewAction& action : GetViewActions())
        if (const auto found = map.find(action.name); action.group == group && found != map.end())
            bindings.Set(action.name, found->second);
    return bindings;
}

/// Also the actions that are bound to nothing.
template <Group group>
misc::BindingMap Give(const rovan::ActionBindings& bindings)
{
    misc::BindingMap map;
    for (const ViewAction& action : GetViewActions())
        if (action.group == group)
            map[action.name] = bindings.Get(action.name);
    return map;
}

constexpr auto TakeKeys = &Take<vxRovanKeyboardBindings, Group::Keyboard>;
constexpr auto TakeButtons = &Take<vxRovanMouseBindings, Group::Mouse>;

} // namespace

vxRovanKeyboardBindings vxIRovanViewService::GetKeyboardBindings() const
{
    return TakeKeys(GetSimulation()->keyMapping->GetCurrentBindings());
}

vxRovanMouseBindings vxIRovanViewService::GetMouseBindings() const
{
    return TakeButtons(GetSimulation()->keyMapping->GetCurrentBindings());
}

vxRovanKeyboardBindings vxIRovanViewService::GetDefaultKeyboardBindings() const
{
    return TakeKeys(GetSimulation()->keyMapping->GetDefaultBindings());
}

vxRovanMouseBindings vxIRovanViewService::GetDefaultMouseBindings() const
{
    return TakeButtons(GetSimulation()->keyMapping->GetDefaultBindings());
}

void vxIRovanViewService::SetKeyboardBindings(const vxRovanKeyboardBindings& bindings)
{
    GetSimulation()->keyMapping->MergeIntoCurrent(Give<Group::Keyboard>(bindings));
}

void vxIRovanViewService::SetMouseBindings(const vxRovanMouseBindings& bindings)
{
    GetSimulation()->keyMapping->MergeIntoCurrent(Give<Group::Mouse>(bindings));
}

void vxIRovanViewService::SetDefaultKeyboardBindings(vxRovanKeyboardBindings& bindings)
{
    GetSimulation()->keyMapping->MergeIntoDefault(Give<Group::Keyboard>(bindings));
}

void vxIRovanViewService::SetDefaultMouseBindings(vxRovanMouseBindings& bindings)
{
    GetSimulation()->keyMapping->MergeIntoDefault(Give<Group::Mouse>(bindings));
}

bool vxIRovanViewService::SetGraphPluginCurrentKeyBindingsFromStdFile(const misc::vxstring& file)
{
    return GetSimulation()->keyMapping->LoadCurrentBindings(file);
}

bool vxIRovanViewService::SetGraphPluginDefaultKeyBindingsFromStdFile(const misc::vxstring& file)
{
    return GetSimulation()->keyMapping->LoadDefaultBindings(file);
}

void vxIRovanViewService::SaveKeyboardBindings(misc::vxstring file)
{
    GetSimulation()->keyMapping->SaveCurrentBindings(file);
}

bool vxIRovanViewService::SetKeyBindingsToRegistry(const misc::vxstring& keyPath)
{
    return StoreBindings(GetSimulation()->keyMapping->GetCurrentBindings(), keyPath);
}

void vxIRovanViewService::LoadtKeyBindingsFromRegistry(const misc::vxstring& keyPath)
{
    ReadStoredBindings(GetSimulation()->keyMapping->GetCurrentBindings(), keyPath);
}
