/*
 * Passes calls about the material on to its rooms and to the verification, and skips the cutting
 * and the counting where there is no verification.
 */
#include <rovan/shell/vxRovanShell.h>

#include <rovan/verification/StockCutting.h>

void vxRovanShell::SetKeepMaterialOnLoad(bool keeps)
{
    m_material.job.SetKeepMaterialOnLoad(keeps);
}

void vxRovanShell::FlushVerificationAfterStep()
{
    if (m_core.verification != nullptr && m_core.verification->IsEnabled())
        m_core.verification->ExecutePendingCuts();
}

void vxRovanShell::StoreSimulatedCuts()
{
    // Unlike FlushVerificationAfterStep, this doesn't ask whether the verification is enabled.
    if (m_core.verification != nullptr)
        m_core.timings.SetNumberOfSimulatedCuts(m_core.verification->GetTotalCutCount());
}

void vxRovanShell::CutOffReleasedComponents()
{
    m_material.pieces.CutOffReleasedComponents();
}

bool vxRovanShell::WatchHeldParts(const std::function<void()>& executeCuts)
{
    // The namespace is needed: the bare name would find this method instead of the free function.
    return shell::WatchHeldParts(m_core, m_material.clamping, m_material.pieces, executeCuts);
}
