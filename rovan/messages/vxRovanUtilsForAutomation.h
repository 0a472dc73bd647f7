#pragma once

#include <platform/export.h>

/// For runs that nobody watches, such as those of test programs.
class ROVAN_API vxRovanUtilsForAutomation
{
public:
    /// Off until the host switches it on. Then message boxes go to the log only.
    [[nodiscard]] static bool IsAutomationEnabled() noexcept;
    static void SetAutomationEnabled(bool isEnabled) noexcept;
};
