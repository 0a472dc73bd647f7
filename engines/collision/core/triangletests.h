#pragma once

#include <array>
#include <cstddef>

/// How far triangles are apart, four pairs at once.
namespace collision
{

struct TrianglePairs
{
    static constexpr std::size_t Width = 4;
    using Row = std::array<double, Width>;
    using Corners = std::array<std::array<Row, 3>, 3>; ///< by corner, then coordinate

    Corners first;
    Corners second;
};

struct TriangleGaps
{
    TrianglePairs::Row squaredDistance;          ///< 0 when they cross
    std::array<TrianglePairs::Row, 3> direction; ///< from the nearest point of the first to that of the second
};

/// Two triangles that don't cross are nearest at two edges, or at a corner and a face. They cross when an edge of one
/// passes through the face of the other. Triangles without area have edges only.
using MeasureTriangles = void (*)(const TrianglePairs& pairs, TriangleGaps& gaps);

/// The test that is fastest on this processor.
[[nodiscard]] MeasureTriangles GetTriangleTest() noexcept;
/// For any processor, with the same results.
[[nodiscard]] MeasureTriangles GetPlainTriangleTest() noexcept;

}
