#include <engines/verifier/Target.h>

#include <engines/collision/core/nearest.h>
#include <engines/collision/core/search.h>
#include <engines/verifier/core/TileSurface.h>
#include <engines/verifier/core/parallel.h>

#include <limits>
#include <map>

namespace verifier
{
namespace
{

/// The distance between bodies can be asked for, and this one is as good as a point.
cadcam::vxTMesh<float> MakePoint()
{
    cadcam::MeshTriangle<float> triangle;
    triangle.points = {0, 1, 2};
    constexpr float size = 1e-6F;
    return {{{}, {size, 0, 0}, {0, size, 0}}, {triangle}, measures::vxUnitsFactory::Metric};
}

class AllDeviations
{
public:
    /// The one that has been found so far, or a new one.
    [[nodiscard]] Deviation& Get(std::uint64_t group, std::uint32_t cause)
    {
        constexpr double none = std::numeric_limits<double>::infinity();
        return m_all.try_emplace(group, Deviation{cause, {none, {}}, {-none, {}}}).first->second;
    }

    void Add(const AllDeviations& others)
    {
        for (const auto& [group, deviation] : others.m_all)
        {
            Deviation& known = Get(group, deviation.cause);
            if (deviation.lowest.distance < known.lowest.distance)
                known.lowest = deviation.lowest;
            if (deviation.highest.distance > known.highest.distance)
                known.highest = deviation.highest;
        }
    }

    [[nodiscard]] std::vector<Deviation> GetAll() const
    {
        std::vector<Deviation> all;
        for (const auto& [group, deviation] : m_all)
            all.push_back(deviation);
        return all;
    }

private:
    std::map<std::uint64_t, Deviation> m_all;
};

} // namespace

/// Measures one point after the other. The distance changes no faster than the place, so that the last one tells how
/// far to look for the next, and mostly on which side it lies.
class DistanceWalker
{
public:
    explicit DistanceWalker(const Target& target) : m_target(target) {}

    /// Takes the point over where it lies further off than what is known.
    void Look(const Vector& place, Deviation& deviation)
    {
        const double step = GetLength(place - m_place);
        const double limit = std::abs(m_distance) + step;
        const double distance = m_target.MeasureDistance(place, limit);
        const bool isSameSide = m_isSideKnown && step < std::abs(m_distance);
        const bool mayCount = distance > deviation.highest.distance || -distance < deviation.lowest.distance;
        m_isSideKnown = isSameSide || mayCount;
        const bool isInside = isSameSide ? m_distance < 0 : mayCount && m_target.m_body.IsInside(place);
        m_distance = isInside ? -distance : distance;
        m_place = place;
        if (!mayCount)
            return;
        if (m_distance > deviation.highest.distance)
            deviation.highest = {m_distance, place};
        if (m_distance < deviation.lowest.distance)
            deviation.lowest = {m_distance, place};
    }

private:
    const Target& m_target;
    Vector m_place;
    double m_distance = std::numeric_limits<double>::infinity(); ///< without a side, as far as that isn't known
    bool m_isSideKnown = false;
};

Target::Target(const cadcam::vxTMesh<float>& mesh) : m_body(mesh), m_point(MakePoint())
{
    if (m_body.IsEmpty() || m_body.HasOpenPieces())
        throw misc::vxException(0, u"The mesh of the target must be closed");
}

std::vector<Deviation> Target::FindDeviations(const Stock& stock) const
{
    const Lattice& lattice = stock.GetField().GetLattice();
    std::vector<std::size_t> tiles;
    for (std::size_t number = 0; number < lattice.GetTileCount(); ++number)
        if (MayHaveSurface(stock.GetField(), lattice.GetTile(number)))
            tiles.push_back(number);

    std::vector<AllDeviations> found(tiles.size());
    const auto makeWorker = [&]
    {
        return [&, builder = TileSurfaceBuilder(stock, SurfaceStyle())](std::size_t i) mutable
        {
            DistanceWalker walker(*this);
            for (const auto& [place, cause] : builder.FindPoints(lattice.GetTile(tiles[i])))
            {
                const bool isUncut = (cause & StockCause) != 0 || cause == NoCause;
                const std::uint64_t group = isUncut ? std::uint64_t{StockCause} + tiles[i] : cause;
                walker.Look(place, found[i].Get(group, isUncut ? StockCause : cause));
            }
        };
    };
    ForEachInParallel(tiles.size(), stock.GetThreadCount(), makeWorker);

    AllDeviations all;
    for (const AllDeviations& part : found)
        all.Add(part);
    return all.GetAll();
}

double Target::GetDistance(const Vector& place) const
{
    const double distance = MeasureDistance(place, std::numeric_limits<double>::infinity());
    return m_body.IsInside(place) ? -distance : distance;
}

double Target::MeasureDistance(const Vector& place, double limit) const
{
    const collision::BodyPair pair(m_body.GetTree(), m_point.GetTree(), {cadcam::vxMatrix<double, 3, 3>(), place});
    constexpr double farAway = 1e12;
    constexpr double rounding = 1e-5; // also of the point, which has a size
    const double searched = std::min(farAway, limit * (1 + rounding) + rounding);
    auto nearest = collision::FindNearest(pair, searched, 0);
    if (!nearest)
        nearest = collision::FindNearest(pair, farAway, 0);
    return nearest ? nearest->distance : farAway;
}

}
