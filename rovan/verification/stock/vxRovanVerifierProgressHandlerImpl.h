#pragma once

#include <engines/verifier/vxRovanVerifier.h>

class vxIProgressDialogHandler;

namespace rovan
{

/// As long as it lives, a verifier tells the user how far it is, and he can stop it.
class vxRovanVerifierProgressHandlerImpl final : private VerifierUtil::ProgressHandler
{
public:
    /// @param target null for nobody
    vxRovanVerifierProgressHandlerImpl(vxRovanVerifier& verifier, vxIProgressDialogHandler* target);
    vxRovanVerifierProgressHandlerImpl(const vxRovanVerifierProgressHandlerImpl&) = delete;
    vxRovanVerifierProgressHandlerImpl& operator=(const vxRovanVerifierProgressHandlerImpl&) = delete;
    ~vxRovanVerifierProgressHandlerImpl() override;

    /// Whether the verifier has been told to stop.
    [[nodiscard]] bool HasStopped() const noexcept { return m_hasStopped; }

private:
    void SetProgress(std::uint32_t step, std::uint32_t stepCount) override;
    [[nodiscard]] bool IsAborted() override;

    vxRovanVerifier& m_verifier;
    vxIProgressDialogHandler* const m_target;
    bool m_hasStopped = false;
};

} // namespace rovan
