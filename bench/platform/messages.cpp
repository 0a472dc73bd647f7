// What it costs to have work done on another thread, or on this one by a timer. The simulation pays for a tick with
// each step, so it is held against the least that two threads need to hand work over.

#include <platform/messages.h>
#include <platform/WindowTimer.h>

#include <benchmark/benchmark.h>

#include <condition_variable>
#include <future>
#include <mutex>
#include <thread>

namespace
{

using namespace platform;

std::int64_t Answer(const Message& message)
{
    return message.number;
}

void Tick(benchmark::State& state)
{
    const MessageWindow window(Answer);
    // The timer fires on the window of this same thread, so each round below is one wait and one
    // handling with no second thread.
    WindowTimer timer(window.GetHandle(), {20024}, std::chrono::milliseconds(0), WindowTimer::Overlap::None);
    timer.Start();
    for (auto _ : state)
    {
        WaitForMessages();
        HandleMessages();
    }
}
BENCHMARK(Tick);

void SendToOtherThread(benchmark::State& state)
{
    // The window is made on the thread that handles its messages. The promise brings its handle
    // out, and get() blocks until then, so nothing is sent before the window exists.
    std::promise<WindowHandle> made;
    std::atomic<bool> ended = false;
    std::thread owner(
        [&]
        {
            const MessageWindow window(Answer);
            made.set_value(window.GetHandle());
            while (!ended)
            {
                WaitForMessages();
                HandleMessages();
            }
        });
    const WindowHandle window = made.get_future().get();
    for (auto _ : state)
        benchmark::DoNotOptimize(window.Send({20024}));
    // The flag goes first. The owner looks at it only after a wait, so a message handled before
    // the flag was set could send it back to sleep, and join() would hang.
    ended = true;
    window.Post({});
    owner.join();
}
BENCHMARK(SendToOtherThread)->UseRealTime();

void ConditionVariableRoundTrip(benchmark::State& state)
{
    std::mutex mutex;
    std::condition_variable changed;
    enum
    {
        Idle,
        Asked,
        Ended
    } work = Idle;
    std::thread worker(
        [&]
        {
            std::unique_lock lock(mutex);
            for (;;)
            {
                // The condition also covers a request made before the worker first waits, whose
                // notification nobody heard.
                changed.wait(lock, [&] { return work != Idle; });
                if (work == Ended)
                    return;
                work = Idle;
                changed.notify_one();
            }
        });
    // Returns with the mutex still held, so the worker cannot answer before the caller waits.
    const auto ask = [&](auto what)
    {
        std::unique_lock lock(mutex);
        work = what;
        changed.notify_one();
        return lock;
    };
    for (auto _ : state)
    {
        auto lock = ask(Asked);
        changed.wait(lock, [&] { return work == Idle; });
    }
    // The worker needs the mutex to wake up and see Ended.
    ask(Ended).unlock();
    worker.join();
}
BENCHMARK(ConditionVariableRoundTrip)->UseRealTime();

} // namespace
