#include <platform/drawaside.h>

#include <platform/GlContextScope.h>
#include <platform/helperthreads.h>
#include <platform/lasting.h>
#include <platform/thread.h>

#include <exception>
#include <mutex>
#include <utility>

namespace platform
{
namespace
{

thread_local bool isDrawingHere = false;

struct SideDrawing
{
    std::mutex mutex;
    SideWork work;
};

/// What the drawing has kept goes with it, as long as the context is there.
void Draw(const GlContext& context, std::function<void()> draw) noexcept
{
    isDrawingHere = true;
    try
    {
        const LowPriorityScope priority;
        const GlContextScope scope(context);
        std::exchange(draw, nullptr)();
    }
    catch (const std::exception&)
    {
        // The system refuses the context. What it was to show stays as it is.
        draw = nullptr; // here, where what it has kept may still take another one
    }
    isDrawingHere = false;
}

/// When the process ends, OpenGL may go before the helper threads do.
struct EndOfProcess
{
    EndOfProcess() = default;
    ~EndOfProcess() { AwaitDrawingAside(); }
    EndOfProcess(const EndOfProcess&) = delete;
    EndOfProcess& operator=(const EndOfProcess&) = delete;
};

} // namespace

void DrawAside(const GlContext& context, std::function<void()> draw)
{
    static const EndOfProcess endOfProcess;
    auto& aside = GetLasting<SideDrawing>();
    const std::lock_guard lock(aside.mutex);
    aside.work.Start([context, draw = std::move(draw)]() mutable { Draw(context, std::move(draw)); });
}

bool IsDrawingAside() noexcept
{
    auto& aside = GetLasting<SideDrawing>();
    const std::lock_guard lock(aside.mutex);
    return aside.work.IsUnderWay();
}

void AwaitDrawingAside() noexcept
{
    if (isDrawingHere)
        return;
    auto& aside = GetLasting<SideDrawing>();
    const std::lock_guard lock(aside.mutex);
    aside.work.Wait();
}

} // namespace platform
