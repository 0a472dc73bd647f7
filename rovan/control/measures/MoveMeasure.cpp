#include <rovan/control/measures/MoveMeasure.h>

#include <cmath>

std::uint32_t MoveMeasure::FindMove(double point, std::uint32_t nearest) const noexcept
{
    if (std::abs(At(nearest) - point) <= Tolerance)
        return nearest;
    std::size_t found = 1;
    std::size_t above = m_ends.size();
    while (above - found > 1)
    {
        const std::size_t middle = found + (above - found) / 2;
        (m_ends[middle] <= point + Tolerance ? found : above) = middle;
    }
    return static_cast<std::uint32_t>(found);
}
