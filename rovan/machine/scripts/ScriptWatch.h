#pragma once

#include <rovan/machine/scripts/Reference.h>
#include <rovan/messages/vxIProgressHandlerBase.h>

#include <misc/core/ValueScope.h>

#include <optional>
#include <thread>

namespace rovan
{

/// Lets the user stop scripts that this thread runs while it lives: also one that never ends.
///
/// Scripts aren't slowed down for it. Some times a second another thread has the interpreter halt before the script's
/// next line, and there the progress handler is asked, on the thread that runs the script.
class ScriptWatch
{
public:
    /// @param progress null when there is nobody else to ask than before
    explicit ScriptWatch(vxIProgressHandlerBase* progress) noexcept;
    ScriptWatch(const ScriptWatch&) = delete;
    ScriptWatch& operator=(const ScriptWatch&) = delete;
    ~ScriptWatch();

    /// A lock for all that runs scripts, be it by reading one of their variables.
    class [[nodiscard]] Lock
    {
    public:
        Lock();
        ~Lock();
        Lock(const Lock&) = delete;
        Lock& operator=(const Lock&) = delete;

    private:
        python::Lock m_lock;
        std::optional<misc::ValueScope<python::Thread*>> m_watched;
    };

private:
    static int OnLine(python::Object* argument, python::Frame* frame, int event, python::Object* value);

    void Watch(const std::stop_token& stop);
    void AskUser();

    vxIProgressHandlerBase* m_progress;
    ScriptWatch* m_outer;
    std::jthread m_clock;                     ///< starts with the first script
    python::Thread* m_scriptThread = nullptr; ///< while scripts may run. Only to be used within a lock
    bool m_isStopped = false;
};

} // namespace rovan
