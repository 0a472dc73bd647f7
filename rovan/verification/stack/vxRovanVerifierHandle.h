#pragma once

#include <engines/verifier/vxRovanVerifier.h>

#include <functional>
#include <memory>

/// Owns a verifier as the simulation works with it.
class vxRovanVerifierHandle
{
public:
    /// Asks the picture to draw the stock again. Any thread may call it.
    using RedrawRequest = std::function<void()>;

    /// @param redraw may be empty
    explicit vxRovanVerifierHandle(RedrawRequest redraw = {});

    [[nodiscard]] vxRovanVerifier* operator->() const noexcept { return m_verifier.get(); }
    [[nodiscard]] vxRovanVerifier& operator*() const noexcept { return *m_verifier; }
    [[nodiscard]] vxRovanVerifier* Get() const noexcept { return m_verifier.get(); }

private:
    std::unique_ptr<vxRovanVerifier> m_verifier;
};
