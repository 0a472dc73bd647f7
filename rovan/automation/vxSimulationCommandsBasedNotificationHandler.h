/*
 * Counts long processes between their start and end, and holds a request to abort that reaches a
 * process with its next progress update. RequestAbort sets or withdraws it, and it lapses when the
 * count is back at 0.
 */
#pragma once

#include <rovan/notify/vxRovanPluginNotificationHandler.h>

namespace rovan
{

/// Knows whether long processes run, and asks them to end.
class vxSimulationCommandsBasedNotificationHandler final : public vxRovanPluginNotificationHandler
{
public:
    void OnInternalProcessStarted() override;
    void OnInternalProcessProgressUpdate(vxIProgressHandlerBase* progress) override;
    void OnInternalProcessEnded() override;
    void OnShutdown() override;

    [[nodiscard]] bool IsProcessRunning() const noexcept { return m_processCount > 0; }
    [[nodiscard]] bool HasSimulationEnded() const noexcept { return m_hasSimulationEnded; }

    void RequestAbort(bool isAborted) noexcept { m_isAbortRequested = isAborted; }

private:
    // A count, so that the end of an inner process doesn't hide an outer one.
    std::uint32_t m_processCount = 0;
    bool m_isAbortRequested = false;
    bool m_hasSimulationEnded = false;
};

} // namespace rovan
