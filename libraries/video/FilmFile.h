#pragma once

#include <misc/core/vxstring.h>

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>

namespace vxVideo
{

/// How the film is made of its pictures, and its sound of its samples.
struct FilmFormat
{
    struct Size
    {
        int width = 0;
        int height = 0;
    };

    struct Sound
    {
        int sampleRate = 0; ///< of one channel with 16 bits a sample
        int bitRate = 0;
    };

    Size input; ///< of the pictures that are handed in
    Size output;
    int frameRate = 0;
    int bytesPerPixel = 4;   ///< blue, green, red, and a byte without meaning when there are four
    bool isTopFirst = false; ///< otherwise the lowest row comes first

    int bitRate = 0; ///< where no codec is named
    /// Four characters, the first the lowest byte, 0 for none. Without, it is H.264, or MPEG-4 where nothing writes
    /// that.
    std::optional<std::uint32_t> codec;
    const char* container = "mp4"; ///< for files whose names don't tell
    bool hasPictures = true;
    std::optional<Sound> sound;
};

/// A film on its way into a file. The file that was there stays until Finish.
class FilmFile
{
public:
    /// What the libraries couldn't do, with their number for it.
    struct Failure
    {
        int code = 0;
        misc::vxstring reason;
    };
    /// Nothing compresses that way.
    struct NoCodec
    {
    };

    /// @throws std::system_error when the file can't be written
    /// @throws NoCodec
    /// @throws vxVideoException for a name that stands for files that don't take such films
    /// @throws Failure
    FilmFile(const misc::vxstring& path, const FilmFormat& format);
    FilmFile(const FilmFile&) = delete;
    FilmFile& operator=(const FilmFile&) = delete;
    ~FilmFile();

    /// Each shows for as long as the frame rate says.
    /// @throws std::system_error when the disk is full, as does what follows
    /// @throws Failure
    void AddPicture(std::span<const std::byte> picture);
    void AddSamples(std::span<const std::int16_t> samples);

    /// Ends the film and puts the file in its place.
    void Finish();

private:
    class Writer;
    class Track;
    class PictureTrack;
    class SoundTrack;

    std::unique_ptr<Writer> m_writer;
    std::unique_ptr<PictureTrack> m_pictures;
    std::unique_ptr<SoundTrack> m_sound;
};

} // namespace vxVideo
