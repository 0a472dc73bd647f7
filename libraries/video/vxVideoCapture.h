#pragma once

#include <video/CaptureClock.h>
#include <video/vxVideoCaptureListener.h>
#include <video/vxVideoStream.h>

#include <misc/core/vxAutoPointer.h>

#include <array>
#include <atomic>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace vxVideo
{

/// Records what a listener has to give, in threads of its own.
///
/// The film runs by time: a frame is taken and one is written in each period of the stream's frame rate, the last one
/// again when there is no newer one. So a slow picture leaves no gap, and a slow encoder doesn't hold up the picture.
class vxVideoCapture final
{
public:
    explicit vxVideoCapture(misc::vxAutoPointer<vxVideoStream> stream,
                            std::shared_ptr<const CaptureClock> clock = std::make_shared<CaptureClock>());
    vxVideoCapture(const vxVideoCapture&) = delete;
    vxVideoCapture& operator=(const vxVideoCapture&) = delete;
    /// Stops, and drops what goes wrong.
    ~vxVideoCapture();

    /// @param tracks a sum of vxVideoStream::Tracks. Sound is written only together with pictures
    /// @param listener may be null; lives until Stop has returned
    /// @throws vxVideoException what opening the stream has raised; nothing runs then
    void Start(const misc::vxFileName& path, std::uint32_t tracks, vxVideoCaptureListener* listener);

    /// Finishes the file. Within a call to the listener the threads only come to their end.
    /// @throws vxVideoException when the film can't be finished
    void Stop();

private:
    using Frame = std::vector<std::byte>;

    void Run(void (vxVideoCapture::*loop)(const std::stop_token&));
    void GrabFrames(const std::stop_token& stop);
    void WriteFrames(const std::stop_token& stop);
    void WriteLastFrame();
    void RecordSound(const std::stop_token& stop);
    void Fail(const vxVideoException& error);
    [[nodiscard]] bool IsOwnThread() const;
    [[nodiscard]] CaptureClock::Time GetDueTime(CaptureClock::Time start, std::int64_t count) const;

    misc::vxAutoPointer<vxVideoStream> m_stream;
    std::shared_ptr<const CaptureClock> m_clock;
    vxVideoCaptureListener* m_listener = nullptr;
    std::uint32_t m_tracks = 0;
    std::chrono::microseconds m_period{};

    std::mutex m_mutex;  ///< for the newest frame
    Frame m_filledFrame; ///< by the listener
    Frame m_newestFrame;
    Frame m_writtenFrame; ///< by the stream
    std::atomic<bool> m_hasFrame = false;
    std::vector<std::byte> m_samples;

    std::stop_source m_stop;
    std::atomic<bool> m_hasFailed = false;
    std::atomic<int> m_running = 0; ///< loops that haven't ended
    std::vector<std::thread> m_threads;
};

} // namespace vxVideo
