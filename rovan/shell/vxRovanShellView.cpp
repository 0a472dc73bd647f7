#include <rovan/shell/vxRovanShell.h>

bool vxRovanShell::SetAutomaticRendering(bool isOn, bool keepsWaiting, bool isForced)
{
    return m_view.SetAutomaticRendering(isOn, keepsWaiting, isForced);
}

bool vxRovanShell::HasPicture() const
{
    return m_view.GetGraphRepresentation() != nullptr;
}

bool vxRovanShell::IsPictureHeld() const
{
    return !m_view.GetAutomaticRendering();
}

void vxRovanShell::FlushGraphUpdates()
{
    m_view.ShowWork();
}
