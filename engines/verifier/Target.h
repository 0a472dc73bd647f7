#pragma once

#include <engines/collision/core/Body.h>
#include <engines/verifier/core/Stock.h>

#include <functional>

namespace verifier
{

/// How far a point of the stock's surface lies from that of the target: above 0 outside.
struct Deviation
{
    double distance;
    Vector place;
    std::uint32_t cause; ///< the move that left it there; with StockCause when none has
};

/// What the stock should become.
class Target
{
public:
    /// @throws misc::vxException for a mesh that isn't closed
    explicit Target(const cadcam::vxTMesh<float>& mesh);

    /// Looks at a point in every cell through which the surface of the stock passes.
    /// @param isWanted which distances count
    /// @returns for each move that left such points the one that is furthest off; where nothing has been cut, one for
    /// each tile of the lattice
    [[nodiscard]] std::vector<Deviation> FindDeviations(const Stock& stock,
                                                        const std::function<bool(double)>& isWanted) const;

    /// Below 0 inside. Any number of threads may ask.
    [[nodiscard]] double GetDistance(const Vector& place) const;

private:
    collision::Body m_body;
    collision::Body m_point;
};

}
