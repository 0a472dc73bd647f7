/*
 * Tests that a capture fetches pictures and sound from its listener, passes them to its stream at
 * the right pace and closes the stream once, however it ends. The listener numbers its pictures in
 * their first byte and the stream notes that byte, so the last frame written can be compared with
 * the last picture asked for. The first test moves a clock by hand and so knows how many frames
 * are due. The others run on the capture's default clock, two of them over many short rounds to
 * meet different timings.
 */
#include <video/vxVideoCapture.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <condition_variable>
#include <set>

namespace
{

using vxVideo::CaptureClock;
using vxVideo::vxVideoCapture;
using vxVideo::vxVideoStream;
using namespace std::chrono_literals;

/// Goes on only when the test says so, and when all threads of the capture wait for it.
class TestClock final : public CaptureClock
{
public:
    explicit TestClock(std::size_t threads) : m_threads(threads) {}

    [[nodiscard]] Time Now() const override
    {
        const std::scoped_lock lock(m_mutex);
        return m_now;
    }

    // Called by the threads of the capture. The alarm tells GoOn that a thread has nothing to do
    // until that time. A stop request ends the wait early, and the alarm is taken back in either
    // case.
    void WaitUntil(Time time, const std::stop_token& stop) const override
    {
        std::unique_lock lock(m_mutex);
        if (time <= m_now)
            return;
        // Several threads may wait for the same time, so this is a multiset, and erasing by
        // iterator removes just the alarm of this thread.
        const auto alarm = m_alarms.insert(time);
        m_changed.notify_all();
        m_changed.wait(lock, stop, [&] { return m_now >= time; });
        m_alarms.erase(alarm);
    }

    // Moves in steps of 10 ms, so 25 ms would become 30. It returns right after the last step,
    // without waiting for the threads that this step wakes.
    void GoOn(std::chrono::milliseconds time)
    {
        for (; time > 0ms; time -= 10ms)
        {
            std::unique_lock lock(m_mutex);
            // The number of alarms alone is not enough: right after a step, the threads being
            // woken are still listed, with times that have passed. The second condition holds the
            // clock until they have done their work and wait again. If fewer than m_threads
            // threads ever wait, this blocks for good.
            m_changed.wait(lock, [this] { return m_alarms.size() == m_threads && *m_alarms.begin() > m_now; });
            m_now += 10ms;
            m_changed.notify_all();
        }
    }

private:
    std::size_t m_threads;
    mutable std::mutex m_mutex;
    mutable std::condition_variable_any m_changed;
    mutable std::multiset<Time> m_alarms;
    Time m_now{1h};
};

/// Notes the first byte of each frame.
class TestStream final : public vxVideoStream
{
public:
    TestStream() : vxVideoStream(FourBytes)
    {
        SetInputSize({4, 4});
        SetFrameRate(25);
    }

    void Open(const misc::vxFileName&, std::uint32_t) override { m_isOpen = true; }
    void WriteVideoFrame(const std::byte* frame) override
    {
        if (isFailing)
            throw vxVideo::vxVideoException(7, u"disk full");
        frames.push_back(std::to_integer<int>(*frame));
    }
    void WriteAudioSamples(const std::byte*, std::int32_t count) override { samples += count; }
    void Close() override
    {
        // Adds 1 only if the stream was open, so a second Close in a row does not count.
        closings += m_isOpen;
        m_isOpen = false;
    }
    [[nodiscard]] bool IsOpen() const noexcept override { return m_isOpen; }

    std::vector<int> frames;
    int samples = 0;
    int closings = 0;
    std::atomic<bool> isFailing = false;

private:
    bool m_isOpen = false;
};

struct TestListener : vxVideo::vxVideoCaptureListener
{
    // The number fits into the byte up to 255. A test that compares it with asked has to end
    // before that.
    void OnVideoSample(std::byte* frame) override
    {
        if (isFailing)
            throw misc::vxException(5, u"no picture");
        *frame = static_cast<std::byte>(++asked);
    }
    void OnAudioSample(std::byte*, std::uint32_t, std::uint32_t& count) override { count = 10; }
    // The error is stored and the lock released before the waiting test is told. The throw comes
    // last, so the capture has to cope with it while the test already has its error.
    void OnError(const vxVideo::vxVideoException& raised) override
    {
        {
            const std::scoped_lock lock(mutex);
            error = raised;
        }
        told.notify_all();
        throw misc::vxException(0, u"a listener that fails, too");
    }
    vxVideo::vxVideoException WaitForError()
    {
        std::unique_lock lock(mutex);
        // The condition also holds when the error came before the wait began, so it cannot be
        // missed.
        told.wait(lock, [this] { return error.has_value(); });
        return *error;
    }

