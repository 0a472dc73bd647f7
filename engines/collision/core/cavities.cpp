/*
 * Decides for each closed shell on which side of its triangles the inside lies. The sign of a
 * shell's volume tells which way it faces. Shells are then taken from the largest to the smallest,
 * so that the sides of the larger ones are settled before a shell is tested for lying in their
 * material.
 */
#include <engines/collision/core/cavities.h>

#include <engines/collision/core/Grouped.h>
#include <engines/collision/core/shells.h>
#include <engines/collision/core/winding.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <span>

namespace collision
{
namespace
{

/// Below 0 for triangles that face inwards.
double MeasureVolume(const Tree& tree, std::span<const std::uint32_t> triangles)
{
    double volume = 0;
    for (const std::uint32_t triangle : triangles)
    {
        const auto& [a, b, c] = tree.GetTriangles()[triangle];
        const Vector& centre = tree.GetCentre();
        // This is six times the signed volume of the tetrahedron between the centre and the
        // triangle. The factor can stay, as only signs and ratios are used.
        volume += Dot(Vector(a) - centre, Cross(Vector(b) - centre, Vector(c) - centre));
    }
    return volume;
}

} // namespace

std::vector<std::int8_t> FindSides(const Tree& tree, const std::vector<std::uint32_t>& shellOf,
                                   std::uint32_t shellCount)
{
    Grouped<std::uint32_t> triangles(shellCount,
                                     [&](const auto& add)
                                     {
                                         for (std::uint32_t i = 0; i < shellOf.size(); ++i)
                                             if (shellOf[i] != Shells::None)
                                                 add(shellOf[i], i);
                                     });
    std::vector<double> volumes;
    for (std::uint32_t shell = 0; shell < shellCount; ++shell)
        volumes.push_back(MeasureVolume(tree, triangles[shell]));
    const auto getSize = [&](std::uint32_t shell) { return std::abs(volumes[shell]); };
    std::vector<std::uint32_t> bySize(shellCount);
    std::iota(bySize.begin(), bySize.end(), std::uint32_t{0});
    std::ranges::stable_sort(bySize, std::ranges::greater(), getSize);

    std::vector<std::int8_t> sides(shellCount);
    std::vector<std::int8_t> sidesOfLarger(shellCount); // 0 for all others
    const auto isWithin = [&](std::uint32_t shell, std::int8_t side)
    {
        constexpr std::size_t few = 16;
        const std::span<const std::uint32_t> own = triangles[shell];
        // Samples at most 16 triangles: for 100 the step is 1 + 100 / 16 = 7, which makes 15.
        for (std::size_t i = 0; i < own.size(); i += 1 + own.size() / few)
            if (!AreAround(tree, shellOf, sidesOfLarger, side, GetMiddle(tree.GetTriangles()[own[i]])))
                return false;
        return !own.empty();
    };
    constexpr double rounding = 1e-6; // by which the sizes of those in the same place differ
    const bool faceAllOneWay = std::ranges::all_of(volumes, [](double volume) { return volume >= 0; }) ||
                               std::ranges::all_of(volumes, [](double volume) { return volume <= 0; });
    auto next = bySize.begin();
    for (const std::uint32_t shell : bySize)
    {
        // No size exceeds itself, so next never passes the current shell and the sides read here
        // are already set. Shells of nearly the same size don't count as larger than each other.
        for (; getSize(*next) > (1 + rounding) * getSize(shell); ++next)
            sidesOfLarger[*next] = sides[*next];
        const std::int8_t own = volumes[shell] < 0 ? -1 : 1;
        const auto other = static_cast<std::int8_t>(-own);
        // A cavity gets the side opposite to the one its volume suggests: in a solid that faces
        // outwards its volume is below 0, yet its side is 1.
        sides[shell] = !faceAllOneWay && isWithin(shell, other) ? other : own;
    }
    return sides;
}

} // namespace collision
