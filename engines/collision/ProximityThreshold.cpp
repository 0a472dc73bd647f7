/*
 * Holds the one distance from which objects are too close; of a list, the factory keeps just the
 * greatest.
 */
#include <engines/collision/ProximityThreshold.h>

#include <algorithm>

ProximityThreshold::~ProximityThreshold() = default;

ProximityThreshold::Distance ProximityThreshold::GetDistance() const
{
    return m_distance;
}

misc::vxAutoPointer<ProximityThreshold> ProximityThresholdFactory::Create(const std::vector<double>& distances)
{
    // max_element gives the end of an empty list, which must not be read.
    if (distances.empty())
        return nullptr;
    return Create(*std::ranges::max_element(distances));
}

misc::vxAutoPointer<ProximityThreshold> ProximityThresholdFactory::Create(const double& distance)
{
    return misc::MakeAutoPointer<ProximityThreshold>(distance);
}
