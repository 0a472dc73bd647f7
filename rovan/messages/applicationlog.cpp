/*
 * Keeps the application's logger in one slot for the whole process, through which all the
 * functions here go.
 */
#include <rovan/messages/applicationlog.h>

#include <rovan/messages/SharedSlot.h>

#include <platform/lasting.h>

namespace rovan
{
namespace
{

SharedSlot<misc::vxLogger>& GetSlot()
{
    return platform::GetLasting<SharedSlot<misc::vxLogger>>();
}

} // namespace

void SetApplicationLogger(const misc::vxAutoPointer<misc::vxLogger>& logger)
{
    GetSlot().Put(logger);
}

misc::vxAutoPointer<misc::vxLogger> GetApplicationLogger()
{
    return GetSlot().Get();
}

void WriteToLog(const misc::vxstring& line)
{
    // The local pointer is taken once, so the check and the writing use the same logger even if
    // another thread replaces it meanwhile.
    if (const auto logger = GetApplicationLogger())
        *logger << line << misc::vxLogger::GetLineEnd();
}

} // namespace rovan
