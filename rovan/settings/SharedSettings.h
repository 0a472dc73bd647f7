#pragma once

#include <rovan/settings/vxRovanCollisionDetectionParameters.h>
#include <rovan/settings/vxRovanProximityDetectionParameters.h>

#include <mmedia/values/vxColorGradient.h>
#include <mmedia/values/vxOpenGLBackgroundImage.h>
#include <mmedia/values/vxScreenPosition.h>

#include <misc/core/units.h>
#include <misc/core/vxstring.h>

#include <optional>
#include <vector>

class IniTable;

namespace rovan
{

/// What the records of settings have in common: how the simulation checks, steps and looks.
///
/// Each of them sets what it has by default. A value is taken as it is unless its setter says else. Views are counted
/// from 0 to 3, and the caller keeps to that.
class ROVAN_API SharedSettings
{
public:
    /// By what the simulation steps.
    enum vxSimulationMetrics : std::int32_t
    {
        MoveBased = 1,
        TimeBased,
        LengthBased
    };

    static constexpr int ViewCount = 4;
    static constexpr double DefaultTargetTolerance = 0.1;

    // Checks

    [[nodiscard]] const vxRovanCollisionDetectionParameters& GetCollisionDetectionParameters() const noexcept
    {
        return m_collisionDetection;
    }
    void SetCollisionDetectionParameters(const vxRovanCollisionDetectionParameters& parameters) noexcept
    {
        m_collisionDetection = parameters;
    }
    void SetCollControlEnabled(bool isEnabled) noexcept
    {
        m_collisionDetection.EnableCollisionControlEngine(isEnabled);
    }
    void SetEnableCollisionColor(bool isEnabled) noexcept { m_collisionDetection.EnableCollisionColoring(isEnabled); }

    [[nodiscard]] bool IsProximityDetectionEnabled() const noexcept { return m_checksProximity; }
    void SetProximityDetectionEnabled(bool isEnabled) noexcept { m_checksProximity = isEnabled; }
    [[nodiscard]] const vxRovanProximityDetectionParameters& GetToolPartsSafetyDistances() const noexcept
    {
        return m_safetyDistances;
    }
    void SetToolPartsSafetyDistances(const vxRovanProximityDetectionParameters& distances) noexcept
    {
        m_safetyDistances = distances;
    }

    [[nodiscard]] const double& GetTargetTolerance() const noexcept { return m_targetTolerance; }
    [[nodiscard]] const double& GetSTLTolerance() const noexcept { return m_stlTolerance; }
    [[nodiscard]] const double& GetTargetOffset() const noexcept { return m_targetOffset; }
    void SetTargetOffset(const double& offset) noexcept { m_targetOffset = offset; }

    [[nodiscard]] bool GetComputeAllRevolvingJawsWhileClamping() const noexcept { return m_revolvesAllJaws; }
    void SetComputeAllRevolvingJawsWhileClamping(bool doesAll) noexcept { m_revolvesAllJaws = doesAll; }

    // Machine and simulation

    [[nodiscard]] bool HasDisplayUnitSystem() const noexcept { return m_displayUnits.has_value(); }

    /// @throws misc::vxException "Accessing VX_NULL pointer" when there is none
    [[nodiscard]] const measures::vxUnitsFactory::Units& GetDisplayUnitSystem() const;
    void SetDisplayUnitSystem(std::optional<measures::vxUnitsFactory::Units> units) noexcept { m_displayUnits = units; }

    [[nodiscard]] bool GetDisableMachineConfig() const noexcept { return m_disablesMachineConfig; }
    void SetDisableMachineConfig(bool isDisabled) noexcept { m_disablesMachineConfig = isDisabled; }
    [[nodiscard]] vxSimulationMetrics GetSimulationMetrics() const noexcept { return m_metrics; }

