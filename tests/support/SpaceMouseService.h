#pragma once

#include <tests/support/TemporaryFolder.h>

#include <cstdint>
#include <initializer_list>

namespace tests
{

/// Tells a program of a 3D mouse, as spacenavd does. While it lives, SPNAV_SOCKET names its socket.
class SpaceMouseService
{
public:
    SpaceMouseService();
    ~SpaceMouseService();
    SpaceMouseService(const SpaceMouseService&) = delete;
    SpaceMouseService& operator=(const SpaceMouseService&) = delete;

    /// Eight for each event: 0, three pushes, three turns and a time; 1 or 2, and the button that went down or up.
    void Send(std::initializer_list<std::int32_t> numbers);

    /// Hangs up.
    void Stop();

private:
    const TemporaryFolder m_folder;
    int m_socket = -1;
    int m_program = -1; ///< that listens
};

} // namespace tests
