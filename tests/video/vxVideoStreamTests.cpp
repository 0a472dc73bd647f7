/*
 * Writes short films with the stream classes and with FilmFile, then plays them back with FFmpeg
 * to see what was really stored. Film decodes a whole file and keeps its codec, size, rate, length
 * and the redness of two places. The pictures are red above and cyan below, so one that is upside
 * down or has its colors exchanged is noticed. A stream takes its settings first, then Open, the
 * frames and Close, and only then is the file read. Other tests cover what is refused, and that a
 * failed film leaves an older file of that name as it was.
 */
#include <video/FilmFile.h>
#include <video/vxMediaFoundationVideoStream.h>
#include <video/vxVFWVideoStream.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/FullDisk.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <functional>
#include <memory>

// The FFmpeg headers declare C functions. Without this block the linker would look for them under
// C++ names.
extern "C"
{
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

namespace
{

using misc::vxFileName;
using vxVideo::vxMediaFoundationVideoStream;
using vxVideo::vxVFWVideoStream;
using vxVideo::vxVideoStream;
using Tracks = vxVideoStream::Tracks;

// The first letter goes into the lowest byte: 'M' is 0x4D, 'J' 0x4A, 'P' 0x50 and 'G' 0x47, which
// gives 0x47504A4D.
constexpr std::uint32_t MotionJpeg = 'M' | 'J' << 8 | 'P' << 16 | 'G' << 24;
constexpr std::uint32_t H263 = 'H' | '2' << 8 | '6' << 16 | '3' << 24; // only for some sizes
constexpr std::uint32_t PlainPictures = 'D' | 'I' << 8 | 'B' << 16 | ' ' << 24;

/// What a player sees of a film.
struct Film
{
    // Reads and decodes the film to its end. The values of a picture are overwritten by the next
    // one, so size, length and redness are those of the last.
    explicit Film(const std::filesystem::path& path)
    {
        AVFormatContext* opened = nullptr;
        if (avformat_open_input(&opened, path.c_str(), nullptr, nullptr) < 0 ||
            avformat_find_stream_info(opened, nullptr) < 0)
            throw std::runtime_error("no film");
        // avformat_close_input wants the address of a pointer and sets that pointer to null, so
        // the deleter passes its own copy.
        const std::unique_ptr<AVFormatContext, void (*)(AVFormatContext*)> file(
            opened, [](AVFormatContext* format) { avformat_close_input(&format); });
        const AVCodec* codec = nullptr;
        const int pictures = av_find_best_stream(file.get(), AVMEDIA_TYPE_VIDEO, -1, -1, &codec, 0);
        hasSound = av_find_best_stream(file.get(), AVMEDIA_TYPE_AUDIO, -1, -1, nullptr, 0) >= 0;
        const AVStream& stream = *file->streams[pictures];
        codecId = stream.codecpar->codec_id;
        rate = av_q2d(stream.avg_frame_rate);

        AVCodecContext* decoder = avcodec_alloc_context3(codec);
        avcodec_parameters_to_context(decoder, stream.codecpar);
        avcodec_open2(decoder, codec, nullptr);
        AVPacket* const packet = av_packet_alloc();
        AVFrame* frame = av_frame_alloc();
        // The round after the last packet sends null, which makes the decoder hand out the
        // pictures it still holds back. Without it, count could fall short of what was written.
        for (bool isAtEnd = false; !isAtEnd;)
        {
            isAtEnd = av_read_frame(file.get(), packet) < 0;
            if (isAtEnd || packet->stream_index == pictures)
                avcodec_send_packet(decoder, isAtEnd ? nullptr : packet);
            av_packet_unref(packet);
            // A packet may yield no picture or several, so this goes on until the decoder has no
            // more to give.
            while (avcodec_receive_frame(decoder, frame) == 0)
            {
                ++count;
                width = frame->width;
                height = frame->height;
                // A time stamp says when a picture begins, so one period is added. At a rate of 20
                // the 30th picture begins at 29 / 20 = 1.45 s, and the film ends at 1.5 s.
                lengthInSeconds =
                    static_cast<double>(frame->best_effort_timestamp) * av_q2d(stream.time_base) + 1 / rate;
                if (frame->data[2] != nullptr) // Cr, unless it isn't compressed
                {
                    // Both samples lie ten rows from an edge. The plane is taken to have half as
                    // many rows as the picture, so for a height of 240 the lower one is in row 110
                    // of 120. Rows are linesize bytes apart, which can be more than their width.
                    upperRed = frame->data[2][10 * frame->linesize[2] + 10];
                    lowerRed = frame->data[2][(height / 2 - 10) * frame->linesize[2] + 10];
                }
            }
        }
        av_frame_free(&frame);
        avcodec_free_context(&decoder);
        // av_packet_free sets the pointer it is given to null, which packet, being const, does not
        // allow.
        AVPacket* gone = packet;
        av_packet_free(&gone);
    }

    AVCodecID codecId = AV_CODEC_ID_NONE;
    int width = 0;
    int height = 0;
    double rate = 0;
    int count = 0;
    double lengthInSeconds = 0;
    bool hasSound = false;
    int upperRed = 0; ///< in the last picture, above 128 for red, below it for its opposite
    int lowerRed = 0;
};

/// Red above, cyan below, the lowest row first.
std::vector<std::byte> MakeFrame(const vxVideoStream& stream)
{
    const std::size_t bytesPerPixel = stream.GetVideoInputFormat() == vxVideoStream::FourBytes ? 4 : 3;
    std::vector<std::byte> frame(stream.GetFrameBytes());
    for (std::size_t i = 0; i < frame.size(); ++i)
    {
        // The bytes of a pixel are blue, green and red, so the one at index 2 is red. Counting
        // like this needs rows that follow each other without padding.
        const bool isRed = i % bytesPerPixel == 2;
        // As the lowest row comes first, the upper half of the picture is the second half of the
        // bytes.
        const bool isAbove = i >= frame.size() / 2;
        // Above, red is 220 and the others are 20. Below it is the other way round, which gives
        // cyan.
        frame[i] = std::byte{isRed == isAbove ? std::uint8_t{220} : std::uint8_t{20}};
    }
    return frame;
}

// GoogleTest makes a new fixture for each test, so films of the same name in different tests do
// not meet.
class vxVideoStreamTest : public testing::Test
{
protected:
    [[nodiscard]] vxFileName GetName(const char* name) const
    {
        return {misc::vxstring((folder.Path() / name).string()), false};
    }

    tests::TemporaryFolder folder;
};

TEST_F(vxVideoStreamTest, WritesFilmsThatPlayersTake)
{
    const struct
    {
        const char* name;
        misc::vxAutoPointer<vxVideoStream> stream;
        vxVideo::vxVideoSize output;
        vxVideoStream::MemoryLayout layout;
        bool hasSound;
        AVCodecID codec;
    } cases[] = {{"plain.mp4",
                  vxMediaFoundationVideoStream::Create(),
                  {320, 240},
                  vxVideoStream::LowestRowFirst,
                  false,
                  AV_CODEC_ID_H264},
                 {"turned.mkv",
                  vxMediaFoundationVideoStream::Create(),
                  {320, 240},
                  vxVideoStream::HighestRowFirst,
                  false,
                  AV_CODEC_ID_H264},
                 {"smaller with sound.mp4",
                  vxMediaFoundationVideoStream::Create(),
                  {160, 120},
                  vxVideoStream::LowestRowFirst,
                  true,
                  AV_CODEC_ID_H264},
                 {"codec.avi",
                  misc::MakeAutoPointer<vxVFWVideoStream>(MotionJpeg),
                  {320, 240},
                  vxVideoStream::LowestRowFirst,
                  false,
                  AV_CODEC_ID_MJPEG},
                 {"without extension",
                  misc::MakeAutoPointer<vxVFWVideoStream>(MotionJpeg),
                  {320, 240},
                  vxVideoStream::LowestRowFirst,
                  false,
                  AV_CODEC_ID_MJPEG}};
    for (const auto& [name, stream, output, layout, hasSound, codec] : cases)
    {
        SCOPED_TRACE(name);
        ASSERT_TRUE(stream);
        // The settings come before Open, as an open stream refuses a new size.
        stream->SetInputSize({320, 240});
        stream->SetOutputSize(output);
        stream->SetMemoryLayout(layout);
        stream->SetFrameRate(20);
        // The plus turns the enumerator into an integer, the type that the other branch has.
        stream->Open(GetName(name), hasSound ? Tracks::Video | Tracks::Audio : +Tracks::Video);
        const std::vector<std::byte> frame = MakeFrame(*stream);
        for (int i = 0; i < 30; ++i)
            stream->WriteVideoFrame(frame.data());
        // 44,100 samples of two bytes, and silence, as they are zeros.
        if (hasSound)
            stream->WriteAudioSamples(std::vector<std::byte>(2 * 44100).data(), 44100);
        stream->Close();

        const Film film(folder.Path() / name);
        EXPECT_EQ(film.codecId, codec);
        EXPECT_EQ(film.width, output.width);
        EXPECT_EQ(film.height, output.height);
        EXPECT_DOUBLE_EQ(film.rate, 20);
        EXPECT_EQ(film.count, 30);
        EXPECT_NEAR(film.lengthInSeconds, 1.5, 0.01);
        EXPECT_EQ(film.hasSound, hasSound);
        // The same bytes are written for both layouts. Taken as highest row first, their red half
        // ends up below.
        const bool isRedAbove = layout == vxVideoStream::LowestRowFirst;
        // Red at 220 beside 20 gives a Cr of about 216, or 228 in full range, and cyan one of
        // about 40, or 28. The limits leave room for what compression changes.
        EXPECT_GT(isRedAbove ? film.upperRed : film.lowerRed, 190);
        EXPECT_LT(isRedAbove ? film.lowerRed : film.upperRed, 70);
    }
}

TEST_F(vxVideoStreamTest, RefusesWhatNoFilmCanHave)
{
    const auto stream = vxMediaFoundationVideoStream::Create();
    const auto named = misc::MakeAutoPointer<vxVFWVideoStream>(MotionJpeg);
    // The cases run in this order on the same two streams. 1924 is a multiple of 4 and fails at
    // the limit; 1922 exceeds the limit as well, but the multiple is checked first. Sample format
    // 1 is refused by one class and taken by the other. On a closed stream, WriteVideoFrame raises
    // and Close does nothing harmful.
    const struct
    {
        std::function<void()> set;
        const char16_t* text; ///< null when it is taken
    } cases[] = {{[&] { stream->SetOutputSize({1920, 1080}); }, nullptr},
                 {[&] { stream->SetOutputSize({1924, 1080}); },
                  u"Invalid video output size, must not exceed 1920x1080 (Full HD)"},
                 {[&] { stream->SetOutputSize({1922, 1080}); },
                  u"Invalid video output size, width and height must be multiples of 4"},
                 {[&] { stream->SetInputSize({0, 0}); }, nullptr},
                 {[&] { stream->SetInputSize({640, 481}); },
                  u"Invalid video input size, width and height must be multiples of 4"},
                 {[&] { stream->SetVideoInputFormat(2); }, u"Invalid video input format"},
                 {[&] { stream->SetMemoryLayout(2); }, u"Invalid memory layout"},
                 {[&] { stream->SetAudioBitRate(112000); }, u"Invalid audio bit rate"},
                 {[&] { stream->SetAudioSampleRate(32000); }, u"Invalid audio sample rate"},
                 {[&] { stream->SetAudioBitsPerSample(24); }, u"Invalid value for audio bits per sample"},
                 {[&] { stream->SetAudioSampleFormat(1); }, u"Invalid audio sample format"},
                 {[&] { named->SetAudioSampleFormat(1); }, nullptr},
                 {[&] { stream->WriteVideoFrame(nullptr); }, u"Can only call method on an open stream"},
                 {[&] { stream->Close(); }, nullptr}};
    for (const auto& [set, text] : cases)
        if (text == nullptr)
            EXPECT_NO_THROW(set());
        else
            EXPECT_THAT(set, tests::Raises(0, text));

    // The cases have left an input size of 0 by 0, so both sizes are set again before Open.
    stream->SetInputSize({64, 64});
    stream->SetOutputSize({64, 64});
    for (const std::string kind : {"gif", "webm"})
        EXPECT_THAT([&] { stream->Open(GetName(("film." + kind).c_str()), Tracks::Video); },
                    tests::Raises(0,
                                  misc::vxstring(u"Files of the kind \"") + misc::vxstring(kind) +
                                      u"\" don't take films with this codec. Those do whose names end in "
                                      u".mp4, .mkv or .avi."));
    // The stream opens after two refusals, so a failed Open leaves it closed and ready for another
    // try.
    stream->Open(GetName("open.mp4"), Tracks::Video);
    // A size of 1 by 1 is no multiple of 4 either, but that the stream is open is checked first.
    EXPECT_THAT([&] { stream->SetOutputSize({1, 1}); }, tests::Raises(0, u"Cannot call method on an open stream"));
    EXPECT_THAT([&] { stream->WriteAudioSamples(nullptr, 0); }, tests::Raises(0, u"No audio stream."));
}

/// H.264 takes no odd sizes, so this is a film that nothing writes with it here either.
TEST_F(vxVideoStreamTest, WritesMpeg4WhereNothingWritesH264)
{
    for (const char* const name : {"film.mp4", "film.mkv", "film.avi"})
    {
        SCOPED_TRACE(name);
        // FilmFile is used directly, because the stream classes refuse sizes like 321 by 241 that
        // are no multiples of 4. The pictures have to be scaled by one pixel each way.
        vxVideo::FilmFormat format;
        format.input = {320, 240};
        format.output = {321, 241};
        format.frameRate = 20;
        format.bitRate = 2'000'000;
        vxVideo::FilmFile file(GetName(name).GetFullPath(), format);
        // A picture has the input's size, not the output's: 4 * 320 * 240 = 307,200 bytes.
        std::vector<std::byte> picture(std::size_t{4} * 320 * 240);
        for (std::size_t i = 0; i < picture.size(); ++i) // red above, cyan below, the lowest row first
            picture[i] = std::byte{(i % 4 == 2) == (i >= picture.size() / 2) ? std::uint8_t{220} : std::uint8_t{20}};
        for (int i = 0; i < 20; ++i)
            file.AddPicture(picture);
        // The file is complete only after this, so it is read afterwards.
        file.Finish();

        const Film film(folder.Path() / name);
        EXPECT_EQ(film.codecId, AV_CODEC_ID_MPEG4);
        EXPECT_EQ(film.width, 321);
        EXPECT_EQ(film.height, 241);
        EXPECT_DOUBLE_EQ(film.rate, 20);
        EXPECT_EQ(film.count, 20);
        EXPECT_NEAR(film.lengthInSeconds, 1, 0.01);
        EXPECT_GT(film.upperRed, 190);
        EXPECT_LT(film.lowerRed, 70);
    }
}

/// Also in files whose names tell of another one, or of no film at all.
TEST_F(vxVideoStreamTest, WritesTheCodecThatTheHostNames)
{
    // Plain pictures are not split into color planes, so Film takes no redness from them. Codec
    // and count are what is compared here.
    const struct
    {
        const char* name;
        std::uint32_t codec;
        AVCodecID written;
    } cases[] = {{"film.mp4", MotionJpeg, AV_CODEC_ID_MJPEG},
                 {"film.mkv", MotionJpeg, AV_CODEC_ID_MJPEG},
                 {"film.ts", MotionJpeg, AV_CODEC_ID_MJPEG},
                 {"film.png", MotionJpeg, AV_CODEC_ID_MJPEG},
                 {"film.avi", PlainPictures, AV_CODEC_ID_RAWVIDEO}};
    for (const auto& [name, codec, written] : cases)
    {
        vxVFWVideoStream stream(codec);
        // Neither size nor rate has been set, so the defaults have to be enough for a film.
        stream.Open(GetName(name), Tracks::Video);
        for (int i = 0; i < 3; ++i)
            stream.WriteVideoFrame(MakeFrame(stream).data());
        stream.Close();
        const Film film(folder.Path() / name);
        EXPECT_EQ(film.codecId, written) << name;
        EXPECT_EQ(film.count, 3) << name;
    }
}

TEST_F(vxVideoStreamTest, KeepsTheOldFilmUntilTheNewOneIsWhole)
{
    // A short text instead of a film. While it can be read back, nothing has replaced the file.
    const std::filesystem::path path = folder.Path() / "film.avi";
    tests::WriteBytes(path, "old");
    const auto keepsOldFilm = [&] { return tests::ReadBytes(path) == "old"; };

    // One code without a codec, and one whose codec does not take the stream's default size. Both
    // lead to the same error.
    for (const std::uint32_t codec : {std::uint32_t{'?' | '?' << 8}, H263})
    {
        vxVFWVideoStream unknown(codec);
        EXPECT_THAT([&] { unknown.Open(GetName("film.avi"), Tracks::Video); },
                    tests::Raises(0x80044071,
                                  u"AVI Compressed Stream creation failed. A suitable compressor cannot be found."));
    }

    vxVFWVideoStream known(MotionJpeg);
    EXPECT_THAT([&] { known.Open(GetName("missing/film.avi"), Tracks::Video); }, tests::Raises(0x8004406F));
    // From here on one setting at a time is spoilt and then put right, so that each refusal has a
    // single cause.
    known.SetFrameRate(0);
    EXPECT_THAT([&] { known.Open(GetName("film.avi"), Tracks::Video); }, tests::Raises(0, u"Invalid video frame rate"));
    known.SetFrameRate(30);
    known.SetInputSize({0, 0});
    known.SetOutputSize({0, 0});
    EXPECT_THAT([&] { known.Open(GetName("film.avi"), Tracks::Video); },
                tests::Raises(0, u"Invalid video size, there is nothing to be seen"));
    known.SetInputSize({640, 480});
    known.SetOutputSize({640, 480});
    EXPECT_TRUE(keepsOldFilm());

    // Made after the sizes are back at 640 by 480, since MakeFrame asks the stream how many bytes
    // a frame has.
    const std::vector<std::byte> frame = MakeFrame(known);
    {
        known.Open(GetName("film.avi"), Tracks::Video);
        known.WriteVideoFrame(frame.data());
        // The film is begun before the disk fills up, so the failure meets the writing and not
        // Open. WriteVideoFrame lets no exception out; Close is where the caller learns of it. The
        // disk is released at the end of the block, before the files are looked at.
        const tests::FullDisk disk(100);
        EXPECT_NO_THROW({
            for (int i = 0; i < 30; ++i)
                known.WriteVideoFrame(frame.data());
        });
        EXPECT_THAT([&] { known.Close(); }, tests::Raises<vxVideo::vxVideoException>(0));
    }
    // Close has thrown and has closed the stream nevertheless.
    EXPECT_FALSE(known.IsOpen());
    EXPECT_TRUE(keepsOldFilm());

    {
        // Destroyed without Close: an unfinished film is dropped and does not take the place of
        // the old one.
        vxVFWVideoStream dropped(MotionJpeg);
        dropped.Open(GetName("film.avi"), Tracks::Video);
        dropped.WriteVideoFrame(frame.data());
    }
    EXPECT_TRUE(keepsOldFilm());
    // The single entry is film.avi, so none of the failed films has left a file beside it.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.Path()), {}), 1);
}

} // namespace
