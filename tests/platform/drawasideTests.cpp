#include <platform/drawaside.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>
#include <platform/GlTargetScope.h>

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>

namespace
{

TEST(DrawAside, HasTheContextForItself)
{
    const platform::GlContext context = platform::GlContext::Create();
    const platform::GlContext other = platform::GlContext::Create();
    std::unique_ptr<platform::GlTarget> target;
    {
        const platform::GlContextScope scope(context);
        target = std::make_unique<platform::GlTarget>();
        target->Resize({4, 4});
    }
    std::atomic<int> doneCount = 0;
    const auto draw = [&](float red)
    {
        return [&, red]
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(20)); // whoever doesn't wait comes too early
            const platform::GlTargetScope scope(*target);
            glClearColor(red, 0, 0, 1);
            glClear(GL_COLOR_BUFFER_BIT);
            ++doneCount;
        };
    };
    platform::DrawAside(context, draw(0.2F));
    platform::DrawAside(context, draw(1));
    EXPECT_EQ(doneCount, 1) << "one at a time";
    {
        const platform::GlContextScope scope(other); // it could change what is being drawn
        EXPECT_EQ(doneCount, 2);
    }
    EXPECT_FALSE(platform::IsDrawingAside());
    const platform::GlContextScope scope(context);
    EXPECT_EQ(target->ReadPixels().pixels.front(), 255);
    target.reset();
}

/// What was to be drawn then goes, and may have to delete what it has kept.
TEST(DrawAside, EndsWhenTheSystemRefusesTheContext)
{
    const platform::GlContext context = platform::GlContext::Create();
    const platform::GlContext other = platform::GlContext::Create();
    std::atomic<bool> isGone = false;
    const auto leave = [&](const int*)
    {
        const platform::GlContextScope scope(other);
        isGone = true;
    };
    const platform::GlContextScope scope(context); // which another thread can't have then
    platform::DrawAside(context, [kept = std::shared_ptr<const int>(nullptr, leave)] { FAIL() << "it was drawn"; });
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (platform::IsDrawingAside() && std::chrono::steady_clock::now() < end)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_TRUE(isGone);
    EXPECT_FALSE(platform::IsDrawingAside());
}

} // namespace