    /// Of a programme with several streams, the one that is simulated; -1 for all together.
    [[nodiscard]] int GetShowSelectedStream() const noexcept { return m_selectedStream; }
    void SetShowSelectedStream(int stream) noexcept { m_selectedStream = stream; }

    /// The number of the engine that simulates the machine; 0 for none.
    [[nodiscard]] int GetCoreEngine() const noexcept { return m_coreEngine; }
    void SetCoreEngine(int engine) noexcept { m_coreEngine = engine; }
    [[nodiscard]] int GetDemsaIntegrateInOpenGLArena() const noexcept { return m_drawsEngineInArena; }
    void SetDemsaIntegrateInOpenGLArena(int isIntegrated) noexcept { m_drawsEngineInArena = isIntegrated; }

    [[nodiscard]] double GetInvalidTimeDataThreshold() const noexcept { return m_invalidTimeThreshold; }
    void SetInvalidTimeDataThreshold(double threshold) noexcept { m_invalidTimeThreshold = threshold; }

    /// The folder of the machines' meshes; empty when they lie beside the machine's file.
    [[nodiscard]] const misc::vxstring& GetMachineGeometriesFolderPath() const noexcept { return m_geometriesFolder; }
    void SetMachineGeometriesFolderPath(const misc::vxstring& folder) { m_geometriesFolder = folder; }

    // Background

    [[nodiscard]] mmedia::vxOpenGLBackgroundImage::bgType GetBgType() const noexcept { return m_backgroundType; }
    void SetBgType(mmedia::vxOpenGLBackgroundImage::bgType type) noexcept { m_backgroundType = type; }
    [[nodiscard]] const misc::vxColor& GetBgColor() const noexcept { return m_backgroundColor; }
    void SetBgColor(const misc::vxColor& color) noexcept { m_backgroundColor = color; }
    [[nodiscard]] const mmedia::vxColorGradient& GetBgGradient() const noexcept { return m_backgroundGradient; }
    void SetBgGradient(const mmedia::vxColorGradient& gradient) noexcept { m_backgroundGradient = gradient; }
    [[nodiscard]] const misc::vxstring& GetBgImage() const noexcept { return m_backgroundImage; }
    void SetBgImage(const misc::vxstring& fileName) { m_backgroundImage = fileName; }
    [[nodiscard]] mmedia::vxScreenPosition::position GetBgImagePos() const noexcept { return m_backgroundPosition; }
    void SetBgImagePos(mmedia::vxScreenPosition::position position) noexcept { m_backgroundPosition = position; }

    // What is drawn over the scene

    [[nodiscard]] bool IsCoordinateSystemDisplayEnabled() const noexcept { return m_showsCross; }
    void SetCoordinateSystemDisplayEnable(bool isEnabled) noexcept { m_showsCross = isEnabled; }
    [[nodiscard]] mmedia::vxScreenPosition::position GetCoordinateSystemPosition() const noexcept
    {
        return m_crossPosition;
    }
    void SetCoordinateSystemPosition(mmedia::vxScreenPosition::position position) noexcept
    {
        m_crossPosition = position;
    }
    [[nodiscard]] bool IsCoordinateSystemCubeEnabled() const noexcept { return m_showsCube; }
    void SetCoordinateSystemCubeEnable(bool isEnabled) noexcept { m_showsCube = isEnabled; }

    /// Of x, y and z.
    [[nodiscard]] const std::vector<misc::vxColor>& GetCoordinateSystemColor() const noexcept { return m_crossColors; }

    /// @throws misc::vxException "Invalid coordinate cross color array!" unless there are three; the old ones then stay
    void SetCoordinateSystemColor(const std::vector<misc::vxColor>& colors);

    [[nodiscard]] bool IsReferenceRulerDisplayEnabled() const noexcept { return m_showsRuler; }
    void SetReferenceRulerDisplayEnabled(bool isEnabled) noexcept { m_showsRuler = isEnabled; }
    [[nodiscard]] mmedia::vxScreenPosition::position GetReferenceRulerPosition() const noexcept
    {
        return m_rulerPosition;
    }
    void SetReferenceRulerPosition(mmedia::vxScreenPosition::position position) noexcept { m_rulerPosition = position; }

