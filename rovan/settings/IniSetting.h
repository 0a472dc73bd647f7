#pragma once

#include <rovan/settings/IniSection.h>
#include <rovan/settings/iniforms.h>
#include <rovan/settings/vxRovanIniParams.h>

#include <functional>

/// A setting of the application: how it is read from the ini file and written there. Most have one key, some a few.
struct IniSetting
{
    std::function<void(vxRovanIniParams&, const IniSection&)> read;
    std::function<void(const vxRovanIniParams&, IniSection&)> write;
};

enum class Store
{
    Always,
    UnlessRead,    ///< only where the file would give another value
    UnlessDefault, ///< for values whose default stands for none
    Never          ///< only people write it
};

struct IniRule
{
    Store store = Store::Always;
    IniSection::Lookup lookup = IniSection::Lookup::WithDefaults;
};

/// A setting with one key.
/// @param get what gives the value of a const vxRovanIniParams&
/// @param set what takes a vxRovanIniParams& and a value
template <class T, class Get, class Set>
IniSetting MakeSetting(const misc::vxstring& key, const iniforms::Form<T>& form, Get get, Set set,
                       const std::type_identity_t<T>& defaultValue, const IniRule& rule = {})
{
    const auto read = [=](vxRovanIniParams& params, const IniSection& section)
    {
        const misc::vxstring text = section.Read(key, form.print(defaultValue), rule.lookup);
        set(params, form.parse(text, defaultValue));
    };
    const auto write = [=](const vxRovanIniParams& params, IniSection& section)
    {
        if (rule.store == Store::Never)
            return;
        const misc::vxstring text = form.print(get(params));
        const misc::vxstring defaultText = form.print(defaultValue);
        if (rule.store == Store::UnlessRead)
            section.WriteUnlessRead(key, text, defaultText, rule.lookup);
        else if (rule.store == Store::Always || text != defaultText)
            section.Write(key, text);
    };
    return {read, write};
}

/// One that is a member of the record.
template <class T, class Record>
IniSetting MakeSetting(const misc::vxstring& key, const iniforms::Form<T>& form, T Record::* member,
                       const std::type_identity_t<T>& defaultValue, const IniRule& rule = {})
{
    return MakeSetting(
        key,
        form,
        [=](const vxRovanIniParams& params) -> const T& { return params.*member; },
        [=](vxRovanIniParams& params, const T& value) { params.*member = value; },
        defaultValue,
        rule);
}
