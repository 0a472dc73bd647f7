#pragma once

#include <video/vxVideoException.h>

#include <cstddef>
#include <cstdint>

namespace vxVideo
{

/// Gives a capture what it records. Called from threads of the capture, each operation from one of its own; the last
/// frame is asked for by whoever stops it.
class vxVideoCaptureListener
{
public:
    virtual ~vxVideoCaptureListener() = default;

    /// @param frame to be filled, with room for one of the stream's frames
    virtual void OnVideoSample(std::byte* /*frame*/) {}

    /// @param size of the room for samples, in bytes
    /// @param count how many samples there are now
    virtual void OnAudioSample(std::byte* /*samples*/, std::uint32_t /*size*/, std::uint32_t& count) { count = 0; }

    /// The recording has ended, and the file is closed. What this raises is lost.
    virtual void OnError(const vxVideoException& /*error*/) {}
};

} // namespace vxVideo