    [[nodiscard]] bool IsDynamicGridEnabled() const noexcept { return m_showsGrid; }
    void SetDynamicGridEnabled(bool isEnabled) noexcept { m_showsGrid = isEnabled; }
    [[nodiscard]] bool IsDynamicGridAuto() const noexcept { return m_spacesGrid; }
    void SetDynamicGridAuto(bool isAutomatic) noexcept { m_spacesGrid = isAutomatic; }
    [[nodiscard]] double GetDynamicGridSpacing() const noexcept { return m_gridSpacing; }
    void SetDynamicGridSpacing(double spacing) noexcept { m_gridSpacing = spacing; }

    [[nodiscard]] bool IsEmbeddedMoveListDisplayEnabled() const noexcept { return m_showsMoveList; }
    void SetEmbeddedMoveListDisplayEnabled(bool isEnabled) noexcept { m_showsMoveList = isEnabled; }
    [[nodiscard]] mmedia::vxScreenPosition::position GetEmbeddedMoveListPosition() const noexcept
    {
        return m_moveListPosition;
    }
    void SetEmbeddedMoveListPosition(mmedia::vxScreenPosition::position position) noexcept
    {
        m_moveListPosition = position;
    }

    [[nodiscard]] bool IsScreenPositionForSimProgressEnabled() const noexcept { return m_showsProgress; }
    void SetScreenPositionForSimProgressEnabled(bool isEnabled) noexcept { m_showsProgress = isEnabled; }
    [[nodiscard]] mmedia::vxScreenPosition::position GetScreenPositionForSimProgress() const noexcept
    {
        return m_progressPosition;
    }
    void SetScreenPositionForSimProgress(mmedia::vxScreenPosition::position position) noexcept
    {
        m_progressPosition = position;
    }

    /// One colour for all texts of the view, with two names.
    [[nodiscard]] const misc::vxColor& GetGraphicsViewTextColor() const noexcept { return m_textColor; }
    void SetGraphicsViewTextColor(const misc::vxColor& color) noexcept { m_textColor = color; }
    [[nodiscard]] const misc::vxColor& GetScreenPositionForSimProgressColor() const noexcept { return m_textColor; }
    void SetScreenPositionForSimProgressColor(const misc::vxColor& color) noexcept { m_textColor = color; }

    // Views

    [[nodiscard]] bool IsMultiviewEnabled() const noexcept { return m_showsSeveralViews; }
    void SetMultiviewEnabled(bool isEnabled) noexcept { m_showsSeveralViews = isEnabled; }
    [[nodiscard]] int GetViewsLayout() const noexcept { return m_viewsLayout; }
    void SetViewsLayout(int layout) noexcept { m_viewsLayout = layout; }

    // What a view shows: 0 for hidden, 1 for visible, 2 for transparent, -1 for what it showed before.
    [[nodiscard]] int IsShowToolpath(int view) const noexcept { return m_showsToolpath[view]; }
    void SetShowToolpath(int state, int view) noexcept { m_showsToolpath[view] = state; }
    [[nodiscard]] int IsShowTool(int view) const noexcept { return m_showsTool[view]; }
    void SetShowTool(int state, int view) noexcept { m_showsTool[view] = state; }
    [[nodiscard]] int IsShowWorkpiece(int view) const noexcept { return m_showsWorkpiece[view]; }
    void SetShowWorkpiece(int state, int view) noexcept { m_showsWorkpiece[view] = state; }
    [[nodiscard]] int IsShowFixture(int view) const noexcept { return m_showsFixture[view]; }
    void SetShowFixture(int state, int view) noexcept { m_showsFixture[view] = state; }
    [[nodiscard]] int IsShowHousing(int view) const noexcept { return m_showsHousing[view]; }
    void SetShowHousing(int state, int view) noexcept { m_showsHousing[view] = state; }
    [[nodiscard]] int IsShowStock(int view) const noexcept { return m_showsStock[view]; }
    void SetShowStock(int state, int view) noexcept { m_showsStock[view] = state; }
    [[nodiscard]] int IsShowInitialStock(int view) const noexcept { return m_showsInitialStock[view]; }
    void SetShowInitialStock(int state, int view) noexcept { m_showsInitialStock[view] = state; }

