/*
 * Keeps labels in sets by name and object, and draws those of one object as text boxes with lines
 * leading to their points. Draw projects the points to window pixels and hands them to a
 * LabelDrawing, made anew for each visible set with the look that fits its name. That places the
 * box first, because the leader has to know where to stop, then draws the leader and at last the
 * box with its text. A text without any extent gets no box but keeps its leader.
 */
#include <mmedia/overlays/LabelOverlay.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/overlays/PlainOverlay.h>

#include <misc/core/vxTokenizer.h>

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <optional>

namespace mmedia
{
namespace
{

using Font = ArenaFonts::Font;
using ScreenPoint = cadcam::vxTPoint2d<float>;

// For labels at a single point, before scaling by the pixel factor; those over two points take the
// size from their appearance.
constexpr float LeaderPointSize = 6;

// An empty part is found in every text, so the short form of EnableLabels, which passes one, is
// not narrowed by it.
bool Contains(const misc::vxstring& text, const misc::vxstring& part)
{
    return text.find(part) != misc::vxstring::npos;
}

/// From the lower left corner.
struct Box
{
    float x;
    float y;
    float width;
    float height;
};

/// Of a line from start to end, the stretch within the box, as shares of its length; empty where it misses the box.
struct Stretch
{
    float begin = 0;
    float end = 1;
};

// Cuts the line to the box in x and then in y, and keeps what both leave. A line from (0, 0) to
// (0, 40) and a box that spans x = 0 and reaches from y = 20 to 50 give 0.5 to 1.25 in y, limited
// to 0.5 to 1: the second half is hidden.
Stretch FindHidden(const ScreenPoint& start, const ScreenPoint& end, const Box& box)
{
    Stretch hidden;
    const auto cut = [&hidden](float from, float to, float low, float high)
    {
        const float length = to - from;
        if (length == 0)
        {
            // A line at right angles to this axis cannot be divided by its length. It either lies
            // in the range and is not cut, or misses the box; the stretch then stays empty, since
            // later cuts only raise its begin or lower its end.
            if (from < low || from > high)
                hidden.end = hidden.begin;
            return;
        }
        // A line that runs backwards meets the high side first, hence the sorting.
        const auto [first, second] = std::minmax({(low - from) / length, (high - from) / length});
        hidden.begin = std::max(hidden.begin, first);
        hidden.end = std::min(hidden.end, second);
    };
    cut(start.x, end.x, box.x, box.x + box.width);
    cut(start.y, end.y, box.y, box.y + box.height);
    // A miss can leave the begin beyond the end. As {0, 0} it makes DrawLeader draw an empty piece
    // and then the whole line.
    return hidden.begin < hidden.end ? hidden : Stretch{0, 0};
}

/// Draws one label, in pixels of the window.
class LabelDrawing
{
public:
    LabelDrawing(const OverlayTools& tools, vxLabelAppearance appearance)
        : m_tools(tools),
          m_appearance(std::move(appearance)),
          m_factor(static_cast<float>(tools.fonts.GetPixelFactor()))
    {
    }

    void DrawAtPoint(const misc::vxstring& text, const ScreenPoint& point) const;
    void DrawOverPoints(const misc::vxstring& text, const ScreenPoint& first, const ScreenPoint& second) const;

private:
    struct LineStyle
    {
        misc::vxColor color;
        float transparency;
        float pointSize; ///< of the first and the last point, which may be the same
    };

    void SetColor(const misc::vxColor& color, float transparency) const
    {
        SetDrawingColor(color, GetOpacity(transparency));
    }
    [[nodiscard]] float GetOpacity(float transparency) const
    {
        // Unless the look is transparent as a whole, its single transparencies have no effect and
        // everything drawn through here is opaque.
        return m_appearance.isTransparent ? 1 - transparency : 1;
    }
    [[nodiscard]] ScreenPoint GetLeaderEnd(const ScreenPoint& point) const
    {
        return {point.x, point.y + m_appearance.leaderHeight * m_factor};
    }
    // Whole pixels, so that box edges and text do not fall between them.
    [[nodiscard]] float GetMargin() const { return std::round(m_appearance.innerMargin * m_factor); }

