#pragma once

#include <misc/core/vxAutoPointer.h>

#include <vector>

/// From which distance on two objects are too close, though they don't touch.
class ProximityThreshold
{
public:
    struct Distance
    {
        double distance = 0; ///< 0 for none
    };

    ProximityThreshold() = default;
    explicit ProximityThreshold(const double& distance) noexcept : m_distance{distance} {}
    ProximityThreshold(const ProximityThreshold&) = default;
    ProximityThreshold& operator=(const ProximityThreshold&) = default;
    virtual ~ProximityThreshold();

    [[nodiscard]] virtual Distance GetDistance() const;

private:
    Distance m_distance;
};

class ProximityThresholdFactory
{
public:
    /// The greatest of the distances, so that no near miss is left out; an empty pointer for an empty list.
    [[nodiscard]] static misc::vxAutoPointer<ProximityThreshold> Create(const std::vector<double>& distances);
    [[nodiscard]] static misc::vxAutoPointer<ProximityThreshold> Create(const double& distance);
};
