/*
 * Encodes pictures and sound with the FFmpeg libraries and packs both into one container, whose
 * bytes go through callbacks into a replacement file. The order matters: the writer makes the
 * container, the tracks add their streams to it, then the header is written, and only then may
 * packets follow. A track turns what it gets into frames with a running time stamp, and the
 * encoder's packets go to the writer in the stream's own time base. Finish empties the encoders
 * before it writes the trailer and commits the file. Failing library calls become exceptions,
 * while those from the file wait in the writer until the library has returned.
 */
#include <video/FilmFile.h>

#include <video/avlibraries.h>
#include <video/vxVideoException.h>

#include <platform/FileReplacement.h>
#include <platform/text.h>

#include <algorithm>
#include <array>
#include <exception>
#include <vector>

namespace vxVideo
{
namespace
{

// Find gives null where the libraries are missing, so their presence has to be settled before
// anybody makes a FilmFile.
const AvLibraries& GetLibraries()
{
    return *AvLibraries::Find();
}

// Hands back results from 0 up, which may be counts, and throws a Failure with the library's own
// text for negative ones.
int Check(int result)
{
    if (result >= 0)
        return result;
    std::array<char, AV_ERROR_MAX_STRING_SIZE> text{};
    GetLibraries().av_strerror(result, text.data(), text.size());
    throw FilmFile::Failure{result, platform::DecodeText(text.data())};
}

// The libraries' allocators tell a failure only by null, so it is reported as a lack of memory.
// Check throws for that code, so null never gets back to the caller.
template <class T>
T* CheckMade(T* object)
{
    if (object == nullptr)
        Check(AVERROR(ENOMEM));
    return object;
}

// Each type of the libraries has its own way to be freed. Functions that take the address of a
// pointer also clear it, which here touches only the parameter.
struct Deleter
{
    void operator()(AVFrame* frame) const { GetLibraries().av_frame_free(&frame); }
    void operator()(AVPacket* packet) const { GetLibraries().av_packet_free(&packet); }
    void operator()(AVCodecContext* codec) const { GetLibraries().avcodec_free_context(&codec); }
    void operator()(AVFormatContext* format) const { GetLibraries().avformat_free_context(format); }
    void operator()(SwsContext* scaler) const { GetLibraries().sws_freeContext(scaler); }
    void operator()(AVIOContext* stream) const
    {
        // The buffer is freed through the stream, because the library may have put another one in
        // place of the one it was given. Freeing the context alone would leave it behind.
        GetLibraries().av_freep(&stream->buffer);
        GetLibraries().avio_context_free(&stream);
    }
};

template <class T>
using Owned = std::unique_ptr<T, Deleter>;

/// Has what fails here told only to whoever calls, not on the error stream.
constexpr int QuietOffset = AV_LOG_DEBUG - AV_LOG_ERROR;

} // namespace

/// The container, and its way into the file.
class FilmFile::Writer
{
public:
    Writer(const misc::vxstring& path, const FilmFormat& film) : m_file(path)
    {
        constexpr int BufferSize = 1 << 16;
        const AvLibraries& av = GetLibraries();
        AVFormatContext* format = nullptr;
        const AVOutputFormat* kind = av.av_guess_format(nullptr, platform::EncodeUtf8(path).c_str(), nullptr);
        // The file's name decides on the container if that kind can hold such a film. Otherwise
        // film.container does, for example for a name without an ending.
        if (kind == nullptr || !HoldsFilms(*kind, film.codec.has_value()))
            kind = av.av_guess_format(film.container, nullptr, nullptr);
        Check(av.avformat_alloc_output_context2(&format, kind, nullptr, nullptr));
        // Owned from here on, so that it is freed when one of the next steps throws.
        m_format.reset(format);

        // The buffer has to come from the library's own allocator, since the library may
        // reallocate or free it. The stream keeps the address of this writer for its callbacks, so
        // the writer must stay where it is.
        const auto buffer = static_cast<unsigned char*>(CheckMade(av.av_malloc(BufferSize)));
        m_stream.reset(CheckMade(av.avio_alloc_context(buffer, BufferSize, 1, this, nullptr, &Write, &Seek)));
        m_format->pb = m_stream.get();
    }

