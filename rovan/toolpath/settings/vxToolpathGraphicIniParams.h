/*
 * Keeps the options that decide how toolpaths are drawn together as one value that can be copied.
 * The single options sit in a ToolpathSettings, behind plain getters and setters that check
 * nothing; the colours for each draw mode sit in a table of values and in a list of shared
 * pointers, which the scheme setters keep in step. ReadIni brings what it finds in a file to the
 * current units, WriteIni writes in millimetres, and SetUnits converts what is held. Whoever sets
 * a length has to give it in the units that hold at that moment, since a later SetUnits rescales
 * it.
 */
#pragma once

#include <rovan/toolpath/settings/ColorSchemes.h>
#include <rovan/toolpath/settings/ToolpathSettings.h>
#include <rovan/toolpath/settings/vxTpIniAxisChange.h>

#include <misc/core/units.h>

#include <map>

// A declaration is enough here, since WriteSchemes takes the class by reference.
class IniFileUpdate;

namespace tpgraphic
{

/// How toolpaths are drawn: by what they are coloured, with which colours, how much of them, and what beside them.
///
/// A plain value that can be kept in an ini file. Setters take what they get; only reading a file keeps values within
/// sensible limits. Lengths are in the units of the machine, once the toolpaths have the settings, and in files in
/// millimetres.
class ROVAN_API vxToolpathGraphicIniParams
{
public:
    using ToolpathDrawModes = vxToolpathColorScheme::ToolpathDrawModes;
    using Mode = ToolpathSettings::Mode;
    using ComplMode = ToolpathSettings::ComplMode;
    using ToolpathPosition = ToolpathSettings::ToolpathPosition;
    using SweepMeshQuality = ToolpathSettings::SweepMeshQuality;
    using SimulationMetrics = rovan::SimulationMetrics::vxSimulationMetrics;
    using Units = measures::vxUnitsFactory::Units;

    /// @param writeSchemeValuesToSection otherwise the values of colours are written for one program only, and the
    /// section has no more than their order
    explicit vxToolpathGraphicIniParams(bool writeSchemeValuesToSection = true);
    /// A copy has the scale of axis values as built in.
    vxToolpathGraphicIniParams(const vxToolpathGraphicIniParams& other);
    /// The scale of axis values stays.
    vxToolpathGraphicIniParams& operator=(const vxToolpathGraphicIniParams& other);
    // With the copy operations and the destructor declared, the class has no move operations: a
    // move copies, and its source keeps its schemes and both entries of m_axisChanges.
    ~vxToolpathGraphicIniParams() = default;

    /// The scale of axis values doesn't count. Lists of schemes are equal when they share them.
    friend ROVAN_API bool operator==(const vxToolpathGraphicIniParams& left, const vxToolpathGraphicIniParams& right);

    /// Whatever is missing or makes no sense gets its default; that never fails.
    void ReadIni(const misc::vxstring& section, const misc::vxstring& fileName);
    /// A file that can't be written stays as it is.
    void WriteIni(const misc::vxstring& section, const misc::vxstring& fileName) const;
    /// All lengths stay as long as they are.
    void SetUnits(Units units);
    // Metric after construction. ReadIni leaves the units as they were before the call and
    // converts what it has read.
    [[nodiscard]] Units GetUnits() const noexcept { return m_units; }

    /// The file that was read or written last.
    [[nodiscard]] const misc::vxstring& GetIniFileName() const noexcept { return m_iniFileName; }
    // Changes the name alone and reads or writes nothing. The name counts in comparisons, so
    // otherwise equal settings with different names are unequal.
    void SetIniFileName(const misc::vxstring& fileName) { m_iniFileName = fileName; }

    /// @throws vxRovanToolpathExceptionHandler "Draw mode not defined" for other numbers
    [[nodiscard]] static misc::vxstring DrawMode2SchemaName(ToolpathDrawModes mode);
    /// None for an unknown name.
    [[nodiscard]] static ToolpathDrawModes Schema2DrawMode(const misc::vxstring& name) noexcept;

