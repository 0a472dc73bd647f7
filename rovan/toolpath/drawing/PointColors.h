#pragma once

#include <rovan/toolpath/data/vxToolpathGraphicOpKeeper.h>
#include <rovan/toolpath/settings/drawmodes.h>
#include <rovan/toolpath/settings/vxToolpathGraphicIniParams.h>

#include <array>
#include <span>

namespace tpgraphic
{

/// Which colours the settings give to the points of a toolpath: their own, or those of contacts or feeds.
class PointColors
{
public:
    using Operation = rovan::vxToolpathGraphicOpKeeper<float>;

    /// @throws vxRovanToolpathExceptionHandler "Draw mode not defined"
    explicit PointColors(const vxToolpathGraphicIniParams& settings);

    [[nodiscard]] ColourSource GetSource() const noexcept { return m_source; }

    /// Red, green, blue and opacity, as OpenGL takes them.
    using Bytes = std::array<std::uint8_t, 4>;

    /// Colours as many points as there is room for.
    void Fill(const Operation& operation, std::size_t firstPoint, std::span<Bytes> colors) const;

    /// The colour of the line from this point to the next one. Grey where the operation says nothing.
    [[nodiscard]] misc::vxColor Get(const Operation& operation, std::size_t point) const;

    friend bool operator==(const PointColors&, const PointColors&) = default;

private:
    template <class Function>
    void ForEachStretch(const Operation& operation, std::size_t begin, std::size_t end, const Function& function) const;

    ColourSource m_source;
    std::array<misc::vxColor, 6> m_colors; ///< by the kinds of contacts or feeds
};

} // namespace tpgraphic
