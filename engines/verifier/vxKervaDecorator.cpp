#include <engines/verifier/vxKervaDecorator.h>

vxRovanVerifier* vxKervaDecorator::GetInnermostVerifier()
{
    vxRovanVerifier* const inner = &*m_verifier;
    auto* const decorator = dynamic_cast<vxKervaDecorator*>(inner);
    return decorator == nullptr ? inner : decorator->GetInnermostVerifier();
}

vxRovanVerifier* vxKervaDecorator::GetPeer(vxRovanVerifier* other)
{
    auto* const decorator = dynamic_cast<vxKervaDecorator*>(other);
    return decorator == nullptr ? other : decorator->GetInnermostVerifier();
}
