#pragma once

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx2dPolyLine.h>

#include <cmath>
#include <cstdint>
#include <numbers>
#include <random>
#include <vector>

namespace tests
{

/// Makes random curves of the plane, the same ones for the same seed. Half of their points lie on a coarse grid, so
/// that many curves touch, overlap, stand upright or come back to where they began.
class PlaneCurves
{
public:
    using Point = cadcam::vxTPoint2d<double>;
    using Line = cadcam::vx2dLine<double>;
    using Arc = cadcam::vx2dArc<double>;
    using PolyLine = cadcam::vx2dPolyLine<double>;
    using Contour = cadcam::vx2dContour<double>;

    /// @param scale the largest coordinate of the grid; arcs reach up to three times as far
    explicit PlaneCurves(std::uint32_t seed, double scale = 1) : m_random(seed), m_scale(scale) {}

    [[nodiscard]] double GetScale() const { return m_scale; }

    /// A number in [minimum, maximum).
    double MakeNumber(double minimum, double maximum)
    {
        return minimum + (maximum - minimum) * static_cast<double>(m_random()) / 0x1p32;
    }

    /// A whole number below the count.
    std::size_t Choose(std::size_t count) { return m_random() % count; }

    Point MakePoint()
    {
        if (Choose(2) == 0)
            return {m_scale * MakeNumber(-1, 1), m_scale * MakeNumber(-1, 1)};
        return {m_scale * (static_cast<double>(Choose(5)) / 2 - 1), m_scale * (static_cast<double>(Choose(5)) / 2 - 1)};
    }

    Line MakeLine()
    {
        const Point start = MakePoint();
        return {start, MakePointBeside(start)};
    }

    /// Also full circles, nearly closed arcs, and ones that hardly turn.
    Arc MakeArc()
    {
        const double sweeps[] = {90, 180, 270, 360, 359.9999999, 1e-6, MakeNumber(0, 360), MakeNumber(0, 5)};
        const double sweep = sweeps[Choose(std::size(sweeps))];
        const double start = Choose(2) == 0 ? 90 * static_cast<double>(Choose(4)) : MakeNumber(0, 360);
        const double radius = m_scale * (Choose(2) == 0 ? 0.5 : MakeNumber(0.01, 2));
        Arc arc(MakePoint(), radius, start, Choose(2) == 0 ? sweep : -sweep);
        if (Choose(4) == 0)
            arc.Reverse();
        return arc;
    }

    PolyLine MakePolyLine(std::size_t lines)
    {
        std::vector<Point> points = {MakePoint()};
        while (points.size() <= lines)
            points.push_back(MakePointBeside(points.back()));
        return PolyLine(std::move(points));
    }

    /// Lines and arcs that join exactly. They may cross each other.
    Contour MakeContour(std::size_t elements)
    {
        Contour contour;
        for (Point start = MakePoint(); contour.GetElements().size() < elements; start = contour.GetEndPoint())
            if (Choose(2) == 0)
                contour.PushBack(Line(start, MakePointBeside(start)));
            else
                contour.PushBack(MakeArcFrom(start));
        return contour;
    }

private:
    Point MakePointBeside(const Point& other)
    {
        Point point = MakePoint();
        while (point == other)
            point = MakePoint();
        return point;
    }

    Arc MakeArcFrom(const Point& start)
    {
        const Point centre = MakePointBeside(start);
        const Point arm = start - centre;
        const double angle = MakeNumber(0.01, 2 * std::numbers::pi - 0.01);
        const double sine = std::sin(angle);
        const double cosine = std::cos(angle);
        const Point end = centre + Point{arm.x * cosine - arm.y * sine, arm.x * sine + arm.y * cosine};
        return {centre, start, end, Choose(2) == 0};
    }

    std::mt19937 m_random;
    double m_scale;
};

} // namespace tests
