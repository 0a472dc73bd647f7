#pragma once

#include "shapes.h"

/// Looks at all pairs of triangles, slowly, in extended precision, and by other formulas than the engine.
class Judge
{
public:
    Judge(const shapes::Mesh& first, const collision::Pose& firstPose, const shapes::Mesh& second,
          const collision::Pose& secondPose);

    /// Of the surfaces: 0 when they cross.
    [[nodiscard]] double GetSurfaceDistance() const;

    /// Whether any corner of one mesh lies within the other. By solid angles, so both have to be closed.
    [[nodiscard]] bool IsOneInsideOther() const;

private:
    using Number = long double;
    struct Vector
    {
        Number x = 0;
        Number y = 0;
        Number z = 0;
    };
    using Corners = std::array<Vector, 3>;
    struct Triangle : Corners
    {
        explicit Triangle(const Corners& corners);

        Vector middle;
        Number radius = 0;
    };

    friend Vector operator-(const Vector& a, const Vector& b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Number Dot(const Vector& a, const Vector& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
    friend Vector Cross(const Vector& a, const Vector& b)
    {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }

    static std::vector<Triangle> Place(const shapes::Mesh& mesh, const collision::Pose& pose);
    static Number GetVolume(const Vector& a, const Vector& b, const Vector& c, const Vector& d);
    static bool Pierces(const Vector& from, const Vector& to, const Triangle& triangle);
    static Number MeasurePointToEdge(const Vector& point, const Vector& from, const Vector& to);
    static Number MeasurePointToTriangle(const Vector& point, const Triangle& triangle);
    static Number MeasureEdges(const Vector& a, const Vector& b, const Vector& c, const Vector& d);
    static Number MeasureTriangles(const Triangle& a, const Triangle& b);
    static bool IsInside(const Vector& point, const std::vector<Triangle>& triangles);

    std::vector<Triangle> m_first;
    std::vector<Triangle> m_second;
};
