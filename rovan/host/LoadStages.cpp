/*
 * Tracks the stage that a call has come to and logs it from the destructor if an exception leaves
 * the call.
 */
#include <rovan/host/LoadStages.h>

#include <rovan/messages/LogErrors.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>

#include <misc/core/numbertext.h>

#include <iostream>

void LoadStages::Reach(int stage)
{
    m_stage = stage;
    if (m_shortName != nullptr && vxRovanUtilsForAutomation::IsAutomationExtraLoggingEnabled())
        std::cout << ", debugging(vxRovanFacade::" << m_shortName << ") = " << stage;
}

LoadStages::~LoadStages()
{
    // The counts differ while an exception thrown since construction unwinds the scope; with 1 at
    // both ends the object stays silent.
    if (std::uncaught_exceptions() == m_exceptions || !vxRovanUtilsForAutomation::IsAutomationExtraLoggingEnabled())
        return;
    rovan::LogErrors(
        [this]
        {
            rovan::WriteToLog(u" debuggingStepReached = " + misc::ToString(m_stage) +
                              u", unexpected exception during vxRovanFacade::" + m_function + u" call. ");
        });
}
