#pragma once

#include <rovan/toolpath/data/vxToolpathGraphicOpKeeper.h>
#include <rovan/toolpath/settings/drawmodes.h>
#include <rovan/toolpath/settings/vxToolpathGraphicIniParams.h>

#include <array>
#include <span>

namespace tpgraphic
{

/// Red, green, blue and opacity, as OpenGL takes them.
using VertexColor = std::array<std::uint8_t, 4>;

/// Which colours the settings give to the points of a toolpath: their own, or those of contacts or feeds.
class PointColors
{
public:
    /// @throws vxRovanToolpathExceptionHandler "Draw mode not defined"
    explicit PointColors(const vxToolpathGraphicIniParams& settings);

    [[nodiscard]] ColourSource GetSource() const noexcept { return m_source; }

    /// Colours as many points as there is room for. Those that have no colour yet are grey.
    void Fill(const rovan::vxToolpathGraphicOpKeeper<float>& operation, std::size_t firstPoint,
              std::span<VertexColor> colors) const;

    friend bool operator==(const PointColors&, const PointColors&) = default;

private:
    ColourSource m_source;
    std::array<VertexColor, 6> m_colors; ///< by the kinds of contacts or feeds
};

[[nodiscard]] VertexColor ToVertexColor(const misc::vxColor& color) noexcept;

} // namespace tpgraphic
