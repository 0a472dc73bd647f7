#include <engines/verifier/ColorScheme.h>

#include <misc/core/vxRangeException.h>

namespace VerifierUtil
{

ColorScheme::Entry ColorScheme::GetColor(std::uint32_t index) const
{
    if (index >= m_entries.size())
        throw misc::vxIdxRangeException<std::uint64_t>(m_entries.size() - 1, index);
    return m_entries[index];
}

void ColorScheme::SetColorRange(float range)
{
    const auto last = static_cast<float>(m_entries.size() - 1);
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
