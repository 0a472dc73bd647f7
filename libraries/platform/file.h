#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Files and folders by the component's paths. Whatever fails throws std::system_error, unless its comment says else.
namespace platform
{

/// An open file, without a buffer of its own.
class File
{
public:
    enum class Access
    {
        Read,      ///< a regular file, also behind links: pipes and devices may never end
        Write,     ///< creates the file, or empties the one that is there
        CreateNew, ///< fails with file_exists when the name is taken, also by a link
        Append,    ///< creates the file when it is missing
        Update     ///< reads and writes the file that is there
    };

    File(std::u16string_view path, Access access);

    /// Takes over a descriptor of the system.
    explicit File(int descriptor) noexcept : m_descriptor(descriptor) {}
    File(File&& other) noexcept;
    File& operator=(File&& other) noexcept;

    /// Swallows a failure to close. Whoever has written calls Close.
    ~File();

    /// Fewer bytes than asked for only at the end of the file.
    std::size_t Read(void* buffer, std::size_t count);
    void Write(const void* bytes, std::size_t count);

    /// Throws again what a Write has thrown: a stream above may have swallowed it.
    void CheckWrites() const;

    /// Positions may lie beyond 4 GiB.
    [[nodiscard]] std::uint64_t GetPosition() const;
    void SetPosition(std::uint64_t position);
    [[nodiscard]] std::uint64_t GetSize() const;

    /// Whether the file is this user's or the administrator's, and only they and the user's group may write to it.
    [[nodiscard]] bool IsOnlyOurs() const;

    /// Waits until the bytes are on the disk.
    void Synchronize();

    /// Checks the writes, too.
    void Close();

    /// Serves system calls elsewhere in this folder; -1 once closed.
    [[nodiscard]] int GetDescriptor() const noexcept { return m_descriptor; }

private:
    int m_descriptor = -1;
    int m_writeError = 0;
};

/// The one way in which the component opens what others have named: to read it, and only when it is a regular file.
/// @returns a descriptor, or -1 with the reason in errno
[[nodiscard]] int OpenRegularFile(const std::string& systemPath);

/// A pipe that nobody reads is refused with ENXIO: its reader may never come.
/// @returns as above
[[nodiscard]] int OpenWithoutWaiting(const std::string& systemPath, int flags, std::uint32_t mode = 0);

/// Copies what lies between the position of the source and its end to the position of the target.
void CopyRest(File& source, File& target);

/// The same bytes; there may be more or fewer of them than expected.
[[nodiscard]] std::string ReadRest(File& source, std::size_t expectedSize);

struct FileStatus
{
    enum class Kind
    {
        File,
        Folder,
        Other
    };

    Kind kind = Kind::Other;
    std::uint64_t size = 0;
    std::int64_t creationTime = 0;     ///< seconds since 1970 in UTC; the modification time where the disk keeps none
    std::int64_t modificationTime = 0; ///< seconds since 1970 in UTC
};

/// Follows links. Nothing when the path names nothing or can't be queried.
[[nodiscard]] std::optional<FileStatus> GetFileStatus(std::u16string_view path);

/// The same time, for callers who need the reason when there is none.
[[nodiscard]] std::int64_t GetModificationTime(std::u16string_view path);

struct FolderEntry
{
    std::u16string name;
    bool isFolder = false; ///< also for a link to a folder
    bool isLink = false;
};

/// Without "." and "..", ordered by name. Names that hold a backslash are left out: no path could lead to them.
[[nodiscard]] std::vector<FolderEntry> ListFolder(std::u16string_view path);

/// The same folder or file has the same identity, however it is reached.
struct FileIdentity
{
    std::uint64_t device = 0;
    std::uint64_t node = 0;
    auto operator<=>(const FileIdentity&) const = default;
};

[[nodiscard]] std::optional<FileIdentity> GetFileIdentity(std::u16string_view path);

/// Removes a file or a link, never what a link leads to.
void DeleteFile(std::u16string_view path);

/// The parent must exist. Only the user may enter a private folder.
enum class FolderAccess
{
    Ordinary,
    Private
};
void CreateFolder(std::u16string_view path, FolderAccess access = FolderAccess::Ordinary);

/// Deletes a folder with all that is in it: first all files, then the folders. Of a link only the link itself goes.
/// Refuses the root.
void DeleteFolderTree(std::u16string_view path);

/// Replaces the target whole or, on failure, leaves it as it was. A new file gets the permissions of the source, which
/// can't be a device or a pipe.
/// @param failIfExists with file_exists, also for a link, and when somebody else is creating the target just now
void CopyFile(std::u16string_view source, std::u16string_view target, bool failIfExists);

/// Lets everybody who may read the file start it as a program.
/// @returns false where the disk keeps no such mark, or the file is somebody else's
bool MakeExecutable(std::u16string_view path);

/// These end in a backslash.
[[nodiscard]] std::u16string GetCurrentFolder();

enum class TemporaryContent
{
    Files,
    Programs ///< which some systems don't start from their temporary folder; then another one of the user takes its
             ///< place
};

/// The component's own folder below the system's temporary one: created on demand, closed to other users. It lies with
/// the user's own files where somebody else has taken its name.
[[nodiscard]] std::u16string GetTemporaryFolder(TemporaryContent content = TemporaryContent::Files);

/// An empty file in that folder which only this user may read or write, and whose name nobody can guess.
/// @returns its path
[[nodiscard]] std::u16string CreateSecretFile(std::u16string_view folder);

/// Where the user's settings lie: the XDG configuration folder, which need not exist yet.
[[nodiscard]] std::u16string GetConfigurationFolder();

} // namespace platform
