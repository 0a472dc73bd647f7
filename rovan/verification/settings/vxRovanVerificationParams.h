#pragma once

#include <rovan/verification/settings/VerificationSettings.h>

#include <misc/core/vxAutoPointer.h>

#include <array>

class IniFileUpdate;
class vxRovanVerifier;

/// How a host wants stocks to be cut, checked and shown, as it keeps that in an ini file. The simulation itself takes
/// nothing from here: the host passes on what it wants, by ApplyTo or value by value.
///
///     vxRovanVerificationParams params(path, vxRovanVerificationParams::GetDefaultIniSection(), true, true);
///     params.SetAccuracy(100);
///     params.WriteToIni();
///
/// Beside its section, the file has another one with values for a single programme: the section plane, the points of
/// the part, colours, and what is shown of deviations. They are read from there only if the file, or the caller, says
/// so. Setters take what they get.
class ROVAN_API vxRovanVerificationParams
{
public:
    using Point = rovan::VerificationSettings::Point;
    using Units = rovan::VerificationSettings::Units;
    using KeyTolerance = rovan::VerificationSettings::KeyTolerance;
    using WorkpieceRepresentations = rovan::VerificationSettings::WorkpieceRepresentations;
    using SelectionMode = rovan::VerificationSettings::SelectionMode;
    using WorkpieceDrawModes = rovan::VerificationSettings::WorkpieceDrawModes;

    /// The value of a tolerance or threshold that nobody has set.
    static constexpr float NotSet = rovan::VerificationSettings::NotSet;

    /// @param iniFileName need not exist; a name without a folder is one in the current folder
    /// @param readNow reads the file, if it is there
    /// @param normalSession writes colours whole into the section; otherwise their keys belong to one programme
    /// @throws as ReadFromIni
    vxRovanVerificationParams(const misc::vxstring& iniFileName, const misc::vxstring& sectionName, bool readNow,
                              bool normalSession);

    // The file

    [[nodiscard]] const misc::vxstring& GetIniFileName() const noexcept { return m_iniFileName; }
    void SetIniFileName(const misc::vxstring& name);
    /// "verifier".
    [[nodiscard]] static misc::vxstring GetDefaultIniSection();
    /// The section with the values for one programme.
    [[nodiscard]] misc::vxstring GetProgramSpecificParamsKey() const;

    /// An empty value counts as missing.
    /// @param restoresProgramValues whether to read the values for one programme; null when the file is to say so
    /// @throws misc::vxmiscException NoNumberInText; settings that come later keep their values then
    void ReadFromIni(misc::vxAutoPointer<bool> restoresProgramValues = {});
    /// Changes the keys that it knows and leaves all else in the file alone. The log tells what could not be written.
    void WriteToIni() const;
    /// Writes only whether the values for one programme are to be read.
    void WriteProgramSpecificParams() const;
    /// Writes only the colours, into any section of any file.
    void WriteAnalysisProgramSpecificParams(misc::vxstring sectionName, misc::vxstring iniFileName) const;

    /// Which parts of tools cut and which are checked, how the stock is coloured, and what a pick selects. To be called
    /// for the verifier that vxRovanPluginNotificationHandler::OnVerificationStarted brings.
    void ApplyTo(vxRovanVerifier& verifier) const;

    // Gouges after a fast-forward
    /// Counts in work with 3 axes.
    [[nodiscard]] bool GetEnableGetGougesAfterFFin3X() const noexcept { return m_settings.gougesAfterFastForward3; }
    void SetEnableGetGougesAfterFFin3X(bool value) noexcept { m_settings.gougesAfterFastForward3 = value; }
    [[nodiscard]] bool GetEnableGetGougesAfterFFin5X() const noexcept { return m_settings.gougesAfterFastForward5; }
    void SetEnableGetGougesAfterFFin5X(bool value) noexcept { m_settings.gougesAfterFastForward5 = value; }
    /// With 3 axes, and 2 that only set the direction.
    [[nodiscard]] bool GetEnableGetGougesAfterFFin32X() const noexcept { return m_settings.gougesAfterFastForward32; }
    void SetEnableGetGougesAfterFFin32X(bool value) noexcept { m_settings.gougesAfterFastForward32 = value; }
    [[nodiscard]] bool GetIndicateInvalidGougeList() const noexcept { return m_settings.indicatesInvalidGougeList; }
    void SetIndicateInvalidGougeList(bool value) noexcept { m_settings.indicatesInvalidGougeList = value; }
    [[nodiscard]] bool IsDisabledMenuWindows() const noexcept { return m_settings.disablesMenuWindows; }
    void SetDisabledMenuWindows(bool value) noexcept { m_settings.disablesMenuWindows = value; }