    // What a view follows.
    [[nodiscard]] bool IsFocusTool(int view) const noexcept { return m_focusesTool[view]; }
    void SetFocusTool(bool isFocused, int view) noexcept { m_focusesTool[view] = isFocused; }
    [[nodiscard]] bool IsFocusWorkpiece(int view) const noexcept { return m_focusesWorkpiece[view]; }
    void SetFocusWorkpiece(bool isFocused, int view) noexcept { m_focusesWorkpiece[view] = isFocused; }

    // Drawing

    /// Samples for each pixel.
    [[nodiscard]] int GetMultisample() const noexcept { return m_multisample; }
    void SetMultisample(int samples) noexcept { m_multisample = samples; }

    /// Triangles that meet at a smaller angle, in degrees, look like one smooth surface.
    [[nodiscard]] double GetMeshSmoothAngle() const noexcept { return m_smoothAngle; }
    void SetMeshSmoothAngle(double angle) noexcept { m_smoothAngle = angle; }

    [[nodiscard]] bool IsMeshRuntimeAdjustmentEnabled() const noexcept { return m_adjustsMeshes; }
    void SetMeshRuntimeAdjustmentEnabled(bool isEnabled) noexcept { m_adjustsMeshes = isEnabled; }
    [[nodiscard]] unsigned int GetMeshRuntimeAdjustmentLevel() const noexcept { return m_meshAdjustmentLevel; }
    void SetMeshRuntimeAdjustmentLevel(unsigned int level) noexcept { m_meshAdjustmentLevel = level; }

    /// Whether parts have the colours that stand in their STL files.
    [[nodiscard]] const bool& GetUseStlColor() const noexcept { return m_usesStlColor; }
    void SetUseStlColor(const bool& isUsed) noexcept { m_usesStlColor = isUsed; }
    [[nodiscard]] bool GetMaintainAppearanceForRevolvedObjects() const noexcept { return m_keepsRevolvedAppearance; }
    void SetMaintainAppearanceForRevolvedObjects(bool isKept) noexcept { m_keepsRevolvedAppearance = isKept; }

    /// Whether a workpiece goes when a cut-off leaves less than the whole of its stock.
    [[nodiscard]] bool GetHideWorkpieceOnSmallStock() const noexcept { return m_hidesCutOffWorkpiece; }
    void SetHideWorkpieceOnSmallStock(bool isHidden) noexcept { m_hidesCutOffWorkpiece = isHidden; }

    [[nodiscard]] bool GetDisplayToolSpindleDirection() const noexcept { return m_showsToolSpindle; }
    void SetDisplayToolSpindleDirection(bool isShown) noexcept { m_showsToolSpindle = isShown; }
    [[nodiscard]] bool GetDisplayWorkpieceSpindleDirection() const noexcept { return m_showsWorkpieceSpindle; }
    void SetDisplayWorkpieceSpindleDirection(bool isShown) noexcept { m_showsWorkpieceSpindle = isShown; }

    /// Pictures a second; 0 for as many as there can be. Up to 9 stands for 60.
    [[nodiscard]] int GetMaxFrameRate() const noexcept { return m_maxFrameRate; }
    void SetMaxFrameRate(int rate) noexcept { m_maxFrameRate = rate; }

