/*
 * Looks up the colours of a scheme by index, count or measured value, and lays out the values that
 * measured lookups are compared with. Spreading starts from the stored offset and a new offset
 * shifts the values by the difference, so both setters can be called in either order.
 */
#include <engines/verifier/ColorScheme.h>

#include <misc/core/vxRangeException.h>

#include <algorithm>
#include <iterator>

namespace VerifierUtil
{

ColorScheme::Entry ColorScheme::GetColor(std::uint32_t index) const
{
    if (index >= m_entries.size())
        throw misc::vxIdxRangeException<std::uint64_t>(m_entries.size() - 1, index);
    return m_entries[index];
}

misc::vxColor ColorScheme::GetCountedColor(std::uint32_t number) const
{
    return m_entries[number % m_entries.size()].color;
}

misc::vxColor ColorScheme::GetMixedColor(float value) const
{
    const auto next = std::ranges::find_if(m_entries, [&](const Entry& entry) { return entry.value > value; });
    if (next == m_entries.begin())
        return next->color;
    const auto last = std::prev(next);
    if (next == m_entries.end())
        return last->color;
    // The next value is above the given one and the last isn't, so this never divides by zero.
    const float share = (value - last->value) / (next->value - last->value);
    const auto mix = [&](float from, float to) { return from + share * (to - from); };
    return {mix(last->color.GetRed(), next->color.GetRed()),
            mix(last->color.GetGreen(), next->color.GetGreen()),
            mix(last->color.GetBlue(), next->color.GetBlue())};
}

void ColorScheme::SetColorRange(float range)
{
    const auto last = static_cast<float>(m_entries.size() - 1);
    // Three entries with range 2 and offset 1 get -1, 1 and 3; a single entry gets the offset.
    for (std::size_t i = 0; i < m_entries.size(); ++i)
        m_entries[i].value = m_offset + range * (last > 0 ? 2 * static_cast<float>(i) / last - 1 : 0);
}

void ColorScheme::SetColorRangeOffset(float offset)
{
    for (Entry& entry : m_entries)
        entry.value += offset - m_offset;
    m_offset = offset;
}

}
