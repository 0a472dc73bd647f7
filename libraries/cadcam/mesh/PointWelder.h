#pragma once

#include <cadcam/mesh/SnappingGrid.h>

#include <cstdint>
#include <span>
#include <utility>
#include <vector>

namespace cadcam
{

/// Numbers points and gives those the same number that round to the same multiples of a precision. The first point of
/// a number keeps its exact place.
///
/// It looks points up in a table of their numbers, so a closed mesh of millions of triangles needs little more memory
/// than its points.
class PointWelder
{
public:
    using Point = vxTPoint3d<float>;

    /// Only equal points are one with a precision of 0.
    /// @param expectedPoints how many different ones may come; a wrong guess costs only time
    explicit PointWelder(float precision, std::size_t expectedPoints = 0);

    /// The numbers of these points. Hand over hundreds at once: they are looked up side by side.
    /// @throws vxcadcamException InvalidTriangleCount for more points than 32 bits can number
    [[nodiscard]] std::vector<std::uint32_t> GetIndices(std::span<const Point> points);

    /// The points in the order of their numbers. Nothing is left here.
    [[nodiscard]] std::vector<Point> TakePoints() noexcept { return std::move(m_points); }

private:
    using Slot = std::uint32_t;

    [[nodiscard]] std::uint64_t Hash(const Point& point) const noexcept;
    [[nodiscard]] std::uint32_t GetIndex(const Point& point, std::uint64_t hash);
    [[nodiscard]] bool IsSame(const Point& left, const Point& right) const noexcept;
    [[nodiscard]] std::size_t GetPlace(std::uint64_t hash) const noexcept { return hash & (m_slots.size() - 1); }
    [[nodiscard]] Slot MakeSlot(std::uint64_t hash, std::size_t number) const noexcept;
    void MakeSlots(std::size_t count);

    SnappingGrid m_grid;
    std::vector<Point> m_points;

    /// At the place that the hash of a point tells, or behind it, its number, counted from 1; 0 in a free slot. The
    /// bits that no number needs hold a part of the hash, which spares most looks at wrong points.
    std::vector<Slot> m_slots;
    unsigned m_numberBits = 0;
};

} // namespace cadcam
