/*
 * Keeps the parameters of a presentation in two places: what is a shared setting lies in the base
 * class under a key from List(), the rest in members here. Many methods only give a shared setting
 * another name, so a change through one name shows under the other. Read and Write of the record
 * go through these methods and keys, and MakeStartUpParams copies settings by key. A new member is
 * therefore neither stored nor passed on until it is added there.
 */
#pragma once

#include <rovan/settings/SharedSettings.h>
#include <rovan/view/vxRovanView.h>

#include <misc/core/vxAutoPointer.h>

#include <array>

/// All that a presentation needs besides its machine and its job: which files it has, and how it looks.
///
/// Names of files are kept as they are given. Views are counted from 0 to 3.
class ROVAN_API vxRovanPresentationParams : public rovan::SharedSettings
{
public:
    using Units = misc::vxAutoPointer<measures::vxUnitsFactory::Units>;

    vxRovanPresentationParams()
    {
        // One value for each view. Files before version 1096 have at most that of view 0, so after
        // reading them the views 1 to 3 still have this 1.
        Set(List().showsStock, {1, 1, 1, 1});
        Set(List().showsMachineCenter, false); // no file has it
    }
    // Who is moved from stays as he was.
    vxRovanPresentationParams(const vxRovanPresentationParams&) = default;
    // With the copies declared, the language adds no moves, so std::move makes a copy here.
    vxRovanPresentationParams& operator=(const vxRovanPresentationParams&) = default;
    ~vxRovanPresentationParams() = default;

    // Files

    [[nodiscard]] const misc::vxstring& GetMachineDefinitionFileName() const noexcept { return m_machineFile; }
    void SetMachineDefinitionFileName(const misc::vxstring& name) { m_machineFile = name; }
    [[nodiscard]] const misc::vxstring& GetNCFileName() const noexcept { return m_ncFile; }
    void SetNCFileName(const misc::vxstring& name) { m_ncFile = name; }
    [[nodiscard]] bool UsingSIMFile() const noexcept { return m_usesSimFile; }
    void SetUsingSIMFile(bool isUsed) noexcept { m_usesSimFile = isUsed; }
    // The setting has two parts, and both get the name as it is, since nothing is looked up here.
    // The same holds for the verifier's files below; for its ini file MakeStartUpParams puts the
    // result of FindSettingFile into the start-up parameters.
    void SetResourceFileName(const misc::vxstring& name) { Set(List().resources, {name, name}); }
    void SetVerifierFileName(const misc::vxstring& name) { Set(List().verifier, {name, name}); }
    void SetVerifierGUIFileName(const misc::vxstring& name) { Set(List().verifierGui, {name, name}); }
    void SetVerifierGUIResourceFileName(const misc::vxstring& name) { Set(List().verifierGuiResources, {name, name}); }
    void SetVerifierGUIIniFileName(const misc::vxstring& name) { Set(List().verifierGuiIniFile, {name, name}); }
    [[nodiscard]] const misc::vxstring& GetToolpathGraphicIniFileName() const noexcept { return m_toolpathIniFile; }
    void SetToolpathGraphicIniFileName(const misc::vxstring& name) { m_toolpathIniFile = name; }
    [[nodiscard]] const misc::vxstring& GetCustomIconsDLLFileName() const noexcept { return m_iconsFile; }
    void SetCustomIconsDLLFileName(const misc::vxstring& name) { m_iconsFile = name; }
    [[nodiscard]] const misc::vxstring& GetBgFile() const { return GetBgImage(); }
    void SetBgFile(const misc::vxstring& name) { SetBgImage(name); }

    // How it looks

    [[nodiscard]] misc::vxstring GetCaption() const { return m_caption; }
    // Taken by value and moved, so a temporary caption needs no further copy if the string can be
    // moved.
    void SetCaption(misc::vxstring caption) { m_caption = std::move(caption); }
    [[nodiscard]] mmedia::vxScreenPosition::position GetBGPosition() const { return GetBgImagePos(); }
    void SetBgImagePosition(const mmedia::vxScreenPosition::position& position) { SetBgImagePos(position); }
    [[nodiscard]] int GetMultiviewLayout() const { return GetViewsLayout(); }
    void SetMultiviewLayout(int layout) { SetViewsLayout(layout); }
    [[nodiscard]] bool IsShowCenterPoint() const { return Get(List().showsCenter); }
    void SetShowCenterPoint(bool isShown) { Set(List().showsCenter, isShown); }
    [[nodiscard]] bool IsShowMachineCenterPoint() const { return Get(List().showsMachineCenter); }
    void SetShowMachineCenterPoint(bool isShown) { Set(List().showsMachineCenter, isShown); }
    [[nodiscard]] bool IsShowMachineEdges() const { return Get(List().showsMachineEdges); }
    void SetShowMachineEdges(bool areShown) { Set(List().showsMachineEdges, areShown); }
    [[nodiscard]] bool IsShowStockEdges() const { return Get(List().showsStockEdges); }
    void SetShowStockEdges(bool areShown) { Set(List().showsStockEdges, areShown); }
    [[nodiscard]] int IsShowMachine(int view) const { return IsShowHousing(view); }
    // Machine and housing are one setting: showing or hiding one does the same to the other in
    // that view.
    void SetShowMachine(int state, int view) { SetShowHousing(state, view); }
    [[nodiscard]] const vxRovanView& GetCapturedView(int view) const
    {
        // The view has to lie in 0 to ViewCount - 1, as operator[] doesn't check it. The reference
        // is to the member, so a later SetCapturedView for this view changes what it shows.
        return m_cameras[static_cast<std::size_t>(view)];
    }
    void SetCapturedView(const vxRovanView& camera, int view) { m_cameras[static_cast<std::size_t>(view)] = camera; }

    // How it runs

    [[nodiscard]] bool IsEnableVerification() const noexcept { return m_cutsStock; }
    void SetEnableVerification(bool isEnabled) noexcept { m_cutsStock = isEnabled; }
    [[nodiscard]] bool GetMeshRuntimeAdjustmentEnabled() const { return IsMeshRuntimeAdjustmentEnabled(); }
    /// Null for those of the machine. Copies share it.
    [[nodiscard]] const Units& GetDisplayUnitSystem() const noexcept { return m_units; }
    void SetDisplayUnitSystem(const Units& units) { m_units = units; }

    // Here these take every value.
    using SharedSettings::SetSimulationMetrics;
    using SharedSettings::SetSTLTolerance;
    using SharedSettings::SetTargetTolerance;

private:
    misc::vxstring m_machineFile;
    misc::vxstring m_ncFile;
    // After reading a file of version 381 or later this is a fixed name, whatever the file says.
    misc::vxstring m_toolpathIniFile;
    misc::vxstring m_iconsFile;
    misc::vxstring m_caption;
    Units m_units;
    // Indexed by view. They are no shared setting, so MakeStartUpParams doesn't pass them on.
    std::array<vxRovanView, ViewCount> m_cameras;
    bool m_usesSimFile = false;
    // Files before version 201 have no field for it, so for them verification stays on.
    bool m_cutsStock = true;
};