    // How deep parts of the tool may get into the stock before that is a collision
    [[nodiscard]] float GetFluteTolerance() const noexcept { return m_settings.fluteTolerance; }
    void SetFluteTolerance(float value) noexcept { m_settings.fluteTolerance = value; }
    [[nodiscard]] float GetShaftTolerance() const noexcept { return m_settings.shaftTolerance; }
    void SetShaftTolerance(float value) noexcept { m_settings.shaftTolerance = value; }
    [[nodiscard]] float GetArborTolerance() const noexcept { return m_settings.arborTolerance; }
    void SetArborTolerance(float value) noexcept { m_settings.arborTolerance = value; }
    [[nodiscard]] float GetHolderTolerance() const noexcept { return m_settings.holderTolerance; }
    void SetHolderTolerance(float value) noexcept { m_settings.holderTolerance = value; }
    /// The tolerance counts in rapid moves.
    [[nodiscard]] float GetRapidTolerance() const noexcept { return m_settings.rapidTolerance; }
    void SetRapidTolerance(float value) noexcept { m_settings.rapidTolerance = value; }

    // The model of the stock
    /// Unless it is chosen automatically.
    [[nodiscard]] WorkpieceRepresentations GetWorkpieceRepresentations() const noexcept
    {
        return m_settings.workpieceRepresentation;
    }
    void SetWorkpieceRepresentations(WorkpieceRepresentations value) noexcept
    {
        m_settings.workpieceRepresentation = value;
    }
    [[nodiscard]] bool IsAutoModel() const noexcept { return m_settings.isModelAutomatic; }
    void SetAutoModel(bool value) noexcept { m_settings.isModelAutomatic = value; }
    [[nodiscard]] bool IsDataModelEnable() const noexcept { return m_settings.isDataModelEnabled; }
    void SetDataModelEnable(bool value) noexcept { m_settings.isDataModelEnabled = value; }

    // Parts of the tool
    [[nodiscard]] bool IsCheckEdge() const noexcept { return m_settings.checksEdge; }
    void SetCheckEdge(bool value) noexcept { m_settings.checksEdge = value; }
    /// That doesn't cut.
    [[nodiscard]] bool IsCheckNCEdge() const noexcept { return m_settings.checksNCEdge; }
    void SetCheckNCEdge(bool value) noexcept { m_settings.checksNCEdge = value; }
    [[nodiscard]] bool IsCheckArbor() const noexcept { return m_settings.checksArbor; }
    void SetCheckArbor(bool value) noexcept { m_settings.checksArbor = value; }
    [[nodiscard]] bool IsCheckHolder() const noexcept { return m_settings.checksHolder; }
    void SetCheckHolder(bool value) noexcept { m_settings.checksHolder = value; }
    [[nodiscard]] bool IsCutEdge() const noexcept { return m_settings.cutsWithEdge; }
    void SetCutEdge(bool value) noexcept { m_settings.cutsWithEdge = value; }
    [[nodiscard]] bool IsCutNCEdge() const noexcept { return m_settings.cutsWithNCEdge; }
    void SetCutNCEdge(bool value) noexcept { m_settings.cutsWithNCEdge = value; }
    [[nodiscard]] bool IsCutArbor() const noexcept { return m_settings.cutsWithArbor; }
    void SetCutArbor(bool value) noexcept { m_settings.cutsWithArbor = value; }
    [[nodiscard]] bool IsCutHolder() const noexcept { return m_settings.cutsWithHolder; }
    void SetCutHolder(bool value) noexcept { m_settings.cutsWithHolder = value; }
    [[nodiscard]] bool GetChangeFluteColor() const noexcept { return m_settings.changesFluteColor; }
    void SetChangeFluteColor(bool value) noexcept { m_settings.changesFluteColor = value; }

