#pragma once

#include <engines/verifier/vxRovanVerifier.h>

#include <verifierutil/RedrawNotifier.h>

/// Owns a verifier as the simulation works with it: behind decorators, which count its cuts, hold them back until many
/// can be made at a time, and have it look closer where the user does.
class vxRovanVerifierHandle
{
public:
    /// @param notifier of the views in which its stock is seen; null when nobody can ask them for another picture
    explicit vxRovanVerifierHandle(const misc::vxAutoPointer<VerifierUtil::RedrawNotifier>& notifier = {});
    vxRovanVerifierHandle(const vxRovanVerifierHandle&) = delete;
    vxRovanVerifierHandle& operator=(const vxRovanVerifierHandle&) = delete;

    [[nodiscard]] vxRovanVerifier* operator->() const noexcept { return m_verifier.Get(); }
    [[nodiscard]] vxRovanVerifier& operator*() const noexcept { return *m_verifier; }
    [[nodiscard]] vxRovanVerifier* Get() const noexcept { return m_verifier.Get(); }

    /// How many cuts the verifier has got since its last StopCutting. Joined ones count once.
    [[nodiscard]] std::uint32_t GetCutCount() const noexcept { return m_cutCount; }

private:
    std::uint32_t m_cutCount = 0;
    misc::vxAutoPointer<vxRovanVerifier> m_verifier; ///< the outermost decorator
};
