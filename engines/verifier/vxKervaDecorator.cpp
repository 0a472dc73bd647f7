#include <engines/verifier/vxKervaDecorator.h>

vxRovanVerifier* vxKervaDecorator::GetInnermostVerifier()
{
    vxRovanVerifier* const inner = &*m_verifier;
    auto* const decorator = dynamic_cast<vxKervaDecorator*>(inner);
    return decorator == nullptr ? inner : decorator->GetInnermostVerifier();
}

/// It gets another stock: what waits there is for the old one.
vxRovanVerifier* vxKervaDecorator::GetPeer(vxRovanVerifier* other)
{
    auto* const decorator = dynamic_cast<vxKervaDecorator*>(other);
    if (decorator == nullptr)
        return other;
    decorator->StopCutting();
    return decorator->GetInnermostVerifier();
}
