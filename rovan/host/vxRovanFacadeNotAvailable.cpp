/*
 * Stands in for the presentation methods by refusing them with an exception that carries the
 * method's name. vxRovanFacadePresentation.cpp defines the same three methods, so a program can
 * link just one of the two files.
 */
#include <rovan/host/notavailable.h>
#include <rovan/host/vxRovanFacade.h>

#include <misc/files/filesystem.h>

// What this version doesn't have yet.

vxRovanFacade* vxRovanFacade::CreatePresentationFacade(Window /*window*/, misc::vxFileName& /*presentation*/,
                                                       Window /*verifierWindow*/,
                                                       vxRovanFacadeLoadNotifier* /*notifier*/,
                                                       const vxRovanStartUpParams& /*params*/,
                                                       vxIProgressDialogHandler* /*progress*/)
{
    ThrowNotAvailable(u"CreatePresentationFacade");
}

bool vxRovanFacade::ReadPresentationParamsBinFile(const misc::vxstring& path, vxRovanStartUpParams& /*params*/)
{
    // A missing file is an ordinary "no" and throws nothing; the refusal concerns files that do
    // exist.
    if (!misc::FileExists(path))
        return false;
    ThrowNotAvailable(u"ReadPresentationParamsBinFile");
}

void vxRovanFacade::SaveAsExe(const misc::vxstring& /*path*/, bool /*flag*/, misc::vxstring /*title*/)
{
    ThrowNotAvailable(u"SaveAsExe");
}
