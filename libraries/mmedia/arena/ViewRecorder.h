#pragma once

#include <mmedia/arena/FrameSource.h>

namespace mmedia
{

/// Records a view into a file. The library that writes videos implements it.
class ViewRecorder
{
public:
    virtual ~ViewRecorder() = default;

    /// 3 or 4: what the recorder wants its frames to have.
    [[nodiscard]] virtual std::int32_t GetBytesPerPixel() const = 0;

    /// From now on frames are grabbed, as often as the file needs one. The first is there already.
    /// @throws misc::vxException when the file can't be written, or has no room for frames of this size
    virtual void Start(FrameSource& frames) = 0;

    /// Ends the file. The frames aren't touched afterwards.
    virtual void Stop() = 0;
};

} // namespace mmedia
