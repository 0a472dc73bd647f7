/*
 * Follows the mouse over the view cubes and tells a click from a drag. Moves without a button keep
 * one part highlighted, and m_highlighted remembers the view to clear later. A press on a cube
 * stores its view in m_grabbed, and the release lets go of it and turns the view only if the mouse
 * stayed in place.
 */
#include <mmedia/input/vxViewCubeInputHandler.h>

#include <utility>

namespace mmedia
{

namespace
{

/// The cube counts from below.
std::int32_t GetRow(const vxOpenGLInteractiveArena& arena, const platform::PixelPoint& point)
{
    // In a window 600 high, a point 50 from the top is in row 550.
    return arena.GetWindowSize().height - point.y;
}

std::optional<vxViewCube::Part> FindPart(const vxOpenGLSceneManager::Arena& arena, const platform::PixelPoint& point)
{
    const bool isShown = arena && arena->IsShowCompass() && arena->IsShowCube();
    return isShown ? arena->GetViewCube().FindPart(point.x, GetRow(*arena, point)) : std::nullopt;
}

} // namespace

void vxViewCubeInputHandler::Highlight(const Arena& arena, const std::optional<vxViewCube::Part>& part)
{
    // Draws only when the part changes, not on every move.
    if (!arena || arena->GetViewCube().GetHighlighted() == part)
        return;
    arena->GetViewCube().Highlight(part);
    arena->Draw(true);
}

void vxViewCubeInputHandler::OnMouseMove(const Arena& arena, const Point& point, bool isButtonDown)
{
    // Once set, this lasts until the next press, so a drag that comes back to its start is no
    // click.
    m_hasMoved = m_hasMoved || point != m_pressed;
    if (isButtonDown)
        return;
    // The mouse went to another view or to none, so the part in the old one is cleared first.
    if (m_highlighted != arena)
        Highlight(m_highlighted, {});
    Highlight(arena, FindPart(arena, point));
    m_highlighted = arena;
}

void vxViewCubeInputHandler::OnLButtonDown(const Arena& arena, const Point& point)
{
    Highlight(m_highlighted, {});
    m_pressed = point;
    m_hasMoved = false;
    if (!FindPart(arena, point))
        return;
    m_grabbed = arena;
    arena->GetViewCube().SetGrabbed(true);
    arena->ResetRotationCenterToScene();
}

void vxViewCubeInputHandler::OnLButtonUp(const Point& point)
{
    // The grab ends here whatever follows. A null arena means that the press missed the cubes.
    const Arena arena = std::exchange(m_grabbed, nullptr);
    if (!arena)
        return;
    arena->GetViewCube().SetGrabbed(false);
    const std::optional<vxViewCube::View> view =
        m_hasMoved ? std::nullopt : arena->GetViewCube().Click(point.x, GetRow(*arena, point));
    if (!view)
        return;
    // Recorded before the view turns, so that the history holds the direction it had until now.
    if (view->isRemembered)
        arena->GetViewHistory().RecordView();
    arena->LookAlongDirection(view->direction, view->up, true);
}

} // namespace mmedia
