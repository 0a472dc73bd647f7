/*
 * Tells whether moves have to be checked and switches the cutting of the stock; the rest is handed
 * on to m_collisions. The verification is optional: without one, IsVerifierEnabled is false.
 */
#include <rovan/shell/vxRovanShell.h>

#include <rovan/engine/vxDemsaPlugin.h>
#include <rovan/verification/StockCutting.h>

bool vxRovanShell::ChecksMoves() const
{
    // Either is enough: with the collision checks off and the cutting on, this is still true.
    return m_collisions.ChecksMoves() || IsVerifierEnabled();
}

bool vxRovanShell::IsVerifierEnabled() const
{
    return m_core.verification != nullptr && m_core.verification->IsEnabled();
}

void vxRovanShell::EnableVerification(bool isEnabled)
{
    // The engine has a switch of its own, so it is told even when there is no verification.
    m_core.engine->EnableCutting(isEnabled);
    if (m_core.verification != nullptr)
        m_navigation.KeepPlaceByHand([&] { m_core.verification->SetEnabled(isEnabled); });
}

const vxRovanCollisionDetectionParameters& vxRovanShell::GetCollisionDetectionParameters() const
{
    return m_collisions.GetCollisionDetectionParameters();
}

vxRovanCollisionDetectionParameters::InterpolatedCheckingParameters vxRovanShell::GetStepsOnTheWay() const
{
    return m_collisions.GetStepsOnTheWay();
}

void vxRovanShell::ReportVerifierToolCollision(const opCollection::MovePlace& place, const misc::vxstring& toolName,
                                               const misc::vxstring& otherName, double completion, std::uint32_t flags)
{
    m_collisions.ReportVerifierToolCollision(place, toolName, otherName, completion, flags);
}
