/*
 * Sends records of eight integers through a test service and checks the events that SpaceMouse
 * gives to its handler during HandleMessages.
 */
#include <platform/SpaceMouse.h>

#include <platform/messages.h>

#include <tests/support/SpaceMouseService.h>

#include <gtest/gtest.h>

#include <vector>

namespace
{

using namespace platform;
using namespace std::chrono_literals;
using Kind = SpaceMouseEvent::Kind;

TEST(SpaceMouse, TellsWhatItsServiceHears)
{
    tests::SpaceMouseService service;
    std::vector<SpaceMouseEvent> events;
    const auto mouse = SpaceMouse::Open([&](const SpaceMouseEvent& event) { events.push_back(event); });
    ASSERT_TRUE(mouse);

    // Two motions that wait together become one event with their sums: 1 + 10 = 11 up to 6 + 60 =
    // 66.
    service.Send({0, 1, 2, 3, 4, 5, 6, 16, 0, 10, 20, 30, 40, 50, 60, 16});
    service.Send({0, 0, 0, 0, 0, 0, 0, 16, 1, 2, 0, 0, 0, 0, 0, 0});
    // The record of kind 77 is skipped. The next one has only two of its eight numbers; it is kept
    // until the other six arrive.
    service.Send({77, 0, 0, 0, 0, 0, 0, 0, 2, 2});
    EXPECT_TRUE(IsInputWaiting(InputMouseMovement));
    HandleMessages();
    EXPECT_EQ(events,
              (std::vector<SpaceMouseEvent>{{.kind = Kind::Motion, .push = {11, 22, 33}, .turn = {44, 55, 66}},
                                            {.kind = Kind::Rest},
                                            {.kind = Kind::Press, .button = 3}}));
    service.Send({0, 0, 0, 0, 0, 0});
    HandleMessages();
    EXPECT_EQ(events.back(), (SpaceMouseEvent{.kind = Kind::Release, .button = 3}));

    service.Stop();
    HandleMessages();
    EXPECT_FALSE(WaitForMessages(0ms));
    EXPECT_EQ(events.size(), 4U);
}

TEST(SpaceMouse, MayGoWhileItsHandlerRuns)
{
    tests::SpaceMouseService service;
    int calls = 0;
    std::unique_ptr<SpaceMouse> mouse;
    mouse = SpaceMouse::Open(
        [&](const SpaceMouseEvent&)
        {
            ++calls;
            mouse.reset();
        });
    // Two records wait, but the handler destroys the mouse at the first, so the second must not
    // reach it.
    service.Send({1, 0, 0, 0, 0, 0, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0});
    HandleMessages();
    EXPECT_EQ(calls, 1);
    service.Stop();
    EXPECT_FALSE(SpaceMouse::Open([](const SpaceMouseEvent&) {})) << "nobody listens";
}

} // namespace
