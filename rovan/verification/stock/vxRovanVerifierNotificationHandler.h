#pragma once

#include <rovan/messages/warningkinds.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>

#include <engines/verifier/listeners.h>

namespace rovan
{

/// Takes what a verifier has to say to the user to all who listen to the simulation.
class vxRovanVerifierNotificationHandler final : public VerifierUtil::NotificationHandler
{
public:
    /// @param dispatcher lives longer
    explicit vxRovanVerifierNotificationHandler(const vxRovanNotificationDispatcher& dispatcher) noexcept
        : m_dispatcher(dispatcher)
    {
    }

    void Notify(std::uint32_t code, const misc::vxstring& text) override
    {
        constexpr std::uint32_t Warning = 3327;
        if (code == Warning)
            m_dispatcher.NotifyWarningMessage({VerificationWarning, text});
    }

private:
    const vxRovanNotificationDispatcher& m_dispatcher;
};

} // namespace rovan
