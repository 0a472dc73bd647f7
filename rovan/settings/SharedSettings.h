/*
 * Keeps the values of one record of settings, as a map from the address of a line in SettingList
 * to whatever type that line has. Only values that were set are in the map; for the others Get
 * answers with the default from the list. The named getters and setters below are thin covers over
 * Get and Set, so both ways see the same values and can be mixed. Settings with one value per view
 * go through SetOfView, which replaces all four at once.
 */
#pragma once

#include <rovan/settings/SettingList.h>

#include <any>
#include <map>

namespace rovan
{

/// What the records of settings have in common: the values of all that SettingList names.
///
/// Those below have names of their own. A value is taken as it is unless its setter says else. Views are counted from 0
/// to 3, and the caller keeps to that.
class ROVAN_API SharedSettings : public SimulationMetrics
{
public:
    // Has to agree with the size of PerView, as view numbers index those arrays directly.
    static constexpr int ViewCount = 4;

    [[nodiscard]] static const SettingList& List() { return SettingList::Get(); }

    /// Any setting of the list: `settings.Get(settings.List().smoothAngle)`. It holds until the setting is changed.
    template <class T>
    [[nodiscard]] const T& Get(const Setting<T>& setting) const
    {
        // The key is the address of the line, not its name in the file, so a copied record still
        // finds its values: its keys point into the list and not into the old record.
        const auto found = m_values.find(&setting);
        // This form of any_cast gives null for a wrong type. That can't come up here, since Set
        // stores exactly the T of the same line.
        return found != m_values.end() ? *std::any_cast<T>(&found->second) : setting.defaultValue;
    }
    /// Skips the checks that some have in setters of their own.
    template <class T>
    void Set(const Setting<T>& setting, const std::type_identity_t<T>& value)
    {
        // The value is converted to the type of the line before it is stored:
        // Set(List().smoothAngle, 20) keeps the double 20.0, which Get can cast back, and not an
        // int. A value equal to the default is stored, too, and from then on no longer follows the
        // list.
        m_values[&setting] = value;
    }

    // Checks

    [[nodiscard]] const vxRovanCollisionDetectionParameters& GetCollisionDetectionParameters() const
    {
        return Get(List().collisionDetection);
    }
    // Replaces the whole record, including what SetCollControlEnabled and SetEnableCollisionColor
    // have set before. To change one value, start from a copy of the present record.
    void SetCollisionDetectionParameters(const vxRovanCollisionDetectionParameters& parameters)
    {
        Set(List().collisionDetection, parameters);
    }
    void SetCollControlEnabled(bool isEnabled);
    void SetEnableCollisionColor(bool isEnabled);

    [[nodiscard]] bool IsProximityDetectionEnabled() const { return Get(List().checksProximity); }
    // Turns the check on or off and leaves the distances alone, so they needn't be set again
    // afterwards.
    void SetProximityDetectionEnabled(bool isEnabled) { Set(List().checksProximity, isEnabled); }
    [[nodiscard]] const vxRovanProximityDetectionParameters& GetToolPartsSafetyDistances() const
    {
        return Get(List().safetyDistances);
    }
    // All distances and the switch for tool parts change together, because they are one value in
    // the map.
    void SetToolPartsSafetyDistances(const vxRovanProximityDetectionParameters& distances)
    {
        Set(List().safetyDistances, distances);
    }

    [[nodiscard]] const double& GetTargetTolerance() const { return Get(List().targetTolerance); }
    [[nodiscard]] const double& GetSTLTolerance() const { return Get(List().stlTolerance); }
    // The reference isn't a live view. Before the first SetTargetOffset it points to the default
    // in the list and goes on saying 0 after an offset of 2 is set, so ask again after each
    // change.
    [[nodiscard]] const double& GetTargetOffset() const { return Get(List().targetOffset); }
    // Open to everybody, in contrast to the setters of the two tolerances, which are protected.
    void SetTargetOffset(const double& offset) { Set(List().targetOffset, offset); }

    /// Without a choice any more: jaws that turn are always checked wherever they go.
    [[nodiscard]] bool GetComputeAllRevolvingJawsWhileClamping() const { return Get(List().revolvesAllJaws); }
    void SetComputeAllRevolvingJawsWhileClamping(bool doesAll) { Set(List().revolvesAllJaws, doesAll); }

    // Machine and simulation

    [[nodiscard]] bool HasDisplayUnitSystem() const { return Get(List().displayUnits).has_value(); }

