#include <engines/verifier/vxKervaDecorator.h>

vxRovanVerifier* vxKervaDecorator::GetInnermostVerifier() const
{
    vxRovanVerifier* const inner = &*m_verifier;
    const auto* const decorator = dynamic_cast<const vxKervaDecorator*>(inner);
    return decorator == nullptr ? inner : decorator->GetInnermostVerifier();
}

vxRovanVerifier* vxKervaDecorator::GetPeer(vxRovanVerifier* other)
{
    const auto* const decorator = dynamic_cast<const vxKervaDecorator*>(other);
    return decorator == nullptr ? other : decorator->GetInnermostVerifier();
}
