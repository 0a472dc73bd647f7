/*
 * Derives the standard views from the current one: each is a copy that keeps the centre and the
 * ortho extents, with only the eye and the up direction replaced.
 */
#include <rovan/view/vxRovanView.h>

void vxRovanView::SetNewViewPoint(const Point& direction)
{
    const float length = GetLength(direction);
    // Dividing by the length keeps the distance: an eye 10 away and direction (0, 0, 2) give 10 /
    // 2 * 2 = 10 along z.
    if (length > 0)
        m_viewPoint = m_sceneCenter + (GetLength(m_viewPoint - m_sceneCenter) / length) * direction;
}

vxRovanView vxRovanView::LookFrom(const Point& direction, const Point& up) const
{
    vxRovanView view = *this;
    view.SetNewViewPoint(direction);
    view.SetUpDirection(up);
    return view;
}

vxRovanView vxRovanView::CreateFront() const
{
    return LookFrom({0, -1, 0}, {0, 0, 1});
}

vxRovanView vxRovanView::CreateBack() const
{
    return LookFrom({0, 1, 0}, {0, 0, 1});
}

vxRovanView vxRovanView::CreateTop() const
{
    return LookFrom({0, 0, 1}, {0, 1, 0});
}

vxRovanView vxRovanView::CreateBottom() const
{
    return LookFrom({0, 0, -1}, {0, -1, 0});
}

vxRovanView vxRovanView::CreateLeft() const
{
    return LookFrom({-1, 0, 0}, {0, 0, 1});
}

vxRovanView vxRovanView::CreateRight() const
{
    return LookFrom({1, 0, 0}, {0, 0, 1});
}

vxRovanView vxRovanView::CreateIso() const
{
    // Up is perpendicular to the direction: -1 - 1 + 2 = 0.
    return LookFrom({1, -1, 1}, {-1, 1, 2});
}
