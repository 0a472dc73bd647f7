/*
 * Checks that one thread can lock a vxMutex repeatedly, that Unlock tells whether the caller held
 * it, and what follows when the owner destroys it or ends without unlocking.
 */
#include <misc/threads/vxMutex.h>

#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

#include <array>
#include <cstddef>
#include <memory>
#include <mutex>
#include <thread>

namespace
{

TEST(vxMutex, IsHeldByOneThreadAsOftenAsItLocks)
{
    misc::vxMutex mutex;
    int value = 0;
    const auto count = [&]
    {
        for (int round = 0; round < 10000; ++round)
        {
            mutex.Lock();
            {
                // The guard gives back only its own lock, so the value stays guarded until the
                // Unlock below.
                const std::lock_guard again(mutex);
            }
            ++value;
            EXPECT_TRUE(mutex.Unlock());
        }
    };
    std::thread other(count);
    count();
    other.join();
    EXPECT_EQ(value, 20000);
    EXPECT_FALSE(mutex.Unlock()) << "nobody holds it";

    mutex.Lock();
    std::thread([&] { EXPECT_FALSE(mutex.Unlock()) << "another thread holds it"; }).join();
    EXPECT_TRUE(mutex.Unlock());
}

TEST(vxMutex, MayBeDestroyedByTheThreadThatHoldsIt)
{
    // Raw memory, so that the bytes can still be examined after the mutex is destroyed.
    alignas(misc::vxMutex) std::array<std::byte, sizeof(misc::vxMutex)> memory;
    auto* const held = std::construct_at(reinterpret_cast<misc::vxMutex*>(memory.data()));
    held->Lock();
    held->Lock();
    std::destroy_at(held);

    memory.fill({});
    misc::vxMutex next;
    // Would write into the cleared memory if this thread still kept a link to the destroyed mutex.
    next.Lock();
    next.Unlock();
    EXPECT_THAT(memory, testing::Each(std::byte{})) << "something else may lie there by now";
}

TEST(vxMutex, TellsOnceThatItsOwnerHasEnded)
{
    misc::vxMutex mutex;
    std::thread([&] { mutex.Lock(); }).join();
    EXPECT_THAT([&] { mutex.Lock(); }, tests::Raises(0, u"Error! Mutex could not be locked"))
        << "what it guards may be half done";
    // The failed Lock must not leave the mutex held, or this thread would wait for ever.
    std::thread(
        [&]
        {
            mutex.Lock();
            mutex.Unlock();
        })
        .join();
    mutex.Lock();
    mutex.Unlock();
}

} // namespace
