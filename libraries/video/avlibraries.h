/*
 * Gives access to FFmpeg without linking to it. The headers supply the types, while the addresses
 * are looked up by name when an AvLibraries object is built. Every lookup reports into one shared
 * flag, and Find gives out the object only if that flag is still set, so callers test one pointer
 * instead of each function. The order of the members matters: libraries first, then the flag, then
 * the functions, which use both while they are initialised.
 */
#pragma once

#include <platform/module.h>

#include <string>

// FFmpeg's headers declare C functions without marking them for C++, so the linkage is given here.
extern "C"
{
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswscale/swscale.h>
}

namespace vxVideo
{

/// A function of a library that is loaded while the program runs.
template <class Signature>
class LoadedFunction
{
public:
    // The name must be spelled as the library exports it. The compiler can't compare it with
    // Signature, so a wrong pairing would call a function with the wrong types.
    LoadedFunction(const platform::SystemLibrary& library, const char* name, bool& isComplete)
        : m_function(reinterpret_cast<Signature*>(library.FindFunction(name)))
    {
        // The flag can go from true to false but not back, so one missing function is remembered
        // whatever is found after it.
        isComplete = isComplete && m_function != nullptr;
    }

    // Arguments are deduced from the call and not from Signature. A null pointer therefore has to
    // be passed as nullptr, since a plain 0 would arrive as an int, which doesn't convert to a
    // pointer.
    template <class... Arguments>
    auto operator()(Arguments... arguments) const
    {
        // There is no test for null here; callers rely on having got the object from Find.
        return m_function(arguments...);
    }

private:
    // Signature is a function type, as decltype yields for a function's name, so the pointer is
    // added here.
    Signature* m_function;
};

// The types of some functions come with attributes, which don't matter here.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wignored-attributes"

/// What writes films: libavformat, libavcodec and those that they need, in the versions for which this was compiled.
class AvLibraries
{
public:
    /// Null where one of them is missing.
    [[nodiscard]] static const AvLibraries* Find();

    /// The file names of the libraries, to be told where they are missing.
    [[nodiscard]] static std::u16string GetNames();

    /// Use Find.
    AvLibraries();

private:
    // These stand before the functions because members are initialised in the order of their
    // declaration, and the lookups below need the loaded libraries.
    platform::SystemLibrary m_util;
    platform::SystemLibrary m_codec;
    platform::SystemLibrary m_format;
    platform::SystemLibrary m_scale;
    // Has to stay between the libraries and the functions. Further down, its initialiser would run
    // after some lookups and overwrite their result with true.
    bool m_isComplete = true;

    // Shortens the declarations below. In them, the leading :: is needed because each member has
    // the same name as the global function whose type it takes.
    template <class Signature>
    using Function = LoadedFunction<Signature>;

public:
    // These have the names and the meaning that they have there.

    const Function<decltype(::av_malloc)> av_malloc{m_util, "av_malloc", m_isComplete};
    // Takes the address of a pointer and sets that pointer to null, as do av_frame_free,
    // av_packet_free, avcodec_free_context and avio_context_free. In contrast,
    // avformat_free_context and sws_freeContext take the pointer itself, and the caller's copy
    // keeps its old value.
    const Function<decltype(::av_freep)> av_freep{m_util, "av_freep", m_isComplete};
    const Function<decltype(::av_strerror)> av_strerror{m_util, "av_strerror", m_isComplete};
    const Function<decltype(::av_opt_set)> av_opt_set{m_util, "av_opt_set", m_isComplete};
    const Function<decltype(::av_frame_alloc)> av_frame_alloc{m_util, "av_frame_alloc", m_isComplete};
    const Function<decltype(::av_frame_free)> av_frame_free{m_util, "av_frame_free", m_isComplete};
    const Function<decltype(::av_frame_get_buffer)> av_frame_get_buffer{m_util, "av_frame_get_buffer", m_isComplete};
    const Function<decltype(::av_frame_make_writable)> av_frame_make_writable{
        m_util, "av_frame_make_writable", m_isComplete};

