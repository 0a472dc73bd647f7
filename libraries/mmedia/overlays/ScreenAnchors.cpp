/*
 * Keeps the point where the next overlay starts, for six corners and edges of a window. Reset puts
 * these points near the edges. An overlay then reads its anchor, draws there and reserves its
 * height, so that the next one at the same position lands further inwards.
 */
#include <mmedia/overlays/ScreenAnchors.h>

namespace mmedia
{
namespace
{

constexpr std::int32_t EdgeDistance = 15;

} // namespace

void ScreenAnchors::Reset(const WindowSize& window, const ArenaFonts& fonts)
{
    const std::int32_t distance = fonts.Enlarge(EdgeDistance);
    const std::int32_t left = distance;
    const std::int32_t right = window.width - distance;
    const std::int32_t center = window.width / 2;
    const std::int32_t bottom = distance;
    const std::int32_t top = window.height - distance;
    m_anchors = {{vxScreenPosition::BottomLeft, {left, bottom}},
                 {vxScreenPosition::BottomRight, {right, bottom}},
                 {vxScreenPosition::BottomCenter, {center, bottom}},
                 {vxScreenPosition::TopLeft, {left, top}},
                 {vxScreenPosition::TopRight, {right, top}},
                 {vxScreenPosition::TopCenter, {center, top}}};
}

void ScreenAnchors::ReserveAnchorSpace(Position position, std::uint32_t height, std::uint32_t gap)
{
    const bool isAtBottom = position == vxScreenPosition::BottomLeft || position == vxScreenPosition::BottomRight ||
                            position == vxScreenPosition::BottomCenter;
    const auto room = static_cast<std::int32_t>(height + gap);
    // Y grows upwards, so bottom anchors rise and top ones sink: with height 30 and gap 10, a
    // bottom anchor at 15 goes to 55.
    m_anchors[position].y += isAtBottom ? room : -room;
}

} // namespace mmedia