    /// @throws misc::vxException "Accessing VX_NULL pointer" when there is none
    [[nodiscard]] const measures::vxUnitsFactory::Units& GetDisplayUnitSystem() const;
    // An empty value takes the choice back: HasDisplayUnitSystem is false again and
    // GetDisplayUnitSystem throws.
    void SetDisplayUnitSystem(std::optional<measures::vxUnitsFactory::Units> units) { Set(List().displayUnits, units); }

    [[nodiscard]] bool GetDisableMachineConfig() const { return Get(List().disablesMachineConfig); }
    void SetDisableMachineConfig(bool isDisabled) { Set(List().disablesMachineConfig, isDisabled); }
    [[nodiscard]] vxSimulationMetrics GetSimulationMetrics() const { return Get(List().metrics); }

    /// Of a programme with several streams, the one that is simulated; -1 for all together.
    [[nodiscard]] int GetShowSelectedStream() const { return Get(List().selectedStream); }
    // Stored without a look at how many streams the programme has.
    void SetShowSelectedStream(int stream) { Set(List().selectedStream, stream); }

    /// The number of the engine that simulates the machine; 0 for none.
    [[nodiscard]] int GetCoreEngine() const { return Get(List().coreEngine); }
    // Leaves GetDemsaIntegrateInOpenGLArena as it was, since that is a setting of its own.
    void SetCoreEngine(int engine) { Set(List().coreEngine, engine); }
    [[nodiscard]] int GetDemsaIntegrateInOpenGLArena() const { return Get(List().drawsEngineInArena); }
    void SetDemsaIntegrateInOpenGLArena(int isIntegrated) { Set(List().drawsEngineInArena, isIntegrated); }

    [[nodiscard]] double GetInvalidTimeDataThreshold() const { return Get(List().invalidTimeThreshold); }
    void SetInvalidTimeDataThreshold(double threshold) { Set(List().invalidTimeThreshold, threshold); }

    /// The folder of the machines' meshes; empty when they lie beside the machine's file.
    [[nodiscard]] const misc::vxstring& GetMachineGeometriesFolderPath() const { return Get(List().geometriesFolder); }
    // Taken as given: neither made a full path nor tested for being there, as it would be when
    // read from a file through FolderForm.
    void SetMachineGeometriesFolderPath(const misc::vxstring& folder) { Set(List().geometriesFolder, folder); }

    // Background

    [[nodiscard]] mmedia::vxOpenGLBackgroundImage::bgType GetBgType() const { return Get(List().backgroundType); }
    // Chooses among backgrounds without touching them. Colour, gradient and image are separate
    // values and are still there when the type is changed back.
    void SetBgType(mmedia::vxOpenGLBackgroundImage::bgType type) { Set(List().backgroundType, type); }
    [[nodiscard]] const misc::vxColor& GetBgColor() const { return Get(List().backgroundColor); }
    void SetBgColor(const misc::vxColor& color) { Set(List().backgroundColor, color); }
    [[nodiscard]] const mmedia::vxColorGradient& GetBgGradient() const { return Get(List().backgroundGradient); }
    void SetBgGradient(const mmedia::vxColorGradient& gradient) { Set(List().backgroundGradient, gradient); }
    [[nodiscard]] const misc::vxstring& GetBgImage() const { return Get(List().backgroundImage); }
    // No full path is worked out here, unlike the file names at the end of this class, so
    // GetBgImage returns the very text that was set.
    void SetBgImage(const misc::vxstring& fileName) { Set(List().backgroundImage, fileName); }
    [[nodiscard]] mmedia::vxScreenPosition::position GetBgImagePos() const { return Get(List().backgroundPosition); }
    void SetBgImagePos(mmedia::vxScreenPosition::position position) { Set(List().backgroundPosition, position); }

    // What is drawn over the scene

    [[nodiscard]] bool IsCoordinateSystemDisplayEnabled() const { return Get(List().showsCross); }
    void SetCoordinateSystemDisplayEnable(bool isEnabled) { Set(List().showsCross, isEnabled); }
    [[nodiscard]] mmedia::vxScreenPosition::position GetCoordinateSystemPosition() const
    {
        return Get(List().crossPosition);
    }
    void SetCoordinateSystemPosition(mmedia::vxScreenPosition::position position)
    {
        Set(List().crossPosition, position);
    }
    [[nodiscard]] bool IsCoordinateSystemCubeEnabled() const { return Get(List().showsCube); }
    // Separate from the switch for the cross; neither setter looks at the other.
    void SetCoordinateSystemCubeEnable(bool isEnabled) { Set(List().showsCube, isEnabled); }

