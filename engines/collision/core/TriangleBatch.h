#pragma once

#include <engines/collision/core/search.h>
#include <engines/collision/core/triangletests.h>

namespace collision
{

/// Gathers pairs of triangles until there are enough to measure them side by side.
class TriangleBatch
{
public:
    explicit TriangleBatch(const BodyPair& pair) noexcept : m_pair(pair) {}

    /// @returns whether the batch is full: it must be measured before the next pair comes
    bool Add(const TriangleIds& ids) noexcept
    {
        Place(ids.first, m_pair.first, {}, m_triangles.first);
        Place(ids.second, m_pair.second, m_pair.secondInFirst, m_triangles.second);
        m_ids[m_count++] = ids;
        return m_count == TrianglePairs::Width;
    }

    /// Calls back with each pair and its place in the batch, and empties it. The gaps are in the frame of the first.
    template <class OnMeasured>
    void Measure(const OnMeasured& onMeasured)
    {
        if (m_count == 0)
            return;
        TriangleGaps gaps{};
        m_measure(m_triangles, gaps);
        for (std::size_t i = 0; i < m_count; ++i)
            onMeasured(m_ids[i], i, gaps);
        m_count = 0;
    }

    [[nodiscard]] Vector GetCorner(bool ofSecond, std::size_t corner, std::size_t place) const noexcept
    {
        const auto& rows = (ofSecond ? m_triangles.second : m_triangles.first)[corner];
        return {rows[0][place], rows[1][place], rows[2][place]};
    }

private:
    void Place(std::uint32_t triangle, const Tree& tree, const Pose& pose, TrianglePairs::Corners& corners) noexcept
    {
        for (std::size_t corner = 0; corner < 3; ++corner)
        {
            const Vector point = pose.Place(Vector(tree.GetTriangles()[triangle][corner]));
            corners[corner][0][m_count] = point.x;
            corners[corner][1][m_count] = point.y;
            corners[corner][2][m_count] = point.z;
        }
    }

    const BodyPair& m_pair;
    MeasureTriangles m_measure = GetTriangleTest();
    TrianglePairs m_triangles{};
    std::array<TriangleIds, TrianglePairs::Width> m_ids{};
    std::size_t m_count = 0;
};

}
