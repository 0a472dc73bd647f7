/*
 * Makes an IniSetting for one key out of a form, a getter, a setter and a default. A missing entry
 * is read as the printed default, which must therefore survive its own print and parse. Writing
 * compares texts, not values: with six decimals, 0.1 and 0.1000000001 are the same.
 */
#pragma once

#include <rovan/settings/IniSection.h>
#include <rovan/settings/IniSetting.h>
#include <rovan/settings/iniforms.h>

/// A setting with one key.
/// @param get what gives the value of a const vxRovanIniParams&
/// @param set what takes a vxRovanIniParams& and a value
template <class T, class Get, class Set>
IniSetting MakeIniSetting(const misc::vxstring& key, const iniforms::Form<T>& form, Get get, Set set,
                          const std::type_identity_t<T>& defaultValue, const IniRule& rule = {})
{
    // Reading and writing share this lookup, so that WriteUnlessRead judges by the same places
    // that a later read searches.
    const auto lookup = rule.isOfSection ? IniSection::Lookup::OwnOnly : IniSection::Lookup::WithDefaults;
    const auto read = [=](vxRovanIniParams& params, const IniSection& section)
    {
        const misc::vxstring text = section.Read(key, form.print(defaultValue), lookup);
        set(params, form.parse(text, defaultValue));
    };
    const auto write = [=](const vxRovanIniParams& params, IniSection& section)
    {
        if (rule.store == Store::Never)
            return;
        const misc::vxstring text = form.print(get(params));
        const misc::vxstring defaultText = form.print(defaultValue);
        if (rule.store == Store::UnlessRead)
            section.WriteUnlessRead(key, text, defaultText, lookup);
        else if (rule.store == Store::Always || text != defaultText)
            section.Write(key, text);
    };
    return {read, write};
}
