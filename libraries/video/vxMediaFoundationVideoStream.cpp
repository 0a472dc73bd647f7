/*
 * Passes pictures and sound on to a FilmFile, which exists from a successful Open until Close and
 * thereby also tells whether the stream is open. Both kinds of writing go through Write, which
 * checks the state, takes the lock and translates failures. Close takes no lock, so the writing
 * threads must have ended before it is called.
 */
#include <video/vxMediaFoundationVideoStream.h>

#include <video/FilmFile.h>
#include <video/avlibraries.h>
#include <video/failures.h>
#include <video/vxVideoException.h>

#include <misc/files/filesystem.h>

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
        // If the constructor throws, m_film stays empty and the stream counts as not open.
        m_film = std::make_unique<FilmFile>(path.GetFullPath(), format);
    }
    catch (const std::system_error& error)
    {
        const misc::vxException reason(0, error.code().message());
        throw vxVideoException(
            0, u"File could not be opened: \"" + misc::GetShownPath(path.GetFullPath()) + u"\"", &reason);
    }
    catch (...)
    {
        RaiseFailure();
    }
    m_frameBytes = GetFrameBytes();
    m_tracks = tracks;
}

/// Does what adds something to a track.
template <class Action>
void vxMediaFoundationVideoStream::Write(Tracks track, const char16_t* isMissing, const Action& write)
{
    CheckOpen();
    // Here isMissing is the text of the error for a track that wasn't asked for in Open.
    if ((m_tracks & track) == 0)
        throw vxVideoException(0, isMissing);
    const std::scoped_lock lock(m_writing);
    try
    {
        write(*m_film);
    }
    catch (...)
    {
        RaiseFailure();
    }
}

void vxMediaFoundationVideoStream::WriteVideoFrame(const std::byte* frame)
{
    Write(Video, u"No video stream.", [&](FilmFile& film) { film.AddPicture({frame, m_frameBytes}); });
}

void vxMediaFoundationVideoStream::WriteAudioSamples(const std::byte* samples, std::int32_t count)
{
    // The count is of 16-bit values, not bytes: 480 of them cover 960 bytes.
    const std::span added(reinterpret_cast<const std::int16_t*>(samples), static_cast<std::size_t>(count));
    Write(Audio, u"No audio stream.", [&](FilmFile& film) { film.AddSamples(added); });
}

void vxMediaFoundationVideoStream::Close()
{
    // Taking the film out first leaves the stream closed even if Finish throws, and makes a second
    // Close do nothing.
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