    /// Of x, y and z.
    [[nodiscard]] const std::vector<misc::vxColor>& GetCoordinateSystemColor() const { return Get(List().crossColors); }

    /// @throws misc::vxException "Invalid coordinate cross color array!" unless there are three; the old ones then stay
    void SetCoordinateSystemColor(const std::vector<misc::vxColor>& colors);

    [[nodiscard]] bool IsReferenceRulerDisplayEnabled() const { return Get(List().showsRuler); }
    void SetReferenceRulerDisplayEnabled(bool isEnabled) { Set(List().showsRuler, isEnabled); }
    [[nodiscard]] mmedia::vxScreenPosition::position GetReferenceRulerPosition() const
    {
        return Get(List().rulerPosition);
    }
    // Doesn't keep the ruler away from other things drawn over the scene: two of them can be given
    // the same corner.
    void SetReferenceRulerPosition(mmedia::vxScreenPosition::position position) { Set(List().rulerPosition, position); }

    [[nodiscard]] bool IsDynamicGridEnabled() const { return Get(List().showsGrid); }
    void SetDynamicGridEnabled(bool isEnabled) { Set(List().showsGrid, isEnabled); }
    [[nodiscard]] bool IsDynamicGridAuto() const { return Get(List().spacesGrid); }
    // Turning this on keeps the spacing that was set, and turning it off brings that spacing back.
    void SetDynamicGridAuto(bool isAutomatic) { Set(List().spacesGrid, isAutomatic); }
    [[nodiscard]] double GetDynamicGridSpacing() const { return Get(List().gridSpacing); }
    // Doesn't turn automatic spacing off. As that is on by default, a caller who wants a fixed
    // spacing also has to call SetDynamicGridAuto(false).
    void SetDynamicGridSpacing(double spacing) { Set(List().gridSpacing, spacing); }

    [[nodiscard]] bool IsEmbeddedMoveListDisplayEnabled() const { return Get(List().showsMoveList); }
    void SetEmbeddedMoveListDisplayEnabled(bool isEnabled) { Set(List().showsMoveList, isEnabled); }
    [[nodiscard]] mmedia::vxScreenPosition::position GetEmbeddedMoveListPosition() const
    {
        return Get(List().moveListPosition);
    }
    // Can be called while the list is hidden; the position waits in the record.
    void SetEmbeddedMoveListPosition(mmedia::vxScreenPosition::position position)
    {
        Set(List().moveListPosition, position);
    }

    [[nodiscard]] bool IsScreenPositionForSimProgressEnabled() const { return Get(List().showsProgress); }
    // A new record says false, but one filled from a file without the key says true.
    void SetScreenPositionForSimProgressEnabled(bool isEnabled) { Set(List().showsProgress, isEnabled); }
    [[nodiscard]] mmedia::vxScreenPosition::position GetScreenPositionForSimProgress() const
    {
        return Get(List().progressPosition);
    }
    void SetScreenPositionForSimProgress(mmedia::vxScreenPosition::position position)
    {
        Set(List().progressPosition, position);
    }

    /// One colour for all texts of the view, with two names.
    [[nodiscard]] const misc::vxColor& GetGraphicsViewTextColor() const { return Get(List().textColor); }
    void SetGraphicsViewTextColor(const misc::vxColor& color) { Set(List().textColor, color); }
    [[nodiscard]] const misc::vxColor& GetScreenPositionForSimProgressColor() const { return Get(List().textColor); }
    // Writes the same value as SetGraphicsViewTextColor, so of two calls the later one decides for
    // both.
    void SetScreenPositionForSimProgressColor(const misc::vxColor& color) { Set(List().textColor, color); }

    // Views

    [[nodiscard]] bool IsMultiviewEnabled() const { return Get(List().showsSeveralViews); }
    // The layout and what each view shows stay in the record when this is turned off.
    void SetMultiviewEnabled(bool isEnabled) { Set(List().showsSeveralViews, isEnabled); }
    [[nodiscard]] int GetViewsLayout() const { return Get(List().viewsLayout); }
    // Any number is stored; no range is tested here.
    void SetViewsLayout(int layout) { Set(List().viewsLayout, layout); }