    // Gouges and excess material
    /// Whether they are shown also where nothing was cut.
    [[nodiscard]] bool IsShowingGougeExcessForUncutEnabled() const noexcept
    {
        return m_settings.showsDeviationsOfUncut;
    }
    void EnableShowGougeExcessForUncut(bool value) noexcept { m_settings.showsDeviationsOfUncut = value; }
    /// 0 for all, as below.
    [[nodiscard]] std::int32_t GetMaxNoOfGougesToDisplay() const noexcept { return m_settings.maxGouges; }
    void SetMaxNoOfGougesToDisplay(std::int32_t value) noexcept { m_settings.maxGouges = value; }
    [[nodiscard]] std::int32_t GetMaxNoOfExcessesToDisplay() const noexcept { return m_settings.maxExcesses; }
    void SetMaxNoOfExcessesToDisplay(std::int32_t value) noexcept { m_settings.maxExcesses = value; }
    /// The distance by which the surface that counts lies outside the part.
    [[nodiscard]] float GetGEOffsetToTarget() const noexcept { return m_settings.deviationOffset; }
    void SetGEOffsetToTarget(float value) noexcept { m_settings.deviationOffset = value; }
    [[nodiscard]] float GetGERelativeThreshold() const noexcept { return m_settings.deviationThreshold; }
    void SetGERelativeThreshold(float value) noexcept { m_settings.deviationThreshold = value; }
    [[nodiscard]] float GetDeviationGraphicOffset() const noexcept { return m_settings.deviationGraphicOffset; }
    void SetDeviationGraphicOffset(float value) noexcept { m_settings.deviationGraphicOffset = value; }

    // How finely the stock is kept: by an accuracy from 0 to 100, which stands for a number of samples, or by a
    // precision
    /// Which of both counts.
    [[nodiscard]] KeyTolerance GetKeyTolerance() const noexcept { return m_settings.keyTolerance; }
    void SetKeyTolerance(KeyTolerance value) noexcept { m_settings.keyTolerance = value; }
    [[nodiscard]] std::int32_t GetAccuracy() const noexcept { return m_settings.accuracy; }
    void SetAccuracy(std::int32_t value) noexcept { m_settings.accuracy = value; }
    [[nodiscard]] float GetPrecision() const noexcept { return m_settings.precision; }
    void SetPrecision(float value) noexcept { m_settings.precision = value; }
    [[nodiscard]] std::int32_t GetAccuracySizeMin3() const noexcept { return m_settings.minSamples; }
    void SetAccuracySizeMin3(std::int32_t value) noexcept { m_settings.minSamples = value; }
    [[nodiscard]] std::int32_t GetAccuracySizeMed3() const noexcept { return m_settings.mediumSamples; }
    void SetAccuracySizeMed3(std::int32_t value) noexcept { m_settings.mediumSamples = value; }
    [[nodiscard]] std::int32_t GetAccuracySizeMax3() const noexcept { return m_settings.maxSamples; }
    void SetAccuracySizeMax3(std::int32_t value) noexcept { m_settings.maxSamples = value; }
    /// In work with 3 axes, and 2 that only set the direction.
    [[nodiscard]] std::int32_t GetAccuracySizeMin32() const noexcept { return m_settings.minSamples32; }
    void SetAccuracySizeMin32(std::int32_t value) noexcept { m_settings.minSamples32 = value; }
    [[nodiscard]] std::int32_t GetAccuracySizeMed32() const noexcept { return m_settings.mediumSamples32; }
    void SetAccuracySizeMed32(std::int32_t value) noexcept { m_settings.mediumSamples32 = value; }
    [[nodiscard]] std::int32_t GetAccuracySizeMax32() const noexcept { return m_settings.maxSamples32; }
    void SetAccuracySizeMax32(std::int32_t value) noexcept { m_settings.maxSamples32 = value; }
    /// Finer where the job allows it.
    [[nodiscard]] bool IsAutoAdjustPrecisionEnabled() const noexcept { return m_settings.adjustsPrecision; }
    void SetAutoAdjustPrecisionEnable(bool value) noexcept { m_settings.adjustsPrecision = value; }

