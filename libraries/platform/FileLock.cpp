#include <platform/FileLock.h>

#include <platform/path.h>
#include <platform/systemerror.h>

#include <algorithm>
#include <atomic>
#include <fcntl.h>
#include <string>
#include <sys/file.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace platform
{
namespace
{

using namespace std::chrono_literals;

std::atomic<bool> hasWaitedInVain = false;

/// The error, or 0 with the lock.
int Lock(int descriptor, std::chrono::milliseconds patience)
{
    const auto end = std::chrono::steady_clock::now() + (hasWaitedInVain ? std::min(patience, 50ms) : patience);
    while (flock(descriptor, LOCK_EX | LOCK_NB) != 0)
    {
        if (errno != EWOULDBLOCK && errno != EINTR)
            return errno;
        if (std::chrono::steady_clock::now() > end)
        {
            hasWaitedInVain = hasWaitedInVain || patience > 0ms;
            return EBUSY;
        }
        std::this_thread::sleep_for(1ms);
    }
    hasWaitedInVain = false;
    return 0;
}

} // namespace

FileLock::FileLock(std::u16string_view path, std::chrono::milliseconds patience)
{
    const std::string folder = FolderOf(FollowLinks(ToSystemPath(path)));
    m_descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (m_descriptor < 0 && errno == EACCES)
        return; // one may write into a folder that one can't read; refusing to would help nobody
    if (m_descriptor < 0)
        ThrowLastError("lock");
    const int error = Lock(m_descriptor, patience);
    if (error == 0)
        return;
    close(std::exchange(m_descriptor, -1));
    const bool knowsNoLocks = error == EBADF || error == ENOLCK || error == EOPNOTSUPP || error == EINVAL;
    if (!knowsNoLocks)
        ThrowError(error, "lock");
}

FileLock::~FileLock()
{
    if (m_descriptor < 0)
        return;
    flock(m_descriptor, LOCK_UN); // a process that was split off meanwhile would keep it by its copy of the descriptor
    close(m_descriptor);
}

} // namespace platform