    /// The colours of a mode as built in.
    /// @throws vxRovanToolpathExceptionHandler "Draw mode not defined" for other numbers
    [[nodiscard]] vxToolpathColorScheme GetBaseColorScheme(ToolpathDrawModes mode) const;
    // Built like the result of GetBaseColorScheme, but the program-specific flag comes from the
    // list here and from the table there. The object is new, so changing it leaves the list alone.
    [[nodiscard]] misc::vxAutoPointer<vxToolpathColorScheme> GetDefaultColorScheme(ToolpathDrawModes mode) const;
    // Fills table and list with the built-in schemes in the current units, with their
    // program-specific flag off. The shared schemes are replaced, not overwritten, so others who
    // hold one keep its colours.
    void ResetColorSchemeList();

    // The schemes are kept twice, a scheme for each mode in order: as values, and shared with whoever draws with them.
    // Setting one of them changes the schemes in the other, too.

    [[nodiscard]] const vxToolpathColorSchemeList& GetColorSchemeList() const noexcept { return m_schemeList; }
    // The list takes over the given pointers, and their schemes are copied into the table place by
    // place, up to the end of the shorter one. With 3 schemes given, the first 3 in the table
    // change and the rest stay. The order therefore has to be that of the modes.
    void SetColorSchemeList(const vxToolpathColorSchemeList& list);
    // Refers to the member itself, so ReadIni, ResetColorSchemeList, SetUnits and the scheme
    // setters change what the caller sees through it.
    [[nodiscard]] const vxToolpathColorSchemeTable& GetColorSchemeTable() const noexcept { return m_schemeTable; }
    // The table is replaced, but the list keeps its pointers and has the schemes behind them
    // overwritten. SetColorSchemeList works the other way: there the list gets other pointers.
    void SetColorSchemeTable(const vxToolpathColorSchemeTable& table);

    // Stays out of the ini file as well, and SetUnits doesn't convert it.
    [[nodiscard]] const vxTpIniAxisScale& GetTpIniAxisScale() const noexcept { return m_axisScale; }
    void SetTpIniAxisScale(const vxTpIniAxisScale& scale) noexcept { m_axisScale = scale; }

    /// @throws vxRovanToolpathExceptionHandler unless the mode is the change of a rotary axis
    [[nodiscard]] const vxTpIniAxisChange& GetTpIniAxisChange(const ToolpathDrawModes& mode) const;
    // Replaces the entry of one rotary axis and leaves the other's alone. The values are kept as
    // given; SetUnits doesn't convert them.
    void SetTpIniAxisChange(const vxTpIniAxisChange& change, const ToolpathDrawModes& mode);

    [[nodiscard]] ToolpathDrawModes GetDrawMode() const noexcept { return m_settings.drawMode; }
    // Only chooses among the schemes and changes none of them. The number isn't checked here, but
    // WriteIni needs a known mode, because it looks up the mode's name.
    void SetDrawMode(ToolpathDrawModes value) noexcept { m_settings.drawMode = value; }
    // WriteIni puts this into the program's section, too, when m_restoreProgramSpecificParams is
    // set.
    [[nodiscard]] bool GetOperationNumberLegacyMode() const noexcept { return m_settings.operationNumberLegacyMode; }
    void SetOperationNumberLegacyMode(bool value) noexcept { m_settings.operationNumberLegacyMode = value; }
    [[nodiscard]] bool IsAutoAdjustEnabled() const noexcept { return m_settings.autoAdjust; }
    void EnableAutoAdjust(bool value) noexcept { m_settings.autoAdjust = value; }
    [[nodiscard]] bool GetCreateThickPoints() const noexcept { return m_settings.createThickPoints; }
    void SetCreateThickPoints(bool value) noexcept { m_settings.createThickPoints = value; }
    [[nodiscard]] bool GetCreateThickLines() const noexcept { return m_settings.createThickLines; }
    void SetCreateThickLines(bool value) noexcept { m_settings.createThickLines = value; }
    [[nodiscard]] bool GetIgnoreLinksOnReversal() const noexcept { return m_settings.ignoreLinksOnReversal; }
    void SetIgnoreLinksOnReversal(bool value) noexcept { m_settings.ignoreLinksOnReversal = value; }
    // Not a length, so SetUnits leaves it alone, as it does the threshold for rotary axes.
    [[nodiscard]] double GetLiniarAxisReversalThresholdAngle() const noexcept
    {
        return m_settings.liniarAxisReversalThresholdAngle;
    }
    void SetLiniarAxisReversalThresholdAngle(double value) noexcept
    {
        m_settings.liniarAxisReversalThresholdAngle = value;
    }
    [[nodiscard]] double GetRotaryAxisReversalThresholdAngle() const noexcept
    {
        return m_settings.rotaryAxisReversalThresholdAngle;
    }
    void SetRotaryAxisReversalThresholdAngle(double value) noexcept
    {
        m_settings.rotaryAxisReversalThresholdAngle = value;
    }

