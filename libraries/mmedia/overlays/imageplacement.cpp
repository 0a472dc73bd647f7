/*
 * Turns a position setting into the rectangle that an image fills in a view. Corners, edges and
 * the centre keep the image's own size, Fit and Fill scale it evenly, Stretch ignores its
 * proportions, and Tile repeats it over the whole view.
 */
#include <mmedia/overlays/imageplacement.h>

#include <algorithm>

namespace mmedia
{
namespace
{

/// Scales the image by one factor, so that all of it is seen, or all of the view covered.
ImagePlacement Scale(const platform::PixelSize& image, const platform::PixelSize& view, bool coversView)
{
    const auto width = static_cast<float>(image.width);
    const auto height = static_cast<float>(image.height);
    const auto viewWidth = static_cast<float>(view.width);
    const auto viewHeight = static_cast<float>(view.height);
    // Compares the proportions to find the side that decides the factor; covering the view needs
    // the opposite side. An image of 200 by 100 in a view of 400 by 400 is fitted to the width,
    // with margins of 100 below and above. To cover the view, it takes the height instead and
    // becomes 800 wide, with a margin of -200 on either side.
    const bool fitsInWidth = (width / height >= viewWidth / viewHeight) != coversView;
    if (fitsInWidth)
    {
        const float margin = (viewHeight - viewWidth / width * height) / 2;
        return {0, static_cast<std::int32_t>(margin), view.width, static_cast<std::int32_t>(viewHeight - margin)};
    }
    const float margin = (viewWidth - viewHeight / height * width) / 2;
    return {static_cast<std::int32_t>(margin), 0, static_cast<std::int32_t>(viewWidth - margin), view.height};
}

} // namespace

std::optional<ImagePlacement> PlaceImage(vxScreenPosition::position position, const platform::PixelSize& image,
                                         const platform::PixelSize& view)
{
    // Also keeps the divisions by width and height below from dividing by zero.
    if (image.IsEmpty() || view.IsEmpty())
        return {};

    // The left and lower coordinates of an image that touches the right or upper edge. They are
    // negative for an image larger than the view, which then sticks out on the left or below.
    const std::int32_t right = view.width - image.width;
    const std::int32_t top = view.height - image.height;
    const auto placeAt = [&](std::int32_t x, std::int32_t y)
    { return ImagePlacement{x, y, x + image.width, y + image.height}; };
    switch (position)
    {
    case vxScreenPosition::BottomLeft:
        return placeAt(0, 0);
    case vxScreenPosition::BottomRight:
        return placeAt(right, 0);
    case vxScreenPosition::BottomCenter:
        return placeAt(right / 2, 0);
    case vxScreenPosition::TopLeft:
        return placeAt(0, top);
    case vxScreenPosition::TopRight:
        return placeAt(right, top);
    case vxScreenPosition::TopCenter:
        return placeAt(right / 2, top);
    case vxScreenPosition::Center:
        return placeAt(right / 2, top / 2);
    case vxScreenPosition::Fit:
        return Scale(image, view, false);
    case vxScreenPosition::Fill:
        return Scale(image, view, true);
    case vxScreenPosition::Stretch:
        return ImagePlacement{0, 0, view.width, view.height};
    case vxScreenPosition::Tile:
        // An image of 200 by 200 in a view of 400 by 300 gives 2 columns and 1.5 rows.
        return ImagePlacement{0,
                              0,
                              view.width,
                              view.height,
                              static_cast<float>(view.width) / static_cast<float>(image.width),
                              static_cast<float>(view.height) / static_cast<float>(image.height)};
    }
    return {};
}

} // namespace mmedia
