#pragma once

#include <mmedia/drawing/vxOpenGLScene.h>
#include <mmedia/text/ArenaFonts.h>

namespace mmedia
{

/// Where the next overlay goes at each corner and edge of a view, so that none covers another.
class ScreenAnchors
{
public:
    using Position = vxScreenPosition::position;

    /// A place in pixels from the lower left corner of the window.
    struct Anchor
    {
        std::int32_t x = 0;
        std::int32_t y = 0;

        bool operator==(const Anchor&) const = default;
    };

    /// All overlays begin anew, 15 pixels of an ordinary screen from the edges.
    void Reset(const WindowSize& window, const ArenaFonts& fonts);

    /// Moves the anchor inwards by height and gap.
    void ReserveAnchorSpace(Position position, std::uint32_t height, std::uint32_t gap);
    [[nodiscard]] const Anchor& Get(Position position) { return m_anchors[position]; }

private:
    std::map<Position, Anchor> m_anchors;
};

} // namespace mmedia
