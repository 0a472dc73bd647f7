/*
 * Builds the chain around a new verifier: a call meets the view updater first, then the buffering,
 * then the profiler, and last the verifier that the library has made.
 */
#include <rovan/verification/stack/vxRovanVerifierHandle.h>

#include <rovan/verification/stack/vxRovanVerificationAQViewUpdater.h>
#include <rovan/verification/stack/vxRovanVerificationBuffering.h>
#include <rovan/verification/stack/vxRovanVerificationProfiler.h>
#include <rovan/verification/stack/vxRovanVerifierLibrary.h>

// m_cutCount is declared before m_verifier, so it is already zero when the profiler is given it.
vxRovanVerifierHandle::vxRovanVerifierHandle(const misc::vxAutoPointer<VerifierUtil::RedrawNotifier>& notifier)
    : m_verifier(misc::MakeAutoPointer<vxRovanVerificationAQViewUpdater>(
          misc::MakeAutoPointer<vxRovanVerificationBuffering>(
              misc::MakeAutoPointer<vxRovanVerificationProfiler>(vxRovanVerifierLibrary::CreateVerifier(), m_cutCount)),
          notifier))
{
}
