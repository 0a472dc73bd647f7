#include <platform/Successor.h>

#include <platform/FileLock.h>
#include <platform/spawn.h>

#include <csignal>

namespace platform
{
namespace
{

/// Requests to end this process, and the end of another.
const sigset_t& GetSignals()
{
    static const sigset_t signals = []
    {
        sigset_t chosen;
        sigemptyset(&chosen);
        for (const int number : {SIGINT, SIGHUP, SIGTERM, SIGCHLD})
            sigaddset(&chosen, number);
        return chosen;
    }();
    return signals;
}

} // namespace

Successor::Successor() noexcept
{
    struct sigaction usual{};
    usual.sa_handler = SIG_DFL; // whoever started this process may have it ignore the end of others
    usual.sa_flags = SA_NOCLDSTOP;
    sigaction(SIGCHLD, &usual, nullptr);
    pthread_sigmask(SIG_BLOCK, &GetSignals(), nullptr);
}

Successor::~Successor()
{
    pthread_sigmask(SIG_UNBLOCK, &GetSignals(), nullptr);
}

std::optional<int> Successor::Run(std::u16string_view program, const ProgramArguments& arguments,
                                  const FileLock& lock) const
{
    const int process = Spawn(program, arguments, {}, lock.GetDescriptor());
    int signal = 0;
    while ((signal = sigwaitinfo(&GetSignals(), nullptr)) != SIGCHLD)
        if (signal > 0)
            kill(process, signal);
    return WaitForEnd(process);
}

} // namespace platform
