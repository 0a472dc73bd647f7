/*
 * Fits a toolpath with points of its own to the moves of the programme. The original stays
 * untouched, a private copy in the drawing units serves as the basis, and what is shown is made
 * from that copy. Match compares the copy with the tips of the tool, keeps the matches in both
 * directions, and builds the shown toolpath anew. Places are then translated by counting a point
 * among all, looking up its partner, and splitting that number into operation and point again.
 */
#include <rovan/toolpath/HostToolpath.h>

#include <rovan/toolpath/data/copycollisioninfo.h>
#include <rovan/toolpath/drawing/vxTpDrawChain.h>

#include <algorithm>

namespace tpgraphic
{

namespace
{

using HostGraphic = rovan::vxToolPathGraphic<float>;
using HostKeeper = HostGraphic::OpKeeper;
using HostPoints = std::vector<HostKeeper::Point>;

/// @param change gets each point, and its number among all
template <class Change>
HostToolpath::Graphic CopyWithPoints(const HostGraphic& graphic, const Change& change)
{
    // Each operation gets a new list of points before they are changed, so the graphic that is
    // passed in keeps its own. The number runs on from one operation to the next, as the indices
    // in JoinPoints do.
    auto copy = misc::MakeAutoPointer<HostGraphic>(graphic.GetUnits());
    std::size_t index = 0;
    for (HostKeeper operation : *graphic.GetOperationsVectorPtr())
    {
        const auto points = misc::MakeAutoPointer<HostPoints>(*operation.GetPointsPtr());
        for (HostKeeper::Point& point : *points)
            change(point, index++);
        operation.SetPoints(points);
        if (!operation.GetToolAxVecPtr()->empty())
            operation.SetToolAx(misc::MakeAutoPointer<HostPoints>(*operation.GetToolAxVecPtr()));
        copy->AddOperation(operation);
    }
    return copy;
}

HostPoints JoinPoints(const HostGraphic& graphic)
{
    HostPoints points;
    for (const HostKeeper& operation : *graphic.GetOperationsVectorPtr())
        points.insert(points.end(), operation.GetPointsPtr()->begin(), operation.GetPointsPtr()->end());
    return points;
}

} // namespace

HostToolpath::HostToolpath(const Graphic& graphic, measures::vxUnitsFactory::Units units, bool isFromFile)
    : m_original(graphic),
      m_own(CopyWithPoints(*graphic, [](HostKeeper::Point&, std::size_t) {})),
      m_drawChain(std::make_shared<vxTpDrawChain>()),
      m_isFromFile(isFromFile)
{
    // The units come first, since the shown toolpath is copied from this one.
    m_own->SetUnits(units);
    m_shown = misc::MakeAutoPointer<HostGraphic>(*m_own);
    m_drawChain->SetGraphic(m_shown);
}

void HostToolpath::TakeMarks(const HostToolpath& former)
{
    CopyCollisionInfo(*m_shown, *former.m_shown);
}

void HostToolpath::UpdateColors()
{
    const auto& given = *m_original->GetOperationsVectorPtr();
    auto& own = *m_own->GetOperationsVectorPtr();
    // The host's colours are compared with those last taken from it, not with those on show. So a
    // recolouring of the shown toolpath lasts until the host changes its own.
    for (std::size_t index = 0; index < std::min(given.size(), own.size()); ++index)
        if (const auto& colors = *given[index].GetColorMapPtr(); colors != *own[index].GetColorMapPtr())
        {
            *own[index].GetColorMapPtr() = colors;
            *m_shown->GetOperationByIndex(index).GetColorMapPtr() = colors;
        }
    m_drawChain->UpdateColors();
}

void HostToolpath::Match(const HostGraphic& tips, const HostGraphic* centres,
                         const std::function<bool(const ToolpathPlace&)>& isWithinMove)
{
    m_pointsOfMoves = MatchPoints(tips, *m_own);
    m_movesOfPoints = MatchPoints(*m_own, tips);
    m_points = CountPoints(*m_own);
    m_moves = CountPoints(tips);
    // Without a match, the shown toolpath and its draw chain stay as they were.
    if (!IsMatched())
        return;

    const HostPoints from = JoinPoints(tips);
    const HostPoints to = centres != nullptr ? JoinPoints(*centres) : from;
    // Each point moves by the way from tip to centre of its move: if that is 5 upwards, a point at
    // height 0.1 is shown at 5.1. Starting from the private copy keeps a second call from adding
    // the shift twice.
    const Graphic former = std::exchange(m_shown,
                                         CopyWithPoints(*m_own,
                                                        [&](HostKeeper::Point& point, std::size_t index)
                                                        {
                                                            const std::size_t move = m_movesOfPoints[index];
                                                            point = point + (to.at(move) - from[move]);
                                                        }));
    CopyCollisionInfo(*m_shown, *former); // the host may have marked what it sees
    // One operation with entries is enough for the host's lists to be kept for all. The private
    // copy is asked, because the shown one may hold what an earlier match has filled in.
    const auto hasNone = [this](const auto& list)
    {
        return std::ranges::all_of(*m_own->GetOperationsVectorPtr(),
                                   [&](const HostKeeper& operation) { return (operation.*list)()->empty(); });
    };
    if (centres != nullptr || hasNone(&HostKeeper::GetToolAxVecPtr))
        CopyTools(tips, m_movesOfPoints, *m_shown);
    if (hasNone(&HostKeeper::GetMoveMapPtr))
        CopyMoveTypes(tips, m_pointsOfMoves, *m_shown);
    // The function refers to this object, which therefore has to stay in place as long as the draw
    // chain may ask.
    m_drawChain->SetGraphic(
        m_shown, [this, isWithinMove](const ToolpathPlace& place) { return isWithinMove(GetMoveAtPlace(place)); });
}

HostToolpath::PointCounts HostToolpath::CountPoints(const HostGraphic& graphic)
{
    // Operations with 3, 0 and 2 points give 0, 3, 3, 5.
    PointCounts counts{0};
    for (const HostKeeper& operation : *graphic.GetOperationsVectorPtr())
        counts.push_back(counts.back() + operation.GetPointsPtr()->size());
    return counts;
}

/// Where an operation has no points, the last one before it counts.
std::size_t HostToolpath::GetIndex(const PointCounts& counts, const ToolpathPlace& place)
{
    // With the counts 0, 3, 3, 5, point 0 of the empty operation 1 becomes index 2, the last point
    // of operation 0. The least end of 1 keeps the subtraction from going below zero when no point
    // has come yet.
    const std::size_t operation = std::min(place.operation, counts.size() - 2);
    const std::size_t end = std::max<std::size_t>(counts[operation + 1], 1);
    return std::min(counts[operation] + place.point, end - 1);
}

ToolpathPlace HostToolpath::GetPlace(const PointCounts& counts, std::size_t index)
{
    // The first count above the index ends the operation that holds it, which skips empty ones:
    // index 3 in 0, 3, 3, 5 is point 0 of operation 2.
    const auto next = std::ranges::upper_bound(counts, index);
    const auto operation = static_cast<std::size_t>(next - counts.begin()) - 1;
    return {operation, index - counts[operation]};
}

ToolpathPlace HostToolpath::GetPlaceOfMove(const ToolpathPlace& move) const
{
    return GetPlace(m_points, m_pointsOfMoves.at(GetIndex(m_moves, move)));
}

ToolpathPlace HostToolpath::GetMoveAtPlace(const ToolpathPlace& place) const
{
    return GetPlace(m_moves, m_movesOfPoints.at(GetIndex(m_points, place)));
}

} // namespace tpgraphic
