#pragma once

#include <video/vxVideoCapture.h>

#include <mmedia/arena/ViewRecorder.h>

namespace vxVideo
{

/// Records a view into a film.
class FilmRecorder final : public mmedia::ViewRecorder, vxVideoCaptureListener
{
public:
    static constexpr std::uint32_t AnyCodec = 0xFFFFFFFF;

    /// @param codec as for vxVFWVideoStream, or AnyCodec for what every player takes
    /// @returns null where the libraries that write films are missing and no codec was named
    [[nodiscard]] static misc::vxAutoPointer<mmedia::ViewRecorder>
    Create(const misc::vxstring& fileName, std::uint32_t framesPerSecond, std::uint32_t codec);

    /// Use Create.
    FilmRecorder(const misc::vxstring& fileName, const misc::vxAutoPointer<vxVideoStream>& stream);

    [[nodiscard]] std::int32_t GetBytesPerPixel() const override;
    void Start(mmedia::FrameSource& frames) override;
    void Stop() override;

private:
    void OnVideoSample(std::byte* frame) override;
    void OnError(const vxVideoException& error) override;

    misc::vxFileName m_fileName;
    misc::vxAutoPointer<vxVideoStream> m_stream;
    mmedia::FrameSource* m_frames = nullptr;
    vxVideoCapture m_capture; ///< stops before the others go
};

/// What a user has to install where films can't be written; empty where they can.
[[nodiscard]] misc::vxstring GetMissingFilmLibraries();

} // namespace vxVideo
