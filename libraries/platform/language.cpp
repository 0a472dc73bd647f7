#include <platform/language.h>

#include <algorithm>
#include <cstdlib>
#include <string_view>

#include <langinfo.h>
#include <locale.h>

namespace platform
{
namespace
{

struct Language
{
    std::string_view locale; ///< how the names of its locales begin
    LanguageIdentifier identifier;
};

/// A country stands before its language.
constexpr Language Languages[] = {
    {"bg", 0x0402},    {"cs", 0x0405}, {"da", 0x0406}, {"de", 0x0407},    {"el", 0x0408}, {"en", AmericanEnglish},
    {"es", 0x0C0A},    {"fi", 0x040B}, {"fr", 0x040C}, {"hr", 0x041A},    {"hu", 0x040E}, {"it", 0x0410},
    {"ja", 0x0411},    {"ko", 0x0412}, {"nb", 0x0414}, {"nl", 0x0413},    {"no", 0x0414}, {"pl", 0x0415},
    {"ro", 0x0418},    {"ru", 0x0419}, {"sk", 0x041B}, {"sl", 0x0424},    {"sv", 0x041D}, {"th", 0x041E},
    {"tr", 0x041F},    {"uk", 0x0422}, {"vi", 0x042A}, {"pt_BR", 0x0416}, {"pt", 0x0816}, {"zh_HK", 0x0404},
    {"zh_TW", 0x0404}, {"zh", 0x0804},
};

/// That of the calling thread: its own, or the one that the host has set for the process. "C" when nobody has.
std::string_view GetThreadLocale()
{
    const locale_t own = uselocale(nullptr);
    const char* const name =
        own == LC_GLOBAL_LOCALE ? setlocale(LC_MESSAGES, nullptr) : nl_langinfo_l(NL_LOCALE_NAME(LC_MESSAGES), own);
    return name != nullptr ? name : "C";
}

std::string_view GetMessageLocale()
{
    if (const std::string_view locale = GetThreadLocale(); locale != "C" && locale != "POSIX")
        return locale;
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* const value = std::getenv(variable); value != nullptr && *value != '\0')
            return value;
    return {};
}

/// Whether a locale such as "de_AT.UTF-8" is of that language, or of that language and country.
bool IsOfLanguage(std::string_view locale, std::string_view language)
{
    constexpr std::string_view Separators = "_.@";
    return locale.starts_with(language) &&
           (locale.size() == language.size() || Separators.find(locale[language.size()]) != std::string_view::npos);
}

} // namespace

LanguageIdentifier GetLanguageIdentifier()
{
    const std::string_view locale = GetMessageLocale();
    const auto* const language =
        std::ranges::find_if(Languages, [&](const Language& each) { return IsOfLanguage(locale, each.locale); });
    return language != std::end(Languages) ? language->identifier : NeutralLanguage;
}

} // namespace platform
