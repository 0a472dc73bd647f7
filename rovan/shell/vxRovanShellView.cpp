/*
 * Controls when the picture is drawn and at which pace. ShowRun draws a step of the running
 * simulation, either directly or through the verification, which is then given the drawing as a
 * callback. The view holds the rendering state that both rely on.
 */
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
    using Pace = vxRovanGraphRepresentation::Pace;
    // Asks for the picture anew each time, since there may be none, or another one after drawing.
    const auto setPace = [this](Pace pace)
    {
        if (vxRovanGraphRepresentation* const picture = m_view.GetGraphRepresentation())
            picture->SetPace(pace);
    };
    const auto draw = [&](bool isHurried)
    {
        setPace(isHurried ? Pace::FastRun : Pace::Run);
        FlushGraphUpdates();
        setPace(Pace::Still); // the picture may be another one
    };
    const bool isSeen = m_view.GetGraphRepresentation() != nullptr && !IsPictureHeld();
    // The verification decides about the hurry only when somebody can see the result; otherwise
    // the normal run pace is used.
    if (isSeen && m_core.verification != nullptr && m_core.verification->IsEnabled())
        return m_core.verification->ShowCuts(draw);
    draw(false);
}
