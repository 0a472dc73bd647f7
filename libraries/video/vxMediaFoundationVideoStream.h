#pragma once

#include <video/vxVideoStream.h>

#include <misc/core/vxAutoPointer.h>

#include <mutex>

namespace vxVideo
{

/// Writes H.264, and AAC where sound is asked for: what every player takes.
class vxMediaFoundationVideoStream final : public vxVideoStream
{
public:
    /// Empty where the libraries that write films are missing.
    [[nodiscard]] static misc::vxAutoPointer<vxVideoStream> Create();

    /// Use Create.
    vxMediaFoundationVideoStream() noexcept;
    /// Drops what has gone wrong.
    ~vxMediaFoundationVideoStream() override;

    void Open(const misc::vxFileName& path, std::uint32_t tracks) override;
    void WriteVideoFrame(const std::byte* frame) override;
    void WriteAudioSamples(const std::byte* samples, std::int32_t count) override;
    void Close() override;
    [[nodiscard]] bool IsOpen() const noexcept override { return m_film != nullptr; }

    /// 0 only.
    void SetAudioSampleFormat(std::uint32_t format) override;

private:
    template <class Action>
    void Write(Tracks track, const char16_t* isMissing, const Action& write);

    std::unique_ptr<FilmFile> m_film;
    std::size_t m_frameBytes = 0;
    std::uint32_t m_tracks = 0;
    std::mutex m_writing; ///< pictures and sound come from threads of their own
};

} // namespace vxVideo
