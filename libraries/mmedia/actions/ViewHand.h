#pragma once

#include <mmedia/values/vxScreenUserInputEvent.h>
#include <mmedia/views/vxOpenGLSceneManager.h>

namespace mmedia
{

/// The user's hand on a window of views: what it does, and which view it has to do with. Points are in pixels from the
/// upper left corner of the window.
///
/// All this holds while a command runs, and only then.
class ViewHand
{
public:
    using Arena = vxOpenGLInteractiveArena;
    using Position = vxScreenUserInputEvent::Position;

    explicit ViewHand(vxOpenGLSceneManager& views) noexcept : m_views(views) {}
    ViewHand(const ViewHand&) = delete;
    ViewHand& operator=(const ViewHand&) = delete;

    /// The view with which the user works.
    [[nodiscard]] vxOpenGLSceneManager::Arena GetFocusedView() const { return m_views.GetFocusedArena(); }
    /// @throws misc::vxException "Accessing VX_NULL pointer" when there is none
    [[nodiscard]] Arena& GetView() const { return *GetFocusedView(); }
    /// Under the mouse; null when it is elsewhere.
    [[nodiscard]] Arena* GetHoveredView() const { return m_views.GetHoveredArena().Get(); }

    [[nodiscard]] vxScreenUserInputEvent& GetInput() noexcept { return m_input; }
    [[nodiscard]] bool IsDragging() const noexcept { return m_input.IsHandled(); }
    [[nodiscard]] bool IsButtonDown() const noexcept
    {
        return m_input.GetButtonState() == vxScreenUserInputEvent::ButtonState::Pressed;
    }

    /// Lets the user come back to the view.
    void RecordView() const { GetView().GetViewHistory().RecordView(); }
    /// The same, but once for each drag.
    void RecordViewOfDrag();
    void BeginDrag() noexcept { m_isViewRecorded = false; }

private:
    vxOpenGLSceneManager& m_views;
    vxScreenUserInputEvent m_input{0};
    bool m_isViewRecorded = false;
};

inline void ViewHand::RecordViewOfDrag()
{
    if (!std::exchange(m_isViewRecorded, true))
        RecordView();
}

} // namespace mmedia
