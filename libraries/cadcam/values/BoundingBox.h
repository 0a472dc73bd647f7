#pragma once

#include <cadcam/values/vxTPoint2d.h>
#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <array>
#include <type_traits>

namespace cadcam
{

/// The coordinates of a point, to go through them one by one.
template <class Point>
inline constexpr auto Axes = nullptr;
template <class T>
inline constexpr std::array Axes<vxTPoint2d<T>> = {&vxTPoint2d<T>::x, &vxTPoint2d<T>::y};
template <class T>
inline constexpr std::array Axes<vxTPoint3d<T>> = {&vxTPoint3d<T>::x, &vxTPoint3d<T>::y, &vxTPoint3d<T>::z};

/// What encloses things, with its sides along the axes. Known as vx2dBoundingBox and vx3dBoundingBox.
///
/// A new box is empty: its minimum lies above its maximum, at values that nothing else has.
template <class Point>
class ROVAN_API BoundingBox
{
public:
    using Number = decltype(Point::x);

    /// Coordinates of the empty box, with a minus for the maximum.
    static constexpr Number Nowhere = std::is_same_v<Number, float> ? Number(3e38F) : Number(1e308);

    Point min = Everywhere(Nowhere);
    Point max = Everywhere(-Nowhere);

    bool operator==(const BoundingBox&) const = default;

    /// False for the empty box.
    [[nodiscard]] bool IsInitialized() const noexcept { return *this != BoundingBox(); }

    /// @throws misc::vxException "Uninitialized bounding box used" for the empty box
    void CheckInitialized() const
    {
        if (!IsInitialized())
            throw misc::vxException(0, u"Uninitialized bounding box used");
    }

    void Extend(const Point& point) noexcept
    {
        for (const auto axis : Axes<Point>)
        {
            min.*axis = std::min(min.*axis, point.*axis);
            max.*axis = std::max(max.*axis, point.*axis);
        }
    }

    /// An empty box adds nothing.
    void Extend(const BoundingBox& other) noexcept
    {
        for (const auto axis : Axes<Point>)
        {
            min.*axis = std::min(min.*axis, other.min.*axis);
            max.*axis = std::max(max.*axis, other.max.*axis);
        }
    }

    /// Moves every side outwards, or inwards for a negative amount; a box that ends before it begins becomes empty.
    /// @throws misc::vxException "Uninitialized bounding box used" for the empty box
    /// @returns this box
    BoundingBox& Inflate(const Point& amount)
    {
        CheckInitialized();
        min = min - amount;
        max = max + amount;
        const auto endsBeforeItBegins = [this](auto axis) { return max.*axis - min.*axis < 0; };
        if (std::ranges::any_of(Axes<Point>, endsBeforeItBegins))
            *this = {};
        return *this;
    }
    BoundingBox& Inflate(Number x, Number y)
        requires(Axes<Point>.size() == 2)
    {
        return Inflate(Point{x, y});
    }
    BoundingBox& Inflate(Number x, Number y, Number z)
        requires(Axes<Point>.size() == 3)
    {
        return Inflate(Point{x, y, z});
    }

    /// Becomes the box of its corners, as the matrix places them. An empty box stays empty, and one without an end
    /// along an axis stays as thin as it is.
    void Transform(const vxMatrix<Number, 4, 4>& matrix) noexcept
        requires(Axes<Point>.size() == 3)
    {
        if (!IsInitialized())
            return;
        // A coordinate that doesn't depend on a side must not do so when that side lies at infinity, either.
        const auto multiply = [](Number factor, Number side) { return factor == 0 ? 0 : factor * side; };
        BoundingBox transformed;
        for (const Number x : {min.x, max.x})
            for (const Number y : {min.y, max.y})
                for (const Number z : {min.z, max.z})
                {
                    const auto place = [&](std::size_t row)
                    {
                        return multiply(matrix(row, 0), x) + multiply(matrix(row, 1), y) + multiply(matrix(row, 2), z) +
                               matrix(row, 3);
                    };
                    const Number divisor = place(3);
                    transformed.Extend(Point{place(0) / divisor, place(1) / divisor, place(2) / divisor});
                }
        *this = transformed;
    }

    /// Whether the boxes come as close as the tolerance in every direction. With 0 they must touch or overlap.
    [[nodiscard]] bool Intersects(const BoundingBox& other, Number tolerance = 0) const noexcept
    {
        bool isApart = false; // without jumps, since searches ask this of box after box
        for (const auto axis : Axes<Point>)
            isApart |= (other.min.*axis - tolerance > max.*axis) | (min.*axis - tolerance > other.max.*axis);
        return !isApart;
    }

    /// How far the box reaches; 0 for the empty one.
    [[nodiscard]] Number GetSizeX() const noexcept { return GetSize(&Point::x); }
    [[nodiscard]] Number GetSizeY() const noexcept { return GetSize(&Point::y); }
    [[nodiscard]] Number GetSizeZ() const noexcept
        requires(Axes<Point>.size() == 3)
    {
        return GetSize(&Point::z);
    }
    [[nodiscard]] Number GetVolume() const noexcept
        requires(Axes<Point>.size() == 3)
    {
        return GetSizeX() * GetSizeY() * GetSizeZ();
    }

private:
    [[nodiscard]] static constexpr Point Everywhere(Number value) noexcept
    {
        Point point;
        for (const auto axis : Axes<Point>)
            point.*axis = value;
        return point;
    }
    [[nodiscard]] Number GetSize(Number Point::* axis) const noexcept
    {
        return IsInitialized() ? max.*axis - min.*axis : 0;
    }
};

template <class Point>
[[nodiscard]] BoundingBox<Point> GetSegmentBoundingBox(const Point& a, const Point& b) noexcept
{
    BoundingBox<Point> box{a, a};
    box.Extend(b);
    return box;
}

/// 0 for the empty box.
template <class Point>
[[nodiscard]] typename BoundingBox<Point>::Number GetBoundingBoxDiagonal(const BoundingBox<Point>& box) noexcept
{
    return box.IsInitialized() ? GetLength(box.max - box.min) : 0;
}

template <class T>
using vx2dBoundingBox = BoundingBox<vxTPoint2d<T>>;
template <class T>
using vx3dBoundingBox = BoundingBox<vxTPoint3d<T>>;

} // namespace cadcam
