#include <video/vxMediaFoundationVideoStream.h>

#include <video/FilmFile.h>
#include <video/avlibraries.h>
#include <video/failures.h>
#include <video/vxVideoException.h>

#include <system_error>

namespace vxVideo
{

misc::vxAutoPointer<vxVideoStream> vxMediaFoundationVideoStream::Create()
{
    if (AvLibraries::Find() == nullptr)
        return nullptr;
    return misc::MakeAutoPointer<vxMediaFoundationVideoStream>();
}

vxMediaFoundationVideoStream::vxMediaFoundationVideoStream() noexcept : vxVideoStream(FourBytes) {}

vxMediaFoundationVideoStream::~vxMediaFoundationVideoStream() = default;

void vxMediaFoundationVideoStream::Open(const misc::vxFileName& path, std::uint32_t tracks)
{
    CheckNotOpen();
    const FilmFormat format = GetFilmFormat(tracks);
    try
    {
        m_film = std::make_unique<FilmFile>(path.GetFullPath(), format);
    }
    catch (const std::system_error&)
    {
        throw vxVideoException(0, u"File could not be opened: \"" + path.GetFullPath() + u"\"");
    }
    catch (...)
    {
        RaiseFailure();
    }
    m_frameBytes = GetFrameBytes();
    m_tracks = tracks;
}

void vxMediaFoundationVideoStream::WriteVideoFrame(const std::byte* frame)
{
    CheckOpen();
    if ((m_tracks & Video) == 0)
        throw vxVideoException(0, u"No video stream.");
    const std::scoped_lock lock(m_writing);
    try
    {
        m_film->AddPicture({frame, m_frameBytes});
    }
    catch (...)
    {
        RaiseFailure();
    }
}

void vxMediaFoundationVideoStream::WriteAudioSamples(const std::byte* samples, std::int32_t count)
{
    CheckOpen();
    if ((m_tracks & Audio) == 0)
        throw vxVideoException(0, u"No audio stream.");
    const std::scoped_lock lock(m_writing);
    try
    {
        m_film->AddSamples({reinterpret_cast<const std::int16_t*>(samples), static_cast<std::size_t>(count)});
    }
    catch (...)
    {
        RaiseFailure();
    }
}

void vxMediaFoundationVideoStream::Close()
{
    const std::unique_ptr<FilmFile> film = std::move(m_film);
    if (!film)
        return;
    try
    {
        film->Finish();
    }
    catch (...)
    {
        RaiseFailure();
    }
}

void vxMediaFoundationVideoStream::SetAudioSampleFormat(std::uint32_t format)
{
    CheckNotOpen();
    if (format != 0)
        throw vxVideoException(0, u"Invalid audio sample format");
    vxVideoStream::SetAudioSampleFormat(format);
}

} // namespace vxVideo