    // One of the four lengths that SetUnits rescales: 25.4 in millimetres reads 1 in inches.
    [[nodiscard]] float GetToolAxisLength() const noexcept { return m_settings.toolAxisLength; }
    void SetToolAxisLength(float value) noexcept { m_settings.toolAxisLength = value; }
    // Neither this nor the segment width is among the lengths that SetUnits converts; both keep
    // their numbers when the units change.
    [[nodiscard]] float GetToolTipSize() const noexcept { return m_settings.toolTipSize; }
    void SetToolTipSize(float value) noexcept { m_settings.toolTipSize = value; }
    [[nodiscard]] float GetNormalSegmentWidth() const noexcept { return m_settings.normalSegmentWidth; }
    void SetNormalSegmentWidth(float value) noexcept { m_settings.normalSegmentWidth = value; }

    // This colour and the ones that follow, down to the operation highlights, are settings apart
    // from the schemes: ResetColorSchemeList and the two scheme setters don't change them. The
    // getters return references to the stored colours, so a caller who needs the present colour
    // later has to copy it.
    [[nodiscard]] const misc::vxColor& GetToolAxisColor() const noexcept { return m_settings.toolAxisColor; }
    void SetToolAxisColor(const misc::vxColor& value) noexcept { m_settings.toolAxisColor = value; }
    [[nodiscard]] const misc::vxColor& GetToolTipColor() const noexcept { return m_settings.toolTipColor; }
    void SetToolTipColor(const misc::vxColor& value) noexcept { m_settings.toolTipColor = value; }
    [[nodiscard]] const misc::vxColor& GetCollisionColor() const noexcept { return m_settings.collisionColor; }
    void SetCollisionColor(const misc::vxColor& value) noexcept { m_settings.collisionColor = value; }
    [[nodiscard]] const misc::vxColor& GetProximityColor() const noexcept { return m_settings.proximityColor; }
    void SetProximityColor(const misc::vxColor& value) noexcept { m_settings.proximityColor = value; }
    [[nodiscard]] const misc::vxColor& GetObjectInterferenceFreeColor() const noexcept
    {
        return m_settings.objectInterferenceFreeColor;
    }
    void SetObjectInterferenceFreeColor(const misc::vxColor& value) noexcept
    {
        m_settings.objectInterferenceFreeColor = value;
    }
    [[nodiscard]] const misc::vxColor& GetUncheckedObjectInterferenceColor() const noexcept
    {
        return m_settings.uncheckedObjectInterferenceColor;
    }
    void SetUncheckedObjectInterferenceColor(const misc::vxColor& value) noexcept
    {
        m_settings.uncheckedObjectInterferenceColor = value;
    }
    [[nodiscard]] const misc::vxColor& GetFeedRateColor() const noexcept { return m_settings.feedRateColor; }
    void SetFeedRateColor(const misc::vxColor& value) noexcept { m_settings.feedRateColor = value; }
    [[nodiscard]] const misc::vxColor& GetRapidRateColor() const noexcept { return m_settings.rapidRateColor; }
    void SetRapidRateColor(const misc::vxColor& value) noexcept { m_settings.rapidRateColor = value; }
    [[nodiscard]] const misc::vxColor& GetUndefinedRateColor() const noexcept { return m_settings.undefinedRateColor; }
    void SetUndefinedRateColor(const misc::vxColor& value) noexcept { m_settings.undefinedRateColor = value; }
    [[nodiscard]] const misc::vxColor& GetCurrentOperationHighlightColor() const noexcept
    {
        return m_settings.currentOperationHighlightColor;
    }
    void SetCurrentOperationHighlightColor(const misc::vxColor& value) noexcept
    {
        m_settings.currentOperationHighlightColor = value;
    }
    [[nodiscard]] const misc::vxColor& GetOtherOperationsHighlightColor() const noexcept
    {
        return m_settings.otherOperationsHighlightColor;
    }
    void SetOtherOperationsHighlightColor(const misc::vxColor& value) noexcept
    {
        m_settings.otherOperationsHighlightColor = value;
    }