    [[nodiscard]] AVFormatContext& GetFormat() const noexcept { return *m_format; }

    // Needs the streams of all tracks, as the header describes them. It may also change their time
    // bases.
    void Begin()
    {
        const int result = GetLibraries().avformat_write_header(m_format.get(), nullptr);
        // A refused combination of container and codec shows up as EINVAL. When an exception from
        // the file is waiting, that one is the cause, and CheckWritten throws it instead.
        if (result == AVERROR(EINVAL) && !m_error)
            throw vxVideoException(0,
                                   u"Files of the kind \"" + platform::DecodeText(m_format->oformat->name) +
                                       u"\" don't take films with this codec. Those do whose names end in "
                                       u".mp4, .mkv or .avi.");
        CheckWritten(result);
    }

    void AddPacket(AVPacket& packet)
    {
        // The library takes over the packet's data and leaves the packet blank, so the track can
        // fill the same one again. It may hold packets back to put pictures and sound in the order
        // of their times.
        CheckWritten(GetLibraries().av_interleaved_write_frame(m_format.get(), &packet));
    }

    void Finish()
    {
        // Only a complete trailer leads to Commit. If writing it throws, the file that was there
        // stays.
        CheckWritten(GetLibraries().av_write_trailer(m_format.get()));
        m_file.Commit();
    }

private:
    /// Those for single pictures don't write into our file. A codec that somebody has named has to be told to players.
    static bool HoldsFilms(const AVOutputFormat& kind, bool namesCodec)
    {
        return kind.video_codec != AV_CODEC_ID_NONE && (kind.flags & AVFMT_NOFILE) == 0 &&
               (!namesCodec || kind.codec_tag != nullptr);
    }

    /// Exceptions wait while the libraries are on the way.
    template <class Action>
    static std::int64_t Attempt(void* writer, const Action& action) noexcept
    {
        // This runs below C code, through which no exception may pass, so it is kept here and the
        // library only sees an I/O error.
        auto& self = *static_cast<Writer*>(writer);
        try
        {
            return action(self);
        }
        catch (...)
        {
            // The first exception is kept, since later ones tend to be its consequences.
            if (!self.m_error)
                self.m_error = std::current_exception();
            return AVERROR(EIO);
        }
    }

    static int Write(void* writer, std::uint8_t* bytes, int count)
    {
        return static_cast<int>(Attempt(writer,
                                        [bytes, count](Writer& self)
                                        {
                                            self.m_file.Write(bytes, static_cast<std::size_t>(count));
                                            return count;
                                        }));
    }

    static std::int64_t Seek(void* writer, std::int64_t offset, int origin)
    {
        return Attempt(writer,
                       [offset, origin](Writer& self) -> std::int64_t
                       {
                           platform::File& file = self.m_file.GetFile();
                           // The library asks for the size this way, and the position must not
                           // move for it.
                           if ((origin & AVSEEK_SIZE) != 0)
                               return static_cast<std::int64_t>(file.GetSize());
                           if (origin != SEEK_SET)
                               return AVERROR(EINVAL);
                           file.SetPosition(static_cast<std::uint64_t>(offset));
                           return offset;
                       });
    }

    void CheckWritten(int result)
    {
        // Asked before the result and even when that is good, as a callback may have failed
        // without the call telling. The exchange clears the error, so that it is thrown only once.
        if (const std::exception_ptr error = std::exchange(m_error, nullptr))
            std::rethrow_exception(error);
        Check(result);
    }

