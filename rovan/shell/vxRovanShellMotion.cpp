#include <rovan/shell/vxRovanShell.h>

void vxRovanShell::ApplyAxisValue(const misc::vxstring& name, double value, bool isAlone)
{
    const auto request = BeginRequest();
    m_motion.ApplyAxisValue(name, value, isAlone);
}

std::vector<vxRovanAxis> vxRovanShell::GetAvailableAxes() const
{
    return m_motion.GetAvailableAxes();
}

void vxRovanShell::RefreshAxisTable()
{
    m_motion.RefreshAxisTable();
}

shell::ToolPoint::Setting vxRovanShell::GetCurrentRTCPModeSetting() const
{
    return m_toolPoint.GetCurrentRTCPModeSetting();
}

void vxRovanShell::ApplyMove(const Move& move)
{
    m_navigation.RequireEquipment();
    m_motion.ApplyMoveToKinematics(m_core.GetCurrentOperation(), move);
}

void vxRovanShell::ApplyMoveUnchecked(const Move& move)
{
    const vxRovanCollisionUpdateGuard guard(m_collisions, false);
    m_navigation.RequireEquipment();
    m_motion.ApplyMoveToKinematics(m_core.GetCurrentOperation(), move);
}

void vxRovanShell::KeepToolPoint(const MovePlace& previous, const MovePlace& next, Move& partialMove)
{
    m_toolPoint.Keep(previous, next, partialMove);
}