    /// How long a change of the view takes, in milliseconds.
    [[nodiscard]] unsigned int GetAnimationEffectsLength() const noexcept { return m_animationLength; }
    void SetAnimationEffectsLength(unsigned int length) noexcept { m_animationLength = length; }
    [[nodiscard]] int GetToolbarTipStyle() const noexcept { return m_toolbarTipStyle; }
    void SetToolbarTipStyle(int style) noexcept { m_toolbarTipStyle = style; }

protected:
    // Not every record takes every value of these.
    void SetTargetTolerance(const double& tolerance) noexcept { m_targetTolerance = tolerance; }
    void SetSTLTolerance(const double& tolerance) noexcept { m_stlTolerance = tolerance; }
    void SetSimulationMetrics(vxSimulationMetrics metrics) noexcept { m_metrics = metrics; }

private:
    friend class ::IniTable; // has a line for each key

    using Position = mmedia::vxScreenPosition;

    vxRovanCollisionDetectionParameters m_collisionDetection;
    bool m_checksProximity = false;
    vxRovanProximityDetectionParameters m_safetyDistances;
    double m_targetTolerance = DefaultTargetTolerance;
    double m_stlTolerance = 0;
    double m_targetOffset = 0;
    bool m_revolvesAllJaws = false;

    std::optional<measures::vxUnitsFactory::Units> m_displayUnits;
    bool m_disablesMachineConfig = false;
    vxSimulationMetrics m_metrics = MoveBased;
    int m_selectedStream = -1;
    int m_coreEngine = 0;
    int m_drawsEngineInArena = 1;
    double m_invalidTimeThreshold = 5;
    misc::vxstring m_geometriesFolder;

    mmedia::vxOpenGLBackgroundImage::bgType m_backgroundType = mmedia::vxOpenGLBackgroundImage::Gradient;
    misc::vxColor m_backgroundColor;
    mmedia::vxColorGradient m_backgroundGradient{mmedia::vxColorGradient::Horizontal, {0, 0, 0}, {1, 1, 1}};
    misc::vxstring m_backgroundImage;
    Position::position m_backgroundPosition = Position::Fill;

    bool m_showsCross = true;
    Position::position m_crossPosition = Position::BottomLeft;
    bool m_showsCube = true;
    std::vector<misc::vxColor> m_crossColors{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    bool m_showsRuler = true;
    Position::position m_rulerPosition = Position::BottomRight;
    bool m_showsGrid = false;
    bool m_spacesGrid = true;
    double m_gridSpacing = 0.06;
    bool m_showsMoveList = false;
    Position::position m_moveListPosition = Position::TopRight;
    bool m_showsProgress = false;
    Position::position m_progressPosition = Position::TopRight;
    misc::vxColor m_textColor;

    bool m_showsSeveralViews = false;
    int m_viewsLayout = 0;
    int m_showsToolpath[ViewCount] = {1, 1, 1, 1};
    int m_showsTool[ViewCount] = {1, 1, 1, 1};
    int m_showsWorkpiece[ViewCount] = {1, 1, 1, 1};
    int m_showsFixture[ViewCount] = {1, 1, 1, 1};
    int m_showsHousing[ViewCount] = {1, 1, 1, 1};
    int m_showsStock[ViewCount] = {1, 1, 1, 1};
    int m_showsInitialStock[ViewCount] = {1, 1, 1, 1};
    bool m_focusesTool[ViewCount] = {};
    bool m_focusesWorkpiece[ViewCount] = {};

    int m_multisample = 4;
    double m_smoothAngle = 20;
    bool m_adjustsMeshes = true;
    unsigned int m_meshAdjustmentLevel = 2;
    bool m_usesStlColor = false;
    bool m_keepsRevolvedAppearance = false;
    bool m_hidesCutOffWorkpiece = true;
    bool m_showsToolSpindle = true;
    bool m_showsWorkpieceSpindle = true;
    int m_maxFrameRate = 1;
    unsigned int m_animationLength = 600;
    int m_toolbarTipStyle = 0;
};

} // namespace rovan
