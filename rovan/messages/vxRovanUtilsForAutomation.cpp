#include <rovan/messages/vxRovanUtilsForAutomation.h>

#include <atomic>

namespace
{

constinit std::atomic<bool> isAutomationEnabled = false;

}

bool vxRovanUtilsForAutomation::IsAutomationEnabled() noexcept
{
    return isAutomationEnabled;
}

void vxRovanUtilsForAutomation::SetAutomationEnabled(bool isEnabled) noexcept
{
    isAutomationEnabled = isEnabled;
}
