#include <rovan/control/vxRovanAutomaticRenderingGuard.h>

#include <gtest/gtest.h>

#include <utility>

namespace
{

/// Shows what has changed when it draws again, unless that is to wait for longer.
struct Picture final : RenderedSimulation
{
    bool SetAutomaticRendering(bool isOn, bool keepsWaiting, bool isForced) override
    {
        const bool before = std::exchange(isAutomatic, isOn);
        if (before != isOn && (isForced || (isOn && !keepsWaiting)))
            ++shown;
        return before;
    }

    bool isAutomatic = true;
    int shown = 0;
};

TEST(vxRovanAutomaticRenderingGuard, ShowsChangesWhenTheOutermostEnds)
{
    Picture picture;
    {
        const vxRovanAutomaticRenderingGuard outer(picture, false);
        {
            const vxRovanAutomaticRenderingGuard inner(picture, false);
            EXPECT_FALSE(picture.isAutomatic);
        }
        EXPECT_FALSE(picture.isAutomatic);
        EXPECT_EQ(picture.shown, 0);
    }
    EXPECT_TRUE(picture.isAutomatic);
    EXPECT_EQ(picture.shown, 1);
    {
        const vxRovanAutomaticRenderingGuard guard(picture, true);
    }
    EXPECT_TRUE(picture.isAutomatic);
    EXPECT_EQ(picture.shown, 1);
}

} // namespace
