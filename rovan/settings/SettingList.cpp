/*
 * Builds the list of settings and ties its lines to the ini file. While the list is constructed,
 * each line puts its own address into it, and most make an IniSetting out of a form, a getter and
 * a setter. These getters and setters work on whatever record they are handed, so the list itself
 * holds defaults and rules but no record's values.
 */
#include <rovan/settings/SettingList.h>

#include <rovan/settings/iniforms.h>
#include <rovan/settings/makeinisetting.h>
#include <rovan/settings/vxRovanIniParams.h>

#include <platform/lasting.h>

namespace rovan
{
namespace
{

/// How values are written unless their line says else.
template <class T>
const iniforms::Form<T>& GetUsualForm()
{
    // Integers and enumerations without a form of their own reach the last branch:
    // backgroundPosition is written as a whole number.
    if constexpr (std::is_same_v<T, bool>)
        return iniforms::Flag;
    else if constexpr (std::is_same_v<T, double>)
        return iniforms::Decimal<double>;
    else if constexpr (std::is_same_v<T, misc::vxstring>)
        return iniforms::Text;
    else if constexpr (std::is_same_v<T, SettingFile>)
        return FileForm;
    else
        return iniforms::Whole<T>;
}

} // namespace

ListedSetting::ListedSetting(SettingList& list, const misc::vxstring& iniKey, Effect takesEffect, IniPart iniPart)
    : key(iniKey), effect(takesEffect), part(iniPart)
{
    // Only the base exists at this point, so the address can be kept but the setting can't be used
    // yet.
    list.m_all.push_back(this);
}

template <class T>
Setting<T>::Setting(SettingList& list, const misc::vxstring& iniKey, const IniSetting& inFile, const Value& initial,
                    Effect takesEffect, IniPart iniPart)
    : ListedSetting(list, iniKey, takesEffect, iniPart), defaultValue(initial)
{
    file = inFile;
}

template <class T>
Setting<T>::Setting(SettingList& list, const misc::vxstring& iniKey, const iniforms::Form<T>& form,
                    const Value& initial, Effect takesEffect, const IniRule& rule,
                    const std::optional<Value>& whenMissing)
    : ListedSetting(list, iniKey, takesEffect, rule.part), defaultValue(initial)
{
    // MakeIniSetting gets just one default, the one for a missing key: multiviewEnabled is false
    // in a new record, but true is passed here.
    file = MakeIniSetting(
        iniKey,
        form,
        [this](const vxRovanIniParams& params) -> const T& { return params.Get(*this); },
        [this](vxRovanIniParams& params, const T& value) { params.Set(*this, value); },
        whenMissing.value_or(initial),
        rule);
}

template <class T>
Setting<T>::Setting(SettingList& list, const misc::vxstring& iniKey, const Value& initial, Effect takesEffect,
                    const IniRule& rule, const std::optional<Value>& whenMissing)
    : Setting(list, iniKey, GetUsualForm<T>(), initial, takesEffect, rule, whenMissing)
{
}

template <class T>
ViewSetting<T>::ViewSetting(SettingList& list, const misc::vxstring& iniKey, const iniforms::Form<T>& form,
                            const PerView<T>& initial, Effect takesEffect, const IniRule& rule,
                            const PerView<T>& whenMissing)
    : Setting<PerView<T>>(list, iniKey, IniSetting(), initial, takesEffect, rule.part)
{
    std::vector<IniSetting> views;
    // For showTool the keys become showTool, showTool[2], showTool[3] and showTool[4], joined
    // below into one entry.
    for (std::size_t view = 0; view < whenMissing.size(); ++view)
        views.push_back(MakeIniSetting(
            view == 0 ? iniKey : iniKey + u"[" + misc::ToString(view + 1) + u"]",
            form,
            [this, view](const vxRovanIniParams& params) { return params.Get(*this)[view]; },
            [this, view](vxRovanIniParams& params, const T& value)
            {
                // The record keeps the four views as one value, so the other three have to be read
                // and set again with it.
                PerView<T> values = params.Get(*this);
                values[view] = value;
                params.Set(*this, values);
            },
            whenMissing[view],
            rule));
    this->file = inirules::Join(views);
}

template <class Record, class Get, class Set>
SettingPart::SettingPart(SettingList& list, const misc::vxstring& iniKey, const Setting<Record>& record, Get get,
                         Set set, const Answer<Record, Get>& whenMissing, Effect takesEffect, const IniRule& rule)
    : ListedSetting(list, iniKey, takesEffect, rule.part)
{
    using T = Answer<Record, Get>;
    // Floating-point parts are written as Distance, while a Setting of type double uses Decimal
    // unless told otherwise.
    const iniforms::Form<T>* form = nullptr;
    if constexpr (std::is_floating_point_v<T>)
        form = &iniforms::Distance<T>;
    else
        form = &GetUsualForm<T>();
    file = MakeIniSetting(
        iniKey,
        *form,
        [&record, get](const vxRovanIniParams& params) -> T { return std::invoke(get, params.Get(record)); },
        [&record, set](vxRovanIniParams& params, const T& value)
        {
            // Starts from what the record has now, so parts that are set one after another add up
            // instead of undoing each other.
            Record changed = params.Get(record);
            std::invoke(set, changed, value);
            params.Set(record, changed);
        },
        whenMissing,
        rule);
}

// Stands here because the settings' constructors are templates defined in this file; defaulted in
// the header, they would be needed wherever a list is made.
SettingList::SettingList() = default;

const SettingList& SettingList::Get()
{
    return platform::GetLasting<SettingList>();
}

} // namespace rovan
