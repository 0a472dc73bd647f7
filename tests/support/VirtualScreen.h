#pragma once

#include <sys/types.h>

#include <string>

namespace tests
{

/// An X11 server of its own that shows its screen to nobody. While it lives, DISPLAY names it.
class VirtualScreen
{
public:
    /// @param missingExtension of X11, that the server has to do without
    explicit VirtualScreen(const char* missingExtension = nullptr);
    ~VirtualScreen();

    VirtualScreen(const VirtualScreen&) = delete;
    VirtualScreen& operator=(const VirtualScreen&) = delete;

    /// False where Xvfb is not installed or doesn't start.
    [[nodiscard]] bool IsThere() const { return !m_name.empty(); }

    /// As if somebody had switched it off.
    void Stop();

private:
    pid_t m_server = -1;
    std::string m_name;
};

} // namespace tests