    // The picture
    /// Whether stocks are cut at all.
    [[nodiscard]] bool IsEnabled() const noexcept { return m_settings.isEnabled; }
    void Enable(bool value) noexcept { m_settings.isEnabled = value; }
    [[nodiscard]] SelectionMode GetSelectionMode() const noexcept { return m_settings.selectionMode; }
    void SetSelectionMode(SelectionMode value) noexcept { m_settings.selectionMode = value; }
    /// Red, green and blue, as below.
    [[nodiscard]] const Point& GetLabelBackColor() const noexcept { return m_settings.labelBackColor; }
    void SetLabelBackColor(const Point& value) noexcept { m_settings.labelBackColor = value; }
    [[nodiscard]] const Point& GetLabelTextColor() const noexcept { return m_settings.labelTextColor; }
    void SetLabelTextColor(const Point& value) noexcept { m_settings.labelTextColor = value; }
    [[nodiscard]] float GetLabelTransparency() const noexcept { return m_settings.labelTransparency; }
    void SetLabelTransparency(float value) noexcept { m_settings.labelTransparency = value; }
    [[nodiscard]] bool IsAutoQualityDrawEnabled() const noexcept { return m_settings.adjustsQuality; }
    void SetAutoQualityDrawEnabled(bool value) noexcept { m_settings.adjustsQuality = value; }
    [[nodiscard]] WorkpieceDrawModes GetWorkpieceDrawModes() const noexcept { return m_settings.drawMode; }
    void SetWorkpieceDrawModes(WorkpieceDrawModes value) noexcept { m_settings.drawMode = value; }
    [[nodiscard]] float GetTextureUnCutWidth() const noexcept { return m_settings.uncutTextureWidth; }
    void SetTextureUnCutWidth(float value) noexcept { m_settings.uncutTextureWidth = value; }
    [[nodiscard]] float GetTextureUnCutHeight() const noexcept { return m_settings.uncutTextureHeight; }
    void SetTextureUnCutHeight(float value) noexcept { m_settings.uncutTextureHeight = value; }
    [[nodiscard]] float GetTextureCutWidth() const noexcept { return m_settings.cutTextureWidth; }
    void SetTextureCutWidth(float value) noexcept { m_settings.cutTextureWidth = value; }
    [[nodiscard]] float GetTextureCutHeight() const noexcept { return m_settings.cutTextureHeight; }
    void SetTextureCutHeight(float value) noexcept { m_settings.cutTextureHeight = value; }
    [[nodiscard]] bool IsTexturePlusCollisionsEnable() const noexcept { return m_settings.showsTextureAndCollisions; }
    void SetTexturePlusCollisions(bool value) noexcept { m_settings.showsTextureAndCollisions = value; }
    [[nodiscard]] const Units& GetDisplayUnitSystem() const noexcept { return m_settings.displayUnits; }
    void SetDisplayUnitSystem(const Units& value) noexcept { m_settings.displayUnits = value; }

    // Colour schemes, as text: "key,red,green,blue;" for each colour, or without the keys
    [[nodiscard]] const misc::vxstring& GetToolNumberColorScheme() const noexcept
    {
        return m_settings.toolNumberColors;
    }
    void SetToolNumberColorScheme(const misc::vxstring& value) { m_settings.toolNumberColors = value; }
    [[nodiscard]] const misc::vxstring& GetOperationNumberColorScheme() const noexcept
    {
        return m_settings.operationNumberColors;
    }
    void SetOperationNumberColorScheme(const misc::vxstring& value) { m_settings.operationNumberColors = value; }
    [[nodiscard]] const misc::vxstring& GetComparisonColorScheme() const noexcept
    {
        return m_settings.comparisonColors;
    }
    void SetComparisonColorScheme(const misc::vxstring& value) { m_settings.comparisonColors = value; }
    [[nodiscard]] const misc::vxstring& GetGougeExcessColorScheme() const noexcept
    {
        return m_settings.deviationColors;
    }
    void SetGougeExcessColorScheme(const misc::vxstring& value) { m_settings.deviationColors = value; }
    [[nodiscard]] const misc::vxstring& GetMarkPartsColorScheme() const noexcept { return m_settings.markPartsColors; }
    void SetMarkPartsColorScheme(const misc::vxstring& value) { m_settings.markPartsColors = value; }
    [[nodiscard]] const misc::vxstring& GetLengthColorScheme() const noexcept { return m_settings.lengthColors; }
    void SetLengthColorScheme(const misc::vxstring& value) { m_settings.lengthColors = value; }
    [[nodiscard]] const misc::vxstring& GetHeightchangeColorScheme() const noexcept
    {
        return m_settings.heightChangeColors;
    }
    void SetHeightchangeColorScheme(const misc::vxstring& value) { m_settings.heightChangeColors = value; }
    [[nodiscard]] const misc::vxstring& GetOrientationchangeColorScheme() const noexcept
    {
        return m_settings.orientationChangeColors;
    }
    void SetOrientationchangeColorScheme(const misc::vxstring& value) { m_settings.orientationChangeColors = value; }
    [[nodiscard]] const misc::vxstring& GetRemovedmaterialColorScheme() const noexcept
    {
        return m_settings.removedMaterialColors;
    }
    void SetRemovedmaterialColorScheme(const misc::vxstring& value) { m_settings.removedMaterialColors = value; }

