#include <platform/FileReplacement.h>

#include <platform/lasting.h>
#include <platform/path.h>
#include <platform/systemerror.h>

#include <array>
#include <cstdio>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <tuple>
#include <unistd.h>
#include <utility>
#include <vector>

namespace platform
{
namespace
{

constexpr mode_t OrdinaryFile = 0666;
constexpr mode_t PrivateFile = 0600;

File OpenFile(const std::string& path, int flags, mode_t mode = 0)
{
    const int descriptor = OpenWithoutWaiting(path, flags, mode);
    if (descriptor < 0)
        ThrowLastError("replace");
    return File(descriptor);
}

/// Whoever makes a file that is to take another one's place holds a lock on it, also through m_lock below. So a name
/// without one is what a process left that was killed, and the next one may have it: there are never more of them than
/// were written at the same time.
bool Lock(int descriptor) noexcept
{
    return flock(descriptor, LOCK_EX | LOCK_NB) == 0;
}

bool AreSame(const struct stat& left, const struct stat& right) noexcept
{
    return left.st_dev == right.st_dev && left.st_ino == right.st_ino;
}

bool IsNameOf(const File& file, const std::string& path) noexcept
{
    struct stat opened{};
    struct stat named{};
    return fstat(file.GetDescriptor(), &opened) == 0 && lstat(path.c_str(), &named) == 0 && AreSame(opened, named);
}

/// False when somebody uses the file, or the file system knows no locks.
bool RemoveLeftover(const std::string& path)
{
    const File left(open(path.c_str(), O_RDWR | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC));
    if (left.GetDescriptor() < 0 || !Lock(left.GetDescriptor()))
        return false;
    return IsNameOf(left, path) && unlink(path.c_str()) == 0;
}

/// Stands in the names, because computers that share a network's file system may not see each other's locks.
struct ThisComputer
{
    /// Another one after each start; for want of it, the process.
    ThisComputer()
    {
        const File identity(open("/proc/sys/kernel/random/boot_id", O_RDONLY | O_CLOEXEC));
        std::array<char, 8> digits{};
        const auto size = static_cast<ssize_t>(digits.size());
        const bool isKnown = read(identity.GetDescriptor(), digits.data(), digits.size()) == size;
        name = isKnown ? std::string(digits.begin(), digits.end()) : std::to_string(getpid());
    }

