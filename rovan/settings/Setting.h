#pragma once

#include <rovan/settings/IniForm.h>
#include <rovan/settings/IniSetting.h>

#include <array>
#include <optional>

namespace rovan
{

class SettingList;

/// Where a setting takes effect.
enum class Effect
{
    Simulation,  ///< in ApplyStartUpParams
    Checks,      ///< in vxRovanShellCollisionControl
    Views,       ///< in ApplyStartUpParams: what each view shows and follows
    Picture,     ///< where MachinePicture and vxRovanOwnContextGraphRepresentation begin
    Stocks,      ///< in vxRovanVerificationPlugin
    Application, ///< in the program around the component, which only keeps it
    Nowhere      ///< kept for files that have it: there is nothing to choose, or no such engine
};

/// A line of the list. Its constructor adds it there.
struct ListedSetting
{
    ListedSetting(SettingList& list, const misc::vxstring& iniKey, Effect takesEffect, IniPart iniPart);
    ListedSetting(const ListedSetting&) = delete;
    ListedSetting& operator=(const ListedSetting&) = delete;

    misc::vxstring key; ///< in the ini file; of several, the first
    Effect effect;
    IniPart part;
    IniSetting file; ///< empty when another line reads and writes it, too
};

template <class T>
struct Setting : ListedSetting
{
    using Value = std::type_identity_t<T>;

    /// @param initial what a record has that nobody has filled
    /// @param whenMissing what a file without the key says; none for the same
    Setting(SettingList& list, const misc::vxstring& iniKey, const Value& initial, Effect takesEffect,
            const IniRule& rule = {}, const std::optional<Value>& whenMissing = {});

    /// One that isn't written as its type usually is.
    Setting(SettingList& list, const misc::vxstring& iniKey, const iniforms::Form<T>& form, const Value& initial,
            Effect takesEffect, const IniRule& rule = {}, const std::optional<Value>& whenMissing = {});

    /// One with a rule of its own.
    Setting(SettingList& list, const misc::vxstring& iniKey, const IniSetting& inFile, const Value& initial,
            Effect takesEffect, IniPart iniPart = IniPart::Rest);

    T defaultValue;
};

template <class T>
using PerView = std::array<T, 4>;

/// The first view's key is the plain one, the second's ends in "[2]".
template <class T>
struct ViewSetting final : Setting<PerView<T>>
{
    ViewSetting(SettingList& list, const misc::vxstring& iniKey, const iniforms::Form<T>& form,
                const PerView<T>& initial, Effect takesEffect, const IniRule& rule, const PerView<T>& whenMissing);
};

/// A value within the record of another setting.
struct SettingPart final : ListedSetting
{
    template <class Record, class Get>
    using Answer = std::remove_cvref_t<std::invoke_result_t<Get, const Record&>>;

    template <class Record, class Get, class Set>
    SettingPart(SettingList& list, const misc::vxstring& iniKey, const Setting<Record>& record, Get get, Set set,
                const Answer<Record, Get>& whenMissing, Effect takesEffect, const IniRule& rule = {});
};

} // namespace rovan
