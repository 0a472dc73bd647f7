#include <rovan/shell/vxRovanShell.h>

#include <rovan/verification/StockCutting.h>

bool vxRovanShell::SetAutomaticRendering(bool isOn, bool keepsWaiting, bool isForced)
{
    return m_view.SetAutomaticRendering(isOn, keepsWaiting, isForced);
}

bool vxRovanShell::IsPictureHeld() const
{
    return !m_view.GetAutomaticRendering();
}

void vxRovanShell::FlushGraphUpdates()
{
    m_view.ShowWork();
}

void vxRovanShell::ShowRun()
{
    const bool isSeen = m_view.GetGraphRepresentation() != nullptr && !IsPictureHeld();
    if (isSeen && m_core.verification != nullptr && m_core.verification->IsEnabled())
        return m_core.verification->ShowCuts([this] { FlushGraphUpdates(); });
    FlushGraphUpdates();
}