    // Stocks saved as STL files
    [[nodiscard]] double GetSTLResolutionForManualSave() const noexcept { return m_settings.manualStlResolution; }
    void SetSTLResolutionForManualSave(double value) noexcept { m_settings.manualStlResolution = value; }
    /// At tool changes, as below.
    [[nodiscard]] double GetSTLResolutionForToolChangeBasedSave() const noexcept
    {
        return m_settings.toolChangeStlResolution;
    }
    void SetSTLResolutionForToolChangeBasedSave(double value) noexcept { m_settings.toolChangeStlResolution = value; }
    [[nodiscard]] bool IsSTLResolutionForToolChangeBasedChecked() const noexcept
    {
        return m_settings.isToolChangeStlResolutionUsed;
    }
    void SetSTLResolutionForToolChangeBasedChecked(const bool& value) noexcept
    {
        m_settings.isToolChangeStlResolutionUsed = value;
    }
    [[nodiscard]] bool GetSTLNameForToolChangeBasedSave() const noexcept { return m_settings.namesToolChangeStl; }
    void SetSTLNameForToolChangeBasedSave(bool value) noexcept { m_settings.namesToolChangeStl = value; }
    [[nodiscard]] misc::vxstring GetSTLFileNameForManualSave() const { return m_settings.manualStlFile; }
    void SetSTLFileNameForManualSave(const misc::vxstring& value) { m_settings.manualStlFile = value; }

    // The section plane, and what falls off
    [[nodiscard]] bool GetSectionPlaneEnable() const noexcept { return m_settings.isSectionPlaneEnabled; }
    void SetSectionPlaneEnable(bool value) noexcept { m_settings.isSectionPlaneEnabled = value; }
    [[nodiscard]] const Point& GetSectionPlaneNormal() const noexcept { return m_settings.sectionPlaneNormal; }
    void SetSectionPlaneNormal(const Point& value) noexcept { m_settings.sectionPlaneNormal = value; }
    /// The shift along the normal.
    [[nodiscard]] float GetSectionPlaneShift() const noexcept { return m_settings.sectionPlaneShift; }
    void SetSectionPlaneShift(float value) noexcept { m_settings.sectionPlaneShift = value; }
    /// Points within the part that stays.
    [[nodiscard]] const std::vector<Point>& GetPartPoints() const noexcept { return m_settings.partPoints; }
    void SetPartPoints(const std::vector<Point>& value) { m_settings.partPoints = value; }
    [[nodiscard]] bool IsRemoveChipsAutoBasedOnVolEnable() const noexcept { return m_settings.removesSmallChips; }
    void SetRemoveChipsAutoBasedOnVolume(bool value) noexcept { m_settings.removesSmallChips = value; }
    [[nodiscard]] std::int32_t GetRemoveChipsSelectionMode() const noexcept { return m_settings.chipSelectionMode; }
    void SetRemoveChipsSmallerThan(std::int32_t value) noexcept { m_settings.chipSelectionMode = value; }
    /// Up to which a chip is small.
    [[nodiscard]] float GetRemoveChipsVolumeThreshHold() const noexcept { return m_settings.chipVolume; }
    void SetRemoveChipsVolumeThreshHold(float value) noexcept { m_settings.chipVolume = value; }
    /// Reading takes what is kept for one program.
    [[nodiscard]] bool GetRestoreProgramSpecificParams() const noexcept { return m_settings.restoresProgramValues; }
    void SetRestoreProgramSpecificParams(bool value) noexcept { m_settings.restoresProgramValues = value; }

