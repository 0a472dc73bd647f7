#include <rovan/verification/stack/vxRovanVerifierHandle.h>

vxRovanVerifierHandle::vxRovanVerifierHandle(RedrawRequest /*redraw*/) : m_verifier(CreateVerifier()) {}
