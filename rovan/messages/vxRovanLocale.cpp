/*
 * Loads the resource library on construction, and lets the locale exist even if that fails with a
 * misc::vxException.
 */
#include <rovan/messages/vxRovanLocale.h>

#include <misc/core/vxException.h>
#include <misc/files/filesystem.h>
#include <misc/messages/debugwarning.h>

namespace rovan
{

vxRovanLocale::vxRovanLocale(const misc::vxstring& resourceLibrary)
{
    try
    {
        InitResource(ResourceLibrary, resourceLibrary, false);
    }
    catch (const misc::vxException& error)
    {
        // A missing library is a normal case and passes silently; one that exists but can't be
        // loaded gives a warning.
        if (misc::FileExists(resourceLibrary))
            misc::WriteWarning(u"vxRovanLocale", error.GetMessage());
    }
}

} // namespace rovan
