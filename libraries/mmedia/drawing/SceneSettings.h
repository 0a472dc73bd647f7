#pragma once

#include <mmedia/values/vxScreenPosition.h>

#include <misc/core/vxColor.h>

#include <cstdint>

namespace mmedia
{

/// What a view shows besides its objects. Each change is seen with the next frame.
class SceneSettings
{
public:
    using Position = vxScreenPosition::position;

    static constexpr std::int32_t Metric = 1;
    static constexpr std::int32_t Inch = 2;

    /// Lengths are shown in millimetres for 1, else in inches.
    void SetUnits(std::int32_t units) noexcept { m_units = units; }
    [[nodiscard]] std::int32_t GetUnits() const noexcept { return m_units; }

    /// The coordinate cross.
    void ShowCompass(bool isShown) noexcept { m_showsCompass = isShown; }
    [[nodiscard]] bool IsShowCompass() const noexcept { return m_showsCompass; }
    /// The cube within the cross.
    void ShowCube(bool isShown) noexcept { m_showsCube = isShown; }
    [[nodiscard]] bool IsShowCube() const noexcept { return m_showsCube; }
    void SetCoordinateSystemPosition(Position position) noexcept { m_coordinateSystemPosition = position; }
    [[nodiscard]] Position GetCoordinateSystemPosition() const noexcept { return m_coordinateSystemPosition; }
    /// Axes at the origin of the scene, unless an object has its own there.
    void ShowOriginTriad(bool isShown) noexcept { m_showsOriginTriad = isShown; }
    [[nodiscard]] bool IsShowOriginTriad() const noexcept { return m_showsOriginTriad; }

    void ShowRuler(bool isShown) noexcept { m_showsRuler = isShown; }
    [[nodiscard]] bool IsShowRuler() const noexcept { return m_showsRuler; }
    void SetRulerPosition(Position position) noexcept { m_rulerPosition = position; }
    [[nodiscard]] Position GetRulerPosition() const noexcept { return m_rulerPosition; }

    /// The grid takes the place of the ruler.
    void ShowGrid(bool isShown) noexcept { m_showsGrid = isShown; }
    [[nodiscard]] bool IsShowGrid() const noexcept { return m_showsGrid; }
    /// Whether the grid chooses its own spacing.
    void ShowGridAuto(bool isAutomatic) noexcept { m_isGridAutomatic = isAutomatic; }
    [[nodiscard]] bool IsShowGridAuto() const noexcept { return m_isGridAutomatic; }
    void SetDynamicGridSpacing(double spacing) noexcept { m_gridSpacing = spacing; }
    [[nodiscard]] double GetDynamicGridSpacing() const noexcept { return m_gridSpacing; }

    /// Tables of text. Titles are drawn in any case.
    void ShowSheets(bool areShown) noexcept { m_showsSheets = areShown; }
    [[nodiscard]] bool IsShowSheets() const noexcept { return m_showsSheets; }

    void SetScreenPositionForSimProgressEnabled(bool isEnabled) noexcept { m_showsProgress = isEnabled; }
    [[nodiscard]] bool IsScreenPositionForSimProgressEnabled() const noexcept { return m_showsProgress; }
    void SetScreenPositionForSimProgress(Position position) noexcept { m_progressPosition = position; }
    [[nodiscard]] Position GetScreenPositionForSimProgress() const noexcept { return m_progressPosition; }
    /// What the progress is counted in, kept for whoever writes it.
    void SetSimulationMetrics(std::int32_t metrics) noexcept { m_simulationMetrics = metrics; }
    [[nodiscard]] const std::int32_t& GetSimulationMetrics() const noexcept { return m_simulationMetrics; }

    void SetGraphicsViewTextColor(const misc::vxColor& color) noexcept { m_textColor = color; }
    [[nodiscard]] const misc::vxColor& GetGraphicsViewTextColor() const noexcept { return m_textColor; }

    /// The view is turned about its side and about a fixed vertical axis only.
    void SetLockHorizon(bool isLocked) noexcept { m_locksHorizon = isLocked; }
    [[nodiscard]] bool IsLockHorizon() const noexcept { return m_locksHorizon; }
    void EnableContinuousRotation(bool isEnabled) noexcept { m_rotatesContinuously = isEnabled; }
    [[nodiscard]] bool IsContinuousRotationEnabled() const noexcept { return m_rotatesContinuously; }
    /// Degrees at each call of the arena's RotateView.
    void SetContinuousRotationParameter(double step) noexcept { m_continuousRotationStep = step; }
    [[nodiscard]] double GetContinuousRotationParameter() const noexcept { return m_continuousRotationStep; }

    /// Off when the objects' geometry already lies where it belongs. Objects that draw themselves are still moved.
    void SetApplyObjectTransformations(bool areApplied) noexcept { m_appliesTransformations = areApplied; }
    [[nodiscard]] bool AreObjectTransformationsApplied() const noexcept { return m_appliesTransformations; }

private:
    std::int32_t m_units = Metric;
    bool m_showsCompass = true;
    bool m_showsCube = false;
    bool m_showsOriginTriad = true;
    bool m_showsRuler = true;
    bool m_showsGrid = false;
    bool m_isGridAutomatic = true;
    bool m_showsSheets = true;
    bool m_showsProgress = false;
    bool m_locksHorizon = false;
    bool m_rotatesContinuously = false;
    bool m_appliesTransformations = true;
    double m_gridSpacing = 0.06;
    double m_continuousRotationStep = 0;
    Position m_coordinateSystemPosition = vxScreenPosition::BottomLeft;
    Position m_rulerPosition = vxScreenPosition::BottomLeft;
    Position m_progressPosition = vxScreenPosition::TopRight;
    std::int32_t m_simulationMetrics = 0;
    misc::vxColor m_textColor{0, 0, 0};
};

} // namespace mmedia