    [[nodiscard]] Mode GetRenderingMode() const noexcept { return m_settings.renderingMode; }
    void SetRenderingMode(Mode value) noexcept { m_settings.renderingMode = value; }
    [[nodiscard]] ComplMode GetComplRenderingMode() const noexcept { return m_settings.complRenderingMode; }
    void SetComplRenderingMode(ComplMode value) noexcept { m_settings.complRenderingMode = value; }
    [[nodiscard]] ToolpathPosition GetToolpathPosition() const noexcept { return m_settings.toolpathPosition; }
    void SetToolpathPosition(ToolpathPosition value) noexcept { m_settings.toolpathPosition = value; }
    [[nodiscard]] SweepMeshQuality GetSweepQuality() const noexcept { return m_settings.sweepQuality; }
    void SetSweepQuality(SweepMeshQuality value) noexcept { m_settings.sweepQuality = value; }
    [[nodiscard]] bool IsSweepFoceUseLists() const noexcept { return m_settings.sweepForceUseLists; }
    void SetSweepForceUseLists(bool value) noexcept { m_settings.sweepForceUseLists = value; }

    // The layer options are separate fields. Setting one neither switches another off nor checks
    // that the two fit together.
    [[nodiscard]] bool IsLayerIntervalEnabled() const noexcept { return m_settings.layerIntervalEnabled; }
    void SetLayerIntervalEnabled(bool value) noexcept { m_settings.layerIntervalEnabled = value; }
    [[nodiscard]] bool IsLayerThicknessManual() const noexcept { return m_settings.layerThicknessManual; }
    void SetLayerThicknessManual(bool value) noexcept { m_settings.layerThicknessManual = value; }
    // A length that SetUnits rescales: with a factor of 2, a thickness of 0.5 becomes 1.
    [[nodiscard]] float GetManualLayerThickness() const noexcept { return m_settings.manualLayerThickness; }
    void SetManualLayerThickness(float value) noexcept { m_settings.manualLayerThickness = value; }
    [[nodiscard]] bool IsSectionBySingleLayerEnabled() const noexcept { return m_settings.sectionBySingleLayerEnabled; }
    void SetSectionBySingleLayerEnabled(bool value) noexcept { m_settings.sectionBySingleLayerEnabled = value; }
    // A whole number that a change of units doesn't touch, like the values of the upper and lower
    // layer.
    [[nodiscard]] std::int32_t GetSingleLayerValue() const noexcept { return m_settings.singleLayerValue; }
    void SetSingleLayerValue(std::int32_t value) noexcept { m_settings.singleLayerValue = value; }
    [[nodiscard]] bool IsUpperLayerEnabled() const noexcept { return m_settings.upperLayerEnabled; }
    void SetUpperLayerEnabled(bool value) noexcept { m_settings.upperLayerEnabled = value; }
    [[nodiscard]] std::int32_t GetUpperLayerValue() const noexcept { return m_settings.upperLayerValue; }
    void SetUpperLayerValue(std::int32_t value) noexcept { m_settings.upperLayerValue = value; }
    // Kept apart from IsUpperLayerEnabled: either can be set without the other, and the same goes
    // for the lower layer.
    [[nodiscard]] bool IsUpperLayerShown() const noexcept { return m_settings.upperLayerShown; }
    void SetUpperLayerShown(bool value) noexcept { m_settings.upperLayerShown = value; }
    [[nodiscard]] const misc::vxColor& GetUpperLayerColor() const noexcept { return m_settings.upperLayerColor; }
    void SetUpperLayerColor(const misc::vxColor& value) noexcept { m_settings.upperLayerColor = value; }
    [[nodiscard]] bool IsLowerLayerEnabled() const noexcept { return m_settings.lowerLayerEnabled; }
    void SetLowerLayerEnabled(bool value) noexcept { m_settings.lowerLayerEnabled = value; }
    [[nodiscard]] std::int32_t GetLowerLayerValue() const noexcept { return m_settings.lowerLayerValue; }
    void SetLowerLayerValue(std::int32_t value) noexcept { m_settings.lowerLayerValue = value; }
    [[nodiscard]] bool IsLowerLayerShown() const noexcept { return m_settings.lowerLayerShown; }
    void SetLowerLayerShown(bool value) noexcept { m_settings.lowerLayerShown = value; }
    [[nodiscard]] const misc::vxColor& GetLowerLayerColor() const noexcept { return m_settings.lowerLayerColor; }
    void SetLowerLayerColor(const misc::vxColor& value) noexcept { m_settings.lowerLayerColor = value; }
    // Kept as given: the setter doesn't bring it to unit length, and SetUnits leaves its
    // components alone while it rescales the minimum and maximum of the section.
    [[nodiscard]] const cadcam::vxTPoint3d<float>& GetSectionNormal() const noexcept
    {
        return m_settings.sectionNormal;
    }
    void SetSectionNormal(const cadcam::vxTPoint3d<float>& value) noexcept { m_settings.sectionNormal = value; }
    // Minimum and maximum are multiplied by the same factor when the units change, so 10 and 20
    // become 5 and 10 with a factor of 0.5. The setters don't compare the two.
    [[nodiscard]] float GetSectionMinValue() const noexcept { return m_settings.sectionMinValue; }
    void SetSectionMinValue(float value) noexcept { m_settings.sectionMinValue = value; }
    [[nodiscard]] float GetSectionMaxValue() const noexcept { return m_settings.sectionMaxValue; }
    void SetSectionMaxValue(float value) noexcept { m_settings.sectionMaxValue = value; }
    // Not a length, so it has no part in a change of units. The setter enforces no range.
    [[nodiscard]] float GetSectionPlaneTransparency() const noexcept { return m_settings.sectionPlaneTransparency; }
    void SetSectionPlaneTransparency(float value) noexcept { m_settings.sectionPlaneTransparency = value; }
    [[nodiscard]] bool IsCurrentLayerEnabled() const noexcept { return m_settings.currentLayerEnabled; }
    void SetCurrentLayerEnabled(bool value) noexcept { m_settings.currentLayerEnabled = value; }

