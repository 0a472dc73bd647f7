#pragma once

#include <misc/core/vxstring.h>

/// For runs that nobody watches, such as those of test programs.
class ROVAN_API vxRovanUtilsForAutomation
{
public:
    /// Off until the host switches it on. Then message boxes go to the log only, and the first run of a simulation
    /// starts anew and has a report.
    [[nodiscard]] static bool IsAutomationEnabled() noexcept;
    static void SetAutomationEnabled(bool isEnabled) noexcept;

    /// Whether the log tells more, and goes to the standard output as well.
    [[nodiscard]] static bool IsAutomationExtraLoggingEnabled() noexcept;
    static void SetAutomationExtraLoggingEnabled(bool isEnabled) noexcept;

    // What the host wants to remember of its test. Nothing here reads it.

    [[nodiscard]] static int GetTestID() noexcept;
    static void SetTestID(int identifier) noexcept;
    /// The time in minutes; 60 until it is set.
    [[nodiscard]] static unsigned int GetTestsTimeout() noexcept;
    static void SetTestsTimeout(unsigned int minutes) noexcept;

    /// The file with the settings of such runs, which need not be there: rovan.ini beside the host's program, until a
    /// name is set.
    [[nodiscard]] static misc::vxstring GetIniFileNameForAutomation();
    static void SetIniFileNameForAutomation(const misc::vxstring& path);
};
