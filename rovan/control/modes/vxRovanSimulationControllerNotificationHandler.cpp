/*
 * Passes the beginning of a restart on to the simulation's controller as a reset, and writes
 * logged text to the standard output while extra logging of the automation is on.
 */
#include <rovan/control/modes/vxRovanSimulationControllerNotificationHandler.h>

#include <rovan/control/modes/vxRovanSimulationController.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>

#include <iostream>

void vxRovanSimulationControllerNotificationHandler::OnBeginRestart()
{
    m_simulation.GetSimulationController()->Reset();
}

void vxRovanSimulationControllerNotificationHandler::OnLog(const misc::vxstring& text)
{
    if (vxRovanUtilsForAutomation::IsAutomationExtraLoggingEnabled())
        std::cout << text.ToAscii() << std::flush;
}
