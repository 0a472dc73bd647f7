#pragma once

#include <cstdint>

namespace demsa
{

/// What the simulation engine does when axes move. It is copied out of the engine, changed, and copied in.
class vxSimulationOptions
{
public:
    /// Whether tools that MoveAxes moves cut the stocks on their way.
    void SetCuttingEnabled(bool isEnabled) noexcept { m_isCuttingEnabled = isEnabled; }
    [[nodiscard]] bool GetCuttingEnabled() const noexcept { return m_isCuttingEnabled; }

    /// Whether MoveAxes looks for contacts afterwards.
    void SetCollisionCheckingEnabled(bool isEnabled) noexcept { m_isCheckingEnabled = isEnabled; }
    [[nodiscard]] bool GetCollisionCheckingEnabled() const noexcept { return m_isCheckingEnabled; }

    /// How deep parts may lie in each other.
    void SetCollisionTolerance(double tolerance) noexcept { m_collisionTolerance = tolerance; }
    [[nodiscard]] double GetCollisionTolerance() const noexcept { return m_collisionTolerance; }

    /// Parts that are nearer than this have a near miss; 0 for none.
    void SetSafetyDistance(double distance) noexcept { m_safetyDistance = distance; }
    [[nodiscard]] double GetSafetyDistance() const noexcept { return m_safetyDistance; }

    // Axes that go further in one move jump: nothing is cut on the way.

    void SetMaxMoveAngle(float degrees) noexcept { m_maxMoveAngle = degrees; }
    [[nodiscard]] float GetMaxMoveAngle() const noexcept { return m_maxMoveAngle; }
    void SetMaxMoveLength(float length) noexcept { m_maxMoveLength = length; }
    [[nodiscard]] float GetMaxMoveLength() const noexcept { return m_maxMoveLength; }

    /// Whether the picture follows each move, and not only vxEngine::RefreshVisualization.
    void SetSynchronizeVisualAxis(bool isOn) noexcept { m_synchronizesVisualAxis = isOn; }
    [[nodiscard]] bool GetSynchronizeVisualAxis() const noexcept { return m_synchronizesVisualAxis; }

    /// 0 for a picture without reflections.
    void SetReflectionTextureMode(std::int32_t mode) noexcept { m_reflectionTextureMode = mode; }
    [[nodiscard]] std::int32_t GetReflectionTextureMode() const noexcept { return m_reflectionTextureMode; }

private:
    bool m_isCuttingEnabled = false;
    bool m_isCheckingEnabled = true;
    double m_collisionTolerance = 0;
    double m_safetyDistance = 0;
    float m_maxMoveAngle = 360;
    float m_maxMoveLength = 1000;
    bool m_synchronizesVisualAxis = true;
    std::int32_t m_reflectionTextureMode = 0;
};

} // namespace demsa