    std::string name;
};

/// Tries names until the call meets a free one.
/// @returns the name, or an empty one with the error that ended the search
template <class Call>
std::string FindFreeName(const std::string& folder, Call call)
{
    const std::string start = folder + ".rovan-" + GetLasting<ThisComputer>().name + "-";
    for (unsigned number = 1;;)
    {
        std::string name = start + std::to_string(number) + ".tmp";
        if (Retry([&] { return call(name.c_str()); }) != -1)
            return name;
        if (errno != EEXIST)
            return {};
        if (!RemoveLeftover(name))
            ++number;
    }
}

/// Gives an open file a further name. The one by which it was opened may be a link, or another file's by now.
std::string GiveFreeName(const File& file, const std::string& folder)
{
    const std::string opened = "/proc/self/fd/" + std::to_string(file.GetDescriptor());
    return FindFreeName(folder,
                        [&opened](const char* name)
                        { return linkat(AT_FDCWD, opened.c_str(), AT_FDCWD, name, AT_SYMLINK_FOLLOW); });
}

/// Fails with EEXIST, too, when somebody took the new file for a leftover before it was locked.
int CreateLockedFile(const char* path, mode_t mode)
{
    const int descriptor = open(path, O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, mode);
    if (descriptor < 0)
        return -1;
    const bool isTaken = !Lock(descriptor) && errno == EWOULDBLOCK;
    struct stat status{};
    if (!isTaken && fstat(descriptor, &status) == 0 && status.st_nlink > 0)
        return descriptor;
    close(descriptor);
    errno = EEXIST;
    return -1;
}

/// The new file's descriptor and name, or -1.
std::pair<int, std::string> CreateNamedFile(const std::string& folder, mode_t mode)
{
    int descriptor = -1;
    std::string name =
        FindFreeName(folder, [&](const char* path) { return descriptor = CreateLockedFile(path, mode); });
    return {descriptor, std::move(name)};
}

File CreateFileElsewhere()
{
    const auto [descriptor, name] = CreateNamedFile(ToSystemPath(GetTemporaryFolder()), PrivateFile);
    if (descriptor < 0)
        ThrowLastError("replace");
    unlink(name.c_str()); // it lives until it is closed
    return File(descriptor);
}

bool IsForbidden(int error) noexcept
{
    return error == EACCES || error == EPERM || error == EROFS;
}

/// The rights of single users and groups, beside those of the mode. False when they couldn't be kept.
bool KeepAccessList(int descriptor, const std::string& old)
{
    constexpr const char* Name = "system.posix_acl_access";
    std::vector<char> list(1 << 16); // no attribute is larger
    const ssize_t size = getxattr(old.c_str(), Name, list.data(), list.size());
    if (size > 0)
        return fsetxattr(descriptor, Name, list.data(), static_cast<std::size_t>(size), 0) == 0;
    fremovexattr(descriptor, Name); // the folder may have given one to the new file
    return true;
}

/// Only root can give a file to its old owner; a group that shares it keeps it all the same. Without its old group the
/// file must not open itself to another one.
void KeepPermissions(int descriptor, const std::string& path, const struct stat& old)
{
    constexpr auto Unchanged = static_cast<uid_t>(-1);
    const bool keepsList = KeepAccessList(descriptor, path);
    const bool keepsGroup = fchown(descriptor, Unchanged, old.st_gid) == 0;
    const bool keepsOwner = fchown(descriptor, old.st_uid, Unchanged) == 0;
    mode_t kept = S_IRWXU | S_IRWXO;
    if (keepsGroup && keepsList)
        kept |= S_IRWXG;
    if (keepsGroup && keepsOwner)
        kept |= S_ISUID | S_ISGID | S_ISVTX;
    fchmod(descriptor, old.st_mode & kept);
}

/// Fails with EEXIST when the name is taken, without a moment between asking and renaming.
int RenameToFreeName(const char* from, const char* to)
{
    if (renameat2(AT_FDCWD, from, AT_FDCWD, to, RENAME_NOREPLACE) == 0)
        return 0;
    if (errno != EINVAL && errno != ENOSYS)
        return -1;
    // A network's file system may not know how: there an empty file keeps the name until ours takes its place.
    const int placeholder = open(to, O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, PrivateFile);
    if (placeholder < 0)
        return -1;
    close(placeholder);
    if (rename(from, to) == 0)
        return 0;
    const int error = errno;
    unlink(to);
    errno = error;
    return -1;
}

void SynchronizeFolder(const std::string& folder)
{
    const File opened(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    fsync(opened.GetDescriptor()); // a failure changes nothing: the rename itself has succeeded
}

void Overwrite(File& target, File& source)
{
    target.SetPosition(0);
    source.SetPosition(0);
    CopyRest(source, target);
    if (ftruncate(target.GetDescriptor(), static_cast<off_t>(source.GetSize())) != 0)
        ThrowLastError("replace");
    target.Synchronize(); // some file systems find out only now that there is no room
}

struct Target
{
    bool exists = false;
    struct stat status{};
    std::string name; ///< behind all links; empty where there is none, as for a pipe behind /dev/stdout
};

/// The system must follow links first: it refuses those that a stranger has put into a common folder.
Target FindTarget(const std::string& path)
{
    constexpr int MostLooks = 20; // somebody may replace the file just now, or swap a link
    Target target;
    for (int look = 0; look < MostLooks && target.name.empty(); ++look)
    {
        target.exists = stat(path.c_str(), &target.status) == 0;
        if (!target.exists && errno != ENOENT)
            ThrowLastError("replace");
        const std::string name = FollowLinks(path);
        struct stat named{};
        const bool isNamed = lstat(name.c_str(), &named) == 0;
        if (isNamed == target.exists && (!isNamed || AreSame(named, target.status)))
            target.name = name;
    }
    return target;
}

} // namespace

FileReplacement::FileReplacement(std::u16string_view target) : FileReplacement(ToSystemPath(target)) {}

FileReplacement::FileReplacement(std::string systemTarget) : m_target(std::move(systemTarget))
{
    const auto [exists, old, name] = FindTarget(m_target);
    const bool namesNoFile = m_target.empty() || m_target.ends_with('/');
    if (namesNoFile || (exists && S_ISDIR(old.st_mode)))
        ThrowError(EISDIR, "replace");
    // Renaming asks nobody whether the old file may be written.
    if (exists && faccessat(AT_FDCWD, m_target.c_str(), W_OK, AT_EACCESS) != 0)
        ThrowLastError("replace");

    if (!name.empty())
        m_target = name;
    const bool isDevice = exists && !S_ISREG(old.st_mode);
    m_isInPlace = name.empty() || isDevice || !CreateBeside(exists);
    if (m_isInPlace)
        m_file = CreateFileElsewhere();
    else if (exists)
        KeepPermissions(m_file.GetDescriptor(), m_target, old);
}

bool FileReplacement::CreateBeside(bool replaces)
{
    const std::string folder = FolderOf(m_target);
    const mode_t mode = replaces ? PrivateFile : OrdinaryFile;
    int descriptor = Retry([&] { return open(folder.c_str(), O_TMPFILE | O_RDWR | O_CLOEXEC, mode); });
    if (descriptor < 0)
        std::tie(descriptor, m_temporary) = CreateNamedFile(folder, mode);
    if (descriptor < 0 && replaces && IsForbidden(errno))
        return false;
    if (descriptor < 0)
        ThrowLastError("replace");
    m_file = File(descriptor);
    if (m_temporary.empty())
        Lock(descriptor);
    m_lock = File(fcntl(descriptor, F_DUPFD_CLOEXEC, 0));
    return true;
}

FileReplacement::~FileReplacement()
{
    if (!m_temporary.empty())
        unlink(m_temporary.c_str());
}

void FileReplacement::Write(const void* bytes, std::size_t count)
{
    m_file.Write(bytes, count);
}

void FileReplacement::Commit(Durability durability, Existing existing)
{
    m_file.CheckWrites();
    if (durability == Durability::Power)
        m_file.Synchronize();
    else // Some file systems would put the new name on the disk half a minute before the first byte.
        sync_file_range(m_file.GetDescriptor(), 0, 0, SYNC_FILE_RANGE_WRITE);
    if (m_isInPlace || !GiveName() || !TakePlace(existing))
    {
        CommitInPlace(existing);
        return;
    }
    m_temporary.clear();
    m_lock = File(-1);
    if (durability == Durability::Power)
        SynchronizeFolder(FolderOf(m_target));
}

bool FileReplacement::GiveName()
{
    if (m_temporary.empty())
        m_temporary = GiveFreeName(m_file, FolderOf(m_target));
    return !m_temporary.empty();
}

bool FileReplacement::TakePlace(Existing existing)
{
    m_file.Close(); // on a network this may still find the disk full
    const char* from = m_temporary.c_str();
    const char* to = m_target.c_str();
    const bool replaces = existing == Existing::Replace;
    if ((replaces ? rename(from, to) : RenameToFreeName(from, to)) == 0)
        return true;
    // Somebody else's file in a common folder, or one that a container has been given by itself.
    const bool mayStillWrite = replaces && (IsForbidden(errno) || errno == EBUSY);
    if (!mayStillWrite)
        ThrowLastError("replace");
    m_file = OpenFile(m_temporary, O_RDONLY);
    return false;
}

void FileReplacement::CommitInPlace(Existing existing)
{
    struct stat written{};
    if (fstat(m_file.GetDescriptor(), &written) != 0)
        ThrowLastError("replace");
    const int isNew = existing == Existing::Keep ? O_EXCL : 0;
    File target = OpenFile(m_target, O_WRONLY | O_CREAT | isNew, written.st_mode);
    struct stat status{};
    if (fstat(target.GetDescriptor(), &status) == 0 && !S_ISREG(status.st_mode))
    {
        m_file.SetPosition(0);
        CopyRest(m_file, target);
        target.Close();
        return;
    }

    File old = CreateFileElsewhere();
    File source = OpenFile(m_target, O_RDONLY);
    CopyRest(source, old);
    try
    {
        Overwrite(target, m_file);
    }
    catch (const std::system_error&)
    {
        Overwrite(target, old);
        throw;
    }
}

bool ReplaceByLink(std::u16string_view source, std::u16string_view target)
{
    const std::string to = ToSystemPath(target);
    struct stat old{};
    const bool mayReplace =
        stat(to.c_str(), &old) == 0 && S_ISREG(old.st_mode) && faccessat(AT_FDCWD, to.c_str(), W_OK, AT_EACCESS) == 0;
    const File file(mayReplace ? open(ToSystemPath(source).c_str(), O_RDWR | O_CLOEXEC) : -1);
    if (file.GetDescriptor() < 0 || !Lock(file.GetDescriptor()))
        return false;
    const std::string name = GiveFreeName(file, FolderOf(to));
    if (name.empty())
        return false;
    KeepPermissions(file.GetDescriptor(), to, old);
    const bool isReplaced = rename(name.c_str(), to.c_str()) == 0;
    if (!isReplaced || IsNameOf(file, name)) // when both were the same file already; else somebody may have the name
        unlink(name.c_str());
    return isReplaced;
}

} // namespace platform
