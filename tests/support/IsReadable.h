#pragma once

#include <poll.h>

namespace tests
{

/// What a host's own loop sees.
inline bool IsReadable(int descriptor)
{
    pollfd watched{descriptor, POLLIN, 0};
    return poll(&watched, 1, 0) == 1;
}
} // namespace tests