    // Declared before the stream, so it goes after it and the callbacks have a file for as long as
    // there is a stream.
    platform::FileReplacement m_file;
    std::exception_ptr m_error;
    Owned<AVFormatContext> m_format;
    Owned<AVIOContext> m_stream;
};

/// What pictures and sound have in common: an encoder, and a place in the container.
class FilmFile::Track
{
public:
    Track(Writer& writer, const AVCodec* codec) : m_writer(writer)
    {
        // Null means that the libraries have no encoder for this codec, which lets
        // PictureTrack::Create try another.
        if (codec == nullptr)
            throw NoCodec();
        m_codec.reset(CheckMade(GetLibraries().avcodec_alloc_context3(codec)));
        // Moves the encoder's errors to the level of debugging messages, which the usual log level
        // leaves out.
        m_codec->log_level_offset = QuietOffset;
        // Containers such as MP4 keep the codec's parameters once in their header. This has to be
        // set before the encoder is opened.
        if ((writer.GetFormat().oformat->flags & AVFMT_GLOBALHEADER) != 0)
            m_codec->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    }

    /// Everything but this has to be set up before.
    /// @throws NoCodec also for an encoder whose device is missing, or that doesn't take pictures of this size
    void Open()
    {
        const AvLibraries& av = GetLibraries();
        if (av.avcodec_open2(m_codec.get(), m_codec->codec, nullptr) < 0)
            throw NoCodec();
        // The stream is made only after the encoder has opened. A failed try with H.264 thus
        // leaves no stream in the container, and MPEG-4 can follow with the same writer.
        m_stream = CheckMade(av.avformat_new_stream(&m_writer.GetFormat(), nullptr));
        // Only a proposal: writing the header may change it, which is why Write converts the times
        // of each packet.
        m_stream->time_base = m_codec->time_base;
        m_stream->avg_frame_rate = m_codec->framerate;
        Check(av.avcodec_parameters_from_context(m_stream->codecpar, m_codec.get()));
        AVCodecParameters& told = *m_stream->codecpar;
        // A tag that means nothing or something else in this container would make it refuse the
        // stream. With 0 it picks its own.
        if (av.av_codec_get_id(m_writer.GetFormat().oformat->codec_tag, told.codec_tag) != told.codec_id)
            told.codec_tag = 0; // this container has another name for it
    }

    /// @param frame null for the end
    void Encode(const AVFrame* frame)
    {
        const AvLibraries& av = GetLibraries();
        Check(av.avcodec_send_frame(m_codec.get(), frame));
        // Encoders hold frames back, so one frame may yield no packet or several. EAGAIN asks for
        // the next frame, and EOF comes once null has drained the encoder.
        while (true)
        {
            const int result = av.avcodec_receive_packet(m_codec.get(), m_packet.get());
            if (result == AVERROR(EAGAIN) || result == AVERROR_EOF)
                return;
            Check(result);
            Write(*m_packet);
        }
    }

    [[nodiscard]] AVCodecContext& GetCodec() const noexcept { return *m_codec; }

private:
    void Write(AVPacket& packet)
    {
        // One tick of the codec's time base is one picture, so 1 is the right length where the
        // encoder gives none.
        if (packet.duration == 0 && m_codec->codec_type == AVMEDIA_TYPE_VIDEO)
            packet.duration = 1;
        packet.stream_index = m_stream->index;
        // At 25 pictures a second and a stream time base of 1/12800, a duration of 1 becomes 512.
        GetLibraries().av_packet_rescale_ts(&packet, m_codec->time_base, m_stream->time_base);
        m_writer.AddPacket(packet);
    }

