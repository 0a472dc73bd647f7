/*
 * Keeps one locale pointer for each thread, which the setter replaces and the getter fills when it
 * is empty.
 */
#include <rovan/errors/machdeflocale.h>

#include <misc/messages/vxLocaleDefault.h>

namespace rovan
{
namespace
{

misc::vxAutoPointer<interact::vxLocaleIntf>& GetLocaleOfThread()
{
    thread_local misc::vxAutoPointer<interact::vxLocaleIntf> locale;
    return locale;
}

} // namespace

void SetMachDefLocale(const misc::vxAutoPointer<interact::vxLocaleIntf>& locale)
{
    GetLocaleOfThread() = locale;
}

misc::vxAutoPointer<interact::vxLocaleIntf> GetMachDefLocale()
{
    misc::vxAutoPointer<interact::vxLocaleIntf>& locale = GetLocaleOfThread();
    // Also true after SetMachDefLocale was given an empty pointer, which so brings back the
    // default.
    if (!locale)
        locale = misc::MakeAutoPointer<interact::vxLocaleDefault>();
    return locale;
}

} // namespace rovan
