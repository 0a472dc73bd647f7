/*
 * Switches the global locale to German, first building that locale in a temporary folder if the
 * machine lacks it, and restores the former one at the end.
 */
#include <tests/support/GermanHost.h>

#include <stdexcept>

#include <stdlib.h>

namespace tests
{

// Switch runs after m_before has copied the old locale, because m_before is declared ahead of
// m_isGerman.
GermanHost::GermanHost() : m_isGerman(Switch())
{
    if (m_isGerman)
        return;
    const std::string make =
        "localedef -i de_DE -f UTF-8 '" + (m_ownLocales.Path() / LocaleName).string() + "' >/dev/null 2>&1";
    if (system(make.c_str()) != 0)
        return;
    setenv("LOCPATH", m_ownLocales.Path().c_str(), 1);
    m_isGerman = Switch();
}

GermanHost::~GermanHost()
{
    unsetenv("LOCPATH");
    std::locale::global(m_before);
}

bool GermanHost::Switch()
{
    try
    {
        std::locale::global(std::locale(LocaleName)); // which sets the C library's locale, too
        return true;
    }
    catch (const std::runtime_error&)
    {
        return false;
    }
}
} // namespace tests
