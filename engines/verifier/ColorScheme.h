#pragma once

#include <misc/core/vxColor.h>

#include <cstdint>
#include <vector>

namespace VerifierUtil
{

/// The colours in which a draw mode shows the stock.
///
/// Where a mode counts, as tools or chunks, colour n stands for number n, and they begin again after the last. Where it
/// measures, each colour stands for its value, and what lies between two values gets a mixture.
class ROVAN_API ColorScheme
{
public:
    struct Entry
    {
        float value = 0;
        misc::vxColor color;

        bool operator==(const Entry&) const = default;
    };

    /// @param entries at least one, by ascending values
    explicit ColorScheme(std::vector<Entry> entries) : m_entries(std::move(entries)) {}

    [[nodiscard]] std::uint32_t GetColorCount() const noexcept { return static_cast<std::uint32_t>(m_entries.size()); }

    /// @throws misc::vxIdxRangeException
    [[nodiscard]] Entry GetColor(std::uint32_t index) const;

    /// Of a number or a value, as the mode needs it.
    [[nodiscard]] misc::vxColor GetCountedColor(std::uint32_t number) const;
    [[nodiscard]] misc::vxColor GetMixedColor(float value) const;

    /// Spreads the values evenly from -range to range about the offset.
    void SetColorRange(float range);
    void SetColorRangeOffset(float offset);

    bool operator==(const ColorScheme&) const = default;

private:
    std::vector<Entry> m_entries;
    float m_offset = 0;
};

}
