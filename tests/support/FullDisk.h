#pragma once

#include <cstddef>

#include <signal.h>
#include <sys/resource.h>

namespace tests
{
/// As long as the object lives, no file can grow beyond that many bytes, as if the disk were full.
class FullDisk
{
public:
    explicit FullDisk(std::size_t bytes)
    {
        getrlimit(RLIMIT_FSIZE, &oldLimit);
        const rlimit limit{bytes, oldLimit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FullDisk()
    {
        setrlimit(RLIMIT_FSIZE, &oldLimit);
        signal(SIGXFSZ, oldHandler);
    }

    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    sighandler_t oldHandler = signal(SIGXFSZ, SIG_IGN); // which else would end the process
    rlimit oldLimit{};
};
}