    [[nodiscard]] std::optional<Box> PlaceBox(const misc::vxstring& text, const ScreenPoint& place,
                                              bool isCentered) const;
    [[nodiscard]] Box MoveIntoView(const Box& box) const;
    void DrawLeader(std::initializer_list<ScreenPoint> markers, std::initializer_list<ScreenPoint> line,
                    const std::optional<Box>& box, const LineStyle& style) const;
    void DrawBox(const misc::vxstring& text, const Box& box) const;
    void DrawShadow(const Box& box) const;
    void DrawLines(const misc::vxstring& text, const Box& box) const;

    // A reference, so the drawing must not outlive the tools.
    const OverlayTools& m_tools;
    vxLabelAppearance m_appearance;
    float m_factor;
};

void LabelDrawing::DrawAtPoint(const misc::vxstring& text, const ScreenPoint& point) const
{
    const ScreenPoint end = GetLeaderEnd(point);
    // The lower left corner of the box is put at the end of the leader, unless the view's edge
    // pushes it away.
    const std::optional<Box> box = PlaceBox(text, end, false);
    DrawLeader(
        {point}, {point, end}, box, {m_appearance.borderColor, m_appearance.borderTransparency, LeaderPointSize});
    if (box)
        DrawBox(text, *box);
}

void LabelDrawing::DrawOverPoints(const misc::vxstring& text, const ScreenPoint& first, const ScreenPoint& second) const
{
    const ScreenPoint firstEnd = GetLeaderEnd(first);
    const ScreenPoint secondEnd = GetLeaderEnd(second);
    // The box is centred over the middle of the crossing line. With ends at (0, 50) and (100, 50)
    // and a box 40 wide, it begins at x = 30 with its lower edge on the line, which is thus left
    // out between 0.3 and 0.7 of its length.
    const std::optional<Box> box = PlaceBox(text, 0.5f * (firstEnd + secondEnd), true);
    DrawLeader({first, second},
               {first, firstEnd, secondEnd, second},
               box,
               {m_appearance.textColor, m_appearance.textTransparency, m_appearance.markerSize});
    if (box)
        DrawBox(text, *box);
}

/// Lines end at the box, so that none runs through the text. They have a rim in the colour of the box, to be seen on
/// any background.
void LabelDrawing::DrawLeader(std::initializer_list<ScreenPoint> markers, std::initializer_list<ScreenPoint> line,
                              const std::optional<Box>& box, const LineStyle& style) const
{
    const auto draw = [&](float rim)
    {
        glPointSize(style.pointSize * m_factor + 2 * rim);
        glBegin(GL_POINTS);
        for (const ScreenPoint& marker : markers)
            glVertex2f(marker.x, marker.y);
        glEnd();

        glLineWidth(m_factor + 2 * rim);
        glBegin(GL_LINES);
        // Joins each point to the next; the list must hold at least one point, or the end test is
        // missed.
        for (const ScreenPoint* start = line.begin(); start + 1 != line.end(); ++start)
        {
            const ScreenPoint way = start[1] - start[0];
            const Stretch hidden = box ? FindHidden(start[0], start[1], *box) : Stretch{0, 0};
            // The pieces before and behind the box. Either may have no length, as when the line
            // ends inside the box.
            for (const auto& [from, to] : {Stretch{0, hidden.begin}, Stretch{hidden.end, 1}})
            {
                const ScreenPoint begin = start[0] + from * way;
                const ScreenPoint end = start[0] + to * way;
                glVertex2f(begin.x, begin.y);
                glVertex2f(end.x, end.y);
            }
        }
        glEnd();
    };
    // The wide pass has to come first, or it would cover the line itself.
    SetColor(m_appearance.backColor, m_appearance.backTransparency);
    draw(m_factor);
    SetColor(style.color, style.transparency);
    draw(0);
}

std::optional<Box> LabelDrawing::PlaceBox(const misc::vxstring& text, const ScreenPoint& place, bool isCentered) const
{
    const ArenaFonts::TextSize size = m_tools.fonts.Measure(text, Font::FixedScaled);
    if (size.width == 0 || size.height == 0)
        return {};
    const float width = static_cast<float>(size.width) + 2 * GetMargin();
    const float height = static_cast<float>(size.height) + 2 * GetMargin();
    const float x = isCentered ? place.x - width / 2 : place.x;
    return MoveIntoView({std::round(x), std::round(place.y), width, height});
}

// The order of the limits decides which edge wins when the box is larger than the view: the left
// one and the top one. In a view from 0 to 100, a box 140 wide starts at x = 0, and one 140 high
// starts at y = -40, so that its top is at 100.
Box LabelDrawing::MoveIntoView(const Box& box) const
{
    const ViewportRectangle& view = m_tools.scene.GetViewport();
    const auto left = static_cast<float>(view.x);
    const auto bottom = static_cast<float>(view.y);
    const float right = left + static_cast<float>(view.width);
    const float top = bottom + static_cast<float>(view.height);
    // Where there is too little room, a text begins within the view.
    return {std::max(left, std::min(box.x, right - box.width)),
            std::min(std::max(box.y, bottom), top - box.height),
            box.width,
            box.height};
}

void LabelDrawing::DrawBox(const misc::vxstring& text, const Box& box) const
{
    if (m_appearance.hasShadow)
        DrawShadow(box);
    SetColor(m_appearance.backColor, m_appearance.backTransparency);
    glRectf(box.x, box.y, box.x + box.width, box.y + box.height);

    SetColor(m_appearance.borderColor, m_appearance.borderTransparency);
    // A line is centred on its path, so half its width inwards keeps the border within the box.
    const float inset = m_factor / 2;
    glPolygonMode(GL_FRONT_AND_BACK, GL_LINE);
    glLineWidth(m_factor);
    glRectf(box.x + inset, box.y + inset, box.x + box.width - inset, box.y + box.height - inset);
    // Has to be put back here, as the background of the next box is a filled rectangle too.
    glPolygonMode(GL_FRONT_AND_BACK, GL_FILL);
    DrawLines(text, box);
}

/// Fades to the right and downwards.
void LabelDrawing::DrawShadow(const Box& box) const
{
    const float size = m_appearance.shadowWidth * m_factor;
    const float right = box.x + box.width;
    const float top = box.y + box.height;
    // Half as strong as the text, and unlike the other colours it follows the text's transparency
    // even if the look is not transparent.
    const float alpha = (1 - m_appearance.textTransparency) / 2;
    const misc::vxColor black;
    const auto drawEdge = [&](const ScreenPoint& inner, const ScreenPoint& outer)
    {
        SetDrawingColor(black, alpha);
        glVertex2f(inner.x, inner.y);
        SetDrawingColor(black, 0);
        glVertex2f(outer.x, outer.y);
    };
    // Three pairs of an inner, dark point and an outer, clear one make two bands that meet at the
    // lower right corner. Both bands start one shadow width in from the box's corner, which makes
    // the shadow look shifted.
    glBegin(GL_TRIANGLE_STRIP);
    drawEdge({box.x + size, box.y}, {box.x + size, box.y - size});
    drawEdge({right, box.y}, {right + size, box.y - size});
    drawEdge({right, top - size}, {right + size, top - size});
    glEnd();
}

void LabelDrawing::DrawLines(const misc::vxstring& text, const Box& box) const
{
    misc::vxTokenizer lines(u";", u"", true);
    lines.Tokenize(text);
    const std::int32_t lineHeight = m_tools.fonts.GetLineHeight(Font::FixedScaled);
    const auto lineCount = static_cast<std::int32_t>(lines.GetTokenCount());
    // The first line stands highest, and the last a quarter of a line above the margin, which
    // leaves room for descenders. With a line height of 20, three lines and a margin of 4, they
    // stand 49, 29 and 9 above the lower edge.
    float y = box.y + GetMargin() + static_cast<float>(lineHeight / 4 + (lineCount - 1) * lineHeight);
    for (const misc::vxstring& line : lines)
    {
        m_tools.fonts.Draw(line,
                           Font::FixedScaled,
                           box.x + GetMargin(),
                           y,
                           0,
                           m_appearance.textColor,
                           GetOpacity(m_appearance.textTransparency));
        y -= static_cast<float>(lineHeight);
    }
}

} // namespace

void LabelOverlay::AddLabel(const misc::vxstring& labelName, const vxLabelData& label, bool isVisible,
                            const misc::vxstring& objectName)
{
    // Names must match in full here, while showing and removing go by parts of them. Sets keep the
    // order in which they came, and later ones are drawn over earlier ones.
    const auto set = std::ranges::find_if(
        m_sets, [&](const LabelSet& known) { return known.labelName == labelName && known.objectName == objectName; });
    if (set != m_sets.end())
        set->labels.push_back(label);
    else
        m_sets.push_back({labelName, objectName, {label}, isVisible});
}

void LabelOverlay::AddLabelAppearance(const misc::vxstring& name, const vxLabelAppearance& appearance)
{
    // Looks are sought at each Draw, so a new or replaced one also reaches labels that were added
    // before.
    m_appearances.insert_or_assign(name, appearance);
}

void LabelOverlay::EnableLabels(const misc::vxstring& part, const misc::vxstring& otherPart, bool areVisible,
                                const misc::vxstring& objectName)
{
    // Touches only sets that exist by now; one added later brings its own visibility.
    for (LabelSet& set : m_sets)
        if (set.objectName == objectName && Contains(set.labelName, part) && Contains(set.labelName, otherPart))
            set.isVisible = areVisible;
}

bool LabelOverlay::RemoveLabels(const misc::vxstring& part, const misc::vxstring& objectName)
{
    // Whole sets go, so the next label of such a name starts a new one with its own visibility.
    return std::erase_if(m_sets,
                         [&](const LabelSet& set)
                         { return set.objectName == objectName && Contains(set.labelName, part); }) > 0;
}

vxLabelAppearance LabelOverlay::GetAppearance(const misc::vxstring& labelName) const
{
    // The key need only be part of the name, so the map has to be searched in order. With looks
    // for "Dist" and "Distance", a label "Distance1" gets that of "Dist".
    const auto found = std::ranges::find_if(
        m_appearances, [&](const auto& appearance) { return Contains(labelName, appearance.first); });
    return found != m_appearances.end() ? found->second : vxLabelAppearance();
}

void LabelOverlay::Draw(const misc::vxstring& objectName)
{
    const vxOpenGLScene::NameMap& names = m_tools.scene.GetNameMap();
    const auto entry = names.find(objectName);
    if (m_sets.empty() || entry == names.end() || !entry->second.state.canShowLabels)
        return;

    // Must be read before the overlay below changes the projection to pixels.
    const ProjectionState state = ProjectionState::Get();
    const vxOpenGLScene::Matrix toScene = m_tools.scene.GetViewMatrix().GetInverse();
    const auto project = [&](vxOpenGLScene::Point point)
    {
        point.Transform(toScene);
        const vxOpenGLScene::Point pixel = vxOpenGLScene::ProjectPoint(point, state);
        return ScreenPoint{pixel.x, pixel.y};
    };
    // The whole window, since projected points count from its corner and MoveIntoView adds the
    // viewport's offset itself.
    const PlainOverlay overlay(m_tools.scene, OverlayScope::Area::Window);
    for (const LabelSet& set : m_sets)
    {
        if (set.objectName != objectName || !set.isVisible)
            continue;
        const LabelDrawing drawing(m_tools, GetAppearance(set.labelName));
        // Points after the second are ignored, and a label without points draws nothing.
        for (const vxLabelData& label : set.labels)
            if (label.points.size() > 1)
                drawing.DrawOverPoints(label.text, project(label.points[0]), project(label.points[1]));
            else if (!label.points.empty())
                drawing.DrawAtPoint(label.text, project(label.points[0]));
    }
}

} // namespace mmedia
