#include <platform/FileReplacement.h>

#include <platform/path.h>
#include <platform/systemerror.h>

#include <algorithm>
#include <atomic>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>
#include <vector>

namespace platform
{
namespace
{

constexpr mode_t OrdinaryFile = 0666;
constexpr mode_t PrivateFile = 0600;

std::string FolderOf(const std::string& path)
{
    return path.substr(0, path.rfind('/') + 1); // npos + 1 is 0: a bare name lies in the current folder
}

std::string TemporaryName(const std::string& folder)
{
    static std::atomic<unsigned> number = 0;
    return folder + ".rovan-" + std::to_string(getpid()) + "-" + std::to_string(++number) + ".tmp";
}

/// A file without a name, gone as soon as it is closed.
File OpenNamelessFile()
{
    const std::string name = TemporaryName(ToSystemPath(GetTemporaryFolder()));
    const int descriptor =
        Retry([&] { return open(name.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, PrivateFile); });
    if (descriptor < 0)
        ThrowLastError("open");
    unlink(name.c_str());
    return File(descriptor);
}

bool IsForbidden(int error) noexcept
{
    return error == EACCES || error == EPERM || error == EROFS;
}

/// Only root can give a file to its old owner; a group that shares it keeps it all the same. Without its old group the
/// file must not open itself to another one.
void KeepPermissions(int descriptor, const struct stat& old)
{
    constexpr auto Unchanged = static_cast<uid_t>(-1);
    const bool keepsGroup = fchown(descriptor, Unchanged, old.st_gid) == 0;
    const bool keepsOwner = fchown(descriptor, old.st_uid, Unchanged) == 0;
    mode_t kept = S_IRWXU | S_IRWXO;
    if (keepsGroup)
        kept |= S_IRWXG;
    if (keepsGroup && keepsOwner)
        kept |= S_ISUID | S_ISGID | S_ISVTX;
    fchmod(descriptor, old.st_mode & kept);
}

void SynchronizeFolder(const std::string& folder)
{
    const int descriptor = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0)
        return; // the rename itself has succeeded
    fsync(descriptor);
    close(descriptor);
}

} // namespace

FileReplacement::FileReplacement(std::u16string_view target) : m_target(FollowLinks(ToSystemPath(target)))
{
    struct stat old{};
    const bool exists = stat(m_target.c_str(), &old) == 0;
    if (!exists && errno != ENOENT)
        ThrowLastError("replace");
    if (exists && S_ISDIR(old.st_mode))
        ThrowError(EISDIR, "replace");
    // Renaming asks nobody whether the old file may be written.
    if (exists && faccessat(AT_FDCWD, m_target.c_str(), W_OK, AT_EACCESS) != 0)
        ThrowLastError("replace");

    const bool isDevice = exists && !S_ISREG(old.st_mode);
    if (isDevice || !CreateBeside(exists))
        m_file = OpenNamelessFile();
    else if (exists)
        KeepPermissions(m_file.GetDescriptor(), old);
}

bool FileReplacement::CreateBeside(bool replaces)
{
    const mode_t mode = replaces ? PrivateFile : OrdinaryFile;
    std::string name;
    int descriptor = -1;
    do
    {
        name = TemporaryName(FolderOf(m_target));
        descriptor = Retry([&] { return open(name.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, mode); });
    } while (descriptor < 0 && errno == EEXIST);

    if (descriptor < 0 && replaces && IsForbidden(errno))
        return false;
    if (descriptor < 0)
        ThrowLastError("replace");
    m_temporary = std::move(name);
    m_file = File(descriptor);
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

void FileReplacement::Commit(Durability durability)
{
    if (m_temporary.empty())
    {
        CommitInPlace(durability);
        return;
    }
    if (durability == Durability::Power)
        m_file.Synchronize();
    m_file.Close();
    if (rename(m_temporary.c_str(), m_target.c_str()) != 0)
        ThrowLastError("rename");
    m_temporary.clear();
    if (durability == Durability::Power)
        SynchronizeFolder(FolderOf(m_target));
}

void FileReplacement::CommitInPlace(Durability durability)
{
    const int descriptor = Retry([&] { return open(m_target.c_str(), O_WRONLY | O_CLOEXEC); });
    if (descriptor < 0)
        ThrowLastError("replace");
    File target(descriptor);
    const std::uint64_t oldSize = target.GetSize();
    const std::uint64_t newSize = m_file.GetSize();

    // Ask for the room before the first old byte is gone.
    struct stat status{};
    const bool regular = fstat(descriptor, &status) == 0 && S_ISREG(status.st_mode);
    const auto reserve = [&] { return fallocate(descriptor, 0, 0, static_cast<off_t>(newSize)); };
    if (regular && newSize > oldSize && Retry(reserve) != 0 && errno != EOPNOTSUPP && errno != ENOSYS)
    {
        const int error = errno;
        [[maybe_unused]] const int ignored = ftruncate(descriptor, static_cast<off_t>(oldSize));
        ThrowError(error, "replace");
    }
    m_file.SetPosition(0);
    std::vector<char> buffer(1 << 16);
    while (const std::size_t count = m_file.Read(buffer.data(), buffer.size()))
        target.Write(buffer.data(), count);
    if (regular && ftruncate(descriptor, static_cast<off_t>(newSize)) != 0)
        ThrowLastError("replace");
    if (durability == Durability::Power)
        target.Synchronize();
    target.Close();
}

} // namespace platform
