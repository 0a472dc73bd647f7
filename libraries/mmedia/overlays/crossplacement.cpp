/*
 * Works out where the coordinate cross goes in a view, how large it is and how much height it
 * takes from other overlays. PlaceCross gets a shift from the settings, converts it from 96 pixels
 * per inch to the given resolution, finds the place for the corner or edge and finally shrinks
 * everything a little. The result depends on the arguments alone.
 */
#include <mmedia/overlays/crossplacement.h>

#include <misc/core/vxException.h>

#include <algorithm>

namespace mmedia
{
namespace
{

using Position = vxScreenPosition::position;

/// Pixels of an ordinary screen: how far the cross moves inwards from its corner, and what it reserves there.
struct Shift
{
    std::int32_t x;
    std::int32_t y;
    std::uint32_t height;
};

// While the grid is shown, every position but the centred ones is moved sideways, and further if
// the ruler is set to the same position.
Shift GetShiftForGrid(Position position, const SceneSettings& settings)
{
    const bool isBesideDisc = settings.GetRulerPosition() == position;
    switch (position)
    {
    case vxScreenPosition::BottomLeft:
    case vxScreenPosition::BottomRight:
        return isBesideDisc ? Shift{80, 80, 170} : Shift{40, 40, 170};
    case vxScreenPosition::BottomCenter:
        return {isBesideDisc ? 110 : 0, 20, 140};
    case vxScreenPosition::TopLeft:
        return isBesideDisc ? Shift{80, 65, 190} : Shift{40, 25, 190};
    case vxScreenPosition::TopRight:
        return isBesideDisc ? Shift{80, 65, 250} : Shift{40, 25, 250};
    default:
        return {isBesideDisc ? 110 : 0, 0, settings.IsShowRuler() && isBesideDisc ? 170U : 160U};
    }
}

Shift GetShiftForRuler(Position position)
{
    switch (position)
    {
    case vxScreenPosition::BottomLeft:
    case vxScreenPosition::BottomRight:
        return {33, 55, 170};
    case vxScreenPosition::BottomCenter:
        return {0, 0, 140};
    case vxScreenPosition::TopLeft:
        return {33, 40, 190};
    case vxScreenPosition::TopRight:
        return {33, 40, 250};
    default:
        return {0, 0, 170};
    }
}

Shift GetShift(Position position, const SceneSettings& settings)
{
    // The grid is tested first, because its shifts already take the ruler's position into account.
    // The ruler's own shifts apply only without a grid.
    if (settings.IsShowGrid())
        return GetShiftForGrid(position, settings);
    if (settings.IsShowRuler() && settings.GetRulerPosition() == position)
        return GetShiftForRuler(position);
    switch (position)
    {
    case vxScreenPosition::TopLeft:
    case vxScreenPosition::TopRight:
        return {0, 0, 155};
    case vxScreenPosition::TopCenter:
        return {0, 0, 160};
    case vxScreenPosition::BottomCenter:
        return {0, 0, 150};
    default:
        return {0, 0, 130};
    }
}

} // namespace

CrossPlacement PlaceCross(const SceneSettings& settings, std::int32_t width, std::int32_t height,
                          std::int32_t pixelsPerInch)
{
    const Position position = settings.GetCoordinateSystemPosition();
    // Needs the six corners and edges to follow one another in the enumeration. The check also
    // lets the default branches above stand for just the positions that they don't name.
    if (position < vxScreenPosition::BottomLeft || position > vxScreenPosition::TopCenter)
        throw misc::vxException(0, u"Unknown cross position setting!");

    // Truncates to whole pixels: 20 / 96 inches are 20 pixels at 96 per inch and 40 at 192.
    const auto scaleLength = [&](double inches) { return static_cast<std::int32_t>(pixelsPerInch * inches); };
    const std::int32_t edge = scaleLength(20 / 96.0);
    const std::int32_t extent = scaleLength(100 / 96.0);
    const std::int32_t halfExtent = scaleLength(38 / 96.0);
    const std::int32_t reach = scaleLength(80 / 96.0);

    const Shift shift = GetShift(position, settings);
    const std::int32_t shiftX = scaleLength(shift.x / 96.0);
    const std::int32_t shiftY = scaleLength(shift.y / 96.0);
    const bool isRight = position == vxScreenPosition::BottomRight || position == vxScreenPosition::TopRight;
    const bool isCentered = position == vxScreenPosition::BottomCenter || position == vxScreenPosition::TopCenter;
    // Holds only as long as the top positions come after the bottom ones in the enumeration.
    const bool isTop = position >= vxScreenPosition::TopLeft;
    const std::int32_t edgeY = isCentered ? scaleLength(20 / 96.0) : 0;
    // The shift leads inwards from both sides, so it is added on the left and subtracted on the
    // right. On a centred cross it leads to the right.
    const std::int32_t x = isCentered ? width / 2 - halfExtent + shiftX
                           : isRight  ? width - extent - shiftX
                                      : edge + shiftX;
    const std::int32_t y = isTop ? height - extent - edgeY - shiftY : edgeY + shiftY;

    // A view that is hardly larger than the cross shows a smaller one.
    const double scaleX = width / static_cast<double>(width + reach);
    const double scaleY = height / static_cast<double>(height + reach);
    // Position and size shrink together, the size by the smaller factor to keep its proportions.
    // At the bottom left of a view of 800 by 600, without grid and ruler, x is (20 + 80) * 0.909 =
    // 90.9, y is 80 * 0.882 = 70.6 and the scale 0.882. The reserved height isn't shrunk and stays
    // 130.
    return {.x = (x + reach) * scaleX,
            .y = (y + reach) * scaleY,
            .scale = std::min(scaleX, scaleY),
            .reservedHeight = static_cast<std::uint32_t>(scaleLength(shift.height / 96.0))};
}

} // namespace mmedia