    const Function<decltype(::avcodec_find_encoder)> avcodec_find_encoder{
        m_codec, "avcodec_find_encoder", m_isComplete};
    const Function<decltype(::avcodec_alloc_context3)> avcodec_alloc_context3{
        m_codec, "avcodec_alloc_context3", m_isComplete};
    const Function<decltype(::avcodec_free_context)> avcodec_free_context{
        m_codec, "avcodec_free_context", m_isComplete};
    const Function<decltype(::avcodec_open2)> avcodec_open2{m_codec, "avcodec_open2", m_isComplete};
    const Function<decltype(::avcodec_parameters_from_context)> avcodec_parameters_from_context{
        m_codec, "avcodec_parameters_from_context", m_isComplete};
    const Function<decltype(::avcodec_send_frame)> avcodec_send_frame{m_codec, "avcodec_send_frame", m_isComplete};
    const Function<decltype(::avcodec_receive_packet)> avcodec_receive_packet{
        m_codec, "avcodec_receive_packet", m_isComplete};
    const Function<decltype(::av_packet_alloc)> av_packet_alloc{m_codec, "av_packet_alloc", m_isComplete};
    const Function<decltype(::av_packet_free)> av_packet_free{m_codec, "av_packet_free", m_isComplete};
    const Function<decltype(::av_packet_rescale_ts)> av_packet_rescale_ts{
        m_codec, "av_packet_rescale_ts", m_isComplete};

    const Function<decltype(::av_guess_format)> av_guess_format{m_format, "av_guess_format", m_isComplete};
    const Function<decltype(::avformat_alloc_output_context2)> avformat_alloc_output_context2{
        m_format, "avformat_alloc_output_context2", m_isComplete};
    const Function<decltype(::avformat_free_context)> avformat_free_context{
        m_format, "avformat_free_context", m_isComplete};
    const Function<decltype(::avformat_new_stream)> avformat_new_stream{m_format, "avformat_new_stream", m_isComplete};
    const Function<decltype(::avformat_write_header)> avformat_write_header{
        m_format, "avformat_write_header", m_isComplete};
    const Function<decltype(::av_interleaved_write_frame)> av_interleaved_write_frame{
        m_format, "av_interleaved_write_frame", m_isComplete};
    const Function<decltype(::av_write_trailer)> av_write_trailer{m_format, "av_write_trailer", m_isComplete};
    const Function<decltype(::avio_alloc_context)> avio_alloc_context{m_format, "avio_alloc_context", m_isComplete};
    const Function<decltype(::avio_context_free)> avio_context_free{m_format, "avio_context_free", m_isComplete};
    const Function<decltype(::avformat_get_riff_video_tags)> avformat_get_riff_video_tags{
        m_format, "avformat_get_riff_video_tags", m_isComplete};
    // Searches tag tables such as the one from avformat_get_riff_video_tags, which leads from a
    // four-character code to a codec.
    const Function<decltype(::av_codec_get_id)> av_codec_get_id{m_format, "av_codec_get_id", m_isComplete};

    const Function<decltype(::sws_getContext)> sws_getContext{m_scale, "sws_getContext", m_isComplete};
    const Function<decltype(::sws_freeContext)> sws_freeContext{m_scale, "sws_freeContext", m_isComplete};
    const Function<decltype(::sws_scale)> sws_scale{m_scale, "sws_scale", m_isComplete};
    const Function<decltype(::sws_getCoefficients)> sws_getCoefficients{m_scale, "sws_getCoefficients", m_isComplete};
    const Function<decltype(::sws_setColorspaceDetails)> sws_setColorspaceDetails{
        m_scale, "sws_setColorspaceDetails", m_isComplete};
};

#pragma GCC diagnostic pop

} // namespace vxVideo
