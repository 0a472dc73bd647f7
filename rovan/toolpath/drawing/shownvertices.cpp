/*
 * Picks the points and lines of an operation that are to be drawn, as runs of point indices. The
 * Find functions walk over stretches of points with the same properties, drop those whose kind of
 * move isn't shown, and gather the rest through Add, which joins neighbours. Where lines are
 * wanted, CloseLines then lengthens each run by the point at which its last line ends. That has to
 * wait until all runs are gathered.
 */
#include <rovan/toolpath/drawing/shownvertices.h>

#include <rovan/toolpath/data/movekinds.h>
#include <rovan/toolpath/data/runs.h>

#include <algorithm>

namespace tpgraphic
{
namespace
{

using ExtraObject = OperationKeeper::ExtraObject;
using Interference = OperationKeeper::ObjectInterferenceType;
using MoveType = OperationKeeper::MoveType;

bool IsShown(const MoveType* type, const ShownMoves& moves)
{
    // A point without a move type counts as machining, which is shown whatever the settings. Kinds
    // other than machining and leads follow the switch for links.
    const rovan::MoveKind kind = type != nullptr ? rovan::GetMoveKind(*type) : rovan::MoveKind::Machining;
    return kind == rovan::MoveKind::Machining || (kind == rovan::MoveKind::Lead ? moves.leads : moves.links);
}

void Add(VertexRuns& runs, std::size_t begin, std::size_t end)
{
    // Joins just with the last run, so stretches must come in ascending order. After [0, 4), [4,
    // 7) makes it [0, 7), while [5, 7) starts a run of its own.
    if (!runs.empty() && runs.back().end == begin)
        runs.back().end = end;
    else
        runs.push_back({begin, end});
}

void AddShown(VertexRuns& runs, std::size_t begin, std::size_t end, const IsPointHidden& isHidden)
{
    // An empty function hides nothing, so the stretch is added whole instead of point by point.
    if (!isHidden)
        return Add(runs, begin, end);
    for (; begin < end; ++begin)
        if (!isHidden(begin))
            Add(runs, begin, begin + 1);
}

/// Lines end at the point after the last one where they begin.
void CloseLines(VertexRuns& runs, std::size_t pointCount)
{
    // Of 10 points, [2, 5) becomes [2, 6), which has the line from 4 to 5 too; [7, 10) stays,
    // since no line begins at the last point. Done before all runs are gathered, [0, 4) would
    // become [0, 5) and join with [5, 8), showing the line from 4 to 5 that was left out.
    for (VertexRun& run : runs)
        run.end = std::min(run.end + 1, pointCount);
}

bool IsThick(const ExtraObject* extra, std::int32_t flag)
{
    return extra != nullptr && extra->visible && extra->flag == flag;
}

// Values of ExtraObject::flag that count for lines and for points; objects with another flag are
// passed over.
constexpr std::int32_t LineFlag = 2;
constexpr std::int32_t PointFlag = 3;

} // namespace

VertexRuns FindLines(const OperationKeeper& operation, const ShownMoves& moves)
{
    // No function for hidden points is given, so hiding a point doesn't break the lines that meet
    // there.
    VertexRuns lines = FindPoints(operation, moves, {});
    CloseLines(lines, operation.GetPointsPtr()->size());
    return lines;
}

VertexRuns FindPoints(const OperationKeeper& operation, const ShownMoves& moves, const IsPointHidden& isHidden)
{
    VertexRuns points;
    const auto add = [&](std::size_t begin, std::size_t end, const MoveType* type)
    {
        if (IsShown(type, moves))
            AddShown(points, begin, end, isHidden);
    };
    rovan::runs::ForEachStretch(0, operation.GetPointsPtr()->size(), add, *operation.GetMoveMapPtr());
    return points;
}

ThickRuns FindThickLines(const OperationKeeper& operation, const ShownMoves& moves)
{
    ThickRuns lines;
    const auto add = [&](std::size_t begin, std::size_t end, const MoveType* type, const ExtraObject* extra)
    {
        // IsThick also rules out null, so it has to come before extra->size is read. Each width
        // has its own runs, and neighbours of different widths stay apart.
        if (IsThick(extra, LineFlag) && IsShown(type, moves))
            Add(lines[extra->size], begin, end);
    };
    const std::size_t pointCount = operation.GetPointsPtr()->size();
    rovan::runs::ForEachStretch(0, pointCount, add, *operation.GetMoveMapPtr(), *operation.GetExtraSegmentMapPtr());
    // Each width is closed by itself, so where the width changes, both runs contain the point
    // between them.
    for (auto& [width, runs] : lines)
        CloseLines(runs, pointCount);
    return lines;
}

ThickRuns FindThickPoints(const OperationKeeper& operation, const ShownMoves& moves, const IsPointHidden& isHidden)
{
    ThickRuns points;
    const auto add = [&](std::size_t begin, std::size_t end, const MoveType* type, const ExtraObject* extra)
    {
        // The entry for a size is made before its points are looked at, so a size whose points are
        // all hidden keeps an empty list.
        if (IsThick(extra, PointFlag) && IsShown(type, moves))
            AddShown(points[extra->size], begin, end, isHidden);
    };
    rovan::runs::ForEachStretch(
        0, operation.GetPointsPtr()->size(), add, *operation.GetMoveMapPtr(), *operation.GetExtraPointMapPtr());
    return points;
}

ThickRuns FindContacts(const OperationKeeper& operation, const ShownMoves& moves)
{
    constexpr float Width = 1.5F;
    VertexRuns lines;
    const auto add = [&](std::size_t begin, std::size_t end, const MoveType* type, const Interference* interference)
    {
        // Other kinds of interference than collisions aren't marked, nor are collisions in moves
        // that are hidden.
        if (interference != nullptr && *interference == Interference::Collision && IsShown(type, moves))
            Add(lines, begin, end);
    };
    const std::size_t pointCount = operation.GetPointsPtr()->size();
    rovan::runs::ForEachStretch(
        0, pointCount, add, *operation.GetMoveMapPtr(), *operation.GetObjectInterferenceMapPtr());
    CloseLines(lines, pointCount);
    // Without contacts the map is empty, rather than having a width with no runs. Contacts at
    // points 3 and 4 of 10 give the run [3, 6) under 1.5.
    return lines.empty() ? ThickRuns() : ThickRuns{{Width, lines}};
}

} // namespace tpgraphic
