/*
 * Keeps the key bindings of the picture as texts in a section of the user's settings, one value
 * per action, under the action's name. Writing and reading go through the same list of actions and
 * both leave out the group Other, so those bindings are neither stored nor changed. System errors
 * from the settings end in a result of false when writing, and in silence when reading.
 */
#include <rovan/view/storedbindings.h>

#include <rovan/view/viewactions.h>

#include <platform/settings.h>

#include <system_error>

namespace
{

/// In the section itself, or else in the first one below it that has the value. Capitals count.
const std::u16string* FindText(const platform::SettingsSection& section, std::u16string_view name)
{
    // A value of that name that isn't a text gives null at once, without a look at the sections
    // below.
    for (const auto& value : section.GetValues())
        if (value.name == name)
            return std::get_if<std::u16string>(&value.content);
    // Goes down into each section before the next one beside it, and the first text found wins.
    for (const platform::SettingsSection& below : section.GetSections())
        if (const std::u16string* const text = FindText(below, name))
            return text;
    return nullptr;
}

// An action without a binding gives an empty text. It is written all the same, so that an earlier
// value doesn't come back at the next reading.
misc::vxstring GetText(const misc::BindingMap& bindings, const ViewAction& action)
{
    const auto binding = bindings.find(action.name);
    return binding == bindings.end() ? misc::vxstring() : binding->second.ToString();
}

} // namespace

bool StoreBindings(const misc::BindingMap& bindings, const misc::vxstring& path)
{
    try
    {
        platform::ChangeSettings(
            [&](platform::SettingsSection& root)
            {
                platform::SettingsSection& section = root.OpenSection(path);
                for (const ViewAction& action : GetViewActions())
                    if (action.group != ViewAction::Group::Other)
                        section.SetValue(action.name, GetText(bindings, action).ToStdWString());
            });
        return true;
    }
    catch (const std::system_error&)
    {
        return false;
    }
}

void ReadStoredBindings(misc::BindingMap& bindings, const misc::vxstring& path)
try
{
    const auto settings = platform::ReadSettings();
    const platform::SettingsSection* const section = settings->FindSection(path);
    if (section == nullptr)
        return;
    // Actions without a stored text keep their binding. A text that is found but gives no binding
    // leaves the action unbound.
    for (const ViewAction& action : GetViewActions())
        if (action.group != ViewAction::Group::Other)
            if (const std::u16string* const text = FindText(*section, action.name))
                bindings[action.name] =
                    misc::vxActionKeyBinding::FromString(*text).value_or(misc::vxActionKeyBinding());
}
catch (const std::system_error&)
{
}
