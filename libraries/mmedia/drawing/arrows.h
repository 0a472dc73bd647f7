#pragma once

#include <mmedia/drawing/vxOpenGLScene.h>

/// Arrows in space, such as those that show how an axis of a machine moves. They are lit like all else.
namespace mmedia
{

struct Arrow
{
    vxOpenGLScene::Point point;     ///< where it begins
    vxOpenGLScene::Point direction; ///< of any length
    misc::vxColor color;
    float size = 1;                 ///< the arrow is 9.228 times as long
    bool keepsSizeOnScreen = false; ///< then about ten pixels for each unit of the size, whatever the zoom
};

/// @throws misc::vxException for a direction without length; nothing is drawn then
void DrawAxisArrow(const vxOpenGLScene& scene, const Arrow& arrow);

/// The same with three bent arrows around it.
void DrawRotationIndicator(const vxOpenGLScene& scene, const Arrow& arrow);

} // namespace mmedia
