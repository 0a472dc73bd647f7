/*
 * Draws the stock and then refines the areas that an updater picks while adaptive quality is on.
 * Starting and stopping switch that updater along with the decorated verifier, and Draw does the
 * work between the two.
 */
#include <rovan/verification/stack/vxRovanVerificationAQViewUpdater.h>

namespace
{

constexpr std::int32_t RefineDelay = 2000; ///< ms

} // namespace

/// The stock alone, without refining it once more.
class vxRovanVerificationAQViewUpdater::CoreDrawCallback final : public VerifierUtil::vxRefineHelpers::DrawCallback
{
public:
    explicit CoreDrawCallback(vxRovanVerifier& verifier) : m_verifier(verifier) {}
    void Draw() override { m_verifier.Draw(); }

private:
    vxRovanVerifier& m_verifier;
};

vxRovanVerificationAQViewUpdater::vxRovanVerificationAQViewUpdater(
    misc::vxAutoPointer<vxRovanVerifier> verifier, const misc::vxAutoPointer<VerifierUtil::RedrawNotifier>& notifier)
    : vxKervaDecorator(std::move(verifier))
{
    m_updater.SetRedrawNotifier(notifier);
}

void vxRovanVerificationAQViewUpdater::Draw()
{
    vxKervaDecorator::Draw();
    if (!m_updater.IsRunning())
        return;
    // The exchange stores the new count either way, so one change makes the updater forget once:
    // going from 5 to 7 does, the next draw at 7 doesn't.
    if (const std::uint32_t change = GetChangeCount(); change != std::exchange(m_change, change))
        m_updater.Forget();
    // Draws the decorated verifier directly, since this class's own Draw would lead back into
    // Update.
    CoreDrawCallback core(GetVerifier());
    RefineAreas(m_updater.Update(core, GetPrecision()));
}

void vxRovanVerificationAQViewUpdater::StartAdaptiveQuality(std::uint32_t value1, const void* value2)
{
    m_updater.Start(RefineDelay);
    vxKervaDecorator::StartAdaptiveQuality(value1, value2);
}

void vxRovanVerificationAQViewUpdater::StopAdaptiveQuality()
{
    m_updater.Stop();
    vxKervaDecorator::StopAdaptiveQuality();
}
