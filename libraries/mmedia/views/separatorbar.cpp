/*
 * Paints a separator bar and the three squares of its grip by clearing small rectangles, which
 * needs neither geometry nor shaders. DrawSeparatorBar first sets the state that clearing depends
 * on. Fill then does one rectangle after another, the bar before the grip that lies on it.
 */
#include <mmedia/views/separatorbar.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/text/AttributeScope.h>

#include <misc/core/vxColor.h>

#include <algorithm>

namespace mmedia
{
namespace
{

constexpr misc::vxColor BarColor(0.7f, 0.7f, 0.7f);
constexpr misc::vxColor DraggedBarColor(94 / 255.0f, 146 / 255.0f, 176 / 255.0f);
constexpr misc::vxColor GripColor(1, 1, 1);

void Fill(const ViewportRectangle& rectangle, const misc::vxColor& color)
{
    glScissor(rectangle.x, rectangle.y, rectangle.width, rectangle.height);
    glClearColor(color.GetRed(), color.GetGreen(), color.GetBlue(), 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

} // namespace

void DrawSeparatorBar(const vxOpenGLViewGraphSeparatorNode& separator)
{
    const ViewportRectangle bar = separator.GetBarRectangle();
    if (bar.width <= 0 || bar.height <= 0)
        return;

    const AttributeScope attributes(GL_SCISSOR_BIT | GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    // glClear heeds the colour and depth masks, so one left off would keep the bar from being
    // written.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glClearDepth(1);
    Fill(bar, separator.IsSelected() ? DraggedBarColor : BarColor);

    // The grip: three squares along the bar.
    const std::int32_t side = std::max(std::min(bar.width, bar.height) / 3, 1);
    const bool liesFlat = bar.width > bar.height;
    // A bar of 300 by 9 gets squares of side 3, shifted by -6, 0 and 6 along its width, with gaps
    // of 3 between them.
    for (const std::int32_t step : {-2 * side, 0, 2 * side})
        Fill({bar.x + (bar.width - side) / 2 + (liesFlat ? step : 0),
              bar.y + (bar.height - side) / 2 + (liesFlat ? 0 : step),
              side,
              side},
             GripColor);
}

} // namespace mmedia
