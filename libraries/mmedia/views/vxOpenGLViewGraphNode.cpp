/*
 * Keeps a node's rectangle and selection and tells derived classes through hooks: Layout on each
 * call, OnSelectedChanged only on a real change.
 */
#include <mmedia/views/vxOpenGLViewGraphNode.h>

namespace mmedia
{

void vxOpenGLViewGraphNode::SetRectangle(const ViewportRectangle& rectangle)
{
    m_rectangle = rectangle;
    Layout();
}

void vxOpenGLViewGraphNode::SetSelected(bool isSelected)
{
    if (isSelected == m_isSelected)
        return;
    m_isSelected = isSelected;
    OnSelectedChanged();
}

vxOpenGLViewGraphNode* vxOpenGLViewGraphNode::FindNodeAt(const platform::PixelPoint& point)
{
    const auto [x, y, width, height] = m_rectangle;
    // The far edges are excluded: from x 0 a width of 100 takes 0 to 99.
    const bool isInside = point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
    return isInside ? this : nullptr;
}

} // namespace mmedia
