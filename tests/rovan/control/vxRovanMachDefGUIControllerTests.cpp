/*
 * Runs a controller's message loop with a real timer and a simulation that only counts. The timer
 * posts to the controller's window, handling messages brings the tick to the controller, and that
 * calls Tick on the simulation it was given. Hooks run inside a tick to pump messages again, stop
 * the timer or destroy the window.
 */
#include <rovan/control/DrivenSimulation.h>
#include <rovan/control/vxRovanMachDefGUIController.h>

#include <misc/core/vxException.h>
#include <misc/threads/vxEnhancedWinTimer.h>

#include <platform/InputSource.h>
#include <platform/messages.h>

#include <gtest/gtest.h>

#include <functional>

#include <sys/eventfd.h>
#include <unistd.h>

namespace
{

using Point = cadcam::vxTPoint3d<float>;

struct Simulation final : DrivenSimulation
{
    void Tick() override
    {
        ++ticks;
        if (atTick)
            atTick();
    }
    [[nodiscard]] Point GetToolPosition() const override { return tip; }
    [[nodiscard]] Point GetToolAxisDirection() const override { return direction; }
    void MoveToolTo(const Point& newTip, const Point& newDirection) override
    {
        tip = newTip;
        direction = newDirection;
    }

    int ticks = 0;
    std::function<void()> atTick;
    Point tip;
    Point direction;
};

/// A user who has pressed a key that nobody has looked at yet.
/// Can be waited for, whatever the test's own input and output are.
struct Channel
{
    // Nothing is ever written to this counter, so it can be polled but never becomes readable.
    const int descriptor = ::eventfd(0, EFD_CLOEXEC);
    ~Channel() { ::close(descriptor); }
};

// Channel comes first among the bases because the descriptor must be open before InputSource gets
// it, and must be closed only after InputSource is gone.
struct WaitingUser final : private Channel, public platform::InputSource
{
    WaitingUser() : InputSource(descriptor) {}
    [[nodiscard]] bool HasInput(std::uint32_t kinds) override { return (kinds & platform::InputKeysAndButtons) != 0; }
    void HandleInput() override {}
};

struct TicksTest : testing::Test
{
    // The window must exist before its handle can go to the timer.
    TicksTest()
    {
        controller.CreateControlView();
        controller.SetSimulation(&simulation);
        timer.SetWindow(controller.GetControlWindowHandle());
        timer.Resume();
    }

    /// More than enough for all that is on its way.
    int CountTicks()
    {
        simulation.ticks = 0;
        for (int count = 0; count < 5; ++count)
            platform::HandleMessages();
        return simulation.ticks;
    }

    // Declared first and so destroyed last: the controller holds a pointer to it.
    Simulation simulation;
    rovanGuiController::vxRovanMachDefGUIController controller;
    misc::vxEnhancedWinTimer timer{{}, 0};
};

TEST_F(TicksTest, DriveTheSimulationOneByOne)
{
    EXPECT_EQ(CountTicks(), 5);
    simulation.atTick = [] { platform::HandleMessages(); }; // as a progress window does
    // Still one tick for each of the five outer calls; the messages handled inside a tick bring no
    // further one.
    EXPECT_EQ(CountTicks(), 5);
    controller.SetSimulation(nullptr);
    EXPECT_EQ(CountTicks(), 0);
}

TEST_F(TicksTest, EndWithTheTimerOrTheWindow)
{
    simulation.atTick = [this] { timer.Suspend(); };
    // The first tick suspends the timer, so the other four calls find nothing.
    EXPECT_EQ(CountTicks(), 1);
    timer.Resume();
    // The window goes away while its own message is being handled, and the controller has to
    // survive the return from Tick.
    simulation.atTick = [this] { controller.DestroyControlView(); };
    EXPECT_EQ(CountTicks(), 1);
    EXPECT_EQ(controller.GetControlWindowHandle(), platform::WindowHandle());
    EXPECT_EQ(CountTicks(), 0);
}

TEST_F(TicksTest, GiveWayToTheUser)
{
    {
        const WaitingUser user;
        EXPECT_EQ(CountTicks(), 0);
    }
    // The timer was never stopped, so ticks resume once the input is gone.
    EXPECT_EQ(CountTicks(), 5);
}

TEST(vxRovanMachDefGUIController, MovesTheTool)
{
    rovanGuiController::vxRovanMachDefGUIController controller;
    EXPECT_THROW((void)controller.GetToolPosition(), misc::vxException);
    Simulation simulation;
    controller.SetSimulation(&simulation);
    controller.RepositionTool({1, 2, 3}, {0, 0, 1});
    EXPECT_EQ(controller.GetToolPosition(), (Point{1, 2, 3}));
    EXPECT_EQ(controller.GetToolDirection(), (Point{0, 0, 1}));
}

} // namespace