    std::atomic<int> asked = 0;
    std::atomic<bool> isFailing = false;
    std::mutex mutex;
    std::condition_variable told;
    std::optional<vxVideo::vxVideoException> error;
};

TEST(vxVideoCaptureTest, WritesAFrameForEachPeriodOfTime)
{
    const auto stream = misc::MakeAutoPointer<TestStream>();
    // With video and audio, three threads wait for the clock.
    const auto clock = std::make_shared<TestClock>(3);
    TestListener listener;
    vxVideoCapture capture(stream, clock);
    capture.Start({}, vxVideoStream::Video | vxVideoStream::Audio, &listener);
    clock->GoOn(1s);
    clock->GoOn(10ms); // so that what was due at the last moment is done
    capture.Stop();
    // At a rate of 25 a frame is due every 40 ms, which makes 25 in a second. One at the start and
    // one at the end bring it to about 27.
    EXPECT_NEAR(static_cast<double>(stream->frames.size()), 27, 1);
    // The same picture may be written twice, but no older one after a newer one.
    EXPECT_TRUE(std::ranges::is_sorted(stream->frames));
    EXPECT_EQ(stream->frames.back(), listener.asked) << "what was to be seen in the end";
    // About 100 calls with 10 samples each.
    EXPECT_NEAR(stream->samples, 1000, 20);
    EXPECT_EQ(stream->closings, 1);
    EXPECT_NO_THROW(capture.Stop());
}

TEST(vxVideoCaptureTest, HasAFrameHoweverSoonItEnds)
{
    for (int round = 0; round < 100; ++round)
    {
        const auto stream = misc::MakeAutoPointer<TestStream>();
        TestListener listener;
        // Declared last and so destroyed first, while the stream and the listener still exist.
        vxVideoCapture capture(stream);
        capture.Start({}, vxVideoStream::Video, &listener);
        capture.Stop();
        ASSERT_FALSE(stream->frames.empty());
        EXPECT_EQ(stream->frames.back(), listener.asked) << "what was to be seen in the end";
        EXPECT_EQ(stream->closings, 1);
    }
}

/// Its threads may be at work before Start has come back.
TEST(vxVideoCaptureTest, EndsWithinTheFirstCallToItsListener)
{
    struct : TestListener
    {
        void OnVideoSample(std::byte* frame) override
        {
            // Stops the capture on the thread that is making this call, so Stop must not wait here
            // for that thread to end. asked is 0 only in the first call of a round.
            if (asked == 0)
                capture->Stop();
            TestListener::OnVideoSample(frame);
        }
        vxVideoCapture* capture = nullptr;
    } listener;
    for (int round = 0; round < 1000; ++round)
    {
        const auto stream = misc::MakeAutoPointer<TestStream>();
        vxVideoCapture capture(stream);
        listener.asked = 0;
        // Has to be set before Start, since the first call may come before Start returns.
        listener.capture = &capture;
        capture.Start({}, vxVideoStream::Video, &listener);
        capture.Stop();
        ASSERT_EQ(stream->closings, 1);
    }
}

TEST(vxVideoCaptureTest, EndsWithWhateverFails)
{
    const auto stream = misc::MakeAutoPointer<TestStream>();
    TestListener listener;
    vxVideoCapture capture(stream);
    listener.isFailing = true;
    capture.Start({}, vxVideoStream::Video, &listener);
    const vxVideo::vxVideoException error = listener.WaitForError();
    // What the callback throws is wrapped: the outer message names the callback, and the history
    // keeps the listener's own message.
    EXPECT_EQ(error.GetMessage(), u"Exception occurred in video sample callback, see stack trace for details.");
    ASSERT_EQ(error.GetHistory().size(), 1U);
    EXPECT_EQ(error.GetHistory()[0].second, u"no picture");
    capture.Stop();
    EXPECT_EQ(stream->closings, 1);

    listener.isFailing = false;
    // Without this, WaitForError would return the error of the first run at once.
    listener.error.reset();
    stream->isFailing = true;
    capture.Start({}, vxVideoStream::Video, &listener);
    EXPECT_EQ(listener.WaitForError().GetErrorCode(), 7U);
    capture.Stop();
    EXPECT_EQ(stream->closings, 2);
}

} // namespace
