#pragma once

#include <rovan/toolpath/colouring/painting.h>

namespace tpgraphic
{

/// Parts the values of something measured into bands, each with a colour.
class ColourBands
{
public:
    /// What stands for values that lie outside those of the scheme.
    struct Ends
    {
        float lowest; ///< no value is below
        misc::vxColor low;
        std::optional<misc::vxColor> high; ///< from the largest value of the scheme on; else that one's own colour
    };

    /// @throws misc::vxRangeException<float> for a component outside 0 to 1
    /// @throws vxmiscException NoNumberInText for a value that is no number
    ColourBands(vxToolpathColorScheme scheme, const Ends& ends);

    [[nodiscard]] const Palette& GetPalette() const noexcept { return m_palette; }

    /// The place of the value's colour in the palette.
    [[nodiscard]] std::size_t Find(float value) const noexcept;

private:
    Palette m_palette;
    std::vector<float> m_thresholds; ///< from which on the colours hold
};

} // namespace tpgraphic