    // What hosts may offer as defaults

    static constexpr int m_DEFAccuracyMinPos = 0;
    static constexpr int m_DEFAccuracyMiddlePos = 50;
    static constexpr int m_DEFAccuracyMaxPos = 100;
    static constexpr int m_DEFaccuracySizeMin = 500;
    static constexpr int m_DEFaccuracySizeMed = 1000;
    static constexpr int m_DEFaccuracySizeMax = 2000;
    static constexpr int m_DEFaccuracySizeMin3 = m_DEFaccuracySizeMin;
    static constexpr int m_DEFaccuracySizeMed3 = m_DEFaccuracySizeMed;
    static constexpr int m_DEFaccuracySizeMax3 = m_DEFaccuracySizeMax;
    static constexpr int m_DEFaccuracySizeMin32 = 200;
    static constexpr int m_DEFaccuracySizeMed32 = 400;
    static constexpr int m_DEFaccuracySizeMax32 = 800;
    static constexpr float m_DEFtextureUnCutWidth = 80;
    static constexpr float m_DEFtextureUnCutHeight = 80;
    static constexpr float m_DEFtextureCutWidth = 16;
    static constexpr float m_DEFtextureCutHeight = 16;

    [[nodiscard]] static constexpr int GetDEFAccuracyMinPos() noexcept { return m_DEFAccuracyMinPos; }
    [[nodiscard]] static constexpr int GetDEFAccuracyMiddlePos() noexcept { return m_DEFAccuracyMiddlePos; }
    [[nodiscard]] static constexpr int GetDEFAccuracyMaxPos() noexcept { return m_DEFAccuracyMaxPos; }
    [[nodiscard]] static constexpr int GetDefaultAccuracySizeMin() noexcept { return m_DEFaccuracySizeMin; }
    [[nodiscard]] static constexpr int GetDefaultAccuracySizeMed() noexcept { return m_DEFaccuracySizeMed; }
    [[nodiscard]] static constexpr int GetDefaultAccuracySizeMax() noexcept { return m_DEFaccuracySizeMax; }
    [[nodiscard]] static constexpr int GetDefaultAccuracySizeMin3() noexcept { return m_DEFaccuracySizeMin3; }
    [[nodiscard]] static constexpr int GetDefaultAccuracySizeMed3() noexcept { return m_DEFaccuracySizeMed3; }
    [[nodiscard]] static constexpr int GetDefaultAccuracySizeMax3() noexcept { return m_DEFaccuracySizeMax3; }
    [[nodiscard]] static constexpr int GetDefaultAccuracySizeMin32() noexcept { return m_DEFaccuracySizeMin32; }
    [[nodiscard]] static constexpr int GetDefaultAccuracySizeMed32() noexcept { return m_DEFaccuracySizeMed32; }
    [[nodiscard]] static constexpr int GetDefaultAccuracySizeMax32() noexcept { return m_DEFaccuracySizeMax32; }
    [[nodiscard]] static constexpr float GetDEFTextureUnCutWidth() noexcept { return m_DEFtextureUnCutWidth; }
    [[nodiscard]] static constexpr float GetDEFTextureUnCutHeight() noexcept { return m_DEFtextureUnCutHeight; }
    [[nodiscard]] static constexpr float GetDEFTextureCutWidth() noexcept { return m_DEFtextureCutWidth; }
    [[nodiscard]] static constexpr float GetDEFTextureCutHeight() noexcept { return m_DEFtextureCutHeight; }

private:
    void ReadTolerances();
    void ReadCellSize();
    void WriteTolerances(IniFileUpdate& file) const;
    void WriteColors(IniFileUpdate& file, const misc::vxstring& section) const;

    misc::vxstring m_iniFileName;
    misc::vxstring m_sectionName;
    bool m_isNormalSession;
    rovan::VerificationSettings m_settings;
    /// Which tolerances this record has seen or left in the file. Only those does it take out again when they aren't
    /// set any more: others may belong to somebody else.
    mutable std::array<bool, 5> m_hasToleranceInFile{};
};
