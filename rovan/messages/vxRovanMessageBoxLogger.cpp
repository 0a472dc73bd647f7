#include <rovan/messages/vxRovanMessageBoxLogger.h>

#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>

namespace rovan
{

int vxRovanMessageBoxLogger::MsgBox(const misc::vxstring& text, const misc::vxstring& caption, unsigned int type)
{
    if (const auto logger = GetApplicationLogger())
        *logger << LogPrefix << text << misc::vxLogger::GetLineEnd();
    if (vxRovanUtilsForAutomation::IsAutomationEnabled())
        return 0;
    return vxLocaleDecorator::MsgBox(text, caption, type);
}

} // namespace rovan
