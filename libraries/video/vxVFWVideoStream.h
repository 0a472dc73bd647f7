#pragma once

#include <video/vxVideoException.h>
#include <video/vxVideoStream.h>

#include <misc/core/vxAutoPointer.h>

#include <optional>

namespace vxVideo
{

/// Writes pictures that a codec of the host's choice compresses, each for itself, so that any of them can be cut out.
/// There is no sound.
class vxVFWVideoStream final : public vxVideoStream
{
public:
    /// @param codec its four characters, the first in the lowest byte
    explicit vxVFWVideoStream(std::uint32_t codec) noexcept;
    /// Drops what has gone wrong.
    ~vxVFWVideoStream() override;

    /// Nothing is opened without the video track.
    /// @throws vxVideoException 0x80044071 when nothing compresses that way, 0x8004406F when the file can't be written
    void Open(const misc::vxFileName& path, std::uint32_t tracks) override;
    /// A frame that is lost doesn't end the film; Close tells of it.
    void WriteVideoFrame(const std::byte* frame) override;
    void WriteAudioSamples(const std::byte* /*samples*/, std::int32_t /*count*/) override {}
    void Close() override;
    [[nodiscard]] bool IsOpen() const noexcept override { return m_film != nullptr; }

private:
    std::uint32_t m_codec;
    std::unique_ptr<FilmFile> m_film;
    std::size_t m_frameBytes = 0;
    std::optional<vxVideoException> m_failure; ///< the first one
};

} // namespace vxVideo
