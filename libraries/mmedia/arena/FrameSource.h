#pragma once

#include <mmedia/drawing/ViewportRectangle.h>

#include <misc/core/vxException.h>

#include <mutex>
#include <span>

namespace mmedia
{

/// Gives the frames of a view to whoever records them, in whatever thread.
class FrameSource
{
public:
    /// The format of each frame. Its rows follow each other without a gap, the lowest first; a pixel is blue, green,
    /// red, and a byte without meaning when it has four.
    struct Format
    {
        std::int32_t width = 0; ///< a multiple of 4, as the height
        std::int32_t height = 0;
        std::int32_t bytesPerPixel = 3;
    };

    /// @param size of the view, in pixels; what is more than a multiple of 4 isn't recorded
    FrameSource(const ViewportRectangle& size, std::int32_t bytesPerPixel);

    [[nodiscard]] const Format& GetFormat() const noexcept { return m_format; }

    /// Copies the last frame, as much of it as there is room for.
    void GrabFrame(std::span<std::byte> frame) const;

    /// The view ends the recording with its next frame and raises the error then, in its own thread.
    void OnCaptureError(const misc::vxException& error);

    /// What went wrong, once; empty when nothing did.
    [[nodiscard]] misc::vxAutoPointer<misc::vxException> TakeError();

    /// Takes over what OpenGL has drawn, whose pixels must be plain. When the view has another size by now, its picture
    /// is made to fit.
    void ReadFrame(const ViewportRectangle& view);

private:
    Format m_format;
    std::vector<std::byte> m_frame;
    misc::vxAutoPointer<misc::vxException> m_error;
    mutable std::mutex m_mutex; ///< for both
};

} // namespace mmedia
