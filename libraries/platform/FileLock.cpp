#include <platform/FileLock.h>

#include <platform/path.h>
#include <platform/systemerror.h>

#include <fcntl.h>
#include <string>
#include <sys/file.h>
#include <unistd.h>

namespace platform
{

FileLock::FileLock(std::u16string_view path)
{
    const std::string file = FollowLinks(ToSystemPath(path));
    const std::string folder = file.substr(0, file.rfind('/') + 1);

    m_descriptor = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (m_descriptor < 0)
        ThrowLastError("lock");
    if (Retry([this] { return flock(m_descriptor, LOCK_EX); }) == 0)
        return;
    const int error = errno;
    if (error == EBADF || error == ENOLCK || error == EOPNOTSUPP || error == EINVAL)
        return; // no locks here
    close(m_descriptor);
    ThrowError(error, "lock");
}

FileLock::~FileLock()
{
    close(m_descriptor);
}

} // namespace platform
