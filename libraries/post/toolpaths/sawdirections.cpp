/*
 * Works out a saw direction for each move from the path itself and replaces the moves in place by
 * six-axis ones. The constructor of SawPath measures the way up to each move and takes samples of
 * the direction at the Contour moves. AddDirections then looks up each move's way among the
 * samples, blends between neighbours and squares the result to the tool.
 */
#include <post/toolpaths/sawdirections.h>

#include <cadcam/toolpath/vx6axMove.h>
#include <cadcam/values/vectors.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <cmath>

namespace post
{
namespace
{

using Point = vxMachDef::Point;

/// The direction of a saw after some way.
struct SawSample
{
    double way = 0;
    Point direction;
};

class SawPath
{
public:
    explicit SawPath(SourceMoves& sources) : m_moves(sources.moves), m_ways(MeasureWays())
    {
        for (std::size_t index = 0; index < m_moves.size(); ++index)
            if (m_moves[index].notes.type == vxPostedMove::Contour)
                AddSamples(index);
        // GetDirectionAt relies on at least one sample. An empty toolpath ends here too.
        if (m_samples.empty())
            throw misc::vxException(0, u"mathdef::vxMapInterpolator::Interpolate: Containter empty");
    }

    void AddDirections()
    {
        for (std::size_t index = 0; index < m_moves.size(); ++index)
        {
            const Point orientation = GetOrientation(index);
            const Point direction = GetDirectionAt(m_ways[index]);
            // A blended direction may lean along the tool and be shorter than 1. With the tool at
            // (0, 0, 1), (0.6, 0, 0.8) loses its 0.8 and becomes (1, 0, 0).
            const Point saw = cadcam::GetNormalized(direction - Dot(direction, orientation) * orientation);
            auto& move = m_moves[index].move;
            cadcam::vx5axMove source{*move};
            source.SetOrientation(orientation);
            // Only this kind may be cast to vx5axMove; for others the extension stays as the
            // constructor above left it.
            if (move->GetKind() == cadcam::vxCNCMove::Kind::FiveAxis)
                source.SetExtension(static_cast<const cadcam::vx5axMove&>(*move).GetExtension());
            move = misc::MakeAutoPointer<cadcam::vx6axMove>(source, saw);
        }
    }

private:
    [[nodiscard]] Point GetOrientation(std::size_t index) const
    {
        return cadcam::GetNormalized(m_moves[index].move->GetOrientation());
    }

    [[nodiscard]] Point GetTravel(std::size_t index) const
    {
        return m_moves[index].move->GetPosition() - m_moves[index - 1].move->GetPosition();
    }

    /// Up to each move. Where the tool goes along itself, it gets no further.
    [[nodiscard]] std::vector<double> MeasureWays() const
    {
        const double steep = std::sqrt(0.75); // the cosine of 30 degrees
        std::vector<double> ways(m_moves.size());
        for (std::size_t index = 1; index < m_moves.size(); ++index)
        {
            const Point travel = GetTravel(index);
            const double length = GetLength(travel);
            // With the tool at (0, 0, 1), a travel of (3, 0, -10) is 10.44 long and has 10 along
            // the tool, more than 0.866 * 10.44 = 9.04, so it adds nothing.
            const bool isSteep = std::abs(Dot(travel, GetOrientation(index))) >= steep * length;
            ways[index] = ways[index - 1] + (isSteep ? 0 : length);
        }
        return ways;
    }

    /// The part of a way that is at a right angle to the tool, as a direction. (0, 0, 0) without one.
    [[nodiscard]] Point GetAcross(std::size_t index, const Point& way) const
    {
        const Point orientation = GetOrientation(index);
        const Point across = way - Dot(way, orientation) * orientation;
        // The bound is for the squared length, so it stands for a length of 1e-12.
        return GetSquaredLength(across) > 1e-24 ? cadcam::GetNormalized(across) : Point();
    }

    void AddSample(double way, const Point& direction)
    {
        if (direction != Point())
            m_samples.push_back({way, direction});
    }

    void AddSamples(std::size_t index)
    {
        const bool isFirst = index == 0 || m_moves[index].startsPart;
        const bool isLast = index + 1 == m_moves.size() || m_moves[index + 1].startsPart;
        const Point there = index == 0 ? Point() : GetAcross(index, GetTravel(index));
        const Point onward = isLast ? Point() : GetAcross(index, GetTravel(index + 1));
        // The saw already has the direction of the way into a new part when it leaves the previous
        // move. No earlier sample has a greater way, so the order holds.
        if (index > 0 && isFirst)
            AddSample(m_ways[index - 1], there);
        const Point back = isFirst ? Point() : there;
        // A corner from (1, 0, 0) to (0, 1, 0) gives (0.707, 0.707, 0). At the start or end of a
        // part only the other direction counts.
        const Point bisector = GetAcross(index, back + onward);
        // Where the path turns back on itself, both directions would take each other away.
        AddSample(m_ways[index], bisector == Point() ? back : bisector);
    }

    [[nodiscard]] Point GetDirectionAt(double way) const
    {
        const auto next = std::ranges::lower_bound(m_samples, way, {}, &SawSample::way);
        if (next == m_samples.end())
            return m_samples.back().direction;
        if (next == m_samples.begin() || next->way == way)
            return next->direction;
        const SawSample& previous = *(next - 1);
        // The divisor is above zero, as lower_bound leaves previous.way below way and an equal
        // next->way has returned already. Halfway from (1, 0, 0) to (0, 1, 0) this gives (0.5,
        // 0.5, 0), which AddDirections normalizes.
        const double part = (way - previous.way) / (next->way - previous.way);
        return previous.direction + part * (next->direction - previous.direction);
    }

    // Has to stand before m_ways: members are initialized in this order, and MeasureWays reads the
    // moves.
    std::vector<SourceMove>& m_moves;
    std::vector<double> m_ways;
    std::vector<SawSample> m_samples; ///< in the order of their ways
};

} // namespace

void AddSawDirections(SourceMoves& sources)
{
    SawPath(sources).AddDirections();
}

} // namespace post
