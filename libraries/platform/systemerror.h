#pragma once

#include <cerrno>
#include <system_error>

/// For the sources of this folder only.
namespace platform
{

[[noreturn]] inline void ThrowError(int error, const char* what)
{
    throw std::system_error(error, std::system_category(), what);
}

[[noreturn]] inline void ThrowLastError(const char* what)
{
    ThrowError(errno, what);
}

/// Calls again when a signal came in between.
template <class Call>
auto Retry(Call call)
{
    auto result = call();
    while (result == -1 && errno == EINTR)
        result = call();
    return result;
}

} // namespace platform
