#pragma once

#include <engines/collision/core/Body.h>

#include <cadcam/values/BoundingBox.h>

#include <array>
#include <atomic>
#include <memory>

namespace verifier
{

using Vector = cadcam::vxTPoint3d<double>;

/// A body of any shape, as triangles. Any number of threads may ask at the same time.
class Solid
{
public:
    explicit Solid(const cadcam::vxTMesh<float>& mesh);

    [[nodiscard]] const collision::Tree& GetTree() const noexcept { return m_body.GetTree(); }
    [[nodiscard]] bool HasOpenPieces() const noexcept { return m_body.HasOpenPieces(); }
    [[nodiscard]] bool IsInside(const Vector& place) const { return m_body.IsInside(place); }

    [[nodiscard]] const cadcam::BoundingBox<Vector>& GetBox() const noexcept { return m_box; }

    /// No place is nearer to the solid than this, nor deeper inside it than what it is below 0. Mostly it is a quick
    /// look at what is known of the surroundings, and less than the true distance by up to GetStep.
    [[nodiscard]] double GetLeastDistance(const Vector& place) const;
    [[nodiscard]] double GetStep() const noexcept { return m_step; }

    /// The other way round: no place is further from the solid, nor less deep inside it. Infinite outside its box.
    [[nodiscard]] double GetGreatestDistance(const Vector& place) const;

    /// Where Stock has last found it touching: there it mostly still does.
    mutable std::atomic<std::size_t> touchedTile = 0;

private:
    /// The distance of the nearest point of the grid, and how far that is away.
    struct Known
    {
        double distance;
        double away;
    };

    [[nodiscard]] Known FindKnown(const Vector& place) const;
    [[nodiscard]] double Measure(const Vector& place) const;

    collision::Body m_body;
    cadcam::BoundingBox<Vector> m_box;

    // Distances at the points of a grid, worked out when somebody needs them.
    double m_step = 1;
    Vector m_first;
    std::array<std::size_t, 3> m_counts{};
    std::unique_ptr<std::atomic<float>[]> m_distances; ///< 0 for those that nobody has needed
};

}
