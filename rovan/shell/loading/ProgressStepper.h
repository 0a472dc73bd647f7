#pragma once

#include <rovan/messages/vxIProgressHandlerBase.h>

namespace shell
{

/// Tells a progress handler of many small steps, and the more rarely the less that handler has to do.
class ProgressStepper
{
public:
    /// @param handler may be null
    explicit ProgressStepper(vxIProgressHandlerBase* handler) noexcept : m_handler(handler) {}

    void Step();

private:
    vxIProgressHandlerBase* m_handler;
    std::uint32_t m_untold = 0;
    std::uint32_t m_interval = 1; ///< in steps
};

} // namespace shell
