/*
 * Turns the exception being handled into a vxVideoException whose text names the source file, the
 * line, a code and a reason. RaiseFailure throws it again to sort it by type, and Raise builds the
 * text.
 */
#include <video/failures.h>

#include <video/FilmFile.h>
#include <video/vxVideoException.h>

#include <platform/text.h>

#include <array>
#include <cstdio>
#include <exception>
#include <string_view>
#include <system_error>

namespace vxVideo
{
namespace
{

[[noreturn]] void Raise(const std::source_location& place, int code, std::u16string_view reason)
{
    std::string_view file = place.file_name();
    // Keeps what follows the last slash: for "video/a.cpp" six characters go. Without a slash
    // rfind gives npos, and adding 1 makes that 0, so nothing goes.
    file.remove_prefix(file.rfind('/') + 1);
    std::array<char, 200> text{};
    std::snprintf(text.data(),
                  text.size(),
                  "unexpected failure at %.*s:%u : code 0x%08x (",
                  static_cast<int>(file.size()),
                  file.data(),
                  place.line(),
                  static_cast<unsigned>(code));
    // The reason is added after formatting, so the size of the buffer can't cut it.
    throw vxVideoException(0, platform::DecodeText(text.data()).append(reason) + u")");
}

} // namespace

void RaiseFailure(const std::source_location& place)
{
    try
    {
        // Needs an exception in flight; outside a catch block this would end the program.
        throw;
    }
    catch (const FilmFile::Failure& failure)
    {
        Raise(place, failure.code, failure.reason);
    }
    catch (const FilmFile::NoCodec&)
    {
        Raise(place, 0, u"no encoder");
    }
    catch (const std::system_error& error)
    {
        Raise(place, error.code().value(), platform::DecodeText(error.code().message()));
    }
    catch (const std::exception& error) // such as missing memory, which must not end a thread of the capture
    {
        Raise(place, 0, platform::DecodeText(error.what()));
    }
}

} // namespace vxVideo
