#include <post/toolpaths/dividedarcs.h>

#include <post/toolpaths/arcs.h>
#include <post/toolpaths/tippath.h>

#include <cadcam/toolpath/blending.h>
#include <cadcam/values/matrices.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

namespace post
{
namespace
{

using Move = cadcam::vxCNCMove;
using Point = vxMachDef::Point;

/// From one move to the next on an arc or a helix.
class ArcWay
{
public:
    ArcWay(const vxHelixFitInfo& arc, const Move& from, const Move& to)
        : m_from(from),
          m_to(to),
          m_axis(arc.axis),
          m_centre(cadcam::ProjectPointToPlane(arc.centre, arc.axis, Dot(from.GetPosition(), arc.axis))),
          m_height(Dot(to.GetPosition() - from.GetPosition(), arc.axis)),
          m_angle(GetAngleOnArc(from.GetPosition(), to.GetPosition(), arc.centre, arc.axis))
    {
        if (std::abs(arc.rise) <= cadcam::Rounding)
            return;
        constexpr double WholeTurn = 2 * std::numbers::pi;
        const double expected = std::abs(arc.sweepAngle * m_height / arc.rise) * misc::RadiansPerDegree;
        m_angle += WholeTurn * std::max(0.0, std::round((expected - m_angle) / WholeTurn));
    }

    /// So many that no chord leaves the arc further than this.
    [[nodiscard]] double CountPieces(double deviation) const
    {
        constexpr double Most = 1e5;
        const double radius = GetLength(m_from.GetPosition() - m_centre);
        if (!(radius > deviation) || !CanBeDivided())
            return 1;
        const double longest = 2 * std::acos(1 - deviation / radius);
        return std::clamp(std::ceil(m_angle / longest - 1e-9), 1.0, Most);
    }

    [[nodiscard]] misc::vxAutoPointer<const Move> MakeMove(double part) const
    {
        const auto place = GetPlaceAt(part);
        if (m_to.GetKind() == Move::Kind::SixAxis)
        {
            auto turned = GetPlaced(m_from, place);
            turned->SetFeedRate(m_to.GetFeedRate());
            return turned;
        }
        auto move = cadcam::BlendAt(m_from, m_to, part);
        Point position = m_from.GetPosition();
        position.Transform(place);
        const double radius = GetLength(m_from.GetPosition() - m_centre);
        const double change = GetLength(m_to.GetPosition() - m_height * m_axis - m_centre) - radius;
        const Point centre = m_centre + part * m_height * m_axis;
        move->SetPosition(centre + (1 + part * change / radius) * (position - centre));
        return move;
    }

private:
    /// Where the arc has taken what was at its start.
    [[nodiscard]] vxMachDef::Matrix GetPlaceAt(double part) const
    {
        auto place = cadcam::RotationMatrixAroundAxis(m_axis, part * m_angle * misc::DegreesPerRadian);
        Point centre = m_centre;
        centre.Transform(place);
        place.SetTranslation(m_centre - centre + part * m_height * m_axis);
        return place;
    }

    /// Tools that point opposite ways don't tell how they turn, nor do saws that don't turn with the arc.
    [[nodiscard]] bool CanBeDivided() const
    {
        constexpr double Tolerance = 1e-3;
        if (m_from.GetKind() != m_to.GetKind() || m_to.GetFlag())
            return false;
        if (m_to.GetKind() != Move::Kind::SixAxis)
            return GetLength(cadcam::GetNormalized(m_from.GetOrientation()) +
                             cadcam::GetNormalized(m_to.GetOrientation())) > Tolerance;
        const auto turned = GetPlaced(m_from, GetPlaceAt(1));
        const auto saw = GetSawDirection(m_to);
        const auto turnedSaw = GetSawDirection(*turned);
        return saw && turnedSaw && GetLength(*saw - *turnedSaw) <= Tolerance &&
               GetLength(turned->GetOrientation() - m_to.GetOrientation()) <= Tolerance;
    }

    const Move& m_from;
    const Move& m_to;
    Point m_axis;
    Point m_centre; ///< at the height of the start
    double m_height;
    double m_angle; ///< in radians
};

/// Between the last move and the next one.
void AddPieces(const SourceArc& arc, const SourceMove& next, double deviation, std::vector<SourceMove>& moves)
{
    const auto previous = moves.back().move;
    const ArcWay way(arc.info, *previous, *next.move);
    const double count = way.CountPieces(deviation);
    for (double piece = 1; piece < count; ++piece)
    {
        moves.push_back({way.MakeMove(piece / count), next.notes});
        moves.back().notes.isInserted = true;
    }
}

} // namespace

bool DivideArcs(SourceMoves& sources, const PoseSolver& solver)
{
    const vxQDLParam& parameters = solver.GetParameters();
    if (sources.arcs.empty() || !(parameters.interpolationDistEnable || parameters.interpolationStepEnable))
        return false;
    const double deviation = GetLongestDeviation(solver.GetMachine().GetUnits());
    std::vector<SourceMove> moves;
    moves.reserve(sources.moves.size());
    auto next = sources.moves.begin();
    const auto takeUntil = [&](std::size_t index)
    {
        const auto end = sources.moves.begin() + static_cast<std::ptrdiff_t>(index);
        std::move(next, end, std::back_inserter(moves));
        next = end;
    };
    for (SourceArc& arc : sources.arcs)
    {
        const std::size_t first = arc.first;
        const std::size_t last = arc.last;
        takeUntil(first);
        for (std::size_t index = first; index <= last; ++index)
        {
            if (index > first || arc.hasStart)
                AddPieces(arc, *next, std::max(deviation, arc.tolerance), moves);
            if (index == first)
                arc.first = moves.size();
            takeUntil(index + 1);
        }
        arc.last = moves.size() - 1;
    }
    takeUntil(sources.moves.size());
    const bool hasMore = moves.size() > sources.moves.size();
    sources.moves = std::move(moves);
    return hasMore;
}

void ForgetAddedMoves(PostedSteps& steps, const SourceMoves& sources)
{
    std::vector<std::size_t> places;
    places.reserve(sources.moves.size());
    std::size_t place = 0;
    for (const SourceMove& source : sources.moves)
    {
        places.push_back(place);
        place += source.notes.isInserted ? 0 : 1;
    }
    for (PostedStep& step : steps)
        step.SetSource(places[step.GetSource()]);
}

} // namespace post