    // The switches from here on are only stored. Setting one notifies nobody, so a change shows
    // once the drawing code reads the settings.
    [[nodiscard]] bool IsCurrentMoveEnabled() const noexcept { return m_settings.currentMoveEnabled; }
    void SetCurrentMoveEnabled(bool value) noexcept { m_settings.currentMoveEnabled = value; }
    [[nodiscard]] bool IsToolAxisEnabled() const noexcept { return m_settings.toolAxisEnabled; }
    void SetToolAxisEnabled(bool value) noexcept { m_settings.toolAxisEnabled = value; }
    [[nodiscard]] bool GetToolTipPointsEnabled() const noexcept { return m_settings.toolTipPointsEnabled; }
    void SetToolTipPointsEnabled(bool value) noexcept { m_settings.toolTipPointsEnabled = value; }
    [[nodiscard]] bool IsLeadEnabled() const noexcept { return m_settings.leadEnabled; }
    void SetLeadEnabled(bool value) noexcept { m_settings.leadEnabled = value; }
    [[nodiscard]] bool IsLinkEnabled() const noexcept { return m_settings.linkEnabled; }
    void SetLinkEnabled(bool value) noexcept { m_settings.linkEnabled = value; }
    [[nodiscard]] bool GetThickenOperationEnabled() const noexcept { return m_settings.thickenOperationEnabled; }
    void SetThickenOperationEnabled(bool value) noexcept { m_settings.thickenOperationEnabled = value; }
    // A count without a sign: a negative argument wraps round, so -1 is stored as 4294967295.
    [[nodiscard]] std::uint32_t GetSegmentsBeforeTool() const noexcept { return m_settings.segmentsBeforeTool; }
    void SetSegmentsBeforeTool(std::uint32_t value) noexcept { m_settings.segmentsBeforeTool = value; }
    [[nodiscard]] std::uint32_t GetSegmentsAfterTool() const noexcept { return m_settings.segmentsAfterTool; }
    void SetSegmentsAfterTool(std::uint32_t value) noexcept { m_settings.segmentsAfterTool = value; }
    [[nodiscard]] bool GetToolAxisByRadius() const noexcept { return m_settings.toolAxisByRadius; }
    void SetToolAxisByRadius(bool value) noexcept { m_settings.toolAxisByRadius = value; }
    [[nodiscard]] bool GetToolAxisVectorColorAuto() const noexcept { return m_settings.toolAxisVectorColorAuto; }
    void SetToolAxisVectorColorAuto(bool value) noexcept { m_settings.toolAxisVectorColorAuto = value; }
    [[nodiscard]] bool GetToolPathPointsColorAuto() const noexcept { return m_settings.toolPathPointsColorAuto; }
    void SetToolPathPointsColorAuto(bool value) noexcept { m_settings.toolPathPointsColorAuto = value; }

