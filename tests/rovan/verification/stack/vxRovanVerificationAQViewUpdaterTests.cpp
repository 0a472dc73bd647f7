/*
 * Tests that a coarse stock is redrawn more finely once adaptive quality has run for a while, and
 * coarsely again after it is stopped. The stock is drawn into an off-screen target, whose depth
 * values are turned back into heights and compared with the exact shape of the cut. New frames are
 * asked for through the notifier while messages are handled, so the test counts frames and keeps
 * the messages going.
 */
#include <rovan/verification/stack/vxRovanVerifierHandle.h>

#include <cadcam/tools/revolved/vxSpherMill.h>

#include <mmedia/drawing/opengl.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>
#include <platform/GlTargetScope.h>
#include <platform/messages.h>

#include <tests/support/Meshes.h>
#include <tests/verifierutil/FunctionNotifier.h>

#include <gtest/gtest.h>

#include <chrono>
#include <cmath>
#include <functional>

namespace
{

constexpr auto Metric = measures::vxMeasurable::Units::Metric;
constexpr int Size = 200;

/// Handles messages until that holds, or for the time.
bool WaitFor(const std::function<bool()>& holds, std::chrono::milliseconds limit)
{
    // The condition is tested before the time, so it gets one more look after the last messages.
    // Waiting in steps of 20 ms keeps the loop from spinning.
    for (const auto end = std::chrono::steady_clock::now() + limit; !holds();)
    {
        if (std::chrono::steady_clock::now() > end)
            return false;
        platform::WaitForMessages(std::chrono::milliseconds(20));
        platform::HandleMessages();
    }
    return true;
}

/// A ball has been pushed into a block whose cells are hardly smaller.
TEST(VerificationAQViewUpdater, ShowsMoreWhenTheUserHasLookedForTwoSeconds)
{
    const platform::GlContext context = platform::GlContext::Create();
    const platform::GlContextScope contextScope(context);
    platform::GlTarget target;
    target.Resize({Size, Size});
    const platform::GlTargetScope targetScope(target);
    glViewport(0, 0, Size, Size);
    glOrtho(-3, 3, -3, 3, -20, 20);
    glMatrixMode(GL_MODELVIEW);
    // Brings (10, 10), where the ball goes down, to the middle of the view, which is 6 mm wide.
    glTranslated(-10, -10, 0);
    glEnable(GL_DEPTH_TEST);

    int frames = 0;
    // Declared before the verifier, whose notifier refers to it, so that it outlives the verifier.
    // It must be filled before the first notification, as calling an empty function throws.
    std::function<void()> draw;
    vxRovanVerifierHandle verifier(misc::MakeAutoPointer<tests::FunctionNotifier>([&] { draw(); }));
    draw = [&]
    {
        ++frames;
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        verifier->Draw();
    };
    const auto measureError = [&]
    {
        std::vector<float> depths(std::size_t{Size} * Size);
        glReadPixels(0, 0, Size, Size, GL_DEPTH_COMPONENT, GL_FLOAT, depths.data());
        // Depth 0 lies at z = 20 and depth 1 at z = -20, hence 20 - 40 * depth; the uncut top at
        // 10 has depth 0.25.
        const auto getHeight = [&](int column, int row)
        { return 20 - 40 * depths[static_cast<std::size_t>(row * Size + column)]; };
        const double nearer = getHeight(0, 0) - 10; // stocks are drawn nearer than they are
        double sum = 0;
        for (int row = 0; row < Size; ++row)
            for (int column = 0; column < Size; ++column)
            {
                const double away = 6.0 / Size * std::hypot(column + 0.5 - Size / 2, row + 0.5 - Size / 2);
                // The ball has radius 1.5 and its tip stops at z = 8, so its centre is at 9.5. In
                // the middle this gives 9.5 - 1.5 = 8, and outside the radius the top stays at 10.
                const double height = away < 1.5 ? 9.5 - std::sqrt(1.5 * 1.5 - away * away) : 10;
                sum += std::abs(getHeight(column, row) - nearer - std::min(height, 10.0));
            }
        return sum / Size / Size;
    };

    verifier->SetPrecision(1);
    verifier->SetStockModel(tests::Block({20, 20, 10}), 0.01F);
    verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxSpherMill>(
                             cadcam::MillBody{.diameter = 3,
                                              .fluteLength = 10,
                                              .shoulderLength = 15,
                                              .holder = cadcam::vxHolderDefinition(8, 10, Metric),
                                              .arbor = cadcam::vxArborDefinition(Metric),
                                              .units = Metric}),
                         1}});
    verifier->Cut({10, 10, 15}, {10, 10, 8});
    verifier->ExecuteCuts();

    draw();
    const double before = measureError();
    EXPECT_FALSE(WaitFor([&] { return frames > 1; }, std::chrono::milliseconds(100))) << "nobody has asked for it";
    verifier->StartAdaptiveQuality(0, nullptr);
    EXPECT_FALSE(WaitFor([&] { return frames > 1; }, std::chrono::milliseconds(1500)));
    // One frame was drawn by hand, and two more must come from the verifier.
    EXPECT_TRUE(WaitFor([&] { return frames == 3; }, std::chrono::seconds(10)));
    EXPECT_LT(measureError(), before / 2);

    verifier->StopAdaptiveQuality();
    draw();
    EXPECT_NEAR(measureError(), before, before / 4);
}

}
