/*
 * Checks that an enabled scope sets the thread priority to -1 and that its end restores the
 * earlier one.
 */
#include <misc/threads/vxScopedLowThreadPriority.h>

#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

namespace
{

using namespace misc;

TEST(vxScopedLowThreadPriority, LowersAndRestores)
{
    const struct
    {
        int before;
        bool enable;
        // A thread already at -1 is not lowered further.
        int inside;
    } cases[] = {{0, true, -1}, {0, false, 0}, {-1, true, -1}, {-1, false, -1}};
    for (const auto& [before, enable, inside] : cases)
    {
        SetCurrentThreadPriority(before);
        {
            const vxScopedLowThreadPriority scope(enable);
            EXPECT_EQ(GetCurrentThreadPriority(), inside);
        }
        EXPECT_EQ(GetCurrentThreadPriority(), before);
    }
    SetCurrentThreadPriority(0);
    // Back at 0 first, so that this is an attempt to go higher, which raises an exception.
    EXPECT_THAT([] { SetCurrentThreadPriority(1); }, tests::Raises(0));
}

} // namespace
