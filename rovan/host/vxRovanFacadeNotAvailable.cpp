#include <rovan/host/notavailable.h>
#include <rovan/host/vxRovanFacade.h>

#include <misc/files/filesystem.h>

#include <platform/lasting.h>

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
    if (!misc::FileExists(path))
        return false;
    ThrowNotAvailable(u"ReadPresentationParamsBinFile");
}

void vxRovanFacade::SaveAsExe(const misc::vxstring& /*path*/, bool /*flag*/, misc::vxstring /*title*/)
{
    ThrowNotAvailable(u"SaveAsExe");
}

void vxRovanFacade::ExecuteExternalTool(const misc::vxstring& /*group*/, const misc::vxstring& /*tool*/,
                                        const misc::vxstring& /*saveAs*/, vxIProgressDialogHandler* /*progress*/) const
{
    ThrowNotAvailable(u"ExecuteExternalTool");
}

const externalTools::externalToolConfig&
vxRovanFacade::GetExternalToolConfiguration(const misc::vxstring& /*group*/, const misc::vxstring& /*tool*/) const
{
    ThrowNotAvailable(u"GetExternalToolConfiguration");
}

const std::set<std::pair<misc::vxstring, misc::vxstring>>& vxRovanFacade::GetExternalTools() const
{
    struct NoTools : std::set<std::pair<misc::vxstring, misc::vxstring>>
    {
    };
    return platform::GetLasting<NoTools>();
}

bool vxRovanFacade::IsExternalToolAvailable(const misc::vxstring& /*group*/, const misc::vxstring& /*tool*/) const
{
    return false;
}
