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
        getrlimit(RLIMIT_FSIZE, &m_oldLimit);
        const rlimit limit{bytes, m_oldLimit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FullDisk()
    {
        setrlimit(RLIMIT_FSIZE, &m_oldLimit);
        signal(SIGXFSZ, m_oldHandler);
    }

    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    sighandler_t m_oldHandler = signal(SIGXFSZ, SIG_IGN); // which else would end the process
    rlimit m_oldLimit{};
};

} // namespace tests
