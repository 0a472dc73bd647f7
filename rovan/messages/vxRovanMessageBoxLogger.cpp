/*
 * Logs the text of each message box before it decides whether to show the box.
 */
#include <rovan/messages/vxRovanMessageBoxLogger.h>

#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>

namespace rovan
{

int vxRovanMessageBoxLogger::MsgBox(const misc::vxstring& text, const misc::vxstring& caption, unsigned int type)
{
    // Comes first, so that the text is logged even while the box waits for an answer.
    WriteToLog(LogPrefix + text);
    if (vxRovanUtilsForAutomation::IsAutomationEnabled())
        return 0;
    return vxLocaleDecorator::MsgBox(text, caption, type);
}

} // namespace rovan
