#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/messages/vxLocaleIntf.h>

/// The errors of machine definitions speak the language that was chosen for the thread on which they happen.
namespace rovan
{

/// For the calling thread only: a worker that shall use the locale of the thread that started it has to be told so.
void SetMachDefLocale(const misc::vxAutoPointer<interact::vxLocaleIntf>& locale);

/// Never empty. A thread that has no locale yet gets an interact::vxLocaleDefault and keeps it.
[[nodiscard]] misc::vxAutoPointer<interact::vxLocaleIntf> GetMachDefLocale();

} // namespace rovan
