/*
 * Finds a move by halving a range of ends that never decrease, once doubling steps from the
 * caller's guess have narrowed it.
 */
#include <rovan/control/measures/MoveMeasure.h>

#include <cmath>

std::uint32_t MoveMeasure::FindMove(double point, std::uint32_t nearest) const noexcept
{
    if (std::abs(At(nearest) - point) <= Tolerance)
        return nearest;
    const auto isReached = [&](std::size_t number) { return m_ends[number] <= point + Tolerance; };
    std::size_t found = 1;
    std::size_t above = m_ends.size();
    if (nearest > 1 && nearest < above && isReached(nearest)) // mostly it isn't far ahead
    {
        found = nearest;
        // From 10 it tries 11, 13 and 17; if 17 isn't reached, 13 and 17 are the bounds.
        for (std::size_t step = 1; found + step < above; step *= 2)
            (isReached(found + step) ? found : above) = found + step;
    }
    // Here found is reached or 1, and above is not reached or is the size.
    while (above - found > 1)
    {
        const std::size_t middle = found + (above - found) / 2;
        (isReached(middle) ? found : above) = middle;
    }
    return static_cast<std::uint32_t>(found);
}
