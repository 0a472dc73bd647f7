#pragma once

#include <platform/export.h>

/// How near objects may come to each other before the host is warned, in the machine's unit of length. Only the values
/// that stand here at first are millimetres on every machine, whoever sets them.
class ROVAN_API vxRovanProximityDetectionParameters
{
public:
    /// The threshold counts for all that has no distance of its own.
    [[nodiscard]] const double& GetThreshold() const noexcept { return m_threshold; }
    void SetThreshold(const double& distance) noexcept { m_threshold = distance; }

    /// Whether the parts of a tool have distances of their own.
    [[nodiscard]] bool IsToolPartsProximityDetectionEnabled() const noexcept { return m_checksToolParts; }
    void SetToolPartsProximityDetectionEnabled(bool isEnabled) noexcept { m_checksToolParts = isEnabled; }

    [[nodiscard]] const double& GetToolHolderProximityThreshold() const noexcept { return m_holderThreshold; }
    void SetToolHolderProximityThreshold(const double& distance) noexcept { m_holderThreshold = distance; }
    [[nodiscard]] const double& GetToolArborProximityThreshold() const noexcept { return m_arborThreshold; }
    void SetToolArborProximityThreshold(const double& distance) noexcept { m_arborThreshold = distance; }
    [[nodiscard]] const double& GetToolShaftProximityThreshold() const noexcept { return m_shaftThreshold; }
    void SetToolShaftProximityThreshold(const double& distance) noexcept { m_shaftThreshold = distance; }

    /// The same lengths in another unit.
    [[nodiscard]] vxRovanProximityDetectionParameters GetScaled(double factor) const noexcept
    {
        vxRovanProximityDetectionParameters scaled = *this;
        for (double* const length :
             {&scaled.m_threshold, &scaled.m_holderThreshold, &scaled.m_arborThreshold, &scaled.m_shaftThreshold})
            *length *= factor;
        return scaled;
    }

private:
    double m_threshold = 5;
    bool m_checksToolParts = false;
    double m_holderThreshold = 2;
    double m_arborThreshold = 0.5;
    double m_shaftThreshold = 0.2;
};
