/*
 * Puts more moves on arcs, so that straight ways between them stay close to the curve, and later
 * has steps count as if these moves weren't there. DivideArcs rebuilds the list of moves, corrects
 * the indices of the arcs and marks what it adds as inserted. ForgetAddedMoves goes by these
 * marks, so it needs the same sources, and steps that still name moves of the longer list.
 */
#include <post/toolpaths/dividedarcs.h>

#include <post/toolpaths/ArcWay.h>
#include <post/toolpaths/tippath.h>

#include <cadcam/toolpath/blending.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <iterator>

namespace post
{
namespace
{

using Move = cadcam::vxCNCMove;

/// Tools that point opposite ways don't tell how they turn, nor do saws that don't turn with the arc.
bool CanBeDivided(const ArcWay& way, const Move& from, const Move& to)
{
    constexpr double Tolerance = 1e-3;
    if (from.GetKind() != to.GetKind() || to.GetFlag())
        return false;
    // Opposite directions of length one add up to zero, and the turn between them could go through
    // any plane.
    if (to.GetKind() != Move::Kind::SixAxis)
        return GetLength(cadcam::GetNormalized(from.GetOrientation()) + cadcam::GetNormalized(to.GetOrientation())) >
               Tolerance;
    // The first move, turned along the whole arc, must arrive at the saw and tool directions of
    // the second. Otherwise pieces turned in this way would end in a jump.
    const auto turned = GetPlaced(from, way.GetPlaceAt(1));
    const auto saw = GetSawDirection(to);
    const auto turnedSaw = GetSawDirection(*turned);
    return saw && turnedSaw && GetLength(*saw - *turnedSaw) <= Tolerance &&
           GetLength(turned->GetOrientation() - to.GetOrientation()) <= Tolerance;
}

misc::vxAutoPointer<const Move> MakeMove(const ArcWay& way, const Move& from, const Move& to, double part)
{
    if (to.GetKind() == Move::Kind::SixAxis)
    {
        auto turned = GetPlaced(from, way.GetPlaceAt(part));
        turned->SetFeedRate(to.GetFeedRate());
        return turned;
    }
    auto move = cadcam::BlendAt(from, to, part);
    move->SetPosition(way.GetPoint(part));
    return move;
}

/// Between the last move and the next one.
void AddPieces(const SourceArc& arc, const SourceMove& next, double deviation, std::vector<SourceMove>& moves)
{
    // Taken before the loop, as moves.back() is an added piece after the first push_back.
    const auto previous = moves.back().move;
    const ArcWay way(arc.info, previous->GetPosition(), next.move->GetPosition());
    const double count = CanBeDivided(way, *previous, *next.move) ? way.CountPieces(deviation) : 1;
    // A count of 4 adds pieces at 1/4, 2/4 and 3/4. The end is the next move itself, which the
    // caller takes over.
    for (double piece = 1; piece < count; ++piece)
    {
        moves.push_back({MakeMove(way, *previous, *next.move, piece / count), next.notes});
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
    // Goes forward only, so arcs have to be in the order of their moves and share none.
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
            // Pieces ahead of the first move are in the list by now, so the index names the move
            // itself: with 3 moves taken over and 2 pieces added it becomes 5.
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
    // An added move gets the number of the next one from the toolpath: for one move, two added
    // ones and another, the places are 0, 1, 1, 1.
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