    // What a view shows: 0 for hidden, 1 for visible, 2 for transparent, -1 for what it showed before.
    [[nodiscard]] int IsShowToolpath(int view) const
    {
        return Get(List().showsToolpath)[static_cast<std::size_t>(view)];
    }
    // The state comes first and the view second, and as both are int, swapping them still
    // compiles. SetShowToolpath(2, 0) makes the toolpath transparent in the first view, while
    // SetShowToolpath(0, 2) hides it in the third.
    void SetShowToolpath(int state, int view) { SetOfView(List().showsToolpath, view, state); }
    [[nodiscard]] int IsShowTool(int view) const { return Get(List().showsTool)[static_cast<std::size_t>(view)]; }
    void SetShowTool(int state, int view) { SetOfView(List().showsTool, view, state); }
    [[nodiscard]] int IsShowWorkpiece(int view) const
    {
        return Get(List().showsWorkpiece)[static_cast<std::size_t>(view)];
    }
    void SetShowWorkpiece(int state, int view) { SetOfView(List().showsWorkpiece, view, state); }
    // Can return -1, so the result mustn't be used as a yes or no: -1 would count as true.
    [[nodiscard]] int IsShowFixture(int view) const { return Get(List().showsFixture)[static_cast<std::size_t>(view)]; }
    void SetShowFixture(int state, int view) { SetOfView(List().showsFixture, view, state); }
    [[nodiscard]] int IsShowHousing(int view) const { return Get(List().showsHousing)[static_cast<std::size_t>(view)]; }
    void SetShowHousing(int state, int view) { SetOfView(List().showsHousing, view, state); }
    [[nodiscard]] int IsShowStock(int view) const { return Get(List().showsStock)[static_cast<std::size_t>(view)]; }
    void SetShowStock(int state, int view) { SetOfView(List().showsStock, view, state); }
    [[nodiscard]] int IsShowInitialStock(int view) const
    {
        return Get(List().showsInitialStock)[static_cast<std::size_t>(view)];
    }
    void SetShowInitialStock(int state, int view) { SetOfView(List().showsInitialStock, view, state); }

    // What a view follows.
    [[nodiscard]] bool IsFocusTool(int view) const { return Get(List().focusesTool)[static_cast<std::size_t>(view)]; }
    // Doesn't end the following of the workpiece in that view. A caller who wants just one of them
    // has to turn the other off.
    void SetFocusTool(bool isFocused, int view) { SetOfView(List().focusesTool, view, isFocused); }
    [[nodiscard]] bool IsFocusWorkpiece(int view) const
    {
        return Get(List().focusesWorkpiece)[static_cast<std::size_t>(view)];
    }
    void SetFocusWorkpiece(bool isFocused, int view) { SetOfView(List().focusesWorkpiece, view, isFocused); }

    // Drawing

    /// Samples for each pixel.
    [[nodiscard]] int GetMultisample() const { return Get(List().multisample); }
    // The number is stored as it is, whatever the graphics hardware can do.
    void SetMultisample(int samples) { Set(List().multisample, samples); }

    /// Triangles that meet at a smaller angle, in degrees, look like one smooth surface.
    [[nodiscard]] double GetMeshSmoothAngle() const { return Get(List().smoothAngle); }
    void SetMeshSmoothAngle(double angle) { Set(List().smoothAngle, angle); }

    [[nodiscard]] bool IsMeshRuntimeAdjustmentEnabled() const { return Get(List().adjustsMeshes); }
    void SetMeshRuntimeAdjustmentEnabled(bool isEnabled) { Set(List().adjustsMeshes, isEnabled); }
    [[nodiscard]] unsigned int GetMeshRuntimeAdjustmentLevel() const { return Get(List().meshAdjustmentLevel); }
    // Kept for the file together with the switch above; changing either has no effect on the
    // simulation.
    void SetMeshRuntimeAdjustmentLevel(unsigned int level) { Set(List().meshAdjustmentLevel, level); }

    /// Whether parts have the colours that stand in their STL files.
    [[nodiscard]] const bool& GetUseStlColor() const { return Get(List().usesStlColor); }
    void SetUseStlColor(const bool& isUsed) { Set(List().usesStlColor, isUsed); }
    [[nodiscard]] bool GetMaintainAppearanceForRevolvedObjects() const { return Get(List().keepsRevolvedAppearance); }
    void SetMaintainAppearanceForRevolvedObjects(bool isKept) { Set(List().keepsRevolvedAppearance, isKept); }

