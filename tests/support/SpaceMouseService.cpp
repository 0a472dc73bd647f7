/*
 * Plays the service on a Unix socket in a temporary folder and writes events to the one program
 * that connects.
 */
#include <tests/support/SpaceMouseService.h>

#include <gtest/gtest.h>

#include <stdlib.h>
#include <string>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace tests
{

SpaceMouseService::SpaceMouseService() : m_socket(socket(AF_UNIX, SOCK_STREAM, 0))
{
    const std::string path = (m_folder.Path() / "socket").string();
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    // One byte less than fits, so that the zeroed address keeps its terminating zero.
    path.copy(address.sun_path, sizeof(address.sun_path) - 1);
    EXPECT_EQ(bind(m_socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)), 0);
    EXPECT_EQ(listen(m_socket, 1), 0);
    setenv("SPNAV_SOCKET", path.c_str(), 1);
}

SpaceMouseService::~SpaceMouseService()
{
    unsetenv("SPNAV_SOCKET");
    Stop();
}

void SpaceMouseService::Send(std::initializer_list<std::int32_t> numbers)
{
    // The first call waits here until a program connects; later ones reuse that connection.
    if (m_program < 0)
        m_program = accept(m_socket, nullptr, nullptr);
    const std::size_t size = numbers.size() * sizeof(std::int32_t);
    EXPECT_EQ(write(m_program, numbers.begin(), size), static_cast<ssize_t>(size));
}

void SpaceMouseService::Stop()
{
    close(m_program);
    close(m_socket);
    // Lets the destructor call Stop again without closing descriptors that were reused meanwhile.
    m_program = m_socket = -1;
}

} // namespace tests
