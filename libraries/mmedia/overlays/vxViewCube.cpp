/*
 * Draws a cube with labelled sides that turns with the view, and finds the side or corner under a
 * pixel to derive a new view from it. Draw keeps the projection it used in m_drawn. Which sides
 * face the viewer, where corners lie on the screen and what a click hits are all computed from
 * that, so hits refer to the cube as last drawn. Geometry is kept as a cube of edge length 1,
 * numbered by corners and sides, and is scaled to pixels only while drawing.
 */
#include <mmedia/overlays/vxViewCube.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/overlays/PlainOverlay.h>
#include <mmedia/text/MatrixScope.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace mmedia
{
namespace
{

using Point = vxOpenGLScene::Point;
using Pixel = cadcam::vxTPoint2d<float>;

constexpr std::uint32_t CornerCount = 8;

// In pixels of an ordinary screen.
constexpr float Size = 50;
constexpr float Offset = 3;
constexpr float CornerReach = 10;
constexpr float LargestLabel = 15;
constexpr float LabelMargin = 4;

constexpr float FaceAlpha = 0.35f;
constexpr float HighlightedAlpha = 0.7f;
constexpr float HiddenLabelAlpha = 0.4f;
constexpr misc::vxColor FaceColor{0.65f, 0.65f, 0.65f};
constexpr misc::vxColor HighlightedFaceColor{0.5f, 0.5f, 0.5f};
constexpr misc::vxColor OutlineColor{0.4f, 0.4f, 0.4f};
constexpr misc::vxColor HiddenLabelColor{0.35f, 0.35f, 0.35f};
constexpr misc::vxColor HighlightedLabelColor{0.749f, 0.702f, 0.6f};

// Normal and up must have length 1 and be perpendicular to each other, as MoveToLabel builds a
// rotation from them.
struct FaceDescription
{
    Point normal;
    Point up;
    std::array<std::uint32_t, 4> corners; ///< in turn
};

/// In the order of vxViewCube::Face.
constexpr std::array<FaceDescription, vxViewCube::FaceCount> Faces{{
    {{0, -1, 0}, {0, 0, 1}, {0, 4, 5, 1}},
    {{0, 1, 0}, {0, 0, 1}, {2, 6, 7, 3}},
    {{0, 0, 1}, {0, 1, 0}, {1, 3, 7, 5}},
    {{0, 0, -1}, {0, -1, 0}, {0, 2, 6, 4}},
    {{-1, 0, 0}, {0, 0, 1}, {0, 2, 3, 1}},
    {{1, 0, 0}, {0, 0, 1}, {4, 6, 7, 5}},
}};

// The three bits of the number are the coordinates, x highest: corner 5 is 101 in binary and lies
// at (1, 0, 1). The corner lists in Faces rely on this numbering.
Point GetCorner(std::uint32_t number)
{
    return {static_cast<float>(number >> 2 & 1), static_cast<float>(number >> 1 & 1), static_cast<float>(number & 1)};
}

Point GetCross(const Point& a, const Point& b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

/// The axis that is next to a direction; their mean where several are.
Point SnapToAxis(const Point& direction)
{
    // The largest value is one of the compared values itself, so testing for equality is exact. A
    // direction of (0.2, -0.9, 0.4) becomes (0, -1, 0), while (0.7, 0.7, 0) becomes (1, 1, 0),
    // which isn't brought to length 1.
    const float largest = std::max({std::abs(direction.x), std::abs(direction.y), std::abs(direction.z)});
    const auto snap = [largest](float component)
    { return std::abs(component) == largest ? std::copysign(1.0f, component) : 0.0f; };
    return {snap(direction.x), snap(direction.y), snap(direction.z)};
}

/// Puts the origin to the middle of a label, x along its lines and z away from the cube.
void MoveToLabel(const FaceDescription& face, float cubeSize)
{
    constexpr float lift = 1;
    // Up and normal in this order give the reading direction: for the first side, up along z and
    // normal along -y yield x.
    const Point right = GetCross(face.up, face.normal);
    // The first part is the middle of the side: a size of 50 and a normal of (0, -1, 0) give (25,
    // 0, 25). The lift moves the text one unit outwards, so that it doesn't share its depth with
    // the side.
    const Point place = 0.5f * cubeSize * (Point{1, 1, 1} + face.normal) + lift * face.normal;
    // OpenGL reads matrices by columns, so these are the three axes followed by the origin.
    const std::array<float, 16> matrix{right.x,
                                       right.y,
                                       right.z,
                                       0,
                                       face.up.x,
                                       face.up.y,
                                       face.up.z,
                                       0,
                                       face.normal.x,
                                       face.normal.y,
                                       face.normal.z,
                                       0,
                                       place.x,
                                       place.y,
                                       place.z,
                                       1};
    glMultMatrixf(matrix.data());
}

} // namespace

vxViewCube::View vxViewCube::GetFaceView(std::uint32_t face)
{
    if (face >= FaceCount)
        throw misc::vxException(0, u"Invalid cube side.");
    return {.direction = Faces[face].normal, .up = Faces[face].up};
}

float vxViewCube::GetUnit() const
{
    // 1 at 96 pixels per inch, 1.5 at 144.
    return static_cast<float>(m_tools.fonts.GetPixelsPerInch()) / 96;
}

float vxViewCube::GetSize() const
{
    return Size * GetUnit();
}

void vxViewCube::Draw()
{
    const AttributeScope attributes;
    const MatrixScope matrix;
    const float size = GetSize();
    const float center = Offset + size / 2;

    // It stands between the axes of the scene, but shows how the view is turned, as this is what a click changes.
    glTranslatef(center, center, center);
    glMultMatrixf(m_tools.scene.GetSceneTransformation().GetRotation().GetData()); // the way back
    // The last step acts on the points first: the middle of the cube goes to the origin, is turned
    // there and is then moved to its place. So the cube turns on the spot.
    glTranslatef(-size / 2, -size / 2, -size / 2);
    {
        const MatrixScope cube;
        glScalef(size, size, size);
        // Taken while the scaling is in force, so that it projects the unit corners of GetCorner
        // directly. It has to be stored before the drawing below, as IsFacingViewer reads it.
        m_drawn = ProjectionState::Get();
    }

    glEnable(GL_DEPTH_TEST);
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // Blending needs what lies behind to be drawn first: labels at the back, sides at the back,
    // sides in front, and the labels in front last.
    DrawLabels(false);
    for (const bool isFacingViewer : {false, true})
        for (std::uint32_t face = 0; face < FaceCount; ++face)
            if (IsFacingViewer(face) == isFacingViewer)
                DrawFace(face);
    DrawHighlightedCorner();
    DrawLabels(true);
}

void vxViewCube::DrawFace(std::uint32_t face) const
{
    const AttributeScope attributes;
    const MatrixScope matrix;
    glScalef(GetSize(), GetSize(), GetSize());
    const auto drawCorners = [&](GLenum primitive)
    {
        glBegin(primitive);
        for (const std::uint32_t corner : Faces[face].corners)
        {
            const Point place = GetCorner(corner);
            // Passing the address of x relies on y and z following it directly in the point.
            glVertex3fv(&place.x);
        }
        glEnd();
    };
    // A highlighted side shows as a whole, even where something nearer covers it. The attribute
    // scope brings the depth test back for the next side.
    if (IsHighlighted(face))
        glDisable(GL_DEPTH_TEST);
    SetDrawingColor(IsHighlighted(face) ? HighlightedFaceColor : FaceColor,
                    IsHighlighted(face) ? HighlightedAlpha : FaceAlpha);
    drawCorners(GL_QUADS);
    SetDrawingColor(OutlineColor, FaceAlpha);
    drawCorners(GL_LINE_LOOP);
}

void vxViewCube::DrawHighlightedCorner() const
{
    // A highlighted side is handled by DrawFace, so only corners go on from here.
    if (!m_highlighted || m_highlighted->isFace)
        return;
    const AttributeScope attributes;
    glDisable(GL_DEPTH_TEST);
    glPointSize(static_cast<float>(m_tools.fonts.Enlarge(5)));
    SetDrawingColor({0, 0, 0});
    // No scaling is in force here, so the corner itself is brought to pixels.
    const Point place = GetSize() * GetCorner(m_highlighted->number);
    glBegin(GL_POINTS);
    glVertex3fv(&place.x);
    glEnd();
}

void vxViewCube::DrawLabels(bool areFacingViewer) const
{
    for (std::uint32_t face = 0; face < FaceCount; ++face)
    {
        if (IsFacingViewer(face) != areFacingViewer)
            continue;
        const float width = m_tools.scene.GetOutlineFont().GetAdvance(m_labels[face]);
        // An empty label has no width, and the text size below divides by it.
        if (width == 0)
            continue;
        // The text shrinks to fit between the margins: at 96 pixels per inch 42 pixels remain, so
        // a width of 4 per unit of size gives 10.5, while a width of 2 would give 21 and is held
        // at 15.
        const float textSize = std::min(LargestLabel * GetUnit(), (GetSize() - 2 * LabelMargin * GetUnit()) / width);
        const AttributeScope attributes;
        const MatrixScope matrix;
        MoveToLabel(Faces[face], GetSize());
        if (IsHighlighted(face))
            glDisable(GL_DEPTH_TEST);
        SetDrawingColor(IsHighlighted(face) ? HighlightedLabelColor
                        : areFacingViewer   ? m_tools.scene.GetGraphicsViewTextColor()
                                            : HiddenLabelColor,
                        areFacingViewer ? 1 : HiddenLabelAlpha);
        // The text is lowered by this share of its size, 5.4 for a size of 15, which brings the
        // middle of its letters to the middle of the side.
        constexpr float halfLetter = 0.36f;
        m_tools.scene.DrawOutlineText(
            m_labels[face], {.position = {0, -halfLetter * textSize, 0}, .size = textSize, .isCentered = true});
    }
}

// Needs a stored projection. The shift in the last column of the matrix is left out, as a
// direction has no place, and the division by the length removes the scaling of the cube. The
// direction must not be zero.
vxViewCube::Point vxViewCube::TurnToEye(const Point& direction) const
{
    const std::array<double, 16>& m = m_drawn->modelView;
    const auto turn = [&](std::size_t row)
    { return static_cast<float>(m[row] * direction.x + m[4 + row] * direction.y + m[8 + row] * direction.z); };
    const Point turned{turn(0), turn(1), turn(2)};
    return 1 / GetLength(turned) * turned;
}

bool vxViewCube::IsFacingViewer(std::uint32_t face) const
{
    // In eye coordinates z points to the viewer. The tolerance keeps a side seen edge-on from
    // counting as facing through rounding alone.
    constexpr float tolerance = 1e-6f;
    return TurnToEye(Faces[face].normal).z > tolerance;
}

bool vxViewCube::IsHighlighted(std::uint32_t face) const
{
    // While nothing is highlighted the optional is empty and equals no part.
    return m_highlighted == Part{true, face};
}

Pixel vxViewCube::GetCornerPixel(std::uint32_t corner) const
{
    const Point pixel = vxOpenGLScene::ProjectPoint(GetCorner(corner), *m_drawn);
    return {pixel.x, pixel.y};
}

bool vxViewCube::IsWithinFace(std::uint32_t face, const Pixel& pixel) const
{
    const auto& corners = Faces[face].corners;
    bool hasLeft = false;
    bool hasRight = false;
    for (std::size_t i = 0; i < corners.size(); ++i)
    {
        const Pixel start = GetCornerPixel(corners[i]);
        const Pixel end = GetCornerPixel(corners[(i + 1) % corners.size()]);
        // The sign tells on which side of the edge the pixel lies. Inside, it is the same for all
        // four edges; whether that is left or right depends on how the side is turned, so either
        // will do. A pixel right on an edge gives 0 and counts for neither, so it still belongs to
        // the side.
        const float side = Cross(end - start, pixel - start);
        hasLeft = hasLeft || side > 0;
        hasRight = hasRight || side < 0;
    }
    return hasLeft != hasRight;
}

std::optional<vxViewCube::Part> vxViewCube::FindPart(std::int32_t x, std::int32_t y) const
{
    // Before the first drawing there is no projection to test against.
    if (!m_drawn)
        return {};
    const Pixel pixel{static_cast<float>(x), static_cast<float>(y)};
    // A corner can be hit if at least one of the sides that meet there faces the viewer.
    std::array<bool, CornerCount> isVisible{};
    for (std::uint32_t face = 0; face < FaceCount; ++face)
        for (const std::uint32_t corner : Faces[face].corners)
            isVisible[corner] = isVisible[corner] || IsFacingViewer(face);

    // Starts as the farthest distance that still hits and shrinks with each better corner. Of two
    // corners at the same distance the one with the lower number stays.
    float nearest = CornerReach * GetUnit();
    std::optional<Part> part;
    for (std::uint32_t corner = 0; corner < CornerCount; ++corner)
    {
        const float distance = GetLength(GetCornerPixel(corner) - pixel);
        if (!isVisible[corner] || distance > nearest || (part && distance == nearest))
            continue;
        nearest = distance;
        part = {.isFace = false, .number = corner};
    }
    // Corners come first: once one is found, this loop doesn't run, although the pixel may lie on
    // a side as well.
    for (std::uint32_t face = 0; face < FaceCount && !part; ++face)
        if (IsFacingViewer(face) && IsWithinFace(face, pixel))
            part = {.isFace = true, .number = face};
    return part;
}

std::optional<vxViewCube::View> vxViewCube::Click(std::int32_t x, std::int32_t y) const
{
    const std::optional<Part> part = FindPart(x, y);
    if (!part)
        return {};
    // Doubling and shifting gives the direction from the middle of the cube to the corner: corner
    // 5 at (1, 0, 1) becomes (1, -1, 1). Its length isn't 1.
    if (!part->isFace)
        return View{.direction = 2 * GetCorner(part->number) - Point{1, 1, 1}, .up = {0, 0, 1}, .isRemembered = false};

    View view = GetFaceView(part->number);
    constexpr float inFront = 1e-3f; // radians that a camera loses by its rounding
    constexpr float nearlyInFront = 15 * std::numbers::pi_v<float> / 180;
    const Point normal = TurnToEye(view.direction);
    // The angle between the side's normal and the line to the viewer. Taken by atan2 it stays
    // accurate near zero, where an arc cosine would lose the small angles compared below.
    const float angle = std::atan2(std::hypot(normal.x, normal.y), normal.z);
    // A side turned away by up to 15 degrees keeps the camera's up direction, snapped to an axis,
    // so the view doesn't roll more than needed. With a side straight in front, or farther away,
    // the up direction from the table applies.
    if (angle > inFront && angle <= nearlyInFront)
    {
        const Point up = SnapToAxis(m_tools.scene.GetCamera().GetUpDirection());
        // An up direction along the line of sight would leave the roll undefined; the cross
        // product is then zero and the side's own up stays.
        if (GetLength(GetCross(up, view.direction)) > 0)
            view.up = up;
    }
    return view;
}

} // namespace mmedia
