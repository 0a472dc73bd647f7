#pragma once

#include <engines/collision/core/Body.h>
#include <engines/verifier/core/Stock.h>

namespace verifier
{

/// How far points of the stock's surface lie from that of the target: above 0 outside.
struct Deviation
{
    struct Point
    {
        double distance;
        Vector place;
    };

    std::uint32_t cause; ///< the move that left them there; with StockCause when none has
    Point lowest;
    Point highest;
};

/// What the stock should become.
class Target
{
public:
    /// @throws misc::vxException for a mesh that isn't closed
    explicit Target(const cadcam::vxTMesh<float>& mesh);

    /// Looks at a point in every cell through which the surface of the stock passes.
    /// @returns one for each move that left such points; where nothing has been cut, one for each tile of the lattice
    [[nodiscard]] std::vector<Deviation> FindDeviations(const Stock& stock) const;

    /// Below 0 inside. Any number of threads may ask.
    [[nodiscard]] double GetDistance(const Vector& place) const;

private:
    friend class DistanceWalker;

    /// From the surface, inside or outside. More than the limit when it is further away.
    [[nodiscard]] double MeasureDistance(const Vector& place, double limit) const;

    collision::Body m_body;
    collision::Body m_point;
};

}
