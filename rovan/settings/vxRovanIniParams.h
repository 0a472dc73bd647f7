#pragma once

#include <rovan/settings/SharedSettings.h>

#include <misc/core/vxAutoPointer.h>

/// The application's settings, as they stand in an ini file that people edit, too.
///
/// What the section in use lacks comes from the section "defaults", and what that lacks from SettingList.
class ROVAN_API vxRovanIniParams : public rovan::SharedSettings
{
public:
    /// The section in use, for all records of the process at once.
    enum paramsSetType : std::int32_t
    {
        DefaultSet, ///< "defaults"
        CurrentSet  ///< "startup"
    };

    /// Reads the file, which need not exist; a relative name is one in the current folder. From now on the process uses
    /// the section of that type.
    /// @throws as ReadRovanIniParams
    vxRovanIniParams(const misc::vxstring& iniFileName, const paramsSetType& type);
    vxRovanIniParams(const vxRovanIniParams&) = default;
    vxRovanIniParams& operator=(const vxRovanIniParams&) = default;
    virtual ~vxRovanIniParams() = default;

    /// Only the display units stay as they were when the file has none. What throws ends the reading, and the settings
    /// of later keys keep their values.
    /// @throws misc::vxmiscException NoNumberInText for a text that should be a number
    /// @throws misc::vxRangeException<float> for a colour of the coordinate cross that is none
    /// @throws exceptions::vxRovanException UnknownCollisionDetectionMode
    void ReadRovanIniParams();

    /// Changes the keys that it knows and leaves all else in the file alone. The log tells what could not be written.
    /// @throws misc::vxException for a gradient or a screen position that has no name; the keys before it are written
    virtual void WriteRovanIniParams(bool writesBackground) const;

    // Parts of the same.
    void WriteUIState() const;
    void WriteBackgroundColor() const;

    // Sections

    [[nodiscard]] static misc::vxstring GetSettingsKey(); ///< the one in use
    [[nodiscard]] static misc::vxstring GetCurrentSettingsKey();
    [[nodiscard]] static misc::vxstring GetDefaultSettingsKey();

    /// The key of settings that belong to one NC programme.
    [[nodiscard]] static misc::vxstring GetProgramSpecificParamsKey();
    static void SetParamsType(paramsSetType type) noexcept;

    // One value of any ini file: from the section, else from "defaults", else the given one.
    [[nodiscard]] static bool GetIniBool(const misc::vxstring& section, const misc::vxstring& key, bool defaultValue,
                                         const misc::vxstring& iniFile);
    [[nodiscard]] static int GetIniInt(const misc::vxstring& section, const misc::vxstring& key, int defaultValue,
                                       const misc::vxstring& iniFile);

    /// The text has at most 254 characters.
    [[nodiscard]] static misc::vxstring GetIniString(const misc::vxstring& section, const misc::vxstring& key,
                                                     const misc::vxstring& defaultValue, const misc::vxstring& iniFile);

    /// Bits, written as misc::ReadIniFlags reads them.
    [[nodiscard]] static unsigned int GetIniSuboptionsAsFlags(const misc::vxstring& section, const misc::vxstring& key,
                                                              const unsigned int& defaultFlags,
                                                              const unsigned int& allFlags,
                                                              const misc::vxstring& iniFile);

    // Paths. An empty name stays empty, and an absolute one as it is.

    [[nodiscard]] static misc::vxstring GetFullPathRelativeToCurrentDirectory(const misc::vxstring& name);

    /// In the folder of the program that uses the component; what is only beside the component's own library, there.
    [[nodiscard]] static misc::vxstring GetFullPathRelativeToExeLocation(const misc::vxstring& name);

    /// @param directory stands right before the name, so it should end in a separator
    [[nodiscard]] static misc::vxstring GetFullPathRelativeToGivenDirectory(const misc::vxstring& name,
                                                                            const misc::vxstring& directory);

