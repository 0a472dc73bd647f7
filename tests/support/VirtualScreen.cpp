#include <tests/support/VirtualScreen.h>

#include <signal.h>
#include <stdlib.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace tests
{
namespace
{

[[noreturn]] void RunServer(int numberPipe, const char* missingExtension)
{
    prctl(PR_SET_PDEATHSIG, SIGTERM); // a test that crashes leaves no server behind
    const std::string descriptor = std::to_string(numberPipe);
    execlp("Xvfb",
           "Xvfb",
           "-displayfd",
           descriptor.c_str(),
           "-screen",
           "0",
           "800x600x24",
           "-nolisten",
           "tcp",
           "-noreset",
           missingExtension != nullptr ? "-extension" : nullptr, // the end, unless there is one
           missingExtension,
           nullptr);
    _exit(127);
}
} // namespace

VirtualScreen::VirtualScreen(const char* missingExtension)
{
    int ends[2];
    if (pipe(ends) != 0)
        return;
    m_server = fork();
    if (m_server == 0)
        RunServer(ends[1], missingExtension);
    close(ends[1]);

    // The server chooses a free number and writes it, with a line end, once it is ready.
    std::string number;
    for (char digit = 0; read(ends[0], &digit, 1) == 1 && digit != '\n';)
        number += digit;
    close(ends[0]);
    if (number.empty())
        return;
    m_name = ":" + number;
    setenv("DISPLAY", m_name.c_str(), 1);
}

VirtualScreen::~VirtualScreen()
{
    unsetenv("DISPLAY");
    Stop();
}

void VirtualScreen::Stop()
{
    if (m_server <= 0)
        return;
    kill(m_server, SIGTERM);
    waitpid(m_server, nullptr, 0);
    m_server = -1;
    setenv("DISPLAY", ":65000", 1); // none: the number of this server may be that of another test's by now
}
} // namespace tests
