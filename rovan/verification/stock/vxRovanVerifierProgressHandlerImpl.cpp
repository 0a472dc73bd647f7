/*
 * Passes a verifier's progress to a dialog and the dialog's abort back to the verifier, registered
 * from construction to destruction.
 */
#include <rovan/verification/stock/vxRovanVerifierProgressHandlerImpl.h>

#include <rovan/messages/vxIProgressDialogHandler.h>

namespace rovan
{

vxRovanVerifierProgressHandlerImpl::vxRovanVerifierProgressHandlerImpl(vxRovanVerifier& verifier,
                                                                       vxIProgressDialogHandler* target)
    : m_verifier(verifier), m_target(target)
{
    // Without a target nothing is registered, so the two callbacks use m_target unchecked.
    m_verifier.SetProgressHandler(m_target != nullptr ? this : nullptr);
}

vxRovanVerifierProgressHandlerImpl::~vxRovanVerifierProgressHandlerImpl()
{
    m_verifier.SetProgressHandler(nullptr);
}

void vxRovanVerifierProgressHandlerImpl::SetProgress(std::uint32_t step, std::uint32_t stepCount)
{
    m_target->SetStepCount(stepCount);
    m_target->SetPos(step);
}

bool vxRovanVerifierProgressHandlerImpl::IsAborted()
{
    // Once true it stays true, even if the dialog later reports otherwise.
    m_hasStopped |= m_target->IsAborted();
    return m_hasStopped;
}

} // namespace rovan
