/*
 * Checks which views of a camera the history keeps, in which order it gives them back and how a
 * single view is saved aside. The camera's right bound serves as the mark of a view, and the tests
 * set the clock themselves, so pauses take no time.
 */
#include <mmedia/values/vxViewHistory.h>

#include <gtest/gtest.h>

namespace
{

// Read by the history through the fixture's clock. It runs on from test to test and doesn't go
// back.
std::time_t now = 0;

struct vxViewHistoryTest : testing::Test
{
    /// The user has moved the view so that this much of the scene is seen.
    void Show(float width) { camera.SetOrtho(-width, width, -1, 1, -1, 1); }
    void Record(float width, std::time_t pause)
    {
        now += pause;
        Show(width);
        history.RecordView();
    }

    mmedia::vxOpenGLCamera camera;
    mmedia::vxViewHistory history{camera, [] { return now; }};
};

TEST_F(vxViewHistoryTest, KeepsTheViewBeforeEachBurstOfChanges)
{
    // A pause of 1 continues a burst, one of 2 begins the next. Of the burst 1, 2, 3 just the
    // first view stays, so the history ends up with 1, 4 and 5. An unchanged view isn't added,
    // however long the pause.
    const struct
    {
        const char* name;
        float width;
        std::time_t pause;
        std::uint32_t count;
    } records[] = {
        {"the first, at once", 1, 0, 1},
        {"shortly after", 2, 1, 1},
        {"still in the burst", 3, 1, 1},
        {"after a pause", 4, 2, 2},
        {"nothing has changed since", 4, 10, 2},
        {"changed again", 5, 10, 3},
    };
    for (const auto& record : records)
    {
        Record(record.width, record.pause);
        EXPECT_EQ(history.GetCount(), record.count) << record.name;
    }

    // Counted back from the newest: 0 is 5, 1 is 4 and 2 is 1. Numbers outside the history change
    // nothing.
    history.LoadView(2);
    EXPECT_EQ(camera.GetOrthoRight(), 1);
    history.LoadView(3);
    history.LoadView(-1);
    EXPECT_EQ(camera.GetOrthoRight(), 1);
    // Each step back takes the newest view off the history. The fourth finds it empty and leaves
    // the camera at 1.
    for (const float width : {5.0f, 4.0f, 1.0f, 1.0f})
    {
        history.PreviousView();
        EXPECT_EQ(camera.GetOrthoRight(), width);
    }
    EXPECT_EQ(history.GetCount(), 0);
}

TEST_F(vxViewHistoryTest, ForgetsTheOldest)
{
    // The 21st view pushes out the first, so the oldest, number 19, is 2.
    for (int view = 1; view <= 21; ++view)
        Record(static_cast<float>(view), 5);
    EXPECT_EQ(history.GetCount(), 20);
    history.LoadView(19);
    EXPECT_EQ(camera.GetOrthoRight(), 2);
}

TEST_F(vxViewHistoryTest, RestoresASavedViewOnce)
{
    Show(1);
    // Nothing has been saved yet, which must do no harm.
    history.RestoreSavedView();
    history.SaveView();
    Show(2);
    history.RestoreSavedView();
    EXPECT_EQ(camera.GetOrthoRight(), 1);
    Show(3);
    // The saved view was used up above, so the camera stays at 3.
    history.RestoreSavedView();
    EXPECT_EQ(camera.GetOrthoRight(), 3);
}

} // namespace
