#include <platform/language.h>

#include <tests/support/GermanHost.h>

#include <gmock/gmock.h>

#include <locale>
#include <thread>

#include <locale.h>
#include <stdlib.h>

namespace
{

TEST(language, FollowsTheLocaleOfMessages)
{
    struct Case
    {
        const char* all;
        const char* messages;
        const char* lang;
        platform::LanguageIdentifier language;
    };
    const Case cases[] = {
        {nullptr, nullptr, nullptr, platform::NeutralLanguage},
        {nullptr, nullptr, "C.UTF-8", platform::NeutralLanguage},
        {nullptr, nullptr, "de_AT.UTF-8", 0x0407},
        {nullptr, nullptr, "pt_BR", 0x0416},
        {nullptr, nullptr, "pt_PT@euro", 0x0816},
        {nullptr, nullptr, "den", platform::NeutralLanguage},
        {nullptr, "fr_FR.UTF-8", "de_DE.UTF-8", 0x040C},
        {"", "fr_FR.UTF-8", "de_DE.UTF-8", 0x040C},
        {"C", "fr_FR.UTF-8", "de_DE.UTF-8", platform::NeutralLanguage},
    };
    const auto set = [](const char* name, const char* value)
    { return value != nullptr ? setenv(name, value, 1) : unsetenv(name); };
    for (const Case& each : cases)
    {
        set("LC_ALL", each.all);
        set("LC_MESSAGES", each.messages);
        set("LANG", each.lang);
        EXPECT_EQ(platform::GetLanguageIdentifier(), each.language) << (each.lang != nullptr ? each.lang : "none");
    }
}

TEST(language, FollowsTheThreadBeforeTheEnvironment)
{
    setenv("LC_ALL", "fr_FR.UTF-8", 1);
    const tests::GermanHost host;
    if (!host.IsGerman())
        GTEST_SKIP() << "needs a German locale";
    EXPECT_EQ(platform::GetLanguageIdentifier(), 0x0407);

    const locale_t german = newlocale(LC_ALL_MASK, tests::GermanHost::LocaleName, nullptr);
    std::locale::global(std::locale::classic());
    EXPECT_EQ(platform::GetLanguageIdentifier(), 0x040C);
    uselocale(german);
    EXPECT_EQ(platform::GetLanguageIdentifier(), 0x0407);
    std::thread([] { EXPECT_EQ(platform::GetLanguageIdentifier(), 0x040C) << "on another thread"; }).join();
    uselocale(LC_GLOBAL_LOCALE);
    freelocale(german);
}

} // namespace
