/*
 * Checks the settings of a film one by one as they come in, and together when they are made into a
 * FilmFormat. A setter here tests its value before it stores it, so a refused value leaves the old
 * one in place. Rules that join several settings, or that hang on the tracks asked for, wait until
 * GetFilmFormat, so the setters may be called in any order. Both kinds of check throw through
 * Require.
 */
#include <video/vxVideoStream.h>

#include <video/FilmFile.h>
#include <video/vxVideoException.h>

#include <algorithm>
#include <initializer_list>

namespace vxVideo
{
namespace
{

void Require(bool isRight, const char16_t* otherwise)
{
    if (!isRight)
        throw vxVideoException(0, otherwise);
}

// Throws before the assignment, so the setting keeps its former value when the new one isn't in
// the list.
void SetToOneOf(std::uint32_t& setting, std::uint32_t value, std::initializer_list<std::uint32_t> accepted,
                const char16_t* otherwise)
{
    Require(std::ranges::count(accepted, value) != 0, otherwise);
    setting = value;
}

bool IsWhole(const vxVideoSize& size)
{
    // The remainder of -4 by 4 is 0 as well, so the sign needs a test of its own. A side of 0
    // passes; GetFilmFormat refuses it only for films with pictures.
    return size.width % 4 == 0 && size.height % 4 == 0 && size.width >= 0 && size.height >= 0;
}

} // namespace

vxVideoStream::~vxVideoStream() = default;

void vxVideoStream::CheckNotOpen() const
{
    Require(!IsOpen(), u"Cannot call method on an open stream");
}

void vxVideoStream::CheckOpen() const
{
    Require(IsOpen(), u"Can only call method on an open stream");
}

void vxVideoStream::SetOutputSize(const vxVideoSize& size)
{
    CheckNotOpen();
    Require(IsWhole(size), u"Invalid video output size, width and height must be multiples of 4");
    Require(size.width <= 1920 && size.height <= 1080,
            u"Invalid video output size, must not exceed 1920x1080 (Full HD)");
    m_outputSize = size;
}

void vxVideoStream::SetInputSize(const vxVideoSize& size)
{
    CheckNotOpen();
    Require(IsWhole(size), u"Invalid video input size, width and height must be multiples of 4");
    m_inputSize = size;
}

void vxVideoStream::SetVideoInputFormat(std::uint32_t format)
{
    // The one setter in here without CheckNotOpen. GetFrameBytes counts with the new format from
    // this call on.
    SetToOneOf(m_videoInputFormat, format, {FourBytes, ThreeBytes}, u"Invalid video input format");
}

void vxVideoStream::SetMemoryLayout(std::uint32_t layout)
{
    CheckNotOpen();
    SetToOneOf(m_memoryLayout, layout, {LowestRowFirst, HighestRowFirst}, u"Invalid memory layout");
}

void vxVideoStream::SetAudioBitRate(std::uint32_t bitsPerSecond)
{
    CheckNotOpen();
    SetToOneOf(m_audioBitRate, bitsPerSecond, {96000, 128000, 160000, 192000}, u"Invalid audio bit rate");
}

void vxVideoStream::SetAudioSampleRate(std::uint32_t samplesPerSecond)
{
    CheckNotOpen();
    SetToOneOf(m_audioSampleRate, samplesPerSecond, {44100, 48000}, u"Invalid audio sample rate");
}

void vxVideoStream::SetAudioBitsPerSample(std::uint32_t bits)
{
    CheckNotOpen();
    SetToOneOf(m_audioBitsPerSample, bits, {16}, u"Invalid value for audio bits per sample");
}

void vxVideoStream::SetAudioSampleFormat(std::uint32_t format)
{
    CheckNotOpen();
    m_audioSampleFormat = format;
}

std::size_t vxVideoStream::GetFrameBytes() const noexcept
{
    const std::size_t bytesPerPixel = m_videoInputFormat == FourBytes ? 4 : 3;
    // Counts the frames that are handed in, not those in the file: 640 x 480 has 1228800 bytes
    // with four a pixel, and 921600 with three.
    return bytesPerPixel * static_cast<std::size_t>(m_inputSize.width) * static_cast<std::size_t>(m_inputSize.height);
}

FilmFormat vxVideoStream::GetFilmFormat(std::uint32_t tracks) const
{
    const bool hasPictures = (tracks & Video) != 0;
    // A single side of 0 among the four brings the minimum down to 0. A film of sound alone may
    // have such a size, but its frame rate is still checked.
    const bool hasPixels =
        std::min({m_inputSize.width, m_inputSize.height, m_outputSize.width, m_outputSize.height}) > 0;
    Require(m_frameRate != 0 && m_frameRate <= 1000, u"Invalid video frame rate");
    Require(hasPixels || !hasPictures, u"Invalid video size, there is nothing to be seen");
    FilmFormat format;
    format.input = {m_inputSize.width, m_inputSize.height};
    format.output = {m_outputSize.width, m_outputSize.height};
    format.frameRate = static_cast<int>(m_frameRate);
    format.bytesPerPixel = m_videoInputFormat == FourBytes ? 4 : 3;
    format.isTopFirst = m_memoryLayout == HighestRowFirst;
    // The limit keeps the cast within int: 4000000000 becomes 1000000000 rather than a negative
    // rate.
    format.bitRate = static_cast<int>(std::min<std::uint32_t>(m_videoBitRate, 1'000'000'000));
    format.hasPictures = hasPictures;
    if ((tracks & Audio) != 0)
        format.sound = {static_cast<int>(m_audioSampleRate), static_cast<int>(m_audioBitRate)};
    return format;
}

} // namespace vxVideo