    Writer& m_writer;
    Owned<AVCodecContext> m_codec;
    Owned<AVPacket> m_packet{CheckMade(GetLibraries().av_packet_alloc())};
    // Belongs to the container, and is null until Open.
    AVStream* m_stream = nullptr;
};

// Scales pictures and converts their colours for the encoder, and uses the running number of each
// as its time. The settings of the encoder have to be complete before the track is opened, and the
// frame takes its format and size from them.
class FilmFile::PictureTrack
{
public:
    /// @param encoder null for none
    PictureTrack(Writer& writer, const FilmFormat& format, const AVCodec* encoder)
        : m_format(format), m_track(writer, encoder)
    {
        const AvLibraries& av = GetLibraries();
        AVCodecContext& codec = m_track.GetCodec();
        codec.width = format.output.width;
        codec.height = format.output.height;
        // With one tick for each picture, the time stamp is simply the picture's number.
        codec.time_base = {1, format.frameRate};
        codec.framerate = {format.frameRate, 1};
        codec.sample_aspect_ratio = {1, 1};
        codec.pix_fmt = ChoosePixels(*codec.codec);
        codec.thread_count = 3; // enough for full HD; more take far more time of the cores, which the simulation needs
        SetColours(codec);
        if (format.codec)
        {
            codec.codec_tag = *format.codec;
            codec.gop_size = 1; // each picture for itself, as fine as can be
            // A fixed quantizer of 1, given in the libraries' lambda units, takes the place of a
            // bit rate.
            codec.flags |= AV_CODEC_FLAG_QSCALE;
            codec.global_quality = FF_QP2LAMBDA;
        }
        else
        {
            codec.bit_rate = format.bitRate;
        }
        // The results of setting these options aren't checked: an H.264 encoder that doesn't know
        // them keeps its own defaults.
        if (!format.codec && codec.codec_id == AV_CODEC_ID_H264)
        {
            codec.profile = FF_PROFILE_H264_CONSTRAINED_BASELINE;
            av.av_opt_set(codec.priv_data, "profile", "baseline", 0);
            av.av_opt_set(codec.priv_data, "preset", "veryfast", 0);
        }
        m_track.Open();

        // The frame needs its format and size before av_frame_get_buffer can tell how much memory
        // to get.
        m_picture->format = codec.pix_fmt;
        m_picture->width = codec.width;
        m_picture->height = codec.height;
        Check(av.av_frame_get_buffer(m_picture.get(), 0));
        MakeScaler(codec);
    }

    /// Some builds of the libraries lack H.264, and some have it only for devices that aren't there.
    static std::unique_ptr<PictureTrack> Create(Writer& writer, const FilmFormat& format)
    {
        // There is no second choice for a codec that somebody has named, so NoCodec reaches the
        // caller.
        if (format.codec)
            return std::make_unique<PictureTrack>(writer, format, FindNamedEncoder(*format.codec));
        const auto make = [&](AVCodecID codec)
        { return std::make_unique<PictureTrack>(writer, format, GetLibraries().avcodec_find_encoder(codec)); };
        try
        {
            return make(AV_CODEC_ID_H264);
        }
        catch (const NoCodec&)
        {
            return make(AV_CODEC_ID_MPEG4); // which all of them have, and most players
        }
    }

    void Add(std::span<const std::byte> pixels)
    {
        const AvLibraries& av = GetLibraries();
        // Rows have to follow each other without padding, and the picture has to hold input.height
        // of them.
        const int rowSize = m_format.input.width * m_format.bytesPerPixel;
        const auto first = reinterpret_cast<const std::uint8_t*>(pixels.data());
        // The scaler wants the top row first. When the lowest comes first, it starts at the last
        // row and steps backwards: for 640 x 480 with 4 bytes a pixel, at byte 1226240 with a step
        // of -2560.
        const std::uint8_t* top =
            m_format.isTopFirst ? first : first + std::ptrdiff_t{rowSize} * (m_format.input.height - 1);
        const int step = m_format.isTopFirst ? rowSize : -rowSize;

        // The encoder may still refer to the data of the picture before. In that case the frame
        // gets a buffer of its own, so that scaling doesn't change a picture that waits to be
        // encoded.
        Check(av.av_frame_make_writable(m_picture.get()));
        Check(
            av.sws_scale(m_scaler.get(), &top, &step, 0, m_format.input.height, m_picture->data, m_picture->linesize));
        m_picture->pts = m_count++;
        // With a fixed quantizer, encoders may take the quality from each frame and not from the
        // codec.
        if (m_format.codec)
            m_picture->quality = FF_QP2LAMBDA;
        m_track.Encode(m_picture.get());
    }

