#include <rovan/control/vxRovanAutomaticRenderingGuard.h>

#include <tests/support/Exceptions.h>

#include <utility>

namespace
{

/// Shows what has changed when it draws again, unless that is to wait for longer.
struct Picture final : RenderedSimulation
{
    bool SetAutomaticRendering(bool isOn, bool keepsWaiting, bool isForced) override
    {
        const bool before = std::exchange(isAutomatic, isOn);
        // Going from off to off draws nothing, which is why the end of an inner guard leaves the
        // count at 0.
        if (before != isOn && (isForced || (isOn && !keepsWaiting)))
            Show();
        return before;
    }

    void Show()
    {
        // Counted before the throw, so that a failed attempt to draw is visible too.
        ++shown;
        if (isBroken)
            throw misc::vxException(7, u"no screen");
    }

    bool isAutomatic = true;
    bool isBroken = false;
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

TEST(vxRovanAutomaticRenderingGuard, LetsNothingEscape)
{
    Picture picture;
    picture.isBroken = true;
    {
        const vxRovanAutomaticRenderingGuard guard(picture, false);
    }
    EXPECT_EQ(picture.shown, 1);
    const auto fail = [&]
    {
        const vxRovanAutomaticRenderingGuard guard(picture, false);
        throw misc::vxException(8, u"no machine");
    };
    EXPECT_THAT(fail, tests::Raises(8));
    EXPECT_TRUE(picture.isAutomatic);
    // Still 1: with an exception on its way out, the switch goes back on without another attempt
    // to draw.
    EXPECT_EQ(picture.shown, 1);
}

} // namespace
