#include <rovan/notify/vxRovanNotificationDispatcher.h>

#include <benchmark/benchmark.h>

#include <boost/signals2/signal.hpp>

/// Each move of a simulation is told to three handlers: the controller's, the verification's and the host's. Beside it
/// the same through a signal of Boost, and the bare calls, which are the least that it can take.

namespace
{

struct Counter final : vxRovanPluginNotificationHandler
{
    void OnChangedToolPathPosition() override { benchmark::DoNotOptimize(++count); }

    int count = 0;
};

using Handler = vxRovanNotificationDispatcher::Handler;

std::vector<Handler> MakeHandlers()
{
    std::vector<Handler> handlers;
    for (int count = 0; count < 3; ++count)
        handlers.push_back(misc::MakeAutoPointer<Counter>());
    return handlers;
}

void Dispatcher(benchmark::State& state)
{
    vxRovanNotificationDispatcher dispatcher;
    for (const Handler& handler : MakeHandlers())
        dispatcher.AddHandler(handler);
    for (auto _ : state)
        dispatcher.NotifyChangedToolPathPosition();
}
BENCHMARK(Dispatcher);

void BoostSignal(benchmark::State& state)
{
    boost::signals2::signal<void()> signal;
    for (const Handler& handler : MakeHandlers())
        signal.connect([handler] { handler->OnChangedToolPathPosition(); });
    for (auto _ : state)
        signal();
}
BENCHMARK(BoostSignal);

void BareCalls(benchmark::State& state)
{
    const std::vector<Handler> handlers = MakeHandlers();
    for (auto _ : state)
        for (const Handler& handler : handlers)
            handler->OnChangedToolPathPosition();
}
BENCHMARK(BareCalls);

} // namespace