    // Fetches the pictures that the encoder still holds back. It takes no more after that.
    void Finish() { m_track.Encode(nullptr); }

private:
    static const AVCodec* FindNamedEncoder(std::uint32_t name)
    {
        const AvLibraries& av = GetLibraries();
        // The library walks through a list of tables up to a null, so the second entry has to
        // stay.
        const std::array tags = {av.avformat_get_riff_video_tags(), static_cast<const AVCodecTag*>(nullptr)};
        const AVCodecID id = av.av_codec_get_id(tags.data(), name);
        return id != AV_CODEC_ID_NONE ? av.avcodec_find_encoder(id) : nullptr;
    }

    /// What all players know, where the codec has it.
    static AVPixelFormat ChoosePixels(const AVCodec& codec)
    {
        if (codec.id == AV_CODEC_ID_MJPEG)
            return AV_PIX_FMT_YUVJ420P; // the only one that its standard knows
        if (codec.pix_fmts == nullptr)
            return AV_PIX_FMT_BGR24;
        // The order of the wanted formats decides, not that of the codec: one that lists BGRA
        // before BGR24 still gets BGR24. The codec's first format is left for when none of them
        // fits.
        for (const AVPixelFormat wanted : {AV_PIX_FMT_YUV420P, AV_PIX_FMT_BGR24, AV_PIX_FMT_BGRA})
            for (const AVPixelFormat* format = codec.pix_fmts; *format != AV_PIX_FMT_NONE; ++format)
                if (*format == wanted)
                    return wanted;
        return codec.pix_fmts[0];
    }

    static void SetColours(AVCodecContext& codec)
    {
        // Tells players which matrix and range to decode with. Both have to agree with what
        // MakeScaler sets for this format, or the colours shift. Other formats keep the defaults.
        if (codec.pix_fmt != AV_PIX_FMT_YUV420P)
            return;
        codec.color_range = AVCOL_RANGE_MPEG;
        codec.colorspace = AVCOL_SPC_BT709;
        codec.color_primaries = AVCOL_PRI_BT709;
        codec.color_trc = AVCOL_TRC_BT709;
    }

    void MakeScaler(const AVCodecContext& codec)
    {
        const AvLibraries& av = GetLibraries();
        const FilmFormat::Size from = m_format.input;
        // Without a change of size the cheaper filter will do, as only the colours are converted.
        const bool keepsSize = from.width == codec.width && from.height == codec.height;
        const bool hasAllShades = codec.pix_fmt == AV_PIX_FMT_YUVJ420P; // what only differs in that has another name
        m_scaler.reset(CheckMade(av.sws_getContext(from.width,
                                                   from.height,
                                                   m_format.bytesPerPixel == 4 ? AV_PIX_FMT_BGR0 : AV_PIX_FMT_BGR24,
                                                   codec.width,
                                                   codec.height,
                                                   hasAllShades ? AV_PIX_FMT_YUV420P : codec.pix_fmt,
                                                   keepsSize ? SWS_FAST_BILINEAR : SWS_BICUBIC,
                                                   nullptr,
                                                   nullptr,
                                                   nullptr)));
        // Contrast and saturation are fixed-point numbers with 16 bits behind the point, so this
        // leaves them unchanged, as 0 does for brightness.
        constexpr int One = 1 << 16;
        const int* const plain = av.sws_getCoefficients(SWS_CS_DEFAULT);
        // Motion JPEG keeps the default matrix and the full range. Everything else gets BT.709 and
        // the limited range, to match SetColours.
        const int* const film = hasAllShades ? plain : av.sws_getCoefficients(SWS_CS_ITU709);
        av.sws_setColorspaceDetails(m_scaler.get(), plain, 1, film, hasAllShades ? 1 : 0, 0, One, One);
    }

