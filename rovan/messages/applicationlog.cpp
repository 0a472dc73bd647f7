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

} // namespace rovan
