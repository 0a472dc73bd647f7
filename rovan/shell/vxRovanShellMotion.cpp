/*
 * Moves the machine by hand or by one move, handing the work to the motion, navigation and tool
 * point members. Movement by hand goes through MoveByHand, which opens a request and prepares
 * collisions and meshes before the movement itself runs. The overloads that take a Move open no
 * request here, but require equipment before they touch the kinematics.
 */
#include <rovan/shell/vxRovanShell.h>

#include <misc/core/Attempts.h>

void vxRovanShell::ApplyAxisValue(const misc::vxstring& name, double value, bool isAlone)
{
    MoveByHand([&] { m_motion.ApplyAxisValue(name, value, isAlone); });
}

void vxRovanShell::MoveByHand(const std::function<void()>& move)
{
    const auto request = BeginRequest();
    misc::Attempts attempts; // what can't be checked doesn't keep the machine from moving
    attempts.Try(
        [this]
        {
            m_collisions.LeaveProgramme();
            m_material.meshes.SettleTurningParts();
        });
    attempts.Try(move);
    attempts.Finish();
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
    // Lives until the function returns, so it also covers the equipment check; it is all that sets
    // this apart from ApplyMove.
    const vxRovanCollisionUpdateGuard guard(m_collisions, false);
    m_navigation.RequireEquipment();
    m_motion.ApplyMoveToKinematics(m_core.GetCurrentOperation(), move);
}

void vxRovanShell::KeepToolPoint(const MovePlace& previous, const MovePlace& next, Move& partialMove)
{
    m_toolPoint.Keep(previous, next, partialMove);
}
