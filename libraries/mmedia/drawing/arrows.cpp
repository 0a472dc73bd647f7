/*
 * Draws arrows with OpenGL's matrix stack and the cylinders and spheres of GLU. Both public
 * functions set the colour, let GoAlong turn z into the arrow's direction, and then draw along z
 * from the origin, with all measures multiplied by the result of GetSize. The bent arrows are rows
 * of short cylinders around the same z with a cone at the end. The helpers change the current
 * matrix, so the scopes around them have to stay in place.
 */
#include <mmedia/drawing/arrows.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/text/AttributeScope.h>
#include <mmedia/text/MatrixScope.h>

#include <cadcam/values/matrices.h>
#include <cadcam/values/vectors.h>

#include <cmath>
#include <numbers>

namespace mmedia
{
namespace
{

using Point = vxOpenGLScene::Point;
using Matrix = vxOpenGLScene::Matrix;

constexpr int Slices = 16;

// Measures of an arrow of size 1.
constexpr float ShaftRadius = 0.3125F;
constexpr float ShaftLength = 6.921F;
// With this, a straight arrow of size 1 has a head 0.9375 in radius, and the bends run 2.5 from
// the axis at a height of 4.614, half of its length.
constexpr float HeadRadius = 3 * ShaftRadius;
constexpr float HeadLength = 2.307F;
constexpr float ArcRadius = 8 * ShaftRadius;
constexpr float ArcHeight = (ShaftLength + HeadLength) / 2;

// Called before anything is changed in OpenGL, since a null direction can't be normalized into an
// axis for GoAlong.
void CheckDirection(const Point& direction)
{
    if (direction == Point())
        throw misc::vxException(
            0, u"libraries\\mmedia\\src\\vxOpenGLScene (946): VX_ASSERT failed (direction != Point3d(0,0,0))");
}

float GetSize(const vxOpenGLScene& scene, const Arrow& arrow)
{
    if (!arrow.keepsSizeOnScreen)
        return arrow.size;
    const vxOpenGLCamera camera = scene.GetCamera();
    const auto viewportWidth = static_cast<float>(ProjectionState::Get().viewport[2]);
    // The width of the view divided by that of the viewport is the length of one pixel. A view 200
    // wide on 800 pixels gives 0.25 * 10 = 2.5 for an arrow of size 1. This holds for the
    // orthographic projection whose borders are read here.
    return (camera.GetOrthoRight() - camera.GetOrthoLeft()) / viewportWidth * 10 * arrow.size;
}

/// From here on z runs from the point along the direction.
void GoAlong(const Point& point, const Point& direction)
{
    constexpr double degrees = 180 / std::numbers::pi;
    const Point unit = cadcam::GetNormalized(direction);
    glTranslatef(point.x, point.y, point.z);
    // OpenGL applies the later rotation first: z is tilted towards x, and then x is turned to the
    // direction's side. For (0, 1, 0) both angles are 90 degrees, which takes z to x and x to y.
    if (unit.x != 0 || unit.y != 0)
        glRotated(std::atan2(unit.y, unit.x) * degrees, 0, 0, 1);
    // Rounding may leave z a little beyond 1, where acos would give NaN.
    glRotated(std::acos(std::clamp(unit.z, -1.0F, 1.0F)) * degrees, 0, 1, 0);
}

void DrawStraightArrow(const vxOpenGLScene& scene, float size)
{
    const MatrixScope place;
    gluCylinder(scene.GetQuadric(), ShaftRadius * size, ShaftRadius * size, ShaftLength * size, Slices, Slices);
    glTranslatef(0, 0, ShaftLength * size);
    gluCylinder(scene.GetQuadric(), HeadRadius * size, 0, HeadLength * size, Slices, Slices);
}

/// A piece of a bent arrow, moved inwards by its own width.
/// @param center of the bend, in the plane of the piece
/// @param startRadius that at the end is 0 for the head, and else the same
void DrawPiece(GLUquadric* quadric, const Point& start, const Point& end, const Point& center, float startRadius,
               float endRadius, float inset)
{
    const Point along = cadcam::GetNormalized(end - start);
    const Point toCenter = center - start;
    // The part of the way to the center that runs along the piece is taken off, so what remains is
    // at right angles to it. The center must not lie on the line through start and end, or nothing
    // would remain.
    const Point inwards = cadcam::GetNormalized(toCenter - Dot(toCenter, along) * along);
    const MatrixScope place;
    GoAlong(start + inset * inwards, along);
    gluCylinder(quadric, startRadius, endRadius, GetLength(end - start), Slices, Slices);
}

/// Around z.
void DrawBentArrow(const vxOpenGLScene& scene, double startAngle, float size)
{
    constexpr int steps = 17;
    // 120 degrees less 30, so each arrow spans 90 and leaves a gap of 30 before the next of the
    // three. The head takes the last quarter, from 67.5 to 90 degrees.
    constexpr double arc = 2 * std::numbers::pi / 3 - std::numbers::pi / 6;
    constexpr double shaftArc = 0.75 * arc;
    const Point center{0, 0, ArcHeight * size};
    const auto place = [&](double angle)
    {
        const float radius = ArcRadius * size;
        return center + Point{radius * static_cast<float>(std::cos(startAngle + angle)),
                              radius * static_cast<float>(std::sin(startAngle + angle)),
                              0};
    };
    const float width = ShaftRadius / 2 * size;
    const float inset = ShaftRadius * size;
    for (int step = 0; step + 1 < steps; ++step)
        DrawPiece(scene.GetQuadric(),
                  place(shaftArc * step / steps),
                  place(shaftArc * (step + 1) / steps),
                  center,
                  width,
                  width,
                  inset);
    DrawPiece(scene.GetQuadric(), place(shaftArc), place(arc), center, HeadRadius / 2 * size, 0, inset);
}

} // namespace

void DrawAxisArrow(const vxOpenGLScene& scene, const Arrow& arrow)
{
    CheckDirection(arrow.direction);
    const AttributeScope color(GL_CURRENT_BIT);
    const MatrixScope place;
    glColor3f(arrow.color.GetRed(), arrow.color.GetGreen(), arrow.color.GetBlue());
    GoAlong(arrow.point, arrow.direction);
    DrawStraightArrow(scene, GetSize(scene, arrow));
}

void DrawRotationIndicator(const vxOpenGLScene& scene, const Arrow& arrow)
{
    constexpr int arrowCount = 3;
    // Also checks the direction, so a null one throws before the bent arrows are begun. It leaves
    // the matrix as it was, which is why GoAlong is called again below.
    DrawAxisArrow(scene, arrow);

    const AttributeScope color(GL_CURRENT_BIT);
    const MatrixScope place;
    glColor3f(arrow.color.GetRed(), arrow.color.GetGreen(), arrow.color.GetBlue());
    GoAlong(arrow.point, arrow.direction);
    const float size = GetSize(scene, arrow);
    // The arrows start at 0, 120 and 240 degrees.
    for (int bent = 0; bent < arrowCount; ++bent)
        DrawBentArrow(scene, bent * 2 * std::numbers::pi / arrowCount, size);
    gluSphere(scene.GetQuadric(), 2 * ShaftRadius * size, Slices, Slices);
}

} // namespace mmedia
