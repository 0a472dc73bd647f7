#include <misc/threads/vxMutex.h>

#include <misc/core/vxException.h>

#include <gtest/gtest.h>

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
            mutex.Lock();
            EXPECT_TRUE(mutex.Unlock());
            ++value;
            EXPECT_TRUE(mutex.Unlock());
        }
    };
    std::thread other(count);
    count();
    other.join();
    EXPECT_EQ(value, 20000);
#ifndef __SANITIZE_THREAD__ // which takes the try itself for a fault
    EXPECT_FALSE(mutex.Unlock()) << "nobody holds it";
#endif
}

TEST(vxMutex, TellsOnceThatItsOwnerHasEnded)
{
    misc::vxMutex mutex;
    std::thread([&] { mutex.Lock(); }).join();
    try
    {
        mutex.Lock();
        FAIL() << "what it guards may be half done";
    }
    catch (const misc::vxException& exception)
    {
        EXPECT_EQ(exception.GetMessage(), u"Error! Mutex could not be locked");
    }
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
