#pragma once

#include <engines/verifier/vxKervaDecorator.h>

#include <verifierutil/ViewUpdater.h>

/// While adaptive quality is on and neither the view nor the stock has changed for two seconds, has the verifier show
/// more exactly what the user looks at.
class vxRovanVerificationAQViewUpdater final : public vxKervaDecorator
{
public:
    /// @param notifier null when nobody can ask for another picture: then the next one is more exact, whenever it comes
    vxRovanVerificationAQViewUpdater(misc::vxAutoPointer<vxRovanVerifier> verifier,
                                     const misc::vxAutoPointer<VerifierUtil::RedrawNotifier>& notifier);

    void Draw() override;
    void StartAdaptiveQuality(std::uint32_t value1, const void* value2) override;
    void StopAdaptiveQuality() override;

private:
    class CoreDrawCallback;

    VerifierUtil::vxRefineHelpers::ViewUpdater m_updater;
    std::uint32_t m_change = 0; ///< of the stock, when it was last drawn
};
