#pragma once

#include <misc/core/vxColor.h>
#include <misc/core/vxstring.h>

#include <cstdint>

namespace mmedia
{

/// How labels look. Transparencies reach from 0, opaque, to 1, invisible; lengths are in pixels.
struct ROVAN_API vxLabelAppearance
{
    misc::vxColor backColor{1, 1, 1};
    float backTransparency = 0.5f;
    misc::vxColor textColor; ///< also of the lines and points of a label that spans two points
    float textTransparency = 0.2f;
    misc::vxColor borderColor; ///< also of the line and point of a label at one point
    float borderTransparency = 0;
    bool hasShadow = true;
    bool isTransparent = true;                   ///< otherwise the transparencies don't count
    misc::vxstring fontName = u"Lucida Unicode"; ///< kept for whoever sets it, as is the size
    std::uint32_t fontSize = 8;
    float leaderHeight = 30; ///< from the point to the box above it
    float markerSize = 5;
    float shadowWidth = 8;
    float innerMargin = 8; ///< around the text
};

} // namespace mmedia
