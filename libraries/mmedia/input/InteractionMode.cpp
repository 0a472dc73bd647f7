/*
 * Carries out what the mouse does while a mode is armed: turning the view about a chosen point,
 * one command for each click, or zooming to a rectangle. Arm and Cancel switch the cursor and the
 * flag, and Cancel then calls End, in which a mode gives back what it did to its view. The two
 * modes that hold a view take it at their first press, so a null m_view means that moves and
 * releases have nothing to work on yet.
 */
#include <mmedia/input/InteractionMode.h>

#include <algorithm>

namespace mmedia
{

namespace
{

using Position = ViewHand::Position;

/// Two points that are nearer to each other, in inches, were meant to be one.
constexpr double SmallestDiagonal = 5.0 / 24;

vxOpenGLInteractiveArena::WindowPoint ToWindowPoint(const Position& position)
{
    return {static_cast<float>(position.x), static_cast<float>(position.y)};
}

// Positions count down from the top of the window, the viewport up from its bottom. In a window
// 600 high, a viewport with y 100 and height 300 ends at 600 - 100 = 500, so y is kept within 200
// to 500.
Position LimitToView(const Position& position, const vxOpenGLInteractiveArena& view)
{
    const auto [x, y, width, height] = view.GetViewport();
    const std::int32_t bottom = view.GetWindowSize().height - y;
    return {std::clamp(position.x, x, x + width), std::clamp(position.y, bottom - height, bottom)};
}

} // namespace

void InteractionMode::Arm()
{
    m_window.SetCursor(platform::CursorShape::Cross);
    m_isArmed = true;
}

void InteractionMode::Cancel()
{
    if (!std::exchange(m_isArmed, false))
        return;
    m_window.SetCursor(platform::CursorShape::Arrow);
    End();
    if (const View view = GetHand().GetFocusedView())
        view->HideCenterMarkerAndDraw();
}

// Turning about a point

bool PickPointRotationMode::OnPress()
{
    if (m_view)
    {
        // The second click ends the turning. Cancel unpins the centre through End, and false lets
        // the same press go on to its ordinary binding.
        Cancel();
        return false;
    }
    m_view = GetHand().GetFocusedView();
    m_view->SetRotationCenterPinned(true);
    m_turn->Execute();
    return true;
}

void PickPointRotationMode::OnMove()
{
    if (m_view)
        m_turn->Execute();
}

void PickPointRotationMode::End()
{
    if (const View view = std::exchange(m_view, nullptr))
        view->SetRotationCenterPinned(false);
}

// Clicks

bool ClickMode::OnPress()
{
    m_command->Execute();
    return true;
}

// The zoom window

bool ZoomWindowMode::OnPress()
{
    if (m_view)
        return true;
    m_view = GetHand().GetFocusedView();
    // Both corners start as one point, so a release without a move has size 0 and the mode waits
    // for a second click.
    m_corner = m_opposite = GetHand().GetInput().GetCurrentPosition();
    return true;
}

void ZoomWindowMode::OnMove()
{
    if (!m_view)
        return;
    m_opposite = LimitToView(GetHand().GetInput().GetCurrentPosition(), *m_view);
    m_view->ShowZoomWindowRectangle(ToWindowPoint(m_corner), ToWindowPoint(m_opposite));
}

void ZoomWindowMode::OnRelease()
{
    if (!m_view)
        return;
    const auto smallest = static_cast<std::int32_t>(SmallestDiagonal * m_view->GetPixelsPerInch());
    const Position size{m_opposite.x - m_corner.x, m_opposite.y - m_corner.y};
    // Squares save a root. At 96 pixels per inch the limit is 20, so 12 across and 16 down, 144 +
    // 256 = 400, still counts as one point.
    if (size.x * size.x + size.y * size.y <= smallest * smallest)
        return; // the next click is the other corner
    // Cancel clears m_view through End, so the view is kept here. The corners survive it.
    const View view = m_view;
    Cancel();
    view->GetViewHistory().RecordView();
    view->ZoomToScreenRectangle(ToWindowPoint(m_corner), ToWindowPoint(m_opposite));
}

void ZoomWindowMode::End()
{
    if (const View view = std::exchange(m_view, nullptr))
        view->HideZoomWindowRectangle();
}

} // namespace mmedia
