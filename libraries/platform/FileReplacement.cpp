#include <platform/FileReplacement.h>

#include <platform/path.h>
#include <platform/systemerror.h>

#include <algorithm>
#include <atomic>
#include <climits>
#include <cstdlib>
#include <fcntl.h>
#include <memory>
#include <sys/stat.h>
#include <unistd.h>
#include <vector>

namespace platform
{
namespace
{

constexpr mode_t OrdinaryFile = 0666;
constexpr mode_t PrivateFile = 0600;

std::string FollowLinks(const std::string& path)
{
    const std::unique_ptr<char, void (*)(void*)> real(realpath(path.c_str(), nullptr), std::free);
    return real ? std::string(real.get()) : path;
}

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

bool CannotCreateBeside(int error) noexcept
{
    return error == EACCES || error == EPERM || error == EROFS;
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
    struct stat status;
    const bool exists = stat(m_target.c_str(), &status) == 0;
    if (exists && S_ISDIR(status.st_mode))
        ThrowError(EISDIR, "replace");
    // Renaming asks nobody whether the old file may be written.
    if (exists && faccessat(AT_FDCWD, m_target.c_str(), W_OK, AT_EACCESS) != 0)
        ThrowLastError("replace");
    m_inPlace = exists && !S_ISREG(status.st_mode);

    if (!m_inPlace)
    {
        const mode_t mode = exists ? PrivateFile : OrdinaryFile;
        int descriptor = -1;
        do
        {
            m_temporary = TemporaryName(FolderOf(m_target));
            descriptor = Retry([&] { return open(m_temporary.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, mode); });
        } while (descriptor < 0 && errno == EEXIST);
        if (descriptor < 0 && !(exists && CannotCreateBeside(errno)))
            ThrowLastError("replace");
        m_inPlace = descriptor < 0;
        if (!m_inPlace)
            m_file.emplace(descriptor);
    }
    if (m_inPlace)
    {
        m_temporary.clear();
        m_file.emplace(OpenNamelessFile());
    }
    else if (exists)
    {
        // Only root can keep the owner, and only the owner's mode is worth keeping with it.
        const bool keepsOwner = fchown(m_file->GetDescriptor(), status.st_uid, status.st_gid) == 0;
        fchmod(m_file->GetDescriptor(), status.st_mode & (keepsOwner ? 07777 : 0777));
    }
}

FileReplacement::~FileReplacement()
{
    if (!m_temporary.empty())
        unlink(m_temporary.c_str());
}

void FileReplacement::Write(const void* bytes, std::size_t count)
{
    m_file->Write(bytes, count);
}

void FileReplacement::Commit(Durability durability)
{
    if (m_inPlace)
    {
        CommitInPlace(durability);
        return;
    }
    if (durability == Durability::Power)
        m_file->Synchronize();
    m_file->Close();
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
    const std::uint64_t newSize = m_file->GetSize();

    // Ask for the room before the first old byte is gone.
    struct stat status;
    const bool regular = fstat(descriptor, &status) == 0 && S_ISREG(status.st_mode);
    if (regular && newSize > oldSize)
    {
        const int error = posix_fallocate(descriptor, 0, static_cast<off_t>(newSize));
        if (error != 0 && error != EOPNOTSUPP && error != EINVAL)
        {
            [[maybe_unused]] const int ignored = ftruncate(descriptor, static_cast<off_t>(oldSize));
            ThrowError(error, "replace");
        }
    }
    m_file->SetPosition(0);
    std::vector<char> buffer(1 << 16);
    while (const std::size_t count = m_file->Read(buffer.data(), buffer.size()))
        target.Write(buffer.data(), count);
    if (regular && ftruncate(descriptor, static_cast<off_t>(newSize)) != 0)
        ThrowLastError("replace");
    if (durability == Durability::Power)
        target.Synchronize();
    target.Close();
}

} // namespace platform
