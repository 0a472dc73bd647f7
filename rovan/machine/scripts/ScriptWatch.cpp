/*
 * Stops a running script without tracing it all the time. A clock thread sets a trace function on
 * the script's thread every 200 ms, and that function takes itself off and asks the progress
 * handler. After a stop it stays on and makes each line raise KeyboardInterrupt. A thread-local
 * pointer leads to the innermost watch that has a handler.
 */
#include <rovan/machine/scripts/ScriptWatch.h>

#include <condition_variable>
#include <mutex>

namespace rovan
{

using python::GetFunctions;
using python::Object;

namespace
{

thread_local ScriptWatch* current = nullptr;

} // namespace

ScriptWatch::ScriptWatch(vxIProgressHandlerBase* progress) noexcept : m_progress(progress), m_outer(current)
{
    if (progress != nullptr)
        current = this;
}

ScriptWatch::~ScriptWatch()
{
    current = m_outer;
    if (!m_clock.joinable())
        return;
    m_clock.request_stop();
    const python::Unlock othersWork; // the clock may wait for the interpreter
    m_clock.join();
}

ScriptWatch::Lock::Lock()
{
    ScriptWatch* const watch = current;
    if (watch == nullptr)
        return;
    if (!watch->m_clock.joinable())
        watch->m_clock = std::jthread([watch](const std::stop_token& stop) { watch->Watch(stop); });
    m_watched.emplace(watch->m_scriptThread, GetFunctions().ThreadState_Get());
}

ScriptWatch::Lock::~Lock()
{
    // The trace goes first, then m_watched puts the former thread state back, and the interpreter
    // is released last, so the clock sees these changes only as a whole.
    if (m_watched)
        GetFunctions().Eval_SetTrace(nullptr, nullptr);
}

void ScriptWatch::Watch(const std::stop_token& stop)
{
    constexpr std::chrono::milliseconds Period(200);
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any nothing;
    // The predicate is always false, so a wait lasts the whole period unless a stop request ends
    // it.
    while (nothing.wait_for(lock, stop, Period, [] { return false; }), !stop.stop_requested())
    {
        const python::Lock work;
        if (m_scriptThread == nullptr)
            continue;
        // Eval_SetTrace acts on the current thread state, hence the swap to the script's and back.
        python::Thread* const own = GetFunctions().ThreadState_Swap(m_scriptThread);
        GetFunctions().Eval_SetTrace(&OnLine, nullptr);
        GetFunctions().ThreadState_Swap(own);
    }
}

/// Once the user has had enough, every further line fails, so that no script can catch that and go on.
int ScriptWatch::OnLine(Object* /*argument*/, python::Frame* /*frame*/, int /*event*/, Object* /*value*/)
{
    if (!current->m_isStopped)
        current->AskUser();
    if (!current->m_isStopped)
        return 0;
    GetFunctions().Err_SetString(*GetFunctions().KeyboardInterrupt, "Stopped by the user");
    return -1;
}

void ScriptWatch::AskUser()
{
    // Without the trace the script runs on at full speed until the clock's next turn.
    GetFunctions().Eval_SetTrace(nullptr, nullptr);
    {
        const python::Unlock othersWork;
        try
        {
            m_isStopped = m_progress->IsAborted();
        }
        catch (...) // the interpreter knows no C++ exceptions
        {
            m_isStopped = true;
        }
    }
    if (m_isStopped)
        GetFunctions().Eval_SetTrace(&OnLine, nullptr);
}

} // namespace rovan
