/*
 * Takes presentation parameters through their binary form: arbitrary bytes are read into an
 * object, written to memory and read once more. The first reading may refuse its input with
 * misc::vxException, the second may not.
 */
#include <rovan/presentation/vxRovanPresentationParamsBinInput.h>
#include <rovan/presentation/vxRovanPresentationParamsBinOutput.h>

#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>

#include <sstream>

namespace
{

vxRovanPresentationParams Read(const std::string& file)
{
    std::istringstream bytes(file);
    misc::vxStdInputStream stream(&bytes);
    vxRovanPresentationParams params;
    vxRovanPresentationParamsBinInput(stream) >> params;
    return params;
}

std::string Write(const vxRovanPresentationParams& params)
{
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    vxRovanPresentationParamsBinOutput(stream) << params;
    // Bytes that the stream may still hold have to reach the buffer before it is copied out.
    stream.Flush();
    return bytes.str();
}

} // namespace

/// Whatever could be read can be saved, and read again.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    std::string saved;
    try
    {
        saved = Write(Read(std::string(reinterpret_cast<const char*>(data), size)));
    }
    catch (const misc::vxException&)
    {
        return 0;
    }
    // Outside the try, so an exception about bytes that Write itself produced escapes and ends the
    // run as a failure.
    static_cast<void>(Read(saved));
    return 0;
}
