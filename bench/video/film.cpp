/*
 * Two benchmarks encode the same 60 made-up pictures, which GetBrightness paints. FilmOfPictures
 * writes them with four bytes per pixel through a vxMediaFoundationVideoStream to a temporary
 * file, while EncoderAlone hands YUV frames straight to the H.264 encoder of libavcodec and drops
 * the packets. Both paint before the timed loop, so that only setting up, encoding and closing are
 * measured, and both count pictures as items.
 */
#include <video/vxMediaFoundationVideoStream.h>

#include <benchmark/benchmark.h>

#include <cmath>
#include <cstdio>
#include <filesystem>
#include <vector>

extern "C"
{
#include <libavcodec/avcodec.h>
#include <libavutil/opt.h>
}

/// A film in full HD, as the view hands in its pictures, beside the encoder alone, whose pictures have its own colours
/// already. The encoder works on several cores, so the time on the clock is what counts.

namespace
{

constexpr int Width = 1920;
constexpr int Height = 1080;
constexpr int Frames = 60;

/// Something like a machine that moves in front of an even background.
int GetBrightness(int x, int y, int frame)
{
    // The disc with radius 300 moves 5 pixels per picture, so its centre goes from x = 600 to 895
    // and it never leaves the picture.
    const bool isMachine = std::hypot(x - 600 - 5 * frame, y - 500) < 300;
    // Squares of 8 pixels alternate between 60 and 100, with 0 to 6 added as fine texture. At
    // (600, 500) in picture 0, 75 + 62 is odd and 300000 % 7 is 1, which makes 101.
    return isMachine ? 60 + (x / 8 + y / 8) % 2 * 40 + (x * y) % 7 : 230;
}

void FilmOfPictures(benchmark::State& state)
{
    std::vector<std::vector<std::byte>> pictures(Frames, std::vector<std::byte>(std::size_t{4} * Width * Height));
    // All four bytes of a pixel get the same value, so the order of the channels doesn't matter.
    for (int frame = 0; frame < Frames; ++frame)
        for (int i = 0; i < Width * Height; ++i)
            std::fill_n(pictures[static_cast<std::size_t>(frame)].begin() + std::ptrdiff_t{4} * i,
                        4,
                        static_cast<std::byte>(GetBrightness(i % Width, i / Width, frame)));
    const auto file = std::filesystem::temp_directory_path() / "bench.mp4";
    for (auto _ : state)
    {
        const auto stream = vxVideo::vxMediaFoundationVideoStream::Create();
        stream->SetInputSize({Width, Height});
        stream->SetOutputSize({Width, Height});
        stream->Open({misc::vxstring(file.string()), false}, vxVideo::vxVideoStream::Video);
        for (const auto& picture : pictures)
            stream->WriteVideoFrame(picture.data());
        stream->Close();
    }
    std::filesystem::remove(file);
    state.SetItemsProcessed(state.iterations() * Frames);
}

void EncoderAlone(benchmark::State& state)
{
    std::vector<AVFrame*> pictures;
    for (int number = 0; number < Frames; ++number)
    {
        AVFrame* const frame = av_frame_alloc();
        frame->format = AV_PIX_FMT_YUV420P;
        frame->width = Width;
        frame->height = Height;
        av_frame_get_buffer(frame, 0);
        // Rows are filled from the bottom up. A row may be longer in memory than the picture is
        // wide, hence linesize instead of Width.
        for (int y = 0; y < Height; ++y)
            for (int x = 0; x < Width; ++x)
                frame->data[0][y * frame->linesize[0] + x] =
                    static_cast<std::uint8_t>(GetBrightness(x, Height - 1 - y, number));
        // 128 is the neutral value of both colour planes, which leaves grey. They have half as
        // many rows as the brightness.
        for (const int plane : {1, 2})
            std::fill_n(frame->data[plane], frame->linesize[plane] * Height / 2, std::uint8_t{128});
        // Counted in units of time_base, 1/30 s, so the film lasts two seconds.
        frame->pts = number;
        pictures.push_back(frame);
    }
    for (auto _ : state)
    {
        const AVCodec* const encoder = avcodec_find_encoder(AV_CODEC_ID_H264);
        AVCodecContext* codec = avcodec_alloc_context3(encoder);
        codec->width = Width;
        codec->height = Height;
        codec->pix_fmt = AV_PIX_FMT_YUV420P;
        codec->time_base = {1, 30};
        codec->bit_rate = 800000;
        // Lifts the codec's messages above the usual log limit, to keep them out of the results.
        codec->log_level_offset = 100;
        // Both options have to be set before avcodec_open2, which reads them.
        av_opt_set(codec->priv_data, "profile", "baseline", 0);
        av_opt_set(codec->priv_data, "preset", "veryfast", 0);
        avcodec_open2(codec, encoder, nullptr);
        AVPacket* packet = av_packet_alloc();
        // A null picture tells the encoder to hand out what it still holds back. It is taken off
        // again below, or the next iteration would have an end in the middle.
        pictures.push_back(nullptr); // the end
        for (const AVFrame* const picture : pictures)
        {
            avcodec_send_frame(codec, picture);
            // One picture may yield no packet or several, so this takes packets until the encoder
            // wants more input or is done.
            while (avcodec_receive_packet(codec, packet) == 0)
                av_packet_unref(packet);
        }
        pictures.pop_back();
        av_packet_free(&packet);
        avcodec_free_context(&codec);
    }
    for (AVFrame*& picture : pictures)
        av_frame_free(&picture);
    state.SetItemsProcessed(state.iterations() * Frames);
}

BENCHMARK(EncoderAlone)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
BENCHMARK(FilmOfPictures)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

} // namespace