    // These end in a backslash.
    [[nodiscard]] static misc::vxstring GetExecutablesDirectory();
    [[nodiscard]] static misc::vxstring GetWorkingDirectory();

    /// The way from one place to the other. Where there is none, as between two drives, the target comes back.
    [[nodiscard]] static misc::vxstring GetRelativeFilePath(const misc::vxstring& from, bool fromIsDirectory,
                                                            const misc::vxstring& to, bool toIsDirectory);

    // Files. They are kept as given, and a relative name is one in the program's folder.

    [[nodiscard]] const misc::vxstring& GetIniFilePath() const noexcept { return m_iniFilePath; }
    void SetIniFilePath(const misc::vxstring& path) { m_iniFilePath = path; }

    /// The ini file itself unless somebody sets another one.
    [[nodiscard]] const misc::vxstring& GetToolpathGraphicIniFileName() const noexcept { return m_toolpathIniFile; }
    void SetToolpathGraphicIniFileName(const misc::vxstring& name)
    {
        m_toolpathIniFile = GetFullPathRelativeToExeLocation(name);
    }

    [[nodiscard]] const misc::vxstring& GetMachineDefinitionFileName() const { return Get(List().machineFile).full; }
    void SetMachineDefinitionFileName(const misc::vxstring& name) { SetFile(List().machineFile, name); }
    [[nodiscard]] const misc::vxstring& GetNCFileName() const { return Get(List().ncFile).full; }
    void SetNCFileName(const misc::vxstring& name) { SetFile(List().ncFile, name); }
    void SetDefKeyFileName(const misc::vxstring& name) { SetFile(List().defaultKeyFile, name); }
    void SetCrtKeyFileName(const misc::vxstring& name) { SetFile(List().currentKeyFile, name); }

    [[nodiscard]] const misc::vxstring& GetOriginalVerifierFileName() const { return Get(List().verifier).given; }
    void SetVerifierFileName(const misc::vxstring& name) { SetFile(List().verifier, name); }
    [[nodiscard]] const misc::vxstring& GetOriginalVerifierGUIFileName() const { return Get(List().verifierGui).given; }
    void SetVerifierGUIFileName(const misc::vxstring& name) { SetFile(List().verifierGui, name); }
    void SetVerifierGUIResourceFileName(const misc::vxstring& name) { SetFile(List().verifierGuiResources, name); }
    void SetVerifierGUIIniFileName(const misc::vxstring& name) { SetFile(List().verifierGuiIniFile, name); }

    void SetResourceFileName(const misc::vxstring& name) { SetFile(List().resources, name); }

    /// The library that is used while there is no other; it need not exist.
    [[nodiscard]] static misc::vxstring GetUsualResourceFileName();
    [[nodiscard]] const misc::vxstring& GetAlternateResourceFileName() const
    {
        return Get(List().alternateResources).full;
    }
    void SetAlternateResourceFileName(const misc::vxstring& name) { SetFile(List().alternateResources, name); }
    [[nodiscard]] const misc::vxstring& GetSimulationCommandsFileName() const { return Get(List().commandFile).full; }
    void SetSimulationCommandsFileName(const misc::vxstring& name) { SetFile(List().commandFile, name); }
    [[nodiscard]] misc::vxstring GetLogFileName() const { return Get(List().logFile).full; }
    void SetLogFileName(misc::vxstring name) { SetFile(List().logFile, name); }
    [[nodiscard]] misc::vxstring GetPathToLayout() const { return Get(List().layoutFile).full; }
    void SetPathToLayout(misc::vxstring name) { SetFile(List().layoutFile, name); }

    [[nodiscard]] const misc::vxstring& GetRegistryKeyName() const { return Get(List().registryKey); }
    void SetRegistryKeyName(const misc::vxstring& name) { Set(List().registryKey, name); }
    [[nodiscard]] const misc::vxstring& GetRegistryProfileName() const { return Get(List().registryProfile); }
    void SetRegistryProfileName(const misc::vxstring& name) { Set(List().registryProfile, name); }