    /// Whether a workpiece goes when a cut-off leaves less than the whole of its stock.
    [[nodiscard]] bool GetHideWorkpieceOnSmallStock() const { return Get(List().hidesCutOffWorkpiece); }
    void SetHideWorkpieceOnSmallStock(bool isHidden) { Set(List().hidesCutOffWorkpiece, isHidden); }

    [[nodiscard]] bool GetDisplayToolSpindleDirection() const { return Get(List().showsToolSpindle); }
    // Holds for this record only, as the line in the list is never stored; the same goes for the
    // workpiece spindle below.
    void SetDisplayToolSpindleDirection(bool isShown) { Set(List().showsToolSpindle, isShown); }
    [[nodiscard]] bool GetDisplayWorkpieceSpindleDirection() const { return Get(List().showsWorkpieceSpindle); }
    void SetDisplayWorkpieceSpindleDirection(bool isShown) { Set(List().showsWorkpieceSpindle, isShown); }

    /// Pictures a second; 0 for as many as there can be. Up to 9 stands for 60.
    [[nodiscard]] int GetMaxFrameRate() const { return Get(List().maxFrameRate); }
    // GetMaxFrameRate returns the very number set here: 5 comes back as 5, although it stands for
    // 60, so whoever uses the rate has to translate it.
    void SetMaxFrameRate(int rate) { Set(List().maxFrameRate, rate); }

    /// How long a change of the view takes, in milliseconds.
    [[nodiscard]] unsigned int GetAnimationEffectsLength() const { return Get(List().animationLength); }
    // Takes an unsigned number, so a negative length turns into a very large one.
    void SetAnimationEffectsLength(unsigned int length) { Set(List().animationLength, length); }
    [[nodiscard]] int GetToolbarTipStyle() const { return Get(List().toolbarTipStyle); }
    void SetToolbarTipStyle(int style) { Set(List().toolbarTipStyle, style); }

    // Files

    [[nodiscard]] const misc::vxstring& GetResourceFileName() const { return Get(List().resources).full; }
    // Like the other file names here, this is the full path and not the name that was given, and
    // it is empty while no file is set. To change one, use Set with the result of FindSettingFile,
    // which fills both names.
    [[nodiscard]] const misc::vxstring& GetVerifierFileName() const { return Get(List().verifier).full; }
    [[nodiscard]] const misc::vxstring& GetVerifierGUIFileName() const { return Get(List().verifierGui).full; }
    [[nodiscard]] const misc::vxstring& GetVerifierGUIResourceFileName() const
    {
        return Get(List().verifierGuiResources).full;
    }
    [[nodiscard]] const misc::vxstring& GetVerifierGUIIniFileName() const
    {
        return Get(List().verifierGuiIniFile).full;
    }
    [[nodiscard]] const misc::vxstring& GetDefKeyFileName() const { return Get(List().defaultKeyFile).full; }
    [[nodiscard]] const misc::vxstring& GetCrtKeyFileName() const { return Get(List().currentKeyFile).full; }

protected:
    // Not every record takes every value of these.
    void SetTargetTolerance(const double& tolerance) { Set(List().targetTolerance, tolerance); }
    // Protected like its neighbours, but the public Set reaches the same values. A derived class
    // can offer a setter with a test of its own and hand the value on to this one.
    void SetSTLTolerance(const double& tolerance) { Set(List().stlTolerance, tolerance); }
    void SetSimulationMetrics(vxSimulationMetrics metrics) { Set(List().metrics, metrics); }

private:
    // For showsTool, SetOfView with view 2 and value 0 turns the default {1, 1, 1, 1} into {1, 1,
    // 0, 1}. All four are then stored, so the other views no longer follow the default either.
    template <class T>
    void SetOfView(const Setting<PerView<T>>& setting, int view, std::type_identity_t<T> value)
    {
        PerView<T> values = Get(setting);
        // std::array doesn't test the index, and a view of -1 would become a huge number through
        // the cast.
        values[static_cast<std::size_t>(view)] = value;
        Set(setting, values);
    }

    // The keys point into the list, which therefore has to outlive every record. Adding an entry
    // to a map doesn't move the others, so a reference from Get stays good while other settings
    // are set.
    std::map<const ListedSetting*, std::any> m_values; ///< those that somebody has set
};

} // namespace rovan
