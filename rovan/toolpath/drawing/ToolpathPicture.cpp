/*
 * Draws a toolpath from one buffer that holds the points of all its operations, one after the
 * other. Each frame starts with Follow, which finds the runs of points to show again if the
 * settings call for it, and uploads changed colours. The drawing methods then cut these runs to
 * the wanted range, shift them to their place in the buffer and hand them to OpenGL in batches.
 * They rely on the selection, scale and highlighting that Follow has stored. UpdateColors only
 * notes what has changed, for the next Draw.
 */
#include <rovan/toolpath/drawing/ToolpathPicture.h>

#include <rovan/toolpath/drawing/SweptVolumes.h>
#include <rovan/toolpath/drawing/displayedrange.h>

#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <utility>

namespace tpgraphic
{
namespace
{

using Point = cadcam::vxTPoint3d<float>;

/// How many points are handed to OpenGL at a time.
constexpr std::size_t ChunkSize = 1 << 16;

constexpr misc::vxColor HighlightColor(0, 1, 0);

std::size_t CountPoints(const OperationKeeper& operation)
{
    // A dummy counts as empty, so it takes no place in the buffer. It still gets an entry in
    // m_operations, which keeps the indices equal to the graphic's.
    return operation.IsDummy() ? 0 : operation.GetPointsPtr()->size();
}

std::size_t CountPoints(const rovan::vxToolPathGraphic<float>& graphic)
{
    std::size_t count = 0;
    for (const OperationKeeper& operation : *graphic.GetOperationsVectorPtr())
        count += CountPoints(operation);
    return count;
}

/// Calls with the first point of each run and its end, as far as they lie in the range.
template <class Function>
void ForEachRun(const VertexRuns& runs, const VertexRun& range, const Function& function)
{
    // Needs runs in ascending order that don't overlap. The search skips those that end at or
    // before the range: with the runs 0 to 4 and 6 to 10 and the range 4 to 8, it starts at the
    // second, which is cut to 6 to 8.
    for (auto run = std::ranges::upper_bound(runs, range.begin, {}, &VertexRun::end);
         run != runs.end() && run->begin < range.end;
         ++run)
        function(std::max(run->begin, range.begin), std::min(run->end, range.end));
}

/// Draws runs of points in one go.
class Batch
{
public:
    /// See GlPoints::Draw.
    Batch(const GlPoints& points, GLenum primitive, bool isPlain)
        : m_points(points), m_primitive(primitive), m_isPlain(isPlain)
    {
    }

    void Add(std::size_t first, std::size_t end)
    {
        m_firsts.push_back(static_cast<GLint>(first));
        m_counts.push_back(static_cast<GLsizei>(end - first));
    }

    /// What lies in the range of points, of one operation of the picture.
    void Add(const auto& operation, const VertexRuns& runs, const VertexRun& range)
    {
        // Runs count from the operation's own first point, so firstPoint takes them to their place
        // in the shared buffer.
        ForEachRun(runs,
                   range,
                   [&](std::size_t begin, std::size_t end)
                   { Add(operation.firstPoint + begin, operation.firstPoint + end); });
    }

    void Draw()
    {
        if (!m_firsts.empty())
            m_points.Draw(m_primitive, m_firsts, m_counts, m_isPlain);
        m_firsts.clear();
        m_counts.clear();
    }