    // Start

    [[nodiscard]] bool GetAutoLoad() const { return Get(List().loadsAtStart); }
    void SetAutoLoad(bool isEnabled) { Set(List().loadsAtStart, isEnabled); }
    [[nodiscard]] bool GetAutoStart() const { return Get(List().runsAtStart); }
    void SetAutoStart(bool isEnabled) { Set(List().runsAtStart, isEnabled); }

    /// The system's number of the window in which the application shows itself; 0 for none.
    [[nodiscard]] std::uint32_t GetParentHandle() const { return Get(List().parentWindow); }
    void SetParentHandle(std::uint32_t window) { Set(List().parentWindow, window); }

    [[nodiscard]] bool GetIntegratorsSampleMenuDisabled() const { return Get(List().hidesSampleMenu); }
    void SetIntegratorsSampleMenuDisabled(bool isDisabled) { Set(List().hidesSampleMenu, isDisabled); }

    // What the other records don't have, or call otherwise

    using SharedSettings::SetDisplayUnitSystem;
    /// An empty pointer leaves none.
    void SetDisplayUnitSystem(const misc::vxAutoPointer<measures::vxUnitsFactory::Units>& units);

    [[nodiscard]] static constexpr vxSimulationMetrics GetSimulationMetricsDefault() noexcept { return MoveBased; }
    using SharedSettings::SetSimulationMetrics;
    using SharedSettings::SetSTLTolerance;
    using SharedSettings::SetTargetTolerance;

    [[nodiscard]] bool GetCollControlEnabled() const
    {
        return GetCollisionDetectionParameters().IsCollisionControlEngineEnabled();
    }
    [[nodiscard]] bool IsCollisionColorEnable() const
    {
        return GetCollisionDetectionParameters().IsCollisionColoringEnabled();
    }

    [[nodiscard]] bool IsShowCenterPoint() const { return Get(List().showsCenter); }
    void SetShowCenterPoint(bool isShown) { Set(List().showsCenter, isShown); }
    [[nodiscard]] bool IsShowMachineCenterPoint() const { return Get(List().showsMachineCenter); }
    void SetShowMachineCenterPoint(bool isShown) { Set(List().showsMachineCenter, isShown); }
    [[nodiscard]] bool IsShowMachineEdges() const { return Get(List().showsMachineEdges); }
    void SetShowMachineEdges(bool isShown) { Set(List().showsMachineEdges, isShown); }
    [[nodiscard]] bool IsShowStockEdges() const { return Get(List().showsStockEdges); }
    void SetShowStockEdges(bool isShown) { Set(List().showsStockEdges, isShown); }

    // Switches without a choice any more: setting them does nothing.
    [[nodiscard]] static constexpr bool GetVerifierActivate() noexcept { return true; }
    static constexpr void SetVerifierActivate(const bool& /*isActive*/) noexcept {}
    [[nodiscard]] static constexpr bool IsDynamicToolpathEnalbed() noexcept { return true; }
    static constexpr void SetDynamicToolpathEnabled(bool /*isEnabled*/) noexcept {}
    [[nodiscard]] static constexpr bool IsNotifyCollision() noexcept { return true; }
    static constexpr void SetNotifyCollision(bool /*isNotified*/) noexcept {}
    [[nodiscard]] static constexpr bool GetShowExitButton() noexcept { return false; }
    static constexpr void SetShowExitButton(bool /*isShown*/) noexcept {}

protected:
    [[nodiscard]] static bool IsParamSetCurrent() noexcept;

private:
    void SetFile(const rovan::Setting<rovan::SettingFile>& file, const misc::vxstring& name)
    {
        Set(file, rovan::FindSettingFile(name));
    }

    misc::vxstring m_iniFilePath;
    misc::vxstring m_toolpathIniFile;
};
