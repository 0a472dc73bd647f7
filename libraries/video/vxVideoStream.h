#pragma once

#include <misc/files/vxFileName.h>

#include <cstddef>
#include <cstdint>
#include <memory>

namespace vxVideo
{

class FilmFile;
struct FilmFormat;

struct vxVideoSize
{
    std::int32_t width = 0; ///< in pixels
    std::int32_t height = 0;

    bool operator==(const vxVideoSize&) const = default;
};

/// A film that is written picture by picture.
///
/// Nothing of an older film is lost before the new one is whole. What shapes the file can't be changed while it is
/// open. Whatever fails throws vxVideoException, and leaves the settings as they were.
class vxVideoStream
{
public:
    /// What a film has; they can be added.
    enum Tracks : std::uint32_t
    {
        Audio = 1,
        Video = 2
    };

    enum VideoInputFormat : std::uint32_t
    {
        FourBytes, ///< a pixel: blue, green, red, and one without meaning
        ThreeBytes
    };

    enum MemoryLayout : std::uint32_t
    {
        LowestRowFirst,
        HighestRowFirst
    };

    vxVideoStream(const vxVideoStream&) = delete;
    vxVideoStream& operator=(const vxVideoStream&) = delete;
    virtual ~vxVideoStream();

    /// The extension of the file chooses the container.
    /// @param tracks a sum of Tracks
    virtual void Open(const misc::vxFileName& path, std::uint32_t tracks) = 0;

    /// @param frame GetFrameBytes() of them. Each frame shows for as long as the frame rate says.
    virtual void WriteVideoFrame(const std::byte* frame) = 0;
    virtual void WriteAudioSamples(const std::byte* samples, std::int32_t count) = 0;

    /// Finishes the file. May be called at any time.
    virtual void Close() = 0;
    [[nodiscard]] virtual bool IsOpen() const noexcept = 0;

    [[nodiscard]] std::uint32_t GetVideoBitRate() const noexcept { return m_videoBitRate; }
    void SetVideoBitRate(std::uint32_t bitsPerSecond) noexcept { m_videoBitRate = bitsPerSecond; }

    /// The size in the file. Multiples of 4, up to 1920 x 1080.
    [[nodiscard]] const vxVideoSize& GetOutputSize() const noexcept { return m_outputSize; }
    void SetOutputSize(const vxVideoSize& size);

    /// The size of the frames that are handed in. Multiples of 4.
    [[nodiscard]] const vxVideoSize& GetInputSize() const noexcept { return m_inputSize; }
    void SetInputSize(const vxVideoSize& size);

    /// Frames a second. Opening refuses 0.
    [[nodiscard]] std::uint32_t GetFrameRate() const noexcept { return m_frameRate; }
    void SetFrameRate(std::uint32_t rate) noexcept { m_frameRate = rate; }

    /// An open stream keeps the one that it had then.
    [[nodiscard]] std::uint32_t GetVideoInputFormat() const noexcept { return m_videoInputFormat; }
    void SetVideoInputFormat(std::uint32_t format);

    [[nodiscard]] std::uint32_t GetMemoryLayout() const noexcept { return m_memoryLayout; }
    void SetMemoryLayout(std::uint32_t layout);

    [[nodiscard]] std::uint32_t GetAudioBitRate() const noexcept { return m_audioBitRate; }
    void SetAudioBitRate(std::uint32_t bitsPerSecond);

    [[nodiscard]] std::uint32_t GetAudioSampleRate() const noexcept { return m_audioSampleRate; }
    void SetAudioSampleRate(std::uint32_t samplesPerSecond);

    [[nodiscard]] std::uint32_t GetAudioBitsPerSample() const noexcept { return m_audioBitsPerSample; }
    void SetAudioBitsPerSample(std::uint32_t bits);

    /// 0 for whole numbers.
    [[nodiscard]] std::uint32_t GetAudioSampleFormat() const noexcept { return m_audioSampleFormat; }
    virtual void SetAudioSampleFormat(std::uint32_t format);

    /// How many bytes a frame has that is handed in.
    [[nodiscard]] std::size_t GetFrameBytes() const noexcept;

protected:
    explicit vxVideoStream(VideoInputFormat format) noexcept : m_videoInputFormat(format) {}

    void CheckNotOpen() const;
    void CheckOpen() const;

    /// What both writers make of the settings.
    [[nodiscard]] FilmFormat GetFilmFormat(std::uint32_t tracks) const;

private:
    std::uint32_t m_videoBitRate = 800000;
    std::uint32_t m_frameRate = 30;
    vxVideoSize m_outputSize{640, 480};
    vxVideoSize m_inputSize{640, 480};
    std::uint32_t m_memoryLayout = LowestRowFirst;
    std::uint32_t m_videoInputFormat;
    std::uint32_t m_audioSampleRate = 44100;
    std::uint32_t m_audioBitRate = 128000;
    std::uint32_t m_audioBitsPerSample = 16;
    std::uint32_t m_audioSampleFormat = 0;
};

} // namespace vxVideo
