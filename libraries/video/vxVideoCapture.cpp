/*
 * Records what a listener supplies, with up to three threads. GrabFrames has the listener fill a
 * frame and swaps it into m_newestFrame, WriteFrames copies that one and hands it to the stream at
 * its own pace, and RecordSound passes on samples. Run wraps each loop; the first to fail stops
 * the others, closes the stream and tells the listener. Stop joins the threads before it writes a
 * last frame and closes the stream, so nothing else uses the frames by then.
 */
#include <video/vxVideoCapture.h>

#include <misc/core/Attempts.h>

#include <platform/thread.h>

#include <algorithm>
#include <utility>

namespace vxVideo
{
namespace
{

using namespace std::chrono_literals;

thread_local const vxVideoCapture* owner = nullptr; ///< of the thread; null for one that isn't ours

/// Has the listener give something, and tells whose fault it is when that fails.
template <class Call>
void Ask(const Call& call, const char16_t* failed, const char16_t* failedUnknown)
{
    // Whatever the listener throws leaves here as a vxVideoException, the one type that Run
    // catches.
    try
    {
        call();
    }
    catch (const misc::vxException& error)
    {
        throw vxVideoException(0, failed, &error);
    }
    catch (...)
    {
        throw vxVideoException(0, failedUnknown);
    }
}

} // namespace

vxVideoCapture::vxVideoCapture(misc::vxAutoPointer<vxVideoStream> stream, std::shared_ptr<const CaptureClock> clock)
    : m_stream(std::move(stream)), m_clock(std::move(clock))
{
}

vxVideoCapture::~vxVideoCapture()
{
    try
    {
        Stop();
    }
    catch (...)
    {
        // whoever wants to know calls Stop
    }
}

void vxVideoCapture::Start(const misc::vxFileName& path, std::uint32_t tracks, vxVideoCaptureListener* listener)
{
    // Comes first, so that a failure to open leaves the members untouched and starts no thread.
    m_stream->Open(path, tracks);
    m_listener = listener;
    m_tracks = tracks;
    // A requested stop can't be withdrawn, so a new recording needs a new source.
    m_stop = {};
    m_hasFailed = false;
    m_hasFrame = false;
    // At 30 frames a second this is 33,333 microseconds. A rate of 0 counts as 1, which avoids
    // dividing by zero.
    m_period = std::chrono::microseconds(1'000'000 / std::max<std::uint32_t>(m_stream->GetFrameRate(), 1));

    std::vector<void (vxVideoCapture::*)(const std::stop_token&)> loops;
    if ((tracks & vxVideoStream::Video) != 0)
    {
        // The three must have the same size, since they are swapped and copied while the stream
        // expects full frames.
        for (Frame* const frame : {&m_filledFrame, &m_newestFrame, &m_writtenFrame})
            frame->assign(m_stream->GetFrameBytes(), {});
        loops = {&vxVideoCapture::WriteFrames, &vxVideoCapture::GrabFrames};
    }
    if ((tracks & vxVideoStream::Audio) != 0)
    {
        // Room for one second of single samples: 44,100 of 16 bits take 88,200 bytes.
        m_samples.assign(std::size_t{m_stream->GetAudioSampleRate()} * (m_stream->GetAudioBitsPerSample() / 8), {});
        loops.push_back(&vxVideoCapture::RecordSound);
    }
    // Set before the first thread starts. Otherwise a thread that fails early could find 0 in Fail
    // and close the stream while others are yet to begin.
    m_running = static_cast<int>(loops.size());
    for (const auto loop : loops)
        m_threads.emplace_back([this, loop] { Run(loop); });
}

void vxVideoCapture::Stop()
{
    m_stop.request_stop();
    // A thread can't join itself, so a listener that calls Stop from a callback merely requests
    // the end. Another call from outside, if only by the destructor, does the rest.
    if (IsOwnThread())
        return;
    for (std::thread& thread : m_threads)
        thread.join();
    m_threads.clear();
    misc::Attempts attempts;
    // Setting m_tracks to 0 keeps a second Stop from writing the last frame again.
    const bool hadPictures = (std::exchange(m_tracks, 0) & vxVideoStream::Video) != 0; // the listener may stop it, too
    // After a failure the stream has already been closed by Fail, and no last frame is added.
    if (hadPictures && m_stream->IsOpen())
        attempts.Try([this] { WriteLastFrame(); });
    if (m_stream)
        attempts.Try([this] { m_stream->Close(); });
    attempts.Finish();
}

/// What is to be seen in the end. The threads may have had no time for any frame, and players take no film without one.
void vxVideoCapture::WriteLastFrame()
{
    if (m_listener != nullptr)
        m_listener->OnVideoSample(m_filledFrame.data());
    m_stream->WriteVideoFrame(m_filledFrame.data());
}

/// Not by the list of threads, in which a new one may not stand yet.
bool vxVideoCapture::IsOwnThread() const
{
    return owner == this;
}

void vxVideoCapture::Run(void (vxVideoCapture::*loop)(const std::stop_token&))
{
    owner = this;
    platform::IgnoreSignals();
    std::unique_ptr<vxVideoException> error;
    try
    {
        (this->*loop)(m_stop.get_token());
    }
    catch (const vxVideoException& caught)
    {
        error = std::make_unique<vxVideoException>(caught);
    }
    // Counted down before Fail, which waits for 0 and would otherwise wait for its own thread.
    --m_running;
    m_running.notify_all();
    // The exchange lets just one thread into Fail, even when two fail at the same time.
    if (error && !m_hasFailed.exchange(true))
        Fail(*error);
}

/// The first of the threads that fails ends the recording.
void vxVideoCapture::Fail(const vxVideoException& error)
{
    m_stop.request_stop();
    // The wait ends at any change, such as from 2 to 1, so the value is read again until it is 0.
    // After that no loop writes to the stream any more.
    for (int running = m_running; running != 0; running = m_running)
        m_running.wait(running);
    try
    {
        m_stream->Close();
    }
    catch (...)
    {
        // the first error counts
    }
    try
    {
        if (m_listener != nullptr)
            m_listener->OnError(error);
    }
    catch (...)
    {
        // nobody is left to hear of it
    }
}

CaptureClock::Time vxVideoCapture::GetDueTime(CaptureClock::Time start, std::int64_t count) const
{
    // Counted from the start and not from the previous frame, so that delays don't add up. With
    // 33,333 microseconds, frame 3 is due 99,999 after the start.
    return start + count * m_period;
}

void vxVideoCapture::GrabFrames(const std::stop_token& stop)
{
    CaptureClock::Time start;
    for (std::int64_t count = 0; !stop.stop_requested();)
    {
        if (m_listener != nullptr)
            Ask([this] { m_listener->OnVideoSample(m_filledFrame.data()); },
                u"Exception occurred in video sample callback, see stack trace for details.",
                u"Unknown exception occurred in video sample callback");
        // Taken after the first callback, so a slow first picture doesn't put the following ones
        // behind.
        if (count == 0)
            start = m_clock->Now();
        {
            // The listener fills its frame without the lock, which is held just for the swap.
            // Afterwards m_filledFrame holds an older picture for the listener to overwrite.
            const std::scoped_lock lock(m_mutex);
            m_filledFrame.swap(m_newestFrame);
        }
        // Set after the swap, because WriteFrames takes it as the sign that m_newestFrame has a
        // picture.
        m_hasFrame = true;
        m_clock->WaitUntil(GetDueTime(start, ++count), stop);
    }
}

void vxVideoCapture::WriteFrames(const std::stop_token& stop)
{
    while (!m_hasFrame && !stop.stop_requested())
        m_clock->WaitUntil(m_clock->Now() + 10ms, stop);

    CaptureClock::Time start;
    for (std::int64_t count = 0; !stop.stop_requested();)
    {
        {
            // A copy and not a swap: if no newer picture arrives in time, the same one is written
            // again. It also keeps the lock from being held while the stream writes.
            const std::scoped_lock lock(m_mutex);
            m_writtenFrame = m_newestFrame;
        }
        m_stream->WriteVideoFrame(m_writtenFrame.data());
        if (count == 0)
            start = m_clock->Now();
        m_clock->WaitUntil(GetDueTime(start, ++count), stop);
    }
}

void vxVideoCapture::RecordSound(const std::stop_token& stop)
{
    while (!stop.stop_requested())
    {
        m_clock->WaitUntil(m_clock->Now() + 10ms, stop);
        // Starts at 0 in each round, so nothing is written unless the listener reports samples.
        std::uint32_t count = 0;
        if (m_listener != nullptr)
            Ask([&]
                { m_listener->OnAudioSample(m_samples.data(), static_cast<std::uint32_t>(m_samples.size()), count); },
                u"Exception occurred in audio sample callback, see stack trace for details.",
                u"Unknown exception occurred in audio sample callback");
        // Sound that arrives before the first picture is fetched but dropped, as is sound in a
        // recording without the video track.
        if ((m_tracks & vxVideoStream::Video) != 0 && m_hasFrame && count > 0)
            m_stream->WriteAudioSamples(m_samples.data(), static_cast<std::int32_t>(count));
    }
}

} // namespace vxVideo
