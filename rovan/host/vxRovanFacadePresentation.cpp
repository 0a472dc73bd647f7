/*
 * Packs the loaded job into a presentation and opens such a presentation again. SaveAsExe collects
 * program, job, parameters and companion files in a PresentationFiles object and writes that at
 * the end. CreatePresentationFacade goes the other way: it reads the parameters, creates the
 * facade and loads the job into it. Automatic rendering is held off in both while they work.
 */
#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/errors/vxRovanException.h>
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/customstream.h>
#include <rovan/host/loadpresentation.h>
#include <rovan/host/savepresentation.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/presentation/PresentationFiles.h>
#include <rovan/presentation/startup.h>

#include <misc/files/filesystem.h>
#include <misc/messages/codes.h>

#include <platform/process.h>

// Jobs for people who have nothing of ours.

namespace
{

/// One that isn't where the host says may lie beside the library. The machine itself goes along in ordinary files,
/// which no stream of the host has to read.
void AddCompanions(const std::vector<misc::vxstring>& paths, const misc::vxstring& libraryFolder,
                   PresentationFiles& files)
{
    // Each path is looked up as given, then by its bare name in the library folder. If
    // D:\job\a.dat doesn't exist, a.dat beside the library is added, still under the name a.dat.
    // The custom stream library itself is left out.
    for (const misc::vxstring& path : paths)
        if (const misc::vxstring name = misc::vxFileName(path, false).GetFileName(); name != CustomStreamLibrary)
            files.Add(misc::FileExists(path) ? path : libraryFolder + name, name);
}

} // namespace

bool vxRovanFacade::ReadPresentationParamsBinFile(const misc::vxstring& path, vxRovanStartUpParams& params)
{
    // On false the caller's params are untouched.
    if (!misc::FileExists(path))
        return false;
    params = MakeStartUpParams(LoadPresentationParams(path));
    return true;
}

vxRovanFacade* vxRovanFacade::CreatePresentationFacade(Window window, misc::vxFileName& presentation,
                                                       Window verifierWindow, vxRovanFacadeLoadNotifier* notifier,
                                                       const vxRovanStartUpParams& params,
                                                       vxIProgressDialogHandler* /*progress*/)
{
    // Read before Create, so a file that can't be read leaves no facade behind.
    const vxRovanPresentationParams presentationParams = LoadPresentationParams(presentation.GetFullPath());
    vxRovanFacade* const facade = Create(window, params, verifierWindow);
    // From here on a failure destroys the new facade. The scope is declared before simulation and
    // guard, which are therefore gone when Destroy runs.
    const shell::Scope failure(
        [](bool isFailing)
        {
            if (isFailing)
                Destroy();
        });
    const auto simulation = facade->GetSimulation();
    const vxRovanAutomaticRenderingGuard guard(simulation->shell, false);
    // The notifier gets the facade before the job is loaded, so it can register handlers that see
    // the loading.
    if (notifier != nullptr)
        notifier->OnFacadeCreated(facade);
    LoadPresentation(*facade, *simulation, presentationParams, presentation.GetFolder());
    return facade;
}

void vxRovanFacade::SaveAsExe(const misc::vxstring& path, bool includesRuntime, misc::vxstring title)
{
    rovan::WriteToLog(u"vxRovanFacade::SaveAsExe filename=" + path + u" title =" + title);
    const auto simulation = GetSimulation();
    simulation->Require(statemachines::StateOperation::SaveAsExe);
    // An empty job is refused before any file is collected.
    if (simulation->shell.GetOperations().Empty())
        throw exceptions::vxRovanException(codes::NoOperationDefined, u"No operation is defined");
    // The presentation's own program has this name. The user gets a message box, and the host sees
    // an ordinary return with nothing written.
    if (path == PresentationFiles::ProgramName)
    {
        rovan::Messages::GetMsgAndDisplayMsgBox(u"ErrorMessages", codes::ReservedPresentationName);
        return;
    }
    const vxRovanAutomaticRenderingGuard guard(simulation->shell, false);
    PresentationFiles files;
    const misc::vxstring libraryFolder(platform::GetLibraryFolder());
    files.AddProgram(libraryFolder + u"rovan-presentation\\", includesRuntime);
    const misc::vxstring machine = files.AddJob(simulation->shell); // before what handlers bring
    // DescribePresentation also gets the files and may add to them. The machine name from AddJob
    // is put in afterwards, so it is the one that counts.
    vxRovanPresentationParams params = DescribePresentation(*this, *simulation, files);
    params.SetMachineDefinitionFileName(machine);
    // An empty title falls back to the name in the target path.
    params.SetCaption(title.empty() ? misc::vxFileName(path, false).GetName() : title);
    files.AddParams(params);
    AddCompanions(simulation->machineCompanions, libraryFolder, files);
    // The target path goes to a writer for the first time here, so a failure while collecting
    // leaves it alone.
    WritePresentation(files, path);
}
