/*
 * Connects a view to a video stream through a capture. Start gives the stream the size of the
 * source's frames and sets the capture going, which then asks for pictures through OnVideoSample
 * and reports failures through OnError. Both calls go on to the frame source, so it has to outlive
 * the capture.
 */
#include <video/FilmRecorder.h>

#include <video/avlibraries.h>
#include <video/vxMediaFoundationVideoStream.h>
#include <video/vxVFWVideoStream.h>

namespace vxVideo
{

misc::vxAutoPointer<mmedia::ViewRecorder> FilmRecorder::Create(const misc::vxstring& fileName,
                                                               std::uint32_t framesPerSecond, std::uint32_t codec)
{
    const misc::vxAutoPointer<vxVideoStream> stream =
        codec == AnyCodec ? vxMediaFoundationVideoStream::Create() : misc::MakeAutoPointer<vxVFWVideoStream>(codec);
    if (!stream)
        return nullptr;
    stream->SetFrameRate(framesPerSecond);
    return misc::MakeAutoPointer<FilmRecorder>(fileName, stream);
}

FilmRecorder::FilmRecorder(const misc::vxstring& fileName, const misc::vxAutoPointer<vxVideoStream>& stream)
    : m_fileName(fileName, false), m_stream(stream), m_capture(stream)
{
}

std::int32_t FilmRecorder::GetBytesPerPixel() const
{
    // Whatever isn't FourBytes counts as three bytes a pixel.
    return m_stream->GetVideoInputFormat() == vxVideoStream::FourBytes ? 4 : 3;
}

void FilmRecorder::Start(mmedia::FrameSource& frames)
{
    const mmedia::FrameSource::Format& format = frames.GetFormat();
    // Both sizes are the same, so the stream doesn't scale.
    m_stream->SetInputSize({format.width, format.height});
    m_stream->SetOutputSize({format.width, format.height});
    // Set before the capture starts, since its callbacks use the pointer from then on.
    m_frames = &frames;
    m_capture.Start(m_fileName, vxVideoStream::Video, this);
}

void FilmRecorder::Stop()
{
    m_capture.Stop();
}

void FilmRecorder::OnVideoSample(std::byte* frame)
{
    m_frames->GrabFrame({frame, m_stream->GetFrameBytes()});
}

void FilmRecorder::OnError(const vxVideoException& error)
{
    m_frames->OnCaptureError(error);
}

misc::vxstring GetMissingFilmLibraries()
{
    return AvLibraries::Find() == nullptr ? misc::vxstring(AvLibraries::GetNames()) : misc::vxstring();
}

} // namespace vxVideo
