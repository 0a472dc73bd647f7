#pragma once

#include <rovan/host/vxRovanFacade.h>

#include <platform/ViewWindow.h>

/// A job in a window of its own. Whoever watches it may run and stop it, and look at it from all sides.
class Presentation
{
public:
    /// @param path of its parameters
    /// @throws misc::vxException when there is no screen, or the presentation is damaged
    explicit Presentation(const misc::vxstring& path);

    /// Returns when its window is closed.
    void Show();

private:
    void SetPace();
    void Handle(const platform::WindowEvent& event);
    void HandleKey(std::uint32_t key);
    void ChangeSpeed(int steps);
    void SwitchRun();
    void Restart();
    void Step(bool isForward);
    void SwitchStock();

    std::unique_ptr<platform::ViewWindow> m_window;
    vxRovanFacade* m_simulation = nullptr;
    short m_speed = 0;
    bool m_isClosed = false;
};
