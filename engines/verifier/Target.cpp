#include <engines/verifier/Target.h>

#include <engines/collision/core/nearest.h>
#include <engines/collision/core/search.h>
#include <engines/verifier/core/TileSurface.h>
#include <engines/verifier/core/parallel.h>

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

class WorstDeviations
{
public:
    void Add(std::uint64_t group, const Deviation& deviation)
    {
        const auto [entry, isNew] = m_worst.try_emplace(group, deviation);
        if (!isNew && std::abs(deviation.distance) > std::abs(entry->second.distance))
            entry->second = deviation;
    }

    void Add(const WorstDeviations& others)
    {
        for (const auto& [group, deviation] : others.m_worst)
            Add(group, deviation);
    }

    [[nodiscard]] std::vector<Deviation> GetAll() const
    {
        std::vector<Deviation> all;
        for (const auto& [group, deviation] : m_worst)
            all.push_back(deviation);
        return all;
    }

private:
    std::map<std::uint64_t, Deviation> m_worst;
};

} // namespace

Target::Target(const cadcam::vxTMesh<float>& mesh) : m_body(mesh), m_point(MakePoint())
{
    if (m_body.IsEmpty() || m_body.HasOpenPieces())
        throw misc::vxException(0, u"The mesh of the target must be closed");
}

std::vector<Deviation> Target::FindDeviations(const Stock& stock, const std::function<bool(double)>& isWanted) const
{
    const Lattice& lattice = stock.GetField().GetLattice();
    std::vector<std::size_t> tiles;
    for (std::size_t number = 0; number < lattice.GetTileCount(); ++number)
        if (MayHaveSurface(stock.GetField(), lattice.GetTile(number)))
            tiles.push_back(number);

    std::vector<WorstDeviations> found(tiles.size());
    const auto makeWorker = [&]
    {
        return [&, builder = TileSurfaceBuilder(stock, SurfaceStyle())](std::size_t i) mutable
        {
            for (const auto& [place, cause] : builder.FindPoints(lattice.GetTile(tiles[i])))
            {
                const bool isUncut = (cause & StockCause) != 0 || cause == NoCause;
                const std::uint64_t group = isUncut ? std::uint64_t{StockCause} + tiles[i] : cause;
                if (const double distance = GetDistance(place); isWanted(distance))
                    found[i].Add(group, {distance, place, isUncut ? StockCause : cause});
            }
        };
    };
    ForEachInParallel(tiles.size(), stock.GetThreadCount(), makeWorker);

    WorstDeviations all;
    for (const WorstDeviations& part : found)
        all.Add(part);
    return all.GetAll();
}

double Target::GetDistance(const Vector& place) const
{
    const collision::BodyPair pair(m_body.GetTree(), m_point.GetTree(), {cadcam::vxMatrix<double, 3, 3>(), place});
    constexpr double farAway = 1e12;
    const auto nearest = collision::FindNearest(pair, farAway, 0);
    const double distance = nearest ? nearest->distance : farAway;
    return m_body.IsInside(place) ? -distance : distance;
}

}
