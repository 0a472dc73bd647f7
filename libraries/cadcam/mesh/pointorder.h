#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <cmath>
#include <cstdint>
#include <vector>

/// The order in which welded meshes keep their points: by x, then by y, then by z. Two meshes in this order are merged
/// in one pass.
namespace cadcam
{

/// Coordinates that differ by no more than the tolerance count as equal. So a can equal b, and b equal c, while a comes
/// before c: only a sort that survives this may use it, such as std::stable_sort.
template <class T>
[[nodiscard]] bool LessWithTolerance(const vxTPoint3d<T>& a, const vxTPoint3d<T>& b, T tolerance) noexcept
{
    if (std::abs(a.x - b.x) > tolerance)
        return a.x < b.x;
    if (std::abs(a.y - b.y) > tolerance)
        return a.y < b.y;
    return std::abs(a.z - b.z) > tolerance && a.z < b.z;
}

/// Whether no coordinate differs by more than the distance, which is measured in double precision.
template <class T>
[[nodiscard]] bool DoCoincide(const vxTPoint3d<T>& a, const vxTPoint3d<T>& b, double distance) noexcept
{
    return std::abs(double(a.x) - double(b.x)) <= distance && std::abs(double(a.y) - double(b.y)) <= distance &&
           std::abs(double(a.z) - double(b.z)) <= distance;
}

template <class T>
struct UnitedPoints
{
    std::vector<vxTPoint3d<T>> points;
    std::vector<std::uint32_t> newIndices; ///< where each of the old points is now
};

/// Sorts the points and unites those that are no further apart than the distance in any coordinate. The first of them
/// in the old order keeps its place.
template <class T>
[[nodiscard]] UnitedPoints<T> SortAndUnite(const std::vector<vxTPoint3d<T>>& points, T tolerance, double distance);

template <class T>
struct MergedPoints
{
    std::vector<vxTPoint3d<T>> points;
    std::vector<std::uint32_t> ourIndices; ///< where the points of the first list are now
    std::vector<std::uint32_t> theirIndices;
};

/// Makes one sorted list of two, in which points that are equal within the tolerance are one, at our place.
template <class T>
[[nodiscard]] MergedPoints<T> MergeSorted(const std::vector<vxTPoint3d<T>>& ours,
                                          const std::vector<vxTPoint3d<T>>& theirs, T tolerance);

extern template UnitedPoints<float> SortAndUnite(const std::vector<vxTPoint3d<float>>&, float, double);
extern template UnitedPoints<double> SortAndUnite(const std::vector<vxTPoint3d<double>>&, double, double);
extern template MergedPoints<float> MergeSorted(const std::vector<vxTPoint3d<float>>&,
                                                const std::vector<vxTPoint3d<float>>&, float);
extern template MergedPoints<double> MergeSorted(const std::vector<vxTPoint3d<double>>&,
                                                 const std::vector<vxTPoint3d<double>>&, double);

} // namespace cadcam
