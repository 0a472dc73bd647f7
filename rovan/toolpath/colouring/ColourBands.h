#pragma once

#include <rovan/toolpath/colouring/painting.h>

namespace tpgraphic
{

/// Parts the values of something measured into bands, each with a colour. The scheme's values part them; below the
/// smallest and from the largest on, each mode has colours of its own.
class ColourBands
{
public:
    /// @param scheme of a mode that measures something
    /// @throws misc::vxRangeException<float> for a component outside 0 to 1
    /// @throws vxmiscException NoNumberInText for a value that is no number
    explicit ColourBands(vxToolpathColorScheme scheme);

    [[nodiscard]] const Palette& GetPalette() const noexcept { return m_palette; }

    /// The place of the value's colour in the palette.
    [[nodiscard]] std::size_t Find(float value) const noexcept;

private:
    Palette m_palette;
    std::vector<float> m_thresholds; ///< from which on the colours hold; the first one holds below it, too
};

} // namespace tpgraphic
