/*
 * Does the system's work on files and folders for callers who name them by UTF-16 paths with
 * backslashes. Paths pass through ToSystemPath on the way in, and folders go back through
 * AsFolder. Where a call fails, its errno becomes an exception, unless the function answers with a
 * value instead. A File owns one descriptor and remembers a failed write, so that Close can still
 * report it. OpenRegularFile and OpenWithoutWaiting leave their reason in errno, which nothing may
 * overwrite before it is thrown. CopyFile fills a FileReplacement and calls its Commit last.
 */
#include <platform/file.h>

#include <platform/FileReplacement.h>
#include <platform/FileState.h>
#include <platform/path.h>
#include <platform/systemerror.h>
#include <platform/text.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <dirent.h>
#include <fcntl.h>
#include <filesystem>
#include <memory>
#include <pwd.h>
#include <sys/random.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>
#include <utility>
#include <vector>

namespace platform
{
namespace
{

// The umask takes bits away from these: with 022, 0666 becomes 0644 and 0777 becomes 0755, while
// 0700 stays.
constexpr mode_t OrdinaryFile = 0666;
constexpr mode_t OrdinaryFolder = 0777;
constexpr mode_t PrivateFolder = 0700;

int FlagsFor(File::Access access) noexcept
{
    switch (access)
    {
    case File::Access::Read:
        break;
    case File::Access::Write:
        return O_WRONLY | O_CREAT | O_TRUNC;
    case File::Access::CreateNew:
        return O_WRONLY | O_CREAT | O_EXCL;
    case File::Access::Append:
        return O_WRONLY | O_CREAT | O_APPEND;
    case File::Access::Update:
        return O_RDWR;
    }
    return O_RDONLY;
}

FileStatus::Kind KindOf(std::uint32_t mode) noexcept
{
    if (S_ISDIR(mode))
        return FileStatus::Kind::Folder;
    return S_ISREG(mode) ? FileStatus::Kind::File : FileStatus::Kind::Other;
}

const dirent* ReadEntry(DIR* folder)
{
    errno = 0; // only this tells an error from the end
    const dirent* entry = readdir(folder);
    if (entry == nullptr && errno != 0)
        ThrowLastError("readdir");
    return entry;
}

FolderEntry Describe(int folder, const dirent& entry)
{
    unsigned type = entry.d_type;
    struct stat status{};
    // Some file systems don't tell the kind of an entry along with its name.
    if (type == DT_UNKNOWN && fstatat(folder, entry.d_name, &status, AT_SYMLINK_NOFOLLOW) == 0)
        type = IFTODT(status.st_mode);
    // Noted before type gives way to that of the target. Where the link leads nowhere, the second
    // query fails and type stays DT_LNK, so the entry is a link but no folder.
    const bool isLink = type == DT_LNK;
    if (isLink && fstatat(folder, entry.d_name, &status, 0) == 0)
        type = IFTODT(status.st_mode);
    return {DecodeText(entry.d_name), type == DT_DIR, isLink};
}

std::u16string AsFolder(std::string_view path)
{
    std::u16string folder = FromSystemPath(path);
    if (!folder.ends_with(u'\\'))
        folder += u'\\';
    return folder;
}

/// Gives a new file those rights of another one that new files may have here.
void CopyPermissions(int from, int to)
{
    struct stat source{};
    struct stat created{};
    if (fstat(from, &source) != 0 || fstat(to, &created) != 0)
        return;
    // The new file's own mode shows which rights new files get here. From 0644 comes a mayRead of
    // 0444, which adds 0111, so allowed holds 0755: a source of 0775 yields 0755, and one of 0600
    // stays 0600. The last mask drops the file type and the set-user-ID, set-group-ID and sticky
    // bits.
    const mode_t mayRead = created.st_mode & 0444;
    const mode_t allowed = created.st_mode | (mayRead >> 2); // whoever may read may also execute
    fchmod(to, source.st_mode & allowed & 0777);
}

/// Sets the error when it isn't.
bool IsRegularFile(int result, const struct stat& status) noexcept
{
    if (result == 0 && !S_ISREG(status.st_mode))
        errno = S_ISDIR(status.st_mode) ? EISDIR : EINVAL;
    return result == 0 && S_ISREG(status.st_mode);
}

// An unset or relative HOME is passed over for the account's record. After an empty result the
// caller's path begins at the root, as /.config.
std::string HomeFolder()
{
    if (const char* home = std::getenv("HOME"); home != nullptr && *home == '/')
        return home;
    std::array<char, 4096> buffer{};
    passwd record{};
    passwd* found = nullptr;
    if (getpwuid_r(getuid(), &record, buffer.data(), buffer.size(), &found) == 0 && found != nullptr)
        return found->pw_dir;
    return ""; // a container may run as a user whom the system doesn't know; the root is all that is left
}

// The place must be writable, too, since a folder of our own has to be made in it. One that
// doesn't exist is unfit.
bool CanHoldPrograms(const std::string& folder)
{
    struct statvfs disk{};
    return statvfs(folder.c_str(), &disk) == 0 && (disk.f_flag & ST_NOEXEC) == 0 && access(folder.c_str(), W_OK) == 0;
}

/// The system's, those of the user, and the one that all users have besides.
std::vector<std::string> ListPlacesForTemporaries()
{
    // The order matters, as GetTemporaryFolder takes the first place that works. With HOME at
    // /home/u and the other two variables unset, the list is /tmp, /home/u/.cache, /var/tmp.
    const char* const system = std::getenv("TMPDIR");
    std::vector<std::string> places = {system != nullptr && *system == '/' ? system : "/tmp"};
    for (const auto& [variable, below] : {std::pair("XDG_CACHE_HOME", ""), std::pair("HOME", "/.cache")})
        if (const char* const folder = std::getenv(variable); folder != nullptr && *folder == '/')
            places.push_back(std::string(folder) + below);
    places.emplace_back("/var/tmp");
    return places;
}

/// The component's own folder in that one.
/// @returns the error, or 0: EPERM where somebody else has taken its name
int MakeOwnFolder(const std::string& folder)
{
    if (mkdir(folder.c_str(), PrivateFolder) != 0 && errno != EEXIST)
        return errno;
    // Somebody else may have made a folder, or a link, of this name to read or change what is put there.
    struct stat status{};
    // lstat doesn't follow a link, so a link is refused even when it leads to a folder of ours.
    // Our own folder is refused as well if its mode is 0750, as 0750 & 077 leaves 050.
    if (lstat(folder.c_str(), &status) != 0)
        return errno;
    const bool isSafe = S_ISDIR(status.st_mode) && status.st_uid == geteuid() && (status.st_mode & 077) == 0;
    return isSafe ? 0 : EPERM;
}

} // namespace

int OpenWithoutWaiting(const std::string& systemPath, int flags, std::uint32_t mode)
{
    const auto tryToOpen = [&](int waiting)
    { return Retry([&] { return open(systemPath.c_str(), flags | waiting | O_CLOEXEC, mode); }); };
    // Without O_NONBLOCK, opening a pipe could wait for its other end. The flag serves the opening
    // alone: if it stayed, later reads and writes could fail with EAGAIN instead of waiting.
    const int descriptor = tryToOpen(O_NONBLOCK);
    if (descriptor < 0 && errno == EWOULDBLOCK)
        return tryToOpen(0); // a file server has it in use, and gives it back soon
    if (descriptor >= 0)
        fcntl(descriptor, F_SETFL, fcntl(descriptor, F_GETFL) & ~O_NONBLOCK); // who reads a pipe may be slow
    return descriptor;
}

int OpenRegularFile(const std::string& systemPath)
{
    struct stat status{};
    if (!IsRegularFile(stat(systemPath.c_str(), &status), status)) // opening it alone may set a device going
        return -1;
    // The second check asks the descriptor, which stays with the file it was opened on, whatever
    // happens to the name.
    const int descriptor = OpenWithoutWaiting(systemPath, O_RDONLY); // somebody may have put a pipe there just now
    if (descriptor < 0 || IsRegularFile(fstat(descriptor, &status), status))
        return descriptor;
    // close may set errno itself, and the caller needs the reason for the refusal.
    const int error = errno;
    close(descriptor);
    errno = error;
    return -1;
}

File::File(std::u16string_view path, Access access)
{
    const std::string name = ToSystemPath(path);
    m_descriptor =
        access == Access::Read ? OpenRegularFile(name) : OpenWithoutWaiting(name, FlagsFor(access), OrdinaryFile);
    if (m_descriptor < 0)
        ThrowLastError("open");
}

File::File(File&& other) noexcept
    : m_descriptor(std::exchange(other.m_descriptor, -1)), m_writeError(std::exchange(other.m_writeError, 0))
{
}

// Swaps, so the file held before isn't closed here but when other goes. The write error travels
// with its descriptor.
File& File::operator=(File&& other) noexcept
{
    std::swap(m_descriptor, other.m_descriptor);
    std::swap(m_writeError, other.m_writeError);
    return *this;
}

File::~File()
{
    if (m_descriptor >= 0)
        close(m_descriptor);
}

std::size_t File::Read(void* buffer, std::size_t count)
{
    std::size_t done = 0;
    while (done < count)
    {
        const ssize_t step = Retry([&] { return read(m_descriptor, static_cast<char*>(buffer) + done, count - done); });
        if (step < 0)
            ThrowLastError("read");
        if (step == 0)
            break;
        done += static_cast<std::size_t>(step);
    }
    return done;
}

void File::Write(const void* bytes, std::size_t count)
{
    std::size_t done = 0;
    while (done < count)
    {
        const ssize_t step =
            Retry([&] { return write(m_descriptor, static_cast<const char*>(bytes) + done, count - done); });
        if (step < 0)
        {
            // Stored before anything is thrown and not cleared afterwards, so a later CheckWrites
            // can report it again. The call below throws, which keeps the negative step from
            // reaching the sum.
            m_writeError = errno;
            CheckWrites();
        }
        done += static_cast<std::size_t>(step);
    }
}

void File::CheckWrites() const
{
    if (m_writeError != 0)
        ThrowError(m_writeError, "write");
}

std::uint64_t File::GetPosition() const
{
    const off_t position = lseek(m_descriptor, 0, SEEK_CUR);
    if (position < 0)
        ThrowLastError("lseek");
    return static_cast<std::uint64_t>(position);
}

void File::SetPosition(std::uint64_t position)
{
    if (lseek(m_descriptor, static_cast<off_t>(position), SEEK_SET) < 0)
        ThrowLastError("lseek");
}

std::uint64_t File::GetSize() const
{
    struct stat status{};
    if (fstat(m_descriptor, &status) != 0)
        ThrowLastError("fstat");
    return static_cast<std::uint64_t>(status.st_size);
}

bool File::IsOnlyOurs() const
{
    struct stat status{};
    if (fstat(m_descriptor, &status) != 0)
        ThrowLastError("fstat");
    return FileState(status).isOnlyOurs;
}

void File::Synchronize()
{
    // A pipe or a device has nothing to wait for.
    if (Retry([&] { return fsync(m_descriptor); }) != 0 && errno != EINVAL && errno != ENOTSUP)
        ThrowLastError("fsync");
}

// The member becomes -1 before close runs, so neither the destructor nor a second Close touches a
// number that the system may have given to another file by then. When closed already, it just
// checks the writes.
void File::Close()
{
    // After EINTR the descriptor is closed all the same.
    if (m_descriptor >= 0 && close(std::exchange(m_descriptor, -1)) != 0 && errno != EINTR)
        ThrowLastError("close");
    CheckWrites();
}

void CopyRest(File& source, File& target)
{
    std::vector<char> buffer(1 << 20);
    while (const std::size_t count = source.Read(buffer.data(), buffer.size()))
        target.Write(buffer.data(), count);
}

std::string ReadRest(File& source, std::size_t expectedSize)
{
    // For 10 expected bytes the buffer has 11; Read returns 10, which isn't 11, and one round is
    // enough. If there are 15, the first round fills all 11, the buffer grows to 22, the second
    // round adds 4, and the text is cut to 15.
    std::string bytes(expectedSize + 1, '\0'); // with room to find the end
    std::size_t length = 0;
    while ((length += source.Read(bytes.data() + length, bytes.size() - length)) == bytes.size())
        bytes.resize(2 * bytes.size());
    bytes.resize(length);
    return bytes;
}

std::int64_t GetModificationTime(std::u16string_view path)
{
    struct stat status{};
    if (stat(ToSystemPath(path).c_str(), &status) != 0)
        ThrowLastError("stat");
    return status.st_mtime;
}

std::optional<FileStatus> GetFileStatus(std::u16string_view path)
{
    struct statx status{};
    if (statx(AT_FDCWD, ToSystemPath(path).c_str(), 0, STATX_BASIC_STATS | STATX_BTIME, &status) != 0)
        return std::nullopt;
    // The mask tells whether a creation time was supplied at all; one of 0 seconds counts as none,
    // too.
    const bool keepsCreation = (status.stx_mask & STATX_BTIME) != 0 && status.stx_btime.tv_sec != 0;
    return FileStatus{KindOf(status.stx_mode),
                      status.stx_size,
                      keepsCreation ? status.stx_btime.tv_sec : status.stx_mtime.tv_sec,
                      status.stx_mtime.tv_sec};
}

std::vector<FolderEntry> ListFolder(std::u16string_view path)
{
    // Closes the folder also when ReadEntry or Describe throws. The descriptor from dirfd belongs
    // to it and isn't closed separately.
    const std::unique_ptr<DIR, int (*)(DIR*)> folder(opendir(ToSystemPath(path).c_str()), closedir);
    if (!folder)
        ThrowLastError("opendir");
    std::vector<FolderEntry> result;
    while (const dirent* entry = ReadEntry(folder.get()))
    {
        const std::string_view name(entry->d_name);
        if (name != "." && name != ".." && name.find('\\') == std::string_view::npos)
            result.push_back(Describe(dirfd(folder.get()), *entry));
    }
    std::sort(result.begin(),
              result.end(),
              [](const FolderEntry& left, const FolderEntry& right) { return left.name < right.name; });
    return result;
}

std::optional<FileIdentity> GetFileIdentity(std::u16string_view path)
{
    struct stat status{};
    if (stat(ToSystemPath(path).c_str(), &status) != 0)
        return std::nullopt;
    return FileIdentity{status.st_dev, status.st_ino};
}

void DeleteFile(std::u16string_view path)
{
    if (unlink(ToSystemPath(path).c_str()) != 0)
        ThrowLastError("unlink");
}

void CreateFolder(std::u16string_view path, FolderAccess access)
{
    const mode_t mode = access == FolderAccess::Private ? PrivateFolder : OrdinaryFolder;
    if (mkdir(ToSystemPath(path).c_str(), mode) != 0)
        ThrowLastError("mkdir");
}

void DeleteFolderTree(std::u16string_view path)
{
    namespace fs = std::filesystem;
    std::string folder = ToSystemPath(path);
    folder.erase(folder.find_last_not_of('/') + 1); // behind a slash stands what a link leads to
    if (fs::is_symlink(folder))
    {
        fs::remove(folder);
        return;
    }
    // Compares what the paths lead to, not their spelling, so /usr/.. is refused as well.
    if (fs::equivalent(folder, "/"))
        ThrowError(EPERM, "delete");

    // Everything is listed before the first deletion, so deleting doesn't disturb the walk, and an
    // error while listing leaves all in place. symlink_status puts links to folders among the
    // files: they go, and their targets stay.
    std::vector<fs::path> files;
    std::vector<fs::path> folders = {folder};
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
        (fs::is_directory(entry.symlink_status()) ? folders : files).push_back(entry.path());
    const auto remove = [](const fs::path& each) { fs::remove(each); };
    std::for_each(files.begin(), files.end(), remove);
    std::for_each(folders.rbegin(), folders.rend(), remove); // each lies behind the one that holds it
}

void CopyFile(std::u16string_view source, std::u16string_view target, bool failIfExists)
{
    using enum FileReplacement::Durability;
    using enum FileReplacement::Existing;
    // lstat also finds a link that leads nowhere. A target that appears only after this look is
    // left to Keep in Commit.
    struct stat taken{};
    if (failIfExists && lstat(ToSystemPath(target).c_str(), &taken) == 0)
        ThrowError(EEXIST, "copy");
    // Empty when the target is missing, which later decides about permissions and durability.
    // Comparing identities also catches one file under two names, such as a hard link.
    const std::optional<FileIdentity> old = GetFileIdentity(target);
    if (old && old == GetFileIdentity(source))
        ThrowError(EINVAL, "copy onto itself");

    File from(source, File::Access::Read);
    FileReplacement to(target);
    CopyRest(from, to.GetFile());
    if (!old)
        CopyPermissions(from.GetDescriptor(), to.GetFile().GetDescriptor());
    to.Commit(old ? Power : Process, failIfExists ? Keep : Replace);
}

bool MakeExecutable(std::u16string_view path)
{
    const std::string file = ToSystemPath(path);
    struct stat status{};
    if (stat(file.c_str(), &status) != 0)
        return false;
    // The right to execute lies two bits below the right to read: 0640 gives 0440, shifted 0110,
    // and the file ends up with 0750.
    constexpr mode_t Readers = S_IRUSR | S_IRGRP | S_IROTH;
    const mode_t starters = (status.st_mode & Readers) >> 2;
    return chmod(file.c_str(), (status.st_mode & ~S_IFMT) | starters) == 0;
}

std::u16string GetCurrentFolder()
{
    const std::unique_ptr<char, void (*)(void*)> folder(getcwd(nullptr, 0), std::free);
    if (!folder)
        ThrowLastError("getcwd");
    return AsFolder(folder.get());
}

std::u16string GetTemporaryFolder(TemporaryContent content)
{
    const bool isForPrograms = content == TemporaryContent::Programs;
    // What went wrong at the first place is what the exception reports when no other place works.
    int firstError = 0;
    for (const std::string& place : ListPlacesForTemporaries())
    {
        // Reached from the second place on. The result isn't looked at: the folder may exist
        // already, and if it can't be made, the steps below fail.
        if (firstError != 0)
            mkdir(place.c_str(), PrivateFolder); // the user's own may not be there yet
        const std::string own = place + "/rovan-" + std::to_string(geteuid());
        const int error = isForPrograms && !CanHoldPrograms(place) ? EACCES : MakeOwnFolder(own);
        if (error == 0)
            return AsFolder(own);
        if (firstError == 0)
            firstError = error;
        // For programs all places are tried. For files, only a first error of EPERM leads on to
        // the other places.
        if (!isForPrograms && firstError != EPERM)
            break; // who names a folder for files that isn't there is to hear of it
    }
    ThrowError(firstError, "temporary folder");
}

// The name is appended directly, so the folder must end in a backslash, as GetTemporaryFolder
// returns it. The 16 random bytes become 32 hexadecimal digits: 0x3f adds 3 and f.
std::u16string CreateSecretFile(std::u16string_view folder)
{
    constexpr mode_t OnlyOurs = S_IRUSR | S_IWUSR;
    std::array<std::uint8_t, 16> secret{};
    if (getrandom(secret.data(), secret.size(), 0) != static_cast<ssize_t>(secret.size()))
        ThrowLastError("getrandom");
    std::u16string path(folder);
    for (const std::uint8_t byte : secret)
    {
        path += u"0123456789abcdef"[byte >> 4];
        path += u"0123456789abcdef"[byte & 15];
    }
    // With O_EXCL the call fails when the name exists, even as a link. The mode applies from
    // creation on, so there is no moment with wider rights.
    const int descriptor = OpenWithoutWaiting(ToSystemPath(path), O_WRONLY | O_CREAT | O_EXCL, OnlyOurs);
    if (descriptor < 0)
        ThrowLastError("open");
    File(descriptor).Close();
    return path;
}

// A relative XDG_CONFIG_HOME counts as unset; with HOME at /home/u that leads to /home/u/.config.
std::u16string GetConfigurationFolder()
{
    const char* folder = std::getenv("XDG_CONFIG_HOME");
    return AsFolder(folder != nullptr && *folder == '/' ? std::string(folder) : HomeFolder() + "/.config");
}

} // namespace platform
