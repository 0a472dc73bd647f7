#pragma once

#include <rovan/machine/scripts/Reference.h>
#include <rovan/messages/vxIProgressHandlerBase.h>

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
    /// @param progress null when there is nobody to ask
    explicit ScriptWatch(vxIProgressHandlerBase* progress) noexcept;
    ScriptWatch(const ScriptWatch&) = delete;
    ScriptWatch& operator=(const ScriptWatch&) = delete;
    ~ScriptWatch();

    /// Calls a function of a script, within a lock. The result is null, and an error pending, when that fails.
    [[nodiscard]] static python::Object* Call(python::Object* function, python::Object* arguments);

private:
    static int OnLine(python::Object* argument, python::Frame* frame, int event, python::Object* value);

    [[nodiscard]] python::Object* CallWatched(python::Object* function, python::Object* arguments);
    void Watch(const std::stop_token& stop);
    void AskUser();

    vxIProgressHandlerBase* m_progress;
    ScriptWatch* m_outer;
    std::jthread m_clock;                     ///< starts with the first script
    python::Thread* m_scriptThread = nullptr; ///< while a script runs. Only to be used within a lock
    bool m_isStopped = false;
};

} // namespace rovan
