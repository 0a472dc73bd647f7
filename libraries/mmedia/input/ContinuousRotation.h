#pragma once

#include <mmedia/views/vxOpenGLSceneManager.h>

#include <misc/threads/vxEnhancedWinTimer.h>

#include <platform/MessageWindow.h>

#include <memory>

namespace mmedia
{

/// Lets a view that its user has given a swing turn on by itself, until he presses a button.
class ContinuousRotation
{
public:
    using Arena = vxOpenGLSceneManager::Arena;
    /// Keeps whatever a step needs until it is over.
    using Hold = std::function<std::shared_ptr<const void>()>;

    explicit ContinuousRotation(Hold hold);

    /// @param arena in which the user presses
    void Stop(const Arena& arena);
    /// If the arena has a swing, and none turns yet.
    void Start(const Arena& arena);

    /// One step, if the arena has a swing. Who makes them himself replaces the timer's.
    void Step(const Arena& arena);

private:
    static constexpr std::uint32_t Period = 100;

    void Tick();

    Hold m_hold;
    platform::MessageWindow m_ticks;
    misc::vxEnhancedWinTimer m_timer;
    Arena m_arena; ///< that turns; null for none
    bool m_hasStepped = false;
};

} // namespace mmedia
