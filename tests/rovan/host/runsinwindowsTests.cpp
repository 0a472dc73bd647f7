/*
 * Compares the picture of an interrupted simulation with what a further rendering makes of it.
 * MakeRows gives programmes long enough to be interrupted, and GetPicture reads the pixels that
 * the host has drawn. One test has the host draw in a real window and halts it in three ways; the
 * other has no window and stops automatic rendering in mid-run. Both then render once more and
 * want the very same pixels.
 */
#include <rovan/view/vxRovanOwnContextGraphRepresentation.h>

#include <platform/GlContextScope.h>

#include <tests/rovan/verification/plugin/CuttingHost.h>
#include <tests/support/HostWindow.h>
#include <tests/support/VirtualScreen.h>

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

namespace
{

/// Rows to and fro through the stock, so that many cuts come between two pictures.
vxRovanOperationsProgramme::Operations MakeRows(int count)
{
    std::vector<tests::PostedMove> moves;
    for (int row = 0; row < count; ++row)
        for (int step = 0; step <= 400; ++step)
        {
            // Even rows run x from -50 to 50 in steps of 0.25 and odd ones back, so a row starts
            // at the x where the last one ended. With 100 rows, y goes from -30 to 29.4.
            const float x = 0.25F * static_cast<float>(row % 2 == 0 ? step : 400 - step) - 50;
            moves.push_back({{x, static_cast<float>(row) * 60 / static_cast<float>(count) - 30, tests::Deep}});
        }
    return {tests::MakeOperation({u"X", u"Y", u"Z"}, moves, tests::MakeEndMill(10))};
}

platform::Image GetPicture(vxIRovanViewService& service)
{
    // The cast to a reference throws if the service has another kind of representation.
    const auto& picture = dynamic_cast<const vxRovanOwnContextGraphRepresentation&>(*service.GetGraphRepresentation());
    const auto canvas = picture.GetFocusedArena().GetCanvas();
    // Reading pixels needs the canvas's context to be current, so the scope has to last until
    // ReadPixels returns.
    const platform::GlContextScope context(canvas->GetContext());
    return canvas->GetTarget().ReadPixels();
}

TEST(RunsInWindows, ShowWhereTheyHaltAtOnce)
{
    const tests::VirtualScreen screen;
    if (!screen.IsThere())
        GTEST_SKIP() << "needs Xvfb";
    constexpr std::int16_t width = 300;
    constexpr std::int16_t height = 200;
    const tests::HostWindow window(width, height);
    tests::Host host("mill3", tests::WithoutChecks(), window.GetNumber());
    host.facade.EnableVerification(true);
    // 100 rows of 401 moves are 40100, so both thresholds below, 20000 and 30000, come before the
    // end.
    host.facade.LoadOperations(MakeRows(100), measures::vxUnitsFactory::Metric, nullptr, nullptr);
    const auto hasReached = [&](std::uint32_t number) { return host.facade.GetCurrentMove()->GetNciNr() >= number; };
    enum class Halt
    {
        BetweenSteps,
        WithinStep, ///< where something happens, as at a collision
        AtEnd
    };
    for (const Halt halt : {Halt::BetweenSteps, Halt::WithinStep, Halt::AtEnd})
    {
        SCOPED_TRACE(static_cast<int>(halt));
        bool isWanted = halt == Halt::WithinStep;
        host.listener.react = [&](const std::string& words)
        {
            if (isWanted && words == "move" && hasReached(30'000))
            {
                // Cleared first, so that later moves don't pause the run again.
                isWanted = false;
                host.facade.PauseSimulation();
            }
        };
        host.facade.RunSimulation(false);
        // Here the pause comes from outside, after a round of messages, not from within a handler.
        while (halt == Halt::BetweenSteps && !hasReached(20'000))
            platform::HandleMessages();
        if (halt == Halt::BetweenSteps)
            host.facade.PauseSimulation();
        ASSERT_TRUE(host.HandleMessages());

        const platform::Image shown = GetPicture(host.facade.GetViewService());
        const auto isOnScreen = [&]
        {
            // Samples every tenth pixel both ways, 30 by 20 points. A pixel of 255, 128, 0 is
            // compared as 0xFF8000.
            for (std::int16_t y = 5; y < height; y = static_cast<std::int16_t>(y + 10))
                for (std::int16_t x = 5; x < width; x = static_cast<std::int16_t>(x + 10))
                {
                    const std::uint8_t* const pixel =
                        &shown.pixels[shown.GetRowLength() * std::size_t(y) + 3 * std::size_t(x)];
                    if (window.GetColor(x, y) != std::uint32_t(pixel[0] << 16 | pixel[1] << 8 | pixel[2]))
                        return false;
                }
            return true;
        };
        for (int look = 0; look < 100 && !isOnScreen(); ++look) // the screen is another process, which may be late
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        EXPECT_TRUE(isOnScreen());
        host.facade.GetViewService().RenderScene();
        EXPECT_EQ(GetPicture(host.facade.GetViewService()).pixels, shown.pixels) << "it was as good as it gets";
    }
}

/// In fast runs stocks are rough.
TEST(FastRuns, LeaveNoRoughPictureWhenTheHostWantsNoMore)
{
    tests::Host host("mill3", tests::WithoutChecks());
    host.facade.EnableVerification(true);
    host.facade.GetViewService().SetSceneSize(300, 200);
    host.facade.LoadOperations(MakeRows(400), measures::vxUnitsFactory::Metric, nullptr, nullptr);
    host.facade.RunSimulation(false);
    // With 400 rows there are 160400 moves, so the run is far from its end here; the assertion
    // below makes sure of it.
    while (host.facade.GetCurrentMove()->GetNciNr() < 20'000)
        platform::HandleMessages();
    ASSERT_EQ(host.facade.GetSimulationStatus(), vxRovanSimulationStatus::Running);
    // From here on the host wants no pictures, so the one held now has to be as fine as the one
    // rendered on demand below.
    host.facade.SetAutomaticRenderingScene(false, false, false);
    const platform::Image held = GetPicture(host.facade.GetViewService());
    host.facade.SetAutomaticRenderingScene(true, true, false);
    host.facade.GetViewService().RenderScene();
    EXPECT_EQ(GetPicture(host.facade.GetViewService()).pixels, held.pixels);
}

} // namespace
