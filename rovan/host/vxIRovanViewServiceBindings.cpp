/*
 * Reads and changes the keys and mouse buttons of the simulation through its key mapping service.
 * That service has one map by action name for both, so Take picks the actions of one group out of
 * it and Give builds a map of one group to be merged back. Files and stored settings work on the
 * map as a whole. GetKeys decides first whether there is a service to talk to.
 */
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/vxIRovanViewService.h>
#include <rovan/view/storedbindings.h>
#include <rovan/view/viewactions.h>

namespace
{

using ActionGroup = ViewAction::Group;

// Goes through the known actions rather than the map: names that GetViewActions doesn't list, or
// that belong to another group, are left out. An action missing from the map stays as a new
// Bindings has it.
template <class Bindings, ActionGroup group>
Bindings Take(const misc::BindingMap& map)
{
    Bindings bindings;
    for (const ViewAction& action : GetViewActions())
        if (const auto found = map.find(action.name); action.group == group && found != map.end())
            bindings.Set(action.name, found->second);
    return bindings;
}

/// Also the actions that are bound to nothing.
template <ActionGroup group>
misc::BindingMap Give(const rovan::ActionBindings& bindings)
{
    misc::BindingMap map;
    for (const ViewAction& action : GetViewActions())
        if (action.group == group)
            map[action.name] = bindings.Get(action.name);
    return map;
}

// Ties each type of bindings to its group. Give takes the common type, so there the caller must
// name the right group himself.
constexpr auto TakeKeys = &Take<vxRovanKeyboardBindings, ActionGroup::Keyboard>;
constexpr auto TakeButtons = &Take<vxRovanMouseBindings, ActionGroup::Mouse>;

/// Null where the host draws the picture: there it has the keys and the mouse, too.
misc::vxAutoPointer<misc::vxKeyMappingService> GetKeys(const HostedSimulation& simulation)
{
    // Before there is a picture, GetMachinePicture is null and the service is still given out, so
    // bindings can be set early.
    const bool isHostPicture = simulation.GetMachinePicture() != nullptr && simulation.GetPicture() == nullptr;
    return isHostPicture ? nullptr : simulation.keyMapping;
}

} // namespace

vxRovanKeyboardBindings vxIRovanViewService::GetKeyboardBindings() const
{
    return TakeKeys(GetKeys(*GetSimulation())->GetCurrentBindings());
}

vxRovanMouseBindings vxIRovanViewService::GetMouseBindings() const
{
    const auto keys = GetKeys(*GetSimulation());
    // In a picture of the host, the answer is a newly made set instead of an error.
    return keys ? TakeButtons(keys->GetCurrentBindings()) : vxRovanMouseBindings();
}

vxRovanKeyboardBindings vxIRovanViewService::GetDefaultKeyboardBindings() const
{
    return TakeKeys(GetKeys(*GetSimulation())->GetDefaultBindings());
}

vxRovanMouseBindings vxIRovanViewService::GetDefaultMouseBindings() const
{
    return TakeButtons(GetKeys(*GetSimulation())->GetDefaultBindings());
}

void vxIRovanViewService::SetKeyboardBindings(const vxRovanKeyboardBindings& bindings)
{
    // The map names keyboard actions only, so no mouse action is part of the merge.
    GetKeys(*GetSimulation())->MergeIntoCurrent(Give<ActionGroup::Keyboard>(bindings));
}

void vxIRovanViewService::SetMouseBindings(const vxRovanMouseBindings& bindings)
{
    GetKeys(*GetSimulation())->MergeIntoCurrent(Give<ActionGroup::Mouse>(bindings));
}

void vxIRovanViewService::SetDefaultKeyboardBindings(vxRovanKeyboardBindings& bindings)
{
    // The bindings are only read, although the parameter isn't const.
    GetKeys(*GetSimulation())->MergeIntoDefault(Give<ActionGroup::Keyboard>(bindings));
}

void vxIRovanViewService::SetDefaultMouseBindings(vxRovanMouseBindings& bindings)
{
    GetKeys(*GetSimulation())->MergeIntoDefault(Give<ActionGroup::Mouse>(bindings));
}

bool vxIRovanViewService::SetGraphPluginCurrentKeyBindingsFromStdFile(const misc::vxstring& file)
{
    return GetKeys(*GetSimulation())->LoadCurrentBindings(file);
}

bool vxIRovanViewService::SetGraphPluginDefaultKeyBindingsFromStdFile(const misc::vxstring& file)
{
    return GetKeys(*GetSimulation())->LoadDefaultBindings(file);
}

void vxIRovanViewService::SaveKeyboardBindings(misc::vxstring file)
{
    // In a picture of the host, no file is written and nothing is reported.
    if (const auto keys = GetKeys(*GetSimulation()))
        keys->SaveCurrentBindings(file);
}

bool vxIRovanViewService::SetKeyBindingsToRegistry(const misc::vxstring& keyPath)
{
    // Stores the whole current map, mouse buttons included.
    return StoreBindings(GetKeys(*GetSimulation())->GetCurrentBindings(), keyPath);
}

void vxIRovanViewService::LoadtKeyBindingsFromRegistry(const misc::vxstring& keyPath)
{
    ReadStoredBindings(GetKeys(*GetSimulation())->GetCurrentBindings(), keyPath);
}
