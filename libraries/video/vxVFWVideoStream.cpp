/*
 * Writes an AVI film of pictures through FilmFile. Failures while writing a frame are held back:
 * the first is kept in m_failure, later frames are still tried, and Close throws it once the film
 * has been finished. Open clears what an earlier film has left.
 */
#include <video/vxVFWVideoStream.h>

#include <video/FilmFile.h>
#include <video/avlibraries.h>
#include <video/failures.h>

#include <misc/files/filesystem.h>

#include <system_error>

namespace vxVideo
{
namespace
{

constexpr std::uint32_t NoCompressor = 0x80044071;
constexpr std::uint32_t FileNotWritten = 0x8004406F;

/// Two names of films that aren't compressed.
constexpr std::uint32_t PlainPictures = 'D' | 'I' << 8 | 'B' << 16 | ' ' << 24;
constexpr std::uint32_t NoCodec = 0;

} // namespace

vxVFWVideoStream::vxVFWVideoStream(std::uint32_t codec) noexcept : vxVideoStream(ThreeBytes), m_codec(codec) {}

vxVFWVideoStream::~vxVFWVideoStream() = default;

void vxVFWVideoStream::Open(const misc::vxFileName& path, std::uint32_t tracks)
{
    CheckNotOpen();
    m_failure.reset();
    // The stream then stays closed without an error, and Close has nothing to do.
    if ((tracks & Video) == 0)
        return;
    if (GetInputSize() != GetOutputSize())
        throw vxVideoException(0, u"AVI Stream creation failed. Check Bitmap info.");
    FilmFormat format = GetFilmFormat(Video);
    // "DIB " is 0x20424944 as a number, with D in the lowest byte. It becomes 0 here, so FilmFile
    // gets one value for uncompressed films.
    format.codec = m_codec == PlainPictures ? NoCodec : m_codec;
    format.container = "avi";
    // Made in advance because missing libraries and a missing codec are reported alike.
    const vxVideoException noCompressor(
        NoCompressor, u"AVI Compressed Stream creation failed. A suitable compressor cannot be found.");
    if (AvLibraries::Find() == nullptr)
        throw noCompressor;
    try
    {
        m_film = std::make_unique<FilmFile>(path.GetFullPath(), format);
    }
    catch (const FilmFile::NoCodec&)
    {
        throw noCompressor;
    }
    catch (const std::system_error& error)
    {
        const misc::vxException reason(0, error.code().message());
        throw vxVideoException(FileNotWritten,
                               u"AVI Engine failed to initialize. Check filename " +
                                   misc::GetShownPath(path.GetFullPath()) +
                                   u". A disk error occurred while opening the file.",
                               &reason);
    }
    catch (...)
    {
        RaiseFailure();
    }
    m_frameBytes = GetFrameBytes();
}

void vxVFWVideoStream::WriteVideoFrame(const std::byte* frame)
{
    // Stands outside the try, so writing to a closed stream is reported at once and not kept for
    // Close.
    CheckOpen();
    try
    {
        // The inner try turns the failure into a vxVideoException, which the outer one can then
        // store.
        try
        {
            m_film->AddPicture({frame, m_frameBytes});
        }
        catch (...)
        {
            RaiseFailure();
        }
    }
    catch (const vxVideoException& failure)
    {
        if (!m_failure)
            m_failure = failure;
    }
}

void vxVFWVideoStream::Close()
{
    const std::unique_ptr<FilmFile> film = std::move(m_film);
    if (!film)
        return;
    // Taken out before Finish, so that m_failure is empty afterwards whichever way Close ends.
    const std::optional<vxVideoException> failure = std::exchange(m_failure, {});
    try
    {
        film->Finish();
    }
    catch (...)
    {
        // An earlier failure takes precedence over that of Finish.
        if (!failure)
            RaiseFailure();
    }
    if (failure)
        throw *failure;
}

} // namespace vxVideo
