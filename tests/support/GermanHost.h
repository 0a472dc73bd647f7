#pragma once

#include <tests/support/TemporaryFolder.h>

#include <locale>
#include <string>

namespace tests
{

/// Until the object goes, this process is a host that runs in German: its decimal point is a comma.
class GermanHost
{
public:
    GermanHost();
    ~GermanHost();

    GermanHost(const GermanHost&) = delete;
    GermanHost& operator=(const GermanHost&) = delete;

    /// False where the machine has no German locale and can't make one.
    [[nodiscard]] bool IsGerman() const { return m_isGerman; }

    static constexpr const char* LocaleName = "de_DE.UTF-8";

private:
    [[nodiscard]] bool Switch();

    TemporaryFolder m_ownLocales;
    std::locale m_before;
    bool m_isGerman;
};

} // namespace tests
