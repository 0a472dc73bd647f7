#pragma once

#include <rovan/settings/IniForm.h>

#include <misc/core/numbertext.h>
#include <misc/files/inifile.h>

/// The usual forms.
namespace iniforms
{

/// True only for 1.
inline constexpr Form<bool> Flag{
    [](const misc::vxstring& text, const bool&) { return misc::ParseIniInt(text) == 1; },
    [](const bool& value) { return misc::vxstring(value ? u"1" : u"0"); },
};

/// A whole number, or an enumeration; other text is 0.
template <class T>
inline constexpr Form<T> Whole{
    [](const misc::vxstring& text, const T&) { return static_cast<T>(misc::ParseIniInt(text)); },
    [](const T& value) { return misc::ToString(static_cast<std::int64_t>(value)); },
};

/// A whole number; other text raises misc::codes::NoNumberInText, as it does in the forms below.
template <class T>
inline constexpr Form<T> StrictWhole{
    [](const misc::vxstring& text, const T&) { return misc::FromString<T>(text); },
    [](const T& value) { return misc::ToString(value); },
};

/// The number gets six decimals.
template <class T>
inline constexpr Form<T> Decimal{
    [](const misc::vxstring& text, const T&) { return misc::FromString<T>(text); },
    [](const T& value) { return misc::ToString(value, 0); },
};

/// The same, but an empty value is none.
template <class T>
inline constexpr Form<T> Distance{
    [](const misc::vxstring& text, const T& defaultValue)
    { return text.empty() ? defaultValue : misc::FromString<T>(text); },
    Decimal<T>.print,
};

inline constexpr Form<misc::vxstring> Text{
    [](const misc::vxstring& text, const misc::vxstring&) { return text; },
    [](const misc::vxstring& value) { return value; },
};

} // namespace iniforms
