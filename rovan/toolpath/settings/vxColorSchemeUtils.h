#pragma once

#include <rovan/toolpath/settings/vxToolpathColorScheme.h>

namespace tpgraphic
{

/// Helps hosts to edit colour schemes.
class ROVAN_API vxColorSchemeUtils
{
public:
    /// Replaces the entries by those of a text: value, red, green, blue, and so on, with commas between. Values with a
    /// comma stand in double quotes. The scheme's mode says how values are read.
    /// @return false, and the scheme is empty, when there are fields left over
    /// @throws vxmiscException NoNumberInText for a component; the scheme then has the entries before it
    [[nodiscard]] static bool ConvertFromBuffer(const misc::vxstring& buffer, vxToolpathColorScheme& scheme);

    /// Spreads colours over more places: the first and the last stay there, and gaps are filled with colours halfway to
    /// the next one.
    /// @return false, and the result is empty, for less than two colours or for fewer places than colours
    [[nodiscard]] static bool Distribute(const std::vector<misc::vxColor>& input, std::vector<misc::vxColor>& result,
                                         std::uint64_t count);
    /// The values of the new scheme count down to 1. When nothing is to be spread it is a copy.
    [[nodiscard]] static bool Distribute(const vxToolpathColorScheme& input, vxToolpathColorScheme& result,
                                         std::uint64_t count);

    [[nodiscard]] static misc::vxColor InterpolateColor(const misc::vxColor& left, const misc::vxColor& right) noexcept;
};

} // namespace tpgraphic
