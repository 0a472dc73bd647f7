/*
 * Works out the outline of a disc once, whenever the radius is set, and then draws it at any
 * centre. The points are kept about the origin and DrawPoints adds the centre to each, so one
 * shape serves many places.
 */
#include <mmedia/overlays/DiscShape.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/overlays/PlainOverlay.h>

#include <cmath>
#include <numbers>

namespace mmedia
{
namespace
{

constexpr int Steps = 100;
constexpr misc::vxColor RingColor{0.5019608f, 0.5019608f, 0.5019608f};
constexpr float Alpha = 0.8f;

void DrawPoints(GLenum primitive, const std::vector<DiscShape::Point>& points, const DiscShape::Point& center)
{
    glBegin(primitive);
    for (const DiscShape::Point& point : points)
        glVertex2f(center.x + point.x, center.y + point.y);
    glEnd();
}

} // namespace

void DiscShape::SetRadius(std::uint32_t radius)
{
    m_radius = radius;
    m_fan = {{0, 0}};
    m_ring.clear();
    const auto inner = static_cast<float>(radius);
    for (int step = 0; step <= Steps; ++step)
    {
        // The last step wraps round to angle 0 and repeats the first direction exactly, so
        // rounding leaves no gap where the outline closes.
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(step % Steps) / Steps;
        const Point direction{std::cos(angle), std::sin(angle)};
        m_fan.push_back(inner * direction);
        m_ring.push_back(inner * direction);
        // With a radius of 10 the ring reaches from 10 to 11.
        m_ring.push_back((inner + 1) * direction);
    }
}

void DiscShape::DrawFill(const Point& center) const
{
    DrawPoints(GL_TRIANGLE_FAN, m_fan, center);
}

void DiscShape::DrawRing(const Point& center) const
{
    DrawPoints(GL_QUAD_STRIP, m_ring, center);
}

void DiscShape::Draw(const Point& center) const
{
    SetDrawingColor(HighlightColor, Alpha);
    DrawFill(center);
    SetDrawingColor(RingColor, Alpha);
    DrawRing(center);
}

} // namespace mmedia
