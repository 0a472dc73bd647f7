#pragma once

#include <platform/export.h>

#include <cstdint>

/// What the host wants of collision checking.
class ROVAN_API vxRovanCollisionDetectionParameters
{
public:
    enum CollisionDetectionMode : std::int32_t
    {
        Discrete = 1,    ///< where objects stand at the end of each step
        Dynamic = 2,     ///< all the way
        Interpolated = 3 ///< at points on the way
    };

    /// How far apart the points of the interpolated mode are at most. Values up to a millionth are replaced by those
    /// that a new object has.
    class ROVAN_API InterpolatedCheckingParameters
    {
    public:
        InterpolatedCheckingParameters() = default;
        InterpolatedCheckingParameters(double maxDistance, double maxAngleChange) noexcept;
        bool operator==(const InterpolatedCheckingParameters&) const = default;

        /// The distance is in the machine's unit of length.
        [[nodiscard]] double GetMaxDistance() const noexcept { return m_maxDistance; }
        void SetMaxDistance(double distance) noexcept;

        /// Of a rotary axis, in degrees.
        [[nodiscard]] double GetMaxAngleChange() const noexcept { return m_maxAngleChange; }
        void SetMaxAngleChange(double angle) noexcept;

    private:
        static constexpr double DefaultDistance = 1;
        static constexpr double DefaultAngleChange = 3;

        double m_maxDistance = DefaultDistance;
        double m_maxAngleChange = DefaultAngleChange;
    };

    bool operator==(const vxRovanCollisionDetectionParameters&) const = default;

    void EnableCollisionControlEngine(bool isEnabled) noexcept { m_isEnabled = isEnabled; }
    [[nodiscard]] bool IsCollisionControlEngineEnabled() const noexcept { return m_isEnabled; }

    void EnableCollisionColoring(bool isEnabled) noexcept { m_colorsObjects = isEnabled; }
    [[nodiscard]] bool IsCollisionColoringEnabled() const noexcept { return m_colorsObjects; }
    void EnableCollisionColoringForTailstockWarnings(bool isEnabled) noexcept { m_colorsTailstocks = isEnabled; }
    [[nodiscard]] bool IsCollisionColoringForTailstockWarningsEnabled() const noexcept { return m_colorsTailstocks; }

    /// Whether the workpiece is still checked while the verifier cuts its stock.
    void EnableCCWithWorkpieceWhenVerifierEnabled(const bool& isEnabled) noexcept { m_keepsWorkpiece = isEnabled; }
    [[nodiscard]] bool IsCCWithWorkpieceEnabledWhenVerifierEnabled() const noexcept { return m_keepsWorkpiece; }

    /// @throws exceptions::vxRovanException UnknownCollisionDetectionMode for a number that is no mode; the old one
    /// stays
    void SetMode(const CollisionDetectionMode& mode);
    [[nodiscard]] CollisionDetectionMode GetMode() const noexcept { return m_mode; }

    /// Whether it is worked out which parts of an object collide.
    void SetObjectComponentsCollisionDetailsComputingEnabled(bool isEnabled) noexcept { m_findsComponents = isEnabled; }
    [[nodiscard]] bool IsObjectComponentsCollisionDetailsComputingEnabled() const noexcept { return m_findsComponents; }

    void SetInterpolatedCheckingParameters(const InterpolatedCheckingParameters& parameters) noexcept
    {
        m_interpolation = parameters;
    }
    [[nodiscard]] const InterpolatedCheckingParameters& GetInterpolatedCheckingParameters() const noexcept
    {
        return m_interpolation;
    }

private:
    bool m_isEnabled = true;
    bool m_colorsObjects = true;
    bool m_colorsTailstocks = true;
    bool m_keepsWorkpiece = false;
    CollisionDetectionMode m_mode = Discrete;
    bool m_findsComponents = false;
    InterpolatedCheckingParameters m_interpolation;
};
