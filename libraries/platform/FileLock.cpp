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
    const std::string folder = FolderOf(FollowLinks(ToSystemPath(path)));
    m_descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (m_descriptor < 0 && errno == EACCES)
        return; // one may write into a folder that one can't read; refusing to would help nobody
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
    if (m_descriptor >= 0)
        close(m_descriptor);
}

} // namespace platform
