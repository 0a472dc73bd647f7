#pragma once

#include <rovan/verification/VerifiedSimulation.h>

#include <cadcam/mesh/ParallelRays.h>

#include <optional>

namespace rovan
{

/// How deep tools go along below the surface of an uncut stock. Belongs into a detour.
class CutDepths
{
public:
    /// @param stock lives longer, as do the others
    CutDepths(VerifiedSimulation& simulation, const misc::vxstring& stockName, const cadcam::vxTMesh<float>& stock)
        : m_simulation(simulation), m_stockName(stockName), m_stock(stock)
    {
    }

    /// Nothing when the tool only passes beside, or goes up and down. Looks at some of the moves, of which a quarter
    /// may be less deep, such as those that run out at the surface. The machine is equipped for the operation, and
    /// stands anywhere afterwards.
    /// @param least what is less deep cuts nothing
    [[nodiscard]] std::optional<double> Find(opCollection::vxRovanCoreOperation& operation,
                                             const misc::vxstring& toolName, double least);

private:
    using Matrix = mkdKinematicObject::Matrix;
    using Point = cadcam::vxTPoint3d<float>;

    [[nodiscard]] double FindDepth(const Matrix& tool);
    [[nodiscard]] std::vector<cadcam::RayMeshHit> FindSurfaces(const Point& tip, const Point& up);

    VerifiedSimulation& m_simulation;
    const misc::vxstring& m_stockName;
    const cadcam::vxTMesh<float>& m_stock;
    Point m_direction;                          ///< that was asked for last
    std::optional<cadcam::ParallelRays> m_rays; ///< once it has been asked for again
};

} // namespace rovan