    /// OpenGL leaves the corners of thick lines open.
    void DrawLines(float width)
    {
        constexpr float LargestGap = 3;
        // Collected before Draw, which empties the lists. The two ends of a run are no corners: 5
        // points from 10 on give the corners 11 to 13, and 2 points give none.
        std::vector<GLint> corners;
        std::vector<GLsizei> cornerCounts;
        for (std::size_t run = 0; width > LargestGap && run < m_firsts.size(); ++run)
            if (m_counts[run] > 2)
            {
                corners.push_back(m_firsts[run] + 1);
                cornerCounts.push_back(m_counts[run] - 2);
            }
        glLineWidth(width);
        Draw();
        glPointSize(width);
        // Makes the points round, so that they fill the gap at whatever angle the lines meet.
        glEnable(GL_POINT_SMOOTH);
        if (!corners.empty())
            m_points.Draw(GL_POINTS, corners, cornerCounts, m_isPlain);
        glDisable(GL_POINT_SMOOTH);
    }

private:
    const GlPoints& m_points;
    GLenum m_primitive;
    bool m_isPlain;
    std::vector<GLint> m_firsts;
    std::vector<GLsizei> m_counts;
};

/// A little beside the colours that operations have, in their order.
/// @param number of the operation, among those in which the tool works
/// @param target what it comes nearer to: white or black
misc::vxColor GetOperationColor(const vxToolpathGraphicIniParams& settings, std::size_t number, float target)
{
    constexpr float Part = 0.35F;
    const auto& entries =
        settings.GetColorSchemeTable().GetToolpathColorScheme(vxToolpathColorScheme::Operationnumber).GetColorList();
    // Numbers beyond the list start again from its beginning: with 8 entries, 9 has the colour of
    // 1. For an empty list, the remainder would be a division by zero.
    const misc::vxColor color = entries.empty() ? misc::vxColor() : entries[number % entries.size()].second;
    // Goes 35% of the way to the target: 0.2 becomes 0.48 towards white and 0.13 towards black.
    const auto shift = [&](float value) { return value + (target - value) * Part; };
    return {shift(color.GetRed()), shift(color.GetGreen()), shift(color.GetBlue())};
}

} // namespace

// Colours aren't set here. As m_colors is still empty, the first Follow finds a difference and
// marks all points for upload.
ToolpathPicture::ToolpathPicture(const Graphic& graphic, IsWithinMove isWithinMove, GlPoints::Store store)
    : m_graphic(graphic), m_isWithinMove(std::move(isWithinMove)), m_points(CountPoints(*graphic), true, store)
{
    std::size_t firstPoint = 0;
    std::size_t number = 0;
    for (const OperationKeeper& operation : *m_graphic->GetOperationsVectorPtr())
    {
        const std::size_t count = CountPoints(operation);
        m_operations.push_back({.firstPoint = firstPoint, .pointCount = count, .number = number});
        number += operation.IsDummy() ? 0 : 1;
        if (count > 0)
            m_points.SetPoints(firstPoint, *operation.GetPointsPtr());
        firstPoint += count;
    }
}

const OperationKeeper& ToolpathPicture::GetKeeper(std::size_t operation) const
{
    return m_graphic->GetOperationByIndex(operation);
}

// Keeps a single run for each operation, which grows to cover all changes since the last upload
// and what lies between them: 10 to 20 and then 50 to 60 become 10 to 60. The end is exclusive, so
// an end at point 0 leaves that operation alone.
void ToolpathPicture::UpdateColors(const ToolpathRange& range)
{
    for (std::size_t index = range.begin.operation; index < m_operations.size() && index <= range.end.operation;
         ++index)
    {
        Operation& operation = m_operations[index];
        const std::size_t begin = index == range.begin.operation ? range.begin.point : 0;
        const std::size_t end =
            std::min(index == range.end.operation ? range.end.point : operation.pointCount, operation.pointCount);
        if (begin >= end)
            continue;
        VertexRun& changed = operation.changed;
        const bool isFirst = changed == VertexRun();
        changed =
            isFirst ? VertexRun{begin, end} : VertexRun{std::min(changed.begin, begin), std::max(changed.end, end)};
    }
}

void ToolpathPicture::Follow(const DrawnSituation& situation)
{
    glGetFloatv(GL_LINE_WIDTH, &m_scale); // as the scene has set it for an object with thin lines
    m_isHighlighted = situation.isHighlighted;

    const vxToolpathGraphicIniParams& settings = situation.settings;
    if (const PointColors colors(settings); m_colors != colors)
    {
        m_colors = colors;
        UpdateColors({{}, {m_operations.size(), 0}});
    }
    const bool hasOwnMoves = settings.GetDrawMode() == vxToolpathColorScheme::None && !situation.showsOwnGraphics;
    const Selection selection{.moves = {.leads = settings.IsLeadEnabled(), .links = settings.IsLinkEnabled()},
                              .showsPoints = settings.GetToolTipPointsEnabled() || settings.IsToolAxisEnabled(),
                              .showsThickRuns = GetDrawMode(settings.GetDrawMode()).hasThickLines,
                              .showsPointsWithinMoves = hasOwnMoves};
    const bool selectsOtherwise = m_selection != selection;
    m_selection = selection;
    for (std::size_t index = 0; index < m_operations.size(); ++index)
    {
        // Read before UploadColors, which resets it. Lines and points are found again for another
        // selection alone, but thick runs also when colours change, since contacts take their
        // place for one source of colours.
        const bool hasChanged = m_operations[index].changed != VertexRun();
        if (selectsOtherwise)
            SelectRuns(index);
        if (selectsOtherwise || hasChanged)
            SelectThickRuns(index);
        if (hasChanged)
            UploadColors(index);
    }
    if (settings.IsToolAxisEnabled() && m_toolAxes == nullptr)
        MakeToolAxes();
}

void ToolpathPicture::UploadColors(std::size_t index)
{
    Operation& operation = m_operations[index];
    std::vector<PointColors::Bytes> colors;
    // Goes through the run in pieces, with changed.begin as the position: 150000 points are sent
    // as 65536, 65536 and 18928. This limits the size of the temporary array.
    for (VertexRun& changed = operation.changed; changed.begin < changed.end; changed.begin += colors.size())
    {
        colors.resize(std::min(changed.end - changed.begin, ChunkSize));
        m_colors->Fill(GetKeeper(index), changed.begin, colors);
        m_points.SetColors(operation.firstPoint + changed.begin, colors);
    }
    // After the loop the run is empty, but needn't equal the default one, and Follow would take it
    // for another change.
    operation.changed = {};
}

IsPointHidden ToolpathPicture::GetHiddenPoints(std::size_t operation) const
{
    // Without a filter, no point is held back. The function returned below holds this, so it must
    // not outlive the picture.
    if (!m_isWithinMove || m_selection->showsPointsWithinMoves)
        return {};
    return [this, operation](std::size_t point) { return m_isWithinMove({operation, point}); };
}

void ToolpathPicture::SelectRuns(std::size_t index)
{
    Operation& operation = m_operations[index];
    if (operation.pointCount == 0)
        return;
    operation.lines = FindLines(GetKeeper(index), m_selection->moves);
    operation.points = m_selection->showsPoints
                           ? FindPoints(GetKeeper(index), m_selection->moves, GetHiddenPoints(index))
                           : VertexRuns();
}

void ToolpathPicture::SelectThickRuns(std::size_t index)
{
    Operation& operation = m_operations[index];
    // Cleared before the test, so that nothing stays behind when thick runs are no longer wanted.
    operation.thickLines.clear();
    operation.thickPoints.clear();
    if (operation.pointCount == 0 || !m_selection->showsThickRuns)
        return;
    const OperationKeeper& keeper = GetKeeper(index);
    const ShownMoves& moves = m_selection->moves;
    const bool areContacts = m_colors->GetSource() == ColourSource::Interferences;
    operation.thickLines = areContacts ? FindContacts(keeper, moves) : FindThickLines(keeper, moves);
    operation.thickPoints = FindThickPoints(keeper, moves, GetHiddenPoints(index));
}

/// Where the tool isn't known, both ends lie in the same place.
void ToolpathPicture::MakeToolAxes()
{
    const std::size_t pointCount =
        m_operations.empty() ? 0 : m_operations.back().firstPoint + m_operations.back().pointCount;
    // Point i of the path has its tip at 2i and the other end at 2i + 1, hence the factor 2
    // wherever axes are addressed.
    m_toolAxes = std::make_unique<GlPoints>(2 * pointCount, false, GetStore());
    std::vector<Point> ends;
    for (std::size_t index = 0; index < m_operations.size(); ++index)
    {
        const Operation& operation = m_operations[index];
        const OperationKeeper& keeper = GetKeeper(index);
        for (std::size_t begin = 0; begin < operation.pointCount; begin += ChunkSize)
        {
            ends.clear();
            for (std::size_t point = begin; point < std::min(begin + ChunkSize, operation.pointCount); ++point)
            {
                const Point& tip = keeper.GetPoint(point);
                const Point& end = keeper.GetToolAxis(point);
                // An unknown axis still takes its two places, as a line without length. Leaving it
                // out would shift all that follow.
                ends.insert(ends.end(), {tip, end == keeper.GetNullPt() ? tip : end});
            }
            m_toolAxes->SetPoints(2 * (operation.firstPoint + begin), ends);
        }
    }
}

/// Calls with each operation whose lines are drawn, and which of its points lie in the range.
template <class Function>
void ToolpathPicture::ForEachOperation(const ToolpathRange& range, const Function& function) const
{
    for (std::size_t index = range.begin.operation; index < m_operations.size() && index <= range.end.operation;
         ++index)
    {
        const Operation& operation = m_operations[index];
        // Unlike in UpdateColors, the end isn't limited to the operation's points, since
        // ForEachRun cuts the range to the runs anyway.
        const VertexRun points{index == range.begin.operation ? range.begin.point : 0,
                               index == range.end.operation ? range.end.point : operation.pointCount};
        if (points.begin < points.end && !operation.isSwept)
            function(operation, points);
    }
}

void ToolpathPicture::DrawLines(const ToolpathRange& range, float width) const
{
    Batch batch(m_points, GL_LINE_STRIP, m_isHighlighted);
    ForEachOperation(range,
                     [&](const Operation& operation, const VertexRun& points)
                     { batch.Add(operation, operation.lines, points); });
    batch.DrawLines(width * m_scale);
}

/// Thick lines are never as thin as others.
void ToolpathPicture::DrawThickRuns(const ToolpathRange& range, float normalWidth) const
{
    constexpr float LeastFactor = 2;
    Batch lines(m_points, GL_LINE_STRIP, m_isHighlighted);
    Batch dots(m_points, GL_POINTS, m_isHighlighted);
    const auto draw = [&](const Operation& operation, const VertexRun& points)
    {
        // OpenGL takes one width for a whole call, so each width is drawn on its own. With a
        // normal width of 2, a thick line of 3 becomes 4, and one of 5 stays.
        for (const auto& [width, runs] : operation.thickLines)
        {
            lines.Add(operation, runs, points);
            lines.DrawLines(std::max(width, LeastFactor * normalWidth) * m_scale);
        }
        for (const auto& [size, runs] : operation.thickPoints)
        {
            glPointSize(size * m_scale);
            dots.Add(operation, runs, points);
            dots.Draw();
        }
    };
    ForEachOperation(range, draw);
}

/// The tool at each point: where it is, and how it stands there.
void ToolpathPicture::DrawTools(const ToolpathRange& range, const vxToolpathGraphicIniParams& settings) const
{
    glLineWidth(m_scale);
    glPointSize(settings.GetToolTipSize() * m_scale);
    const auto draw = [&](const Operation& operation, const VertexRun& points)
    {
        if (settings.IsToolAxisEnabled())
        {
            // Automatic colours go towards white for axes and towards black for tips, so the two
            // differ within an operation. They depend on the operation, which is why each has
            // batches of its own.
            SetColor(settings.GetToolAxisVectorColorAuto() ? GetOperationColor(settings, operation.number, 1)
                                                           : settings.GetToolAxisColor());
            Batch axes(*m_toolAxes, GL_LINES, true);
            // Both bounds are doubled to fit the buffer of axes: points 3 and 4 are its vertices 6
            // to 9, two for each line.
            ForEachRun(operation.points,
                       points,
                       [&](std::size_t begin, std::size_t end)
                       { axes.Add(2 * (operation.firstPoint + begin), 2 * (operation.firstPoint + end)); });
            axes.Draw();
        }
        if (settings.GetToolTipPointsEnabled())
        {
            SetColor(settings.GetToolPathPointsColorAuto() ? GetOperationColor(settings, operation.number, 0)
                                                           : settings.GetToolTipColor());
            Batch tips(m_points, GL_POINTS, true);
            tips.Add(operation, operation.points, points);
            tips.Draw();
        }
    };
    ForEachOperation(range, draw);
}

void ToolpathPicture::DrawCurrentMove(const DrawnSituation& situation) const
{
    constexpr float Factor = 2.33F;
    constexpr float FactorWithinThickOperation = 3;
    const auto [operation, point] = situation.current;
    // The current move ends at the current point: for point 7, the range holds 6 and 7, which make
    // one line. Point 0 has no move before it, and 0 - 1 would wrap round to a huge number.
    if (point > 0)
        DrawLines({{operation, point - 1}, {operation, point + 1}},
                  situation.settings.GetNormalSegmentWidth() *
                      (situation.settings.GetThickenOperationEnabled() ? FactorWithinThickOperation : Factor));
}

void ToolpathPicture::SetColor(const misc::vxColor& color) const
{
    const misc::vxColor& shown = m_isHighlighted ? HighlightColor : color;
    glColor3f(shown.GetRed(), shown.GetGreen(), shown.GetBlue());
}

void ToolpathPicture::Draw(const DrawnSituation& situation, const ToolpathRange& displayed, const SweptVolumes* volumes)
{
    constexpr float ThickOperationFactor = 2;
    const vxToolpathGraphicIniParams& settings = situation.settings;
    // Has to come first, since the rest uses the runs, colours and scale that it brings up to
    // date.
    Follow(situation);
    // Set anew in each frame, as the volumes may differ. ForEachOperation skips swept operations,
    // so they get no axes, tips or thick runs here either.
    for (std::size_t index = 0; index < m_operations.size(); ++index)
        m_operations[index].isSwept = volumes != nullptr && volumes->IsSwept(index);

    glDisable(GL_LIGHTING);
    glDisable(GL_TEXTURE_2D);
    glDepthFunc(GL_LEQUAL); // what is drawn later lies upon the lines
    glShadeModel(GL_FLAT);
    // With flat shading, a line has the colour of one of its ends. This makes it the point at
    // which the line begins.
    glProvokingVertex(GL_FIRST_VERTEX_CONVENTION);
    SetColor(HighlightColor);
    DrawLines(displayed, settings.GetNormalSegmentWidth());
    if (m_selection->showsPoints)
        DrawTools(displayed, settings);
    // DrawTools may have left another colour.
    SetColor(HighlightColor);
    DrawThickRuns(displayed, settings.GetNormalSegmentWidth());
    if (settings.GetThickenOperationEnabled())
        DrawLines(Intersect(displayed, GetCurrentOperation(situation)),
                  settings.GetNormalSegmentWidth() * ThickOperationFactor);
    if (settings.IsCurrentMoveEnabled())
        DrawCurrentMove(situation);
}

} // namespace tpgraphic
