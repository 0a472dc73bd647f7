#pragma once

#include <cstdint>

namespace platform
{

/// The number by which Windows names a language, in its locales and in the resources of its modules.
using LanguageIdentifier = std::uint16_t;

constexpr LanguageIdentifier NeutralLanguage = 0;
constexpr LanguageIdentifier AmericanEnglish = 0x0409;

/// The language in which the user wants messages: that of the calling thread's locale, or else by the first of LC_ALL,
/// LC_MESSAGES and LANG that is set. Neutral for "C" and for languages that language.cpp doesn't list. Countries that
/// write a language alike share its number.
[[nodiscard]] LanguageIdentifier GetLanguageIdentifier();

} // namespace platform
