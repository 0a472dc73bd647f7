#pragma once

#include <engines/collision/core/Body.h>
#include <engines/verifier/core/Facet.h>

namespace verifier
{

/// What the stock should become.
class Target
{
public:
    /// @throws misc::vxException for a mesh that isn't closed
    explicit Target(const cadcam::vxTMesh<float>& mesh);

    /// The distance is below 0 inside. Any number of threads may ask.
    [[nodiscard]] double GetDistance(const Vector& place) const;

    [[nodiscard]] bool IsInside(const Vector& place) const { return m_body.IsInside(place); }

    struct Nearest
    {
        double distance; ///< never below 0
        Facet facet;     ///< of the surface
    };

    /// @param limit how far away it is at most; a smaller one than that only takes longer
    [[nodiscard]] Nearest FindNearest(const Vector& place, double limit) const;

private:
    collision::Body m_body;
    collision::Body m_point;
};

}
