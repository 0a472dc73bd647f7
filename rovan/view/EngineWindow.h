#pragma once

#include <mmedia/input/duZAPluginInteractor.h>

namespace rovan
{

/// A window beside that of the host, for the machine as the simulation engine has it. The user moves and turns the view
/// there, and may close it. It is on the screen as long as this object lives.
class EngineWindow
{
public:
    using Arena = mmedia::vxOpenGLSceneManager::Arena;
    using Hold = mmedia::ContinuousRotation::Hold;

    /// @param arena made for a window of its own, which nobody else uses
    /// @param close is called when the user closes the window, and may end this object
    EngineWindow(const Arena& arena, const mmedia::duZAPluginInteractor::KeyMapping& keys, const Hold& hold,
                 std::function<void()> close);
    ~EngineWindow();
    EngineWindow(const EngineWindow&) = delete;
    EngineWindow& operator=(const EngineWindow&) = delete;

    [[nodiscard]] mmedia::vxOpenGLInteractiveArena& GetArena() const { return *m_arena; }
    void Draw();

private:
    void Handle(const platform::WindowEvent& event);

    Arena m_arena;
    mmedia::vxOpenGLSceneManager m_views;
    mmedia::duZAPluginInteractor m_interactor;
    std::function<void()> m_close;
};

} // namespace rovan