    FilmFormat m_format;
    Track m_track;
    Owned<AVFrame> m_picture{CheckMade(GetLibraries().av_frame_alloc())};
    Owned<SwsContext> m_scaler;
    std::int64_t m_count = 0;
};

// Cuts blocks of samples of whatever length into frames of the size that the encoder asks for, and
// keeps the rest for the next call.
class FilmFile::SoundTrack
{
public:
    SoundTrack(Writer& writer, const FilmFormat::Sound& format)
        : m_track(writer, GetLibraries().avcodec_find_encoder(AV_CODEC_ID_AAC))
    {
        AVCodecContext& codec = m_track.GetCodec();
        codec.sample_fmt = AV_SAMPLE_FMT_FLTP;
        codec.sample_rate = format.sampleRate;
        codec.ch_layout = AV_CHANNEL_LAYOUT_MONO;
        codec.bit_rate = format.bitRate;
        codec.time_base = {1, format.sampleRate};
        m_track.Open();
    }

    void Add(std::span<const std::int16_t> samples)
    {
        // Known only once the encoder is open; for AAC it is usually 1024 samples.
        const auto frameSize = static_cast<std::size_t>(m_track.GetCodec().frame_size);
        // Maps -32768 to -1 and 32767 to just below 1, the range of samples in floating point.
        std::ranges::transform(samples,
                               std::back_inserter(m_waiting),
                               [](std::int16_t sample) { return static_cast<float>(sample) / 32768; });
        std::size_t done = 0;
        // With 1500 samples waiting and frames of 1024, one frame goes out and 476 samples stay.
        for (; m_waiting.size() - done >= frameSize; done += frameSize)
            Encode(std::span(m_waiting).subspan(done, frameSize));
        m_waiting.erase(m_waiting.begin(), m_waiting.begin() + static_cast<std::ptrdiff_t>(done));
    }

    void Finish()
    {
        // Only the last frame may be shorter than the others, so the rest has to wait for the end,
        // and has to go in before the null that ends the sound.
        if (!m_waiting.empty())
            Encode(m_waiting);
        m_track.Encode(nullptr);
    }

private:
    void Encode(std::span<const float> samples)
    {
        const AvLibraries& av = GetLibraries();
        // A new frame each time, as the encoder may keep a reference to the one before.
        const Owned<AVFrame> frame(CheckMade(av.av_frame_alloc()));
        frame->format = AV_SAMPLE_FMT_FLTP;
        frame->ch_layout = AV_CHANNEL_LAYOUT_MONO;
        frame->sample_rate = m_track.GetCodec().sample_rate;
        frame->nb_samples = static_cast<int>(samples.size());
        Check(av.av_frame_get_buffer(frame.get(), 0));
        // With a single channel, the first plane holds all the samples.
        std::ranges::copy(samples, reinterpret_cast<float*>(frame->data[0]));
        // The time base is one sample, so the time stamp is the number of samples before this
        // frame.
        frame->pts = m_count;
        m_count += frame->nb_samples;
        m_track.Encode(frame.get());
    }

    Track m_track;
    std::vector<float> m_waiting;
    std::int64_t m_count = 0;
};

FilmFile::FilmFile(const misc::vxstring& path, const FilmFormat& format)
    : m_writer(std::make_unique<Writer>(path, format))
{
    if (format.hasPictures)
        m_pictures = PictureTrack::Create(*m_writer, format);
    if (format.sound)
        m_sound = std::make_unique<SoundTrack>(*m_writer, *format.sound);
    // After the tracks, because no stream can be added once the header is written.
    m_writer->Begin();
}

// Defined here, where the nested classes are complete. The tracks go before the writer they refer
// to, and without Finish nothing is committed.
FilmFile::~FilmFile() = default;

// Only for a format with hasPictures, as there is no track otherwise.
void FilmFile::AddPicture(std::span<const std::byte> picture)
{
    m_pictures->Add(picture);
}

// Only for a format with sound. The samples may come in blocks of any length.
void FilmFile::AddSamples(std::span<const std::int16_t> samples)
{
    m_sound->Add(samples);
}

void FilmFile::Finish()
{
    // Both encoders have to hand over their last packets before the trailer, after which the
    // container takes none.
    if (m_pictures)
        m_pictures->Finish();
    if (m_sound)
        m_sound->Finish();
    m_writer->Finish();
}

} // namespace vxVideo
