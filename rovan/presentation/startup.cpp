/*
 * Turns a stored presentation into the parameters that the component starts with, in two steps.
 * LoadPresentationParams reads the file and cuts the names of files down to bare ones;
 * MakeStartUpParams then copies settings, using the same keys on both sides. What isn't copied,
 * such as the caption, the cameras and the names of machine and job, has to be taken from the
 * presentation itself.
 */
#include <rovan/presentation/startup.h>

#include <rovan/presentation/vxRovanPresentationParamsBinInput.h>

#include <misc/files/vxFileName.h>
#include <misc/files/vxStdInputStream.h>

namespace
{

// Both classes understand the keys of one list, so a setting goes over whole, for all views at
// once if it has several.
template <class... Settings>
void Copy(const vxRovanPresentationParams& from, vxRovanStartUpParams& to, const Settings&... settings)
{
    (to.Set(settings, from.Get(settings)), ...);
}

} // namespace

vxRovanPresentationParams LoadPresentationParams(const misc::vxstring& path)
{
    misc::vxStdInputStream stream(path);
    vxRovanPresentationParams params;
    vxRovanPresentationParamsBinInput(stream) >> params;

    // Drops the folders of a name: C:\parts\mill.xml becomes mill.xml. A new param that names a
    // file needs its own call below, as Read keeps names as they are.
    const auto bare = [](const misc::vxstring& name) { return misc::vxFileName(name, false).GetFileName(); };
    params.SetMachineDefinitionFileName(bare(params.GetMachineDefinitionFileName()));
    params.SetNCFileName(bare(params.GetNCFileName()));
    params.SetResourceFileName(bare(params.GetResourceFileName()));
    params.SetVerifierFileName(bare(params.GetVerifierFileName()));
    params.SetVerifierGUIFileName(bare(params.GetVerifierGUIFileName()));
    params.SetVerifierGUIResourceFileName(bare(params.GetVerifierGUIResourceFileName()));
    params.SetVerifierGUIIniFileName(bare(params.GetVerifierGUIIniFileName()));
    params.SetCustomIconsDLLFileName(bare(params.GetCustomIconsDLLFileName()));
    params.SetBgFile(bare(params.GetBgFile()));
    return params;
}

vxRovanStartUpParams MakeStartUpParams(const vxRovanPresentationParams& presentation)
{
    const rovan::SettingList& list = presentation.List();
    vxRovanStartUpParams params;
    Copy(presentation,
         params,
         list.backgroundColor,
         list.collisionDetection,
         list.targetOffset,
         list.disablesMachineConfig,
         list.resources,
         list.verifier,
         list.verifierGui,
         list.verifierGuiResources,
         list.multisample,
         list.smoothAngle,
         list.showsCross,
         list.showsCube,
         list.showsRuler,
         list.crossPosition,
         list.rulerPosition,
         list.showsGrid,
         list.spacesGrid,
         list.gridSpacing,
         list.showsMoveList,
         list.moveListPosition,
         list.animationLength,
         list.toolbarTipStyle,
         list.adjustsMeshes,
         list.meshAdjustmentLevel,
         list.usesStlColor,
         list.checksProximity,
         list.safetyDistances);
    Copy(presentation,
         params,
         list.maxFrameRate,
         list.coreEngine,
         list.drawsEngineInArena,
         list.invalidTimeThreshold,
         list.keepsRevolvedAppearance,
         list.hidesCutOffWorkpiece,
         list.showsProgress,
         list.progressPosition,
         list.textColor,
         list.selectedStream,
         list.showsSeveralViews,
         list.viewsLayout,
         list.showsTool,
         list.showsToolpath,
         list.showsWorkpiece,
         list.showsStock,
         list.showsInitialStock,
         list.showsHousing,
         list.showsFixture,
         list.focusesTool,
         list.focusesWorkpiece,
         list.revolvesAllJaws);
    // These go through the setters instead of Copy, so whatever the setters do with a value
    // applies here too.
    params.SetTargetTolerance(presentation.GetTargetTolerance());
    params.SetSTLTolerance(presentation.GetSTLTolerance());
    params.SetToolpathGraphicIniFileName(presentation.GetToolpathGraphicIniFileName());
    // LoadPresentationParams leaves only a bare name, so this file is looked up instead of being
    // copied like the others.
    params.Set(list.verifierGuiIniFile, rovan::FindSettingFile(presentation.GetVerifierGUIIniFileName()));
    // Null means the units of the machine, so nothing is set then.
    if (const auto& units = presentation.GetDisplayUnitSystem())
        params.SetDisplayUnitSystem(*units);
    return params;
}
