/*
 * Splits a rectangle along one axis between two children, with a bar in between. Pointers to
 * members pick x and width or y and height, so the same formulas serve both directions. A new
 * rectangle, ratio or child leads to Layout, which sets the children's rectangles and thereby lays
 * out nested separators in turn. Picking, drawing and visiting go down the same tree, and the
 * bar's place is read from the first child, so it follows the last Layout.
 */
#include <mmedia/views/vxOpenGLViewGraphSeparatorNode.h>

#include <algorithm>

namespace mmedia
{

bool vxOpenGLViewGraphSeparatorNode::SetRatio(float ratio)
{
    if (!CanSetRatio(ratio))
        return false;
    m_ratio = ratio;
    Layout();
    return true;
}

bool vxOpenGLViewGraphSeparatorNode::CanSetRatio(float ratio) const
{
    const float smallerShare = std::min(ratio, 1 - ratio);
    if (!(smallerShare >= 0)) // as well for what is no number
        return false;
    // With 400 pixels, a bar of 4 and a ratio of 0.25 this is 100 - 2 = 98, so a child with the
    // default minimum of 100 prevents the change.
    const std::int32_t length = GetChildLength(smallerShare);
    return std::ranges::all_of(m_children,
                               [&](const Child& child)
                               {
                                   if (child.IsNull())
                                       return true;
                                   const platform::PixelSize smallest = child->GetMinimumSize();
                                   return (m_isStacked ? smallest.height : smallest.width) <= length;
                               });
}

float vxOpenGLViewGraphSeparatorNode::GetRatioAt(const platform::PixelPoint& point) const noexcept
{
    const std::int32_t distance = (m_isStacked ? point.y : point.x) - GetRectangle().*GetStart();
    // A length of 0 gives infinity or NaN here, and a point beyond either end less than 0 or more
    // than 1; CanSetRatio refuses them all.
    return static_cast<float>(distance) / static_cast<float>(GetRectangle().*GetLength());
}

ViewportRectangle vxOpenGLViewGraphSeparatorNode::GetBarRectangle() const
{
    const ViewportRectangle& first = m_children[0]->GetRectangle();
    ViewportRectangle bar = GetRectangle();
    bar.*GetStart() = first.*GetStart() + first.*GetLength();
    bar.*GetLength() = m_width;
    return bar;
}

platform::PixelSize vxOpenGLViewGraphSeparatorNode::GetMinimumSize() const
{
    platform::PixelSize sum;
    (m_isStacked ? sum.height : sum.width) = m_width;
    for (const Child& child : m_children)
        if (!child.IsNull())
        {
            const platform::PixelSize smallest = child->GetMinimumSize();
            sum.width += smallest.width;
            sum.height += smallest.height;
        }
    return sum;
}

void vxOpenGLViewGraphSeparatorNode::Accept(vxOpenGLViewGraphNodeVisitor& visitor)
{
    visitor.VisitSeparator(*this);
    for (const Child& child : m_children)
        child->Accept(visitor);
}

vxOpenGLViewGraphNode* vxOpenGLViewGraphSeparatorNode::FindNodeAt(const platform::PixelPoint& point)
{
    vxOpenGLViewGraphNode* const here = vxOpenGLViewGraphNode::FindNodeAt(point);
    if (here != nullptr)
        for (const Child& child : m_children)
            if (vxOpenGLViewGraphNode* const found = child->FindNodeAt(point))
                return found;
    // A point inside that neither child claims belongs to the bar, so the answer is the separator
    // itself.
    return here;
}

void vxOpenGLViewGraphSeparatorNode::Draw(const BarPainter& paintBar)
{
    paintBar(*this);
    for (const Child& child : m_children)
        if (!child.IsNull())
            child->Draw(paintBar);
}

void vxOpenGLViewGraphSeparatorNode::SetChild(std::size_t index, const Child& child)
{
    // Dereferencing throws for an empty pointer before anything is stored, so the old child stays.
    static_cast<void>(*child);
    m_children[index] = child;
    Layout();
}

void vxOpenGLViewGraphSeparatorNode::Layout()
{
    ViewportRectangle first = GetRectangle();
    first.*GetLength() = std::max(GetChildLength(m_ratio), 0); // the window may be smaller than the bar

    // What rounding leaves over goes to the second child, or a line of the window would never be drawn.
    ViewportRectangle second = GetRectangle();
    const std::int32_t taken = first.*GetLength() + m_width;
    second.*GetStart() += taken;
    // With 201 pixels, a bar of 4 and a ratio of 0.5, both shares come to 98, but 201 - 102 = 99
    // wins here.
    second.*GetLength() = std::max({GetChildLength(1 - m_ratio), GetRectangle().*GetLength() - taken, 0});

    if (!m_children[0].IsNull())
        m_children[0]->SetRectangle(first);
    if (!m_children[1].IsNull())
        m_children[1]->SetRectangle(second);
}

std::int32_t vxOpenGLViewGraphSeparatorNode::GetChildLength(float share) const noexcept
{
    const auto length = static_cast<float>(GetRectangle().*GetLength());
    return static_cast<std::int32_t>(length * share) - m_width / 2;
}

} // namespace mmedia