    [[nodiscard]] SimulationMetrics GetSimulationMetrics() const noexcept { return m_settings.simulationMetrics; }
    void SetSimulationMetrics(SimulationMetrics value) noexcept { m_settings.simulationMetrics = value; }
    [[nodiscard]] bool IsCompatilibityRenderModeEnabled() const noexcept { return m_settings.compatibilityRenderMode; }
    // A setter in spite of its name: false turns the mode off again.
    // IsCompatilibityRenderModeEnabled reads the same field.
    void CompatibilityRenderMode(bool value) noexcept { m_settings.compatibilityRenderMode = value; }

    // These have no meaning any more, and are here for hosts that call them.

    [[nodiscard]] std::uint32_t GetCurrOp() const noexcept { return 0; }
    // Drops the number, so GetCurrOp goes on giving 0. Calls like this change no state and can't
    // make equal settings differ.
    void SetCurrOp(std::uint32_t) noexcept {}
    [[nodiscard]] std::uint32_t GetCurrToolPos() const noexcept { return 0; }
    void SetCurrToolPos(std::uint32_t) noexcept {}
    [[nodiscard]] bool IsDynamicToolpathEnable() const noexcept { return true; }
    // Passing false has no effect; IsDynamicToolpathEnable stays true.
    void EnableDynamicToolpath(bool) noexcept {}
    [[nodiscard]] bool ShouldSweepHideRapids() const noexcept { return true; }
    void SetSweepHideRapids(bool) noexcept {}
    [[nodiscard]] bool ShouldSweepHideLinks() const noexcept { return false; }
    // Ignored like the others, but the fixed answer for links is false, where the one for rapids
    // is true.
    void SetSweepHideLinks(bool) noexcept {}

private:
    // Needs m_units to be metric, as ReadIni arranges, since the texts are in millimetres and
    // aren't scaled here. m_restoreProgramSpecificParams has to be read already, because each
    // scheme gets it as its flag.
    void ReadSchemes(const misc::vxstring& section, const misc::vxstring& fileName);
    // Has to be called on settings in metric units, as WriteIni does with its copy, because the
    // values of the table are written as they stand.
    void WriteSchemes(const misc::vxstring& section, IniFileUpdate& file) const;
    // Takes the schemes in the order of the modes, from 0 on, since the number of a mode is later
    // used to find its scheme. What table and list held before is dropped.
    void PutSchemes(const std::vector<vxToolpathColorScheme>& schemes);
    // Scales from millimetres to m_units, so m_units has to be right before the call. The flag
    // only marks the scheme and has no influence on the scaling.
    [[nodiscard]] vxToolpathColorScheme MakeSchemeInUnits(ToolpathDrawModes mode, bool isProgramSpecific) const;

    // The units of the four lengths and of the schemes. Changing this without converting them is
    // right only where they are about to be replaced, as at the start of ReadIni.
    Units m_units = measures::vxUnitsFactory::Metric;
    // A length that is added to these settings has to go into the loop in SetUnits as well, or it
    // keeps its number when the units change.
    ToolpathSettings m_settings;
    // The copy of the schemes that WriteIni saves. SetUnits can scale it in place, since the
    // schemes in it belong to this object alone.
    vxToolpathColorSchemeTable m_schemeTable;
    // Copies of the settings share these schemes. That is why SetUnits puts a scaled copy in place
    // of a scheme and doesn't scale the shared one.
    vxToolpathColorSchemeList m_schemeList;
    vxTpIniAxisScale m_axisScale;
    // Has two keys, the changes of the first and of the second rotary axis. The getter relies on
    // both being there.
    std::map<ToolpathDrawModes, vxTpIniAxisChange> m_axisChanges;
    // Mutable because WriteIni is const and still records the name. It does so before it writes,
    // so the name changes even when the file can't be written.
    mutable misc::vxstring m_iniFileName;
    // Chooses the section that schemes are read from: the program's when set, otherwise the one
    // passed to ReadIni. ResetColorSchemeList leaves it alone, although the schemes it makes have
    // their own flag off.
    bool m_restoreProgramSpecificParams = false;
    // Has no default here, so each constructor has to see that it is set: the first takes its
    // argument, the copying one gets it by assignment.
    bool m_writeSchemeValuesToSection;
};

} // namespace tpgraphic
